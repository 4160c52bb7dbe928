#pragma once
#include <unordered_map>

#include "client/shooter/layout/map_records.h"
#include "engine/scene/scene.h"

namespace engine {
class Template;
}

namespace client::Vorn::ShootingGame {

class ShootGroup;

// Level designers lay out a level in a scene: one object with a ShootRoot, and below it objects
// with the components that follow here. The root gives each of them a lasting id: the kind's
// thousands and a running number.
class ShootRoot : public engine::Component {
 public:
  ShootRoot();

  int GetMaxID(int dyc_type, const std::unordered_map<int, int>& dic) const;
  void SetMaxID();
  // The id of an object that is known by this hash. The object keeps the id that it brings, unless
  // another one has it.
  int GetParamIDByEnum(int dycType, int hascode, int value);
  int SetParamIDByEnum(int dycType, int hascode, int value);
  Ref<ShootGroup> CreatGroup(const std::string& name);
  void MovePos(engine::Vec3 pos);
  void ScaleTran(engine::Vec3 scale);
  void RotateAngle(float angle);  // does nothing until the rules replace it

  int scaParm = 1000;
  // The next free ids.
  int group_id = 0, view_id = 0, obstacle_id = 0, collloder_id = 0, enemy_id = 0;
  float camRotaAngle = 165;
  engine::Vec3 bornPosition;  // where the hero is born, with his heading in y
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
      enemyDic_;  // ids by the hash of their object
};

// Base of the level's objects that get an id from the root when they wake.
class ShootPart : public engine::Component {
 public:
  void SetConstID(int id);

  bool enable = true;
  Weak<ShootRoot> root;
  BOOST_DESCRIBE_CLASS(ShootPart, (engine::Component), (enable), (), ())

 protected:
  struct Identity {
    EMapDynamicObjType kind;
    int* id;
  };
  virtual Identity Own() = 0;
  void wake() override;
};

class ShootGroup : public ShootPart {
 public:
  void AddShootByEnum(int dycType);
  void DelShootShow();
  void DelShootObstacle();
  void DelShootCollider();
  void DelShootEnemy();
  void ClearAllScr();

  int GroupId = 0;
  BOOST_DESCRIBE_CLASS(ShootGroup, (ShootPart), (GroupId), (), ())

 private:
  Identity Own() override {
    LUA_METHOD(Own);
    return {EMapDynamicObjType::Group, &GroupId};
  }
};

// A part of the level that is seen: shows a copy of its template while the scene is open.
class ShootView : public ShootPart {
 public:
  ShootView();
  void RefreshPrefabInfo();
  void DestoryPre();

  int ViewId = 0;
  Ref<engine::Template> prefab;
  Weak<engine::SceneObject> resLoad;
  BOOST_DESCRIBE_CLASS(ShootView, (ShootPart), (ViewId, prefab), (), ())

 protected:
  Identity Own() override {
    LUA_METHOD(Own);
    return {EMapDynamicObjType::View, &ViewId};
  }
  void update() override;
  void onDestroy() override;
};

// Base of obstacles and trigger areas, which have a shape.
class ShootBody : public ShootPart {
 public:
  EShape Shape{};
  engine::Vec3 size;
  float radius = 0;
  BOOST_DESCRIBE_CLASS(ShootBody, (ShootPart), (Shape, size, radius), (), ())

 protected:
  void wake() override;
};

class ShootObstacle : public ShootBody {
 public:
  int ObstacleId = 0;
  bool deleteWithUnit = false;
  BOOST_DESCRIBE_CLASS(ShootObstacle, (ShootBody), (ObstacleId, deleteWithUnit), (), ())

 private:
  Identity Own() override {
    LUA_METHOD(Own);
    return {EMapDynamicObjType::Obstacle, &ObstacleId};
  }
};

class ShootCollider : public ShootBody {
 public:
  int ColliderId = 0;
  BOOST_DESCRIBE_CLASS(ShootCollider, (ShootBody), (ColliderId), (), ())

 private:
  Identity Own() override {
    LUA_METHOD(Own);
    return {EMapDynamicObjType::Collider, &ColliderId};
  }
};

class ShootEnemy : public ShootPart {
 public:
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
  float EnemyRdius = 0.2f, EnemyFowordLengrh = 0.5f;  // size of the enemy's outline in an editor
  BOOST_DESCRIBE_CLASS(ShootEnemy, (ShootPart),
                       (EnemyId, configId, lv, unitScale, hpHeigth, hpWidth, enemyGroupId, dropId,
                        lockAttackGroupId, powerProb, powerNum, posList, bornTimeList, roguelike,
                        bornStartTime, bornEndTime, minNum, maxNum, interval, bornNum,
                        bornInScreenEdge, EnemyRdius, EnemyFowordLengrh),
                       (), ())

 private:
  Identity Own() override {
    LUA_METHOD(Own);
    return {EMapDynamicObjType::Enemy, &EnemyId};
  }
};

}  // namespace client::Vorn::ShootingGame
