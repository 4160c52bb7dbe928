/*
 * Answers small questions about the records of a level: whether tasks need recording, whether a
 * unit's characters are all there, and which view paths a script object uses.
 */
#include "client/shooter/core/map_records.h"

#include <algorithm>

#include "client/shooter/core/cha_state.h"
#include "engine/scene/navigation.h"
#include "engine/scene/scene_object.h"

namespace client::Vorn::ShootingGame {

LUA_EXPOSE(EMapDynamicObjType);
LUA_EXPOSE(EMapColliderState);

bool LevelInfo::CheckNeedRecord() const {
  LUA_METHOD(CheckNeedRecord);
  return std::ranges::any_of(taskConfigList, &ShootTaskConfig::needRecord);
}
bool LevelInfo::CheckNeedRecordByTaskId(int taskid) const {
  LUA_METHOD(CheckNeedRecordByTaskId, taskid);
  return std::ranges::any_of(taskConfigList, [&](const ShootTaskConfig& task) {
    return task.id == taskid && task.needRecord;
  });
}

bool MapDynamicUnit::isCreated() const {
  LUA_GET(isCreated);
  // One character for each position: 2 of 3 isn't created yet, and a unit without positions or
  // characters counts as created.
  return chaStateList.size() == posList.size();
}

std::vector<std::string> MapDynamicScriptObj::GetDependces() const {
  LUA_METHOD(GetDependces);
  std::vector<std::string> paths;
  for (const Ref<MapDynamicView>& one : view) {
    // Paths keep their order and duplicates; views with an empty one are left out.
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
