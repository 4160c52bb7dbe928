/*
 * Tracks whether the main player is entering, inside or leaving each trigger area of the level.
 * DoAwake takes the areas from the map and has to run first, since the other methods go through
 * that list. DoUpdate then tests the player's body circle against each area that is on and
 * advances its state by one step. Areas can also be switched by id, looked up, or added while the
 * level runs.
 */
#include "client/shooter/layout/dynamic_collider_manager.h"

#include "client/core/scene_singleton_bodies.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/layout/dynamic_group_manager.h"
#include "client/shooter/layout/dynamic_objects.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"

namespace client::Vorn::ShootingGame {
namespace {

// Enter and Exit last one update each. A player who is outside, inside, inside, outside, outside
// gives None, Enter, Stay, Exit, None.
EMapColliderState Next(EMapColliderState state, bool isInside) {
  using State = EMapColliderState;
  bool wasInside = state == State::Enter || state == State::Stay;
  if (isInside) return wasInside ? State::Stay : State::Enter;
  return wasInside ? State::Exit : State::None;
}

}  // namespace

void DynamicColliderManager::DoAwake() {
  LUA_METHOD(DoAwake);
  dynamicColliders = ShootGameManager::Instance()->mapInfo->colliderList;
}

void DynamicColliderManager::DoUpdate() {
  LUA_METHOD(DoUpdate);
  Ref<ChaState> player = ShootGameManager::Instance()->MainPlayer();
  // Without a player on the scene the states stay as they were.
  if (!player || !player->transform) return;
  engine::Vec3 place = PlaceOf(player);
  for (const auto& collider : *dynamicColliders) {
    // Remembers the highest id for CreateNewCollider, counting areas that are off too: after 3, 7
    // and 5 the next new one gets 8.
    _colliderId = std::max(_colliderId, collider->id);
    if (!collider->IsOn()) {  // nobody enters or leaves an area that is off
      // Switching an area off under the player gives no Exit, and switching it on again gives a
      // fresh Enter.
      collider->colliderState = EMapColliderState::None;
      continue;
    }
    // Of the area's rotation only the turn about the y axis is used; a tilt has no effect on the
    // test.
    bool isInside =
        Utils::CircleHitOther(place, player->characterInfo.bodyRadius, collider->position,
                              toEuler(collider->rotation).y, collider->mapShape);
    collider->colliderState = Next(collider->colliderState, isInside);
  }
}

void DynamicColliderManager::SetColliderEnable(int id, bool enable) {
  LUA_METHOD(SetColliderEnable, id, enable);
  SwitchById(dynamicColliders, id, &MapDynamicObject::isEnable, enable);
}
void DynamicColliderManager::SetColliderActive(int id, bool active) {
  LUA_METHOD(SetColliderActive, id, active);
  SwitchById(dynamicColliders, id, &MapDynamicObject::isActivie, active);
}

Ref<MapDynamicCollider> DynamicColliderManager::GetColliderById(int id) const {
  LUA_METHOD(GetColliderById, id);
  for (const auto& collider : *dynamicColliders) {
    // An area that is off counts as not found, so callers must be ready for none.
    if (collider->id == id && collider->IsOn()) return collider;
  }
  return none;
}

Ref<MapDynamicCollider> DynamicColliderManager::CreateNewCollider(bool isEnable,
                                                                  engine::Vec3 position,
                                                                  engine::Quat rotation,
                                                                  engine::Vec3 scale, Shape shape) {
  LUA_METHOD(CreateNewCollider, isEnable, position, rotation, scale, shape);
  // The place, rotation and scale go to a new group made for this one area; the collider itself
  // receives only the group, its flag, id and shape.
  auto group = DynamicGroupManager::Instance()->CreateNewObjGroup(true, position, rotation, scale);
  auto collider = New<MapDynamicCollider>(group, isEnable, ++_colliderId, shape);
  dynamicColliders->push_back(collider);
  return collider;
}

}  // namespace client::Vorn::ShootingGame

// Emits the singleton's members for this type here, using the bodies included above.
template class client::SceneSingleton<client::Vorn::ShootingGame::DynamicColliderManager>;
