/*
 * Switches the views, obstacles, trigger areas and enemy nests of a group together, by passing
 * each id in the group to the manager of its kind. DoAwake takes the group list from the level's
 * mapInfo, which must be there by then, and the list stays shared, so groups added here appear in
 * the layout too.
 */
#include "client/shooter/layout/dynamic_group_manager.h"

#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/layout/dynamic_collider_manager.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/layout/dynamic_obstacle_manager.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/layout/dynamic_view_manager.h"
#include "client/shooter/level/shoot_game_manager.h"

namespace client::Vorn::ShootingGame {

void DynamicGroupManager::DoAwake() {
  LUA_METHOD(DoAwake);
  dynamicGroups = ShootGameManager::Instance()->mapInfo->groupList;
  InitGroup();
}

void DynamicGroupManager::InitGroup() {
  LUA_METHOD(InitGroup);
  for (const auto& group : *dynamicGroups) {
    // Keeps the highest id, so that new groups get unused ones: after 3 and 7 the next is 8.
    _groupId = std::max(_groupId, group->id);
    // Only groups that start switched off are passed on; the objects of the others keep the
    // switches they came with.
    if (!group->isEnable) SetGroupEnable(group, false);
  }
}

void DynamicGroupManager::SetGroupEnable(const Ref<MapDynamicObjectGroup>& group, bool enable) {
  LUA_METHOD(SetGroupEnable, group, enable);
  group->isEnable = enable;
  // Walks a copy of the ids, so that the loop holds even if one of the calls below changes the
  // group's list.
  for (int id : std::vector(group->objIdList)) {
    switch (KindOfId(id)) {
      case EMapDynamicObjType::View:
        DynamicViewManager::Instance()->SetViewActive(id, enable);
        break;
      case EMapDynamicObjType::Obstacle:
        DynamicObstacleManager::Instance()->SetObstacleActive(id, enable);
        break;
      case EMapDynamicObjType::Collider:
        DynamicColliderManager::Instance()->SetColliderActive(id, enable);
        break;
      case EMapDynamicObjType::Enemy:
        DynamicUnitManager::Instance()->SetUnitActive(id, enable);
        break;
      // A group listed inside another is left as it is, so switching never goes deeper than one
      // level.
      case EMapDynamicObjType::Group: break;
    }
  }
}
void DynamicGroupManager::SetGroupEnable(int id, bool enable) {
  LUA_METHOD_N(2, SetGroupEnable, id, enable);
  for (const auto& group : *dynamicGroups) {
    if (group->id == id) SetGroupEnable(group, enable);
  }
}

Ref<MapDynamicObjectGroup> DynamicGroupManager::GetObjGroupById(int groupId) const {
  LUA_METHOD(GetObjGroupById, groupId);
  return FirstWithId(dynamicGroups, groupId);
}

engine::Vec3 DynamicGroupManager::GetWorldPosById(int id) const {
  LUA_METHOD(GetWorldPosById, id);
  auto group = GetObjGroupById(id);
  // An unknown id gives the origin, which callers can't tell from a group that stands there.
  return group ? group->position : engine::Vec3();
}

Ref<MapDynamicObjectGroup> DynamicGroupManager::CreateNewObjGroup(bool isEnable,
                                                                  engine::Vec3 position,
                                                                  engine::Quat rotation,
                                                                  engine::Vec3 scale) {
  LUA_METHOD(CreateNewObjGroup, isEnable, position, rotation, scale);
  auto group = New<MapDynamicObjectGroup>(++_groupId, isEnable, position, rotation, scale);
  dynamicGroups->push_back(group);
  return group;
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::DynamicGroupManager>;
