#pragma once
#include <limits>
#include <string>
#include <vector>

#include "client/shooter/characters/cha_life.h"
#include "client/shooter/layout/shape.h"
#include "engine/assets/asset.h"

namespace engine {
class NavigationObstacle;
class SceneObject;
}  // namespace engine

namespace client::Vorn::ShootingGame {

// What level designers lay out: one asset for each level. A running level works on a copy, where
// its managers keep what they have made of each object.

struct ShootTaskConfig {
  int id = 0;
  bool autoStart = false;
  bool needRecord = false;  // the player's progress outlives the level
  std::string slip() const { return id == 0 ? "it has no id" : ""; }
};
BOOST_DESCRIBE_STRUCT(ShootTaskConfig, (), (id, autoStart, needRecord))

// The level as a whole. Places where heroes are born have the heading in degrees as their y.
class LevelInfo : public Object {
 public:
  LevelInfo();
  LevelInfo(engine::Vec3 bornPosition, const std::vector<engine::Vec3>& teamBornPosition,
            const std::vector<ShootTaskConfig>& taskList, float angle, int protectUnitGroupId,
            const std::vector<engine::Vec3>& autoBattleMovePos);

  bool CheckNeedRecord() const;
  bool CheckNeedRecordByTaskId(int taskid) const;

  float mapRotaAngle = 0;  // direction of the camera in degrees
  std::vector<ShootTaskConfig> taskConfigList;
  engine::Vec3 bornPosition;
  std::vector<engine::Vec3> teamBornPosition = std::vector<engine::Vec3>(3);
  int protectUnitGroupId = 0;                   // the level is lost when this group dies
  std::vector<engine::Vec3> autoBattleMovePos;  // way of the automatic battle
  BOOST_DESCRIBE_CLASS(LevelInfo, (Object),
                       (mapRotaAngle, taskConfigList, bornPosition, teamBornPosition,
                        protectUnitGroupId, autoBattleMovePos),
                       (), ())
};

// Kinds of objects in a level. The thousands of an object's id tell its kind.
enum class EMapDynamicObjType { Group = 1, View, Obstacle, Collider, Enemy };
BOOST_DESCRIBE_ENUM(EMapDynamicObjType, Group, View, Obstacle, Collider, Enemy)
inline EMapDynamicObjType KindOfId(int id) { return static_cast<EMapDynamicObjType>(id / 1000); }

class MapDynamicObjectGroup;

// Base of all objects in a level. An object acts while it and its group are both switched on.
class MapDynamicObject : public Object {
 public:
  MapDynamicObject();
  // Makes an object at its group's place, and puts it on the group's list.
  MapDynamicObject(const Ref<MapDynamicObjectGroup>& group, bool isEnable, int id);
  MapDynamicObject(int groupId, bool isEnable, engine::Vec3 position, engine::Quat rotation,
                   engine::Vec3 scale);

  bool IsOn() const {
    LUA_METHOD(IsOn);
    return isEnable && isActivie;
  }

  int id = 0, groupId = 0;
  engine::Vec3 position;
  engine::Quat rotation;
  engine::Vec3 scale = engine::Vec3::one;
  bool isEnable = true;
  bool isActivie = true;  // whether the object's group is switched on
  bool isDirty = false;   // the object's manager has a change to show
  BOOST_DESCRIBE_CLASS(MapDynamicObject, (Object),
                       (id, groupId, position, rotation, scale, isEnable, isActivie, isDirty), (),
                       ())
};

class MapDynamicObjectGroup : public MapDynamicObject {
 public:
  MapDynamicObjectGroup();
  MapDynamicObjectGroup(int groupId, bool isEnable, engine::Vec3 position, engine::Quat rotation,
                        engine::Vec3 scale);

  std::string objName;
  std::vector<int> objIdList;
  BOOST_DESCRIBE_CLASS(MapDynamicObjectGroup, (MapDynamicObject), (objName, objIdList), (), ())
};

// A model that decorates the level.
class MapDynamicView : public MapDynamicObject {
 public:
  MapDynamicView();
  MapDynamicView(const Ref<MapDynamicObjectGroup>& group, bool isEnable, int id,
                 const std::string& path, bool notUpdateRotationAndRotation);

  std::string path;
  Weak<engine::SceneObject> gameObj;  // set when the model has loaded
  bool isCreate = false;
  Delegate<void()> loadCallBack;
  bool notUpdateRotationAndRotation = true;  // keeps the model's own rotation and scale
  BOOST_DESCRIBE_CLASS(MapDynamicView, (MapDynamicObject),
                       (path, gameObj, isCreate, loadCallBack, notUpdateRotationAndRotation), (),
                       ())
  static constexpr std::string_view notStored[] = {"gameObj", "isCreate"};
};

// An obstacle that stands in everybody's way.
class MapDynamicObstacle : public MapDynamicObject {
 public:
  MapDynamicObstacle();
  MapDynamicObstacle(const Ref<MapDynamicObjectGroup>& group, bool isEnable, int id, Shape shape,
                     bool deleteWithUnit, bool bulletCanPass);

  Shape mapShape;
  Weak<engine::NavigationObstacle> navMeshObstacle;
  bool wasOpen = false;         // it has been off since the level began
  bool deleteWithUnit = false;  // the obstacle goes when an enemy of its group is dead
  // This field is for the rules alone: shots are stopped by the walls of the level's
  // `boxcolliderPath`, and by the colliders of its models.
  bool bulletCanPass = false;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(MapDynamicObstacle, (MapDynamicObject),
                       (mapShape, navMeshObstacle, deleteWithUnit, bulletCanPass), (), ())
  static constexpr std::string_view notStored[] = {"navMeshObstacle"};
};

BOOST_DEFINE_ENUM_CLASS(EMapColliderState, None, Exit, Enter, Stay)

// An area that notices when the player comes and goes.
class MapDynamicCollider : public MapDynamicObject {
 public:
  MapDynamicCollider();
  MapDynamicCollider(const Ref<MapDynamicObjectGroup>& group, bool isEnable, int id, Shape shape);

  Shape mapShape;
  EMapColliderState colliderState = EMapColliderState::None;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(MapDynamicCollider, (MapDynamicObject), (mapShape, colliderState), (), ())
};

// A nest, from which enemies are born: one at each of its places, or in waves around the view.
class MapDynamicUnit : public MapDynamicObject {
 public:
  MapDynamicUnit() = default;
  MapDynamicUnit(const Ref<MapDynamicObjectGroup>& group, bool isEnable, int id, int configId,
                 int level, int unitGroupId, const std::vector<engine::Vec3>& posList, float scale,
                 float hpHeigth, float hpWidth, float bornStartTime, float bornEndTime,
                 float interval, const std::vector<float>& bornTimeList, int dropId,
                 int lockAttackGroupId, int powerProb, int powerNum, bool roguelike, int minNum,
                 int maxNum, int bornNum, bool bornInScreenEdge);

  bool isCreated() const;  // an enemy is born at each place
  // The characters that were born so far, in this order, and whether the manager has dealt with
  // their deaths.
  std::vector<Ref<ChaState>> chaStateList() const;
  std::vector<bool> isDeadList() const;
  std::vector<bool> isDestroyList() const;

  int configId = 0, level = 0;
  int unitGroupId = 0;
  std::vector<engine::Vec3> posList;  // places as seen from the nest; y is the heading
  std::vector<float> bornTimeList;    // seconds until the birth at each place
  int lockAttackGroupId = 0;
  int dropId = 0;
  float unitScale = 1;
  float hpHeigth = 2.2f, hpWidth = 1;
  int powerProb = 100, powerNum = 1;
  float timeElapsed = 0;
  static constexpr int mostInWave = 500;  // more would take the client longer than a frame
  bool roguelike = false;                 // enemies come in waves
  // Seconds of the level between which waves come.
  float bornStartTime = 0, bornEndTime = std::numeric_limits<float>::max();
  int minNum = 0, maxNum = 0;  // fewest and most living enemies
  float interval = 0;          // seconds between two waves
  int bornNum = 1;             // number of enemies in a wave
  bool bornInScreenEdge = false;
  static constexpr engine::Limit limits[] = {{"unitScale", 0}, {"interval", 0}};
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(MapDynamicUnit, (MapDynamicObject),
                       (configId, level, unitGroupId, posList, bornTimeList, lockAttackGroupId,
                        dropId, unitScale, hpHeigth, hpWidth, powerProb, powerNum, timeElapsed,
                        roguelike, bornStartTime, bornEndTime, minNum, maxNum, interval, bornNum,
                        bornInScreenEdge),
                       (), ())
  static constexpr std::string_view notStored[] = {"timeElapsed"};

  struct Birth {
    ChaLife who;  // the enemy that was born; none when it has gone, or couldn't be made
    bool hasFallen = false;
    bool isSettled = false;  // the manager has dealt with the enemy's end
    // Index of the birth's place; -1 for waves, and for enemies that the rules bring.
    int place = -1;
  };
  std::vector<Birth> births;
};

class MapDynamicScriptObj : public engine::Record {
 public:
  std::vector<std::string> GetDependces() const;  // paths of the models in the level

  Ref<LevelInfo> levelInfo = New<LevelInfo>();
  std::vector<Ref<MapDynamicObjectGroup>> group;
  std::vector<Ref<MapDynamicView>> view;
  std::vector<Ref<MapDynamicObstacle>> obstacle;
  std::vector<Ref<MapDynamicCollider>> collider;
  std::vector<Ref<MapDynamicUnit>> units;
  BOOST_DESCRIBE_CLASS(MapDynamicScriptObj, (engine::Record),
                       (levelInfo, group, view, obstacle, collider, units), (), ())
};

}  // namespace client::Vorn::ShootingGame
