#pragma once
#include <unordered_map>

#include "client/shooter/layout/map_records.h"
#include "engine/scene/scene.h"

namespace engine {
class Template;
}

namespace client::Vorn::ShootingGame {

class ShootGroup;

// Level designers lay a level out in a scene: one of these, and below it objects with the components further down.
// It gives each of them an id that stays: the kind's thousands, and a running number.
class ShootRoot : public engine::Component {
 public:
  ShootRoot();

  int GetMaxID(int dyc_type, const std::unordered_map<int, int>& dic) const;
  void SetMaxID();
  // The id of an object, known by the hash of its place: the one that it brings unless somebody has it.
  int GetParamIDByEnum(int dycType, int hascode, int value);
  int SetParamIDByEnum(int dycType, int hascode, int value);
  Ref<ShootGroup> CreatGroup(const std::string& name);
  void MovePos(engine::Vec3 pos);
  void ScaleTran(engine::Vec3 scale);
  void RotateAngle(float angle);  // for the rules to fill

  int scaParm = 1000;
  int group_id = 0, view_id = 0, obstacle_id = 0, collloder_id = 0, enemy_id = 0;  // the next ones
  float camRotaAngle = 165;
  engine::Vec3 bornPosition;  // y is the heading
  std::vector<engine::Vec3> teamBornPosition = std::vector<engine::Vec3>(3);
  std::vector<ShootTaskConfig> taskConfigList;
  std::vector<engine::Vec3> autoBattleMovePos;
  int protectUnitGroupId = 0;
  std::string creatName;
  BOOST_DESCRIBE_CLASS(ShootRoot, (engine::Component),
                       (scaParm, group_id, view_id, obstacle_id, collloder_id, enemy_id,
                        camRotaAngle, bornPosition, teamBornPosition, taskConfigList,
                        autoBattleMovePos, protectUnitGroupId, creatName),
                       (), ())

 protected:
  void update() override;

 private:
  struct Kind {
    int* next;
    std::unordered_map<int, int>* ids;
  };
  std::optional<Kind> KindOf(int dycType);

  std::unordered_map<int, int> groupDic_, viewDic_, obstacleDic_, collloderDic_,
      enemyDic_;  // ids by hash
};

// Everything that has an id from the root.
class ShootPart : public engine::Component {
 public:
  bool enable = true;
  Weak<ShootRoot> root;
  BOOST_DESCRIBE_CLASS(ShootPart, (engine::Component), (enable), (), ())

 protected:
  int Ask(EMapDynamicObjType kind, int id);
  int Set(EMapDynamicObjType kind, int id);
};

class ShootGroup : public ShootPart {
 public:
  void SetConstID(int id);
  void AddShootByEnum(int dycType);
  void DelShootShow();
  void DelShootObstacle();
  void DelShootCollider();
  void DelShootEnemy();
  void ClearAllScr();

  int GroupId = 0;
  BOOST_DESCRIBE_CLASS(ShootGroup, (ShootPart), (GroupId), (), ())

 protected:
  void wake() override;
};

// Shows a copy of its template, while the scene is open.
class ShootView : public ShootPart {
 public:
  ShootView();
  void SetConstID(int id);
  void RefreshPrefabInfo();
  void DestoryPre();

  int ViewId = 0;
  Ref<engine::Template> prefab;
  Weak<engine::SceneObject> resLoad;
  BOOST_DESCRIBE_CLASS(ShootView, (ShootPart), (ViewId, prefab), (), ())

 protected:
  void wake() override;
  void update() override;
  void onDestroy() override;
};

class ShootObstacle : public ShootPart {
 public:
  void SetConstID(int id);

  int ObstacleId = 0;
  EShape Shape{};
  engine::Vec3 size;
  float radius = 0;
  bool deleteWithUnit = false;
  BOOST_DESCRIBE_CLASS(ShootObstacle, (ShootPart),
                       (ObstacleId, Shape, size, radius, deleteWithUnit), (), ())

 protected:
  void wake() override;
};

class ShootCollider : public ShootPart {
 public:
  void SetConstID(int id);

  int ColliderId = 0;
  EShape Shape{};
  engine::Vec3 size;
  float radius = 0;
  BOOST_DESCRIBE_CLASS(ShootCollider, (ShootPart), (ColliderId, Shape, size, radius), (), ())

 protected:
  void wake() override;
};

class ShootEnemy : public ShootPart {
 public:
  void SetConstID(int id);

  int EnemyId = 0;
  int configId = 0, lv = 1;
  float unitScale = 1, hpHeigth = 2.2f, hpWidth = 1;
  int enemyGroupId = 0, dropId = 0, lockAttackGroupId = 0, powerProb = 100, powerNum = 1;
  std::vector<engine::Vec3> posList;
  std::vector<float> bornTimeList;
  bool roguelike = false;
  float bornStartTime = 0, bornEndTime = 0;
  int minNum = 0, maxNum = 0;
  float interval = 0;
  int bornNum = 0;
  bool bornInScreenEdge = false;
  float EnemyRdius = 0, EnemyFowordLengrh = 0;  // how an editor outlines it
  BOOST_DESCRIBE_CLASS(ShootEnemy, (ShootPart),
                       (EnemyId, configId, lv, unitScale, hpHeigth, hpWidth, enemyGroupId, dropId,
                        lockAttackGroupId, powerProb, powerNum, posList, bornTimeList, roguelike,
                        bornStartTime, bornEndTime, minNum, maxNum, interval, bornNum,
                        bornInScreenEdge, EnemyRdius, EnemyFowordLengrh),
                       (), ())

 protected:
  void wake() override;
};

}  // namespace client::Vorn::ShootingGame
