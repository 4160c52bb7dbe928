/*
 * Builds the records of a level's objects, and checks their settings for mistakes of the level's
 * designers. An object made for a group copies the group's place and switch, and enters its id on
 * the group's list, so the group has to exist first. Each slip method returns the first fault it
 * finds as text, or an empty string when it finds none. A nest keeps one list of births, from
 * which its lists of characters and deaths are made anew at each call.
 */
#include "client/shooter/layout/map_records.h"

#include <algorithm>

#include "client/core/lua/maker.h"
#include "client/shooter/characters/cha_state.h"
#include "engine/scene/navigation.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Vec3;

LUA_EXPOSE(EMapDynamicObjType);
LUA_EXPOSE(EMapColliderState);

LevelInfo::LevelInfo() { LUA_CONSTRUCTOR(LevelInfo); }
// The list of team places is taken over at whatever length it has, whereas a default LevelInfo
// starts with three places.
LevelInfo::LevelInfo(Vec3 bornPosition, const std::vector<Vec3>& teamBornPosition,
                     const std::vector<ShootTaskConfig>& taskList, float angle,
                     int protectUnitGroupId, const std::vector<Vec3>& autoBattleMovePos)
    : mapRotaAngle(angle),
      taskConfigList(taskList),
      bornPosition(bornPosition),
      teamBornPosition(teamBornPosition),
      protectUnitGroupId(protectUnitGroupId),
      autoBattleMovePos(autoBattleMovePos) {
  LUA_CONSTRUCTOR_N(2, LevelInfo, bornPosition, teamBornPosition, taskList, angle,
                    protectUnitGroupId, autoBattleMovePos);
}
bool LevelInfo::CheckNeedRecord() const {
  LUA_METHOD(CheckNeedRecord);
  return std::ranges::any_of(taskConfigList, &ShootTaskConfig::needRecord);
}
bool LevelInfo::CheckNeedRecordByTaskId(int taskid) const {
  LUA_METHOD(CheckNeedRecordByTaskId, taskid);
  // Both conditions must hold for the same task. If an id occurs twice, one task with needRecord
  // is enough.
  return std::ranges::any_of(taskConfigList, [&](const ShootTaskConfig& task) {
    return task.id == taskid && task.needRecord;
  });
}

// Objects that stand in a level

static std::string FaultOf(const Shape& shape) {
  // Length is the radius of a circle or sector and the depth of a box, so one test serves all
  // three.
  if (shape.Length() > 0) return "";
  return shape.shapeType == EShape::Box ? "its mapShape has no size" : "its mapShape has no radius";
}
std::string MapDynamicObstacle::slip() const {
  LUA_METHOD(slip);
  // Length only looks at a box's z, so the width needs a test of its own: a box of size (0, 1, 4)
  // has length 4, but covers nothing.
  const bool isFlat = mapShape.shapeType == EShape::Box && mapShape.size.x <= 0;
  return isFlat ? "its mapShape has no size" : FaultOf(mapShape);
}
std::string MapDynamicCollider::slip() const {
  LUA_METHOD(slip);
  // A sector of radius 3 and degree 0 has a length, but no area. The angle is tested first, so it
  // is the one named when both are missing.
  const bool isEmpty = mapShape.shapeType == EShape::Sector && mapShape.degree <= 0;
  return isEmpty ? "its mapShape has no degree" : FaultOf(mapShape);
}
// Why enemies never come.
std::string MapDynamicUnit::slip() const {
  LUA_METHOD(slip);
  if (configId == 0) return "nobody is born there, since it has no configId";
  // A nest without waves needs nothing but places, so its wave settings aren't looked at. From
  // here on the nest has waves, and its posList doesn't matter.
  if (!roguelike) return posList.empty() ? "nobody is born there, since its posList is empty" : "";
  if (bornEndTime < bornStartTime)
    return "no wave ever comes, since bornEndTime is before bornStartTime";
  if (bornNum < 1) return "no wave ever comes, since bornNum is below 1";
  // A bornNum of 500 passes and 501 doesn't. The text spells the number out, so it has to change
  // together with mostInWave.
  if (bornNum > mostInWave) return "no more than 500 come in a wave, though its bornNum is higher";
  if (minNum < 1 && maxNum < 1) return "no wave ever comes, since minNum and maxNum are below 1";
  // A maxNum of 0 or less isn't compared with minNum: 5 and 0 pass, while 5 and 3 are reported.
  return maxNum > 0 && minNum > maxNum
             ? "its minNum is above its maxNum, so waves never wait for their interval"
             : "";
}

MapDynamicObject::MapDynamicObject() { LUA_CONSTRUCTOR(MapDynamicObject); }
// The group must not be null. Its place is copied at this moment, so moving the group later
// doesn't move the object. With the group switched off, isActivie is false and IsOn fails even if
// isEnable is true.
MapDynamicObject::MapDynamicObject(const Ref<MapDynamicObjectGroup>& group, bool isEnable, int id)
    : id(id),
      groupId(group->id),
      position(group->position),
      rotation(group->rotation),
      scale(group->scale),
      isEnable(isEnable),
      isActivie(group->isEnable) {
  LUA_CONSTRUCTOR_N(2, MapDynamicObject, group, isEnable, id);
  // An id that the group already lists, as one from a stored level may be, isn't entered twice.
  if (!std::ranges::count(group->objIdList, id)) group->objIdList.push_back(id);
}
// Serves groups, which have no group above them: the id is also the groupId, and isActivie keeps
// its default of true, so a new group is on when isEnable says so.
MapDynamicObject::MapDynamicObject(int groupId, bool isEnable, Vec3 position, Quat rotation,
                                   Vec3 scale)
    : id(groupId),
      groupId(groupId),
      position(position),
      rotation(rotation),
      scale(scale),
      isEnable(isEnable) {
  LUA_CONSTRUCTOR_N(3, MapDynamicObject, groupId, isEnable, position, rotation, scale);
}

MapDynamicObjectGroup::MapDynamicObjectGroup() { LUA_CONSTRUCTOR(MapDynamicObjectGroup); }
MapDynamicObjectGroup::MapDynamicObjectGroup(int groupId, bool isEnable, Vec3 position,
                                             Quat rotation, Vec3 scale)
    : MapDynamicObject(groupId, isEnable, position, rotation, scale) {
  LUA_CONSTRUCTOR_N(2, MapDynamicObjectGroup, groupId, isEnable, position, rotation, scale);
}

MapDynamicView::MapDynamicView() { LUA_CONSTRUCTOR(MapDynamicView); }
// Rotation and scale are copied from the group whatever the flag says; the flag is merely kept for
// whoever places the model.
MapDynamicView::MapDynamicView(const Ref<MapDynamicObjectGroup>& group, bool isEnable, int id,
                               const std::string& path, bool notUpdateRotationAndRotation)
    : MapDynamicObject(group, isEnable, id),
      path(path),
      notUpdateRotationAndRotation(notUpdateRotationAndRotation) {
  LUA_CONSTRUCTOR_N(2, MapDynamicView, group, isEnable, id, path, notUpdateRotationAndRotation);
}

MapDynamicObstacle::MapDynamicObstacle() { LUA_CONSTRUCTOR(MapDynamicObstacle); }
MapDynamicObstacle::MapDynamicObstacle(const Ref<MapDynamicObjectGroup>& group, bool isEnable,
                                       int id, Shape shape, bool deleteWithUnit, bool bulletCanPass)
    : MapDynamicObject(group, isEnable, id),
      mapShape(shape),
      deleteWithUnit(deleteWithUnit),
      bulletCanPass(bulletCanPass) {
  LUA_CONSTRUCTOR_N(2, MapDynamicObstacle, group, isEnable, id, shape, deleteWithUnit,
                    bulletCanPass);
}

MapDynamicCollider::MapDynamicCollider() { LUA_CONSTRUCTOR(MapDynamicCollider); }
MapDynamicCollider::MapDynamicCollider(const Ref<MapDynamicObjectGroup>& group, bool isEnable,
                                       int id, Shape shape)
    : MapDynamicObject(group, isEnable, id), mapShape(shape) {
  LUA_CONSTRUCTOR_N(2, MapDynamicCollider, group, isEnable, id, shape);
}

// The scale given here becomes unitScale, the size of the enemies, while the nest's own scale
// comes from the group. A level below 1 is raised to 1, but only here: a nest made by the default
// constructor has level 0. Other numbers are taken as they are, and slip reports some of the bad
// ones.
MapDynamicUnit::MapDynamicUnit(const Ref<MapDynamicObjectGroup>& group, bool isEnable, int id,
                               int configId, int level, int unitGroupId,
                               const std::vector<Vec3>& posList, float scale, float hpHeigth,
                               float hpWidth, float bornStartTime, float bornEndTime,
                               float interval, const std::vector<float>& bornTimeList, int dropId,
                               int lockAttackGroupId, int powerProb, int powerNum, bool roguelike,
                               int minNum, int maxNum, int bornNum, bool bornInScreenEdge)
    : MapDynamicObject(group, isEnable, id),
      configId(configId),
      level(std::max(level, 1)),
      unitGroupId(unitGroupId),
      posList(posList),
      bornTimeList(bornTimeList),
      lockAttackGroupId(lockAttackGroupId),
      dropId(dropId),
      unitScale(scale),
      hpHeigth(hpHeigth),
      hpWidth(hpWidth),
      powerProb(powerProb),
      powerNum(powerNum),
      roguelike(roguelike),
      bornStartTime(bornStartTime),
      bornEndTime(bornEndTime),
      minNum(minNum),
      maxNum(maxNum),
      interval(interval),
      bornNum(bornNum),
      bornInScreenEdge(bornInScreenEdge) {}
LUA_MAKER(1, MapDynamicUnit);
// These types follow the constructor's parameters one by one, so a change there needs the same
// change here. Many neighbours are plain ints, such as dropId and lockAttackGroupId, and swapping
// two of them wouldn't fail to compile.
LUA_MAKER(2, MapDynamicUnit, Ref<MapDynamicObjectGroup>, bool, int, int, int, int,
          std::vector<Vec3>, float, float, float, float, float, float, std::vector<float>, int, int,
          int, int, bool, int, int, int, bool);

bool MapDynamicUnit::isCreated() const {
  LUA_GET(isCreated);
  // Waves never end, and enemies that the rules add take nobody's place.
  auto taken = std::ranges::count_if(births, [](const Birth& one) { return one.place >= 0; });
  // With three places and births at 0, 1 and -1, two are taken and the nest isn't done yet.
  // Without places it is done at once. A birth still counts after its enemy has gone.
  return !roguelike && taken >= std::ssize(posList);
}
std::vector<Ref<ChaState>> MapDynamicUnit::chaStateList() const {
  LUA_GET(chaStateList);
  std::vector<Ref<ChaState>> all;
  // An enemy that has gone leaves an empty entry, so that indexes keep matching those of
  // isDeadList.
  for (const Birth& one : births) all.push_back(one.who);
  return all;
}
std::vector<bool> MapDynamicUnit::isDeadList() const {
  LUA_GET(isDeadList);
  std::vector<bool> all;
  // Tells whether the death has been dealt with: an enemy that has merely fallen still counts as
  // false.
  for (const Birth& one : births) all.push_back(one.isSettled);
  return all;
}
std::vector<bool> MapDynamicUnit::isDestroyList() const { LUA_GET(isDestroyList, isDeadList()); }

std::vector<std::string> MapDynamicScriptObj::GetDependces() const {
  LUA_METHOD(GetDependces);
  std::vector<std::string> paths;
  for (const Ref<MapDynamicView>& one : view) {
    // Views without a model are left out. A path that several views use appears once for each of
    // them.
    if (!one->path.empty()) paths.push_back(one->path);
  }
  return paths;
}

LUA_EXPOSE(MapDynamicObjectGroup);
LUA_EXPOSE(MapDynamicView);
LUA_EXPOSE(MapDynamicObstacle);
LUA_EXPOSE(MapDynamicCollider);
REGISTER_TYPE(MapDynamicScriptObj);

}  // namespace client::Vorn::ShootingGame
