/*
 * Keeps a navigation obstacle for each of the level's obstacles that has been on, so that paths
 * lead around it. DoAwake takes the shared list from mapInfo and builds those that start on. Later
 * switches only mark an obstacle as dirty, and DoUpdate carries the change over to navigation.
 */
#include "client/shooter/layout/dynamic_obstacle_manager.h"

#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/layout/dynamic_unit_manager.h"
#include "client/shooter/level/shoot_game_manager.h"

namespace client::Vorn::ShootingGame {

using engine::NavigationObstacle;

void DynamicObstacleManager::DoAwake() {
  LUA_METHOD(DoAwake);
  dynamicObstacles = ShootGameManager::Instance()->mapInfo->obstacleList;
  Init();
}

void DynamicObstacleManager::Init() {
  LUA_METHOD(Init);
  for (const auto& obstacle : *dynamicObstacles) {
    // An obstacle that starts off gets its navigation part when it is first switched on. The
    // second test lets Init run again without building a part twice.
    if (obstacle->IsOn() && !obstacle->navMeshObstacle) CreateObstacle(obstacle);
  }
}

void DynamicObstacleManager::CreateObstacle(const Ref<MapDynamicObstacle>& obstacle) {
  LUA_METHOD(CreateObstacle, obstacle);
  Ref<engine::SceneObject> object =
      engine::createObject("Obstacle" + std::to_string(obstacle->id), this->object());
  // Height is dropped: an obstacle at (3, 5, 2) cuts the ground at (3, 0, 2).
  object->transform()->setPosition({obstacle->position.x, 0, obstacle->position.z});
  object->transform()->setRotation(normalized(obstacle->rotation));
  auto cut = object->add<NavigationObstacle>();
  const Shape& shape = obstacle->mapShape;
  if (shape.shapeType == EShape::Box) {
    cut->shape = NavigationObstacle::Shape::Box;
    cut->size = {shape.size.x, 1, shape.size.z};
  } else {
    // Every shape other than a box is cut as a cylinder, from its radius alone.
    cut->shape = NavigationObstacle::Shape::Cylinder;
    cut->radius = shape.radius;
  }
  obstacle->navMeshObstacle = cut;
}

void DynamicObstacleManager::UpdateObstacleEnable(const Ref<MapDynamicObstacle>& obstacle,
                                                  bool enable) {
  LUA_METHOD(UpdateObstacleEnable, obstacle, enable);
  // A part that exists is switched and kept for reuse; a missing one is built only when it is
  // needed.
  if (obstacle->navMeshObstacle) {
    obstacle->navMeshObstacle->setEnabled(enable);
  } else if (enable) {
    CreateObstacle(obstacle);
  }
}

void DynamicObstacleManager::SetObstacleEnable(int id, bool enable) {
  LUA_METHOD(SetObstacleEnable, id, enable);
  SwitchById(dynamicObstacles, id, &MapDynamicObject::isEnable, enable);
}
void DynamicObstacleManager::SetObstacleActive(int id, bool active) {
  LUA_METHOD(SetObstacleActive, id, active);
  SwitchById(dynamicObstacles, id, &MapDynamicObject::isActivie, active);
}

void DynamicObstacleManager::DoUpdate() {
  LUA_METHOD(DoUpdate);
  auto hasDeadUnit = [](int groupId) {
    auto group = DynamicGroupManager::Instance()->GetObjGroupById(groupId);
    // One beaten nest in the group is enough, even while others still fight.
    return group && std::ranges::any_of(group->objIdList, [](int id) {
             return KindOfId(id) == EMapDynamicObjType::Enemy &&
                    DynamicUnitManager::Instance()->IsUnitDead(id);
           });
  };
  for (const auto& obstacle : *dynamicObstacles) {
    // This comes before the dirty check, so that the obstacle opens in the same update. While the
    // nest counts as dead, switching the obstacle on again lasts only until the next update.
    if (obstacle->IsOn() && obstacle->deleteWithUnit && hasDeadUnit(obstacle->groupId)) {
      obstacle->isEnable = false;
      obstacle->isDirty = true;
    }
    if (obstacle->isDirty) UpdateObstacleEnable(obstacle, obstacle->IsOn());
    obstacle->isDirty = false;
    // Once an update has found the obstacle off, this stays true, even after it closes again.
    obstacle->wasOpen |= !obstacle->IsOn();
  }
}

}  // namespace client::Vorn::ShootingGame

template class client::SceneSingleton<client::Vorn::ShootingGame::DynamicObstacleManager>;
