/*
 * Tests with rays against the map's box colliders whether walls stop a shot. CanHit works out
 * where the muzzle would be and has MeetsWall test the stretches of the shot in turn, giving up at
 * the first wall. IsKeptFrom asks CanHit first and turns to the navigation only when the shot is
 * blocked.
 */
#include "client/shooter/characters/line_of_fire.h"

#include <cmath>

#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/shoot_ai_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

engine::Quat AimOf(const ChaState& one) { return engine::lookRotation(one.Forward()); }

bool MeetsWall(Vec3 from, Vec3 way, float reach) {
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  Vec3 wall;
  // Without a map, or with a reach of 0 or less, as when the muzzle is already within the other
  // one's body radius, nothing counts as a wall.
  return map && reach > 0 && map->CheckBoxColliderByRay(from, way, reach, wall);
}

bool CanHit(ChaState& one, const ChaState& other, Vec3 from) {
  Ref<WeaponObj> weapon = one.GetCurrWeaponObj(false);
  Ref<BulletInfo> bullet;
  if (weapon && !weapon->WeaponInfo()->ballistic.empty())
    bullet = BulletManager::Instance()->GetBulletInfoById(weapon->WeaponInfo()->ballistic.front());
  Vec3 goal = other.transform->position(), way = OnGround(goal - from), muzzle = from;
  if (bullet) {
    std::string& name = one.muzzleBindPointName;  // place of the muzzle on the weapon in hand
    // The name is a reference, so the bullet's bind point stays stored in the character for later
    // calls.
    if (name.empty()) name = bullet->effectBulletInfo->bindPointName;
    Vec3 arm = one.GetBindPointTRS(name)->position() - one.transform->position();
    // The muzzle counts where it would be if the character aimed at the other one.
    muzzle += Turned(arm, Heading(way) - Heading(one.Forward()));
  }
  Vec3 arm = OnGround(muzzle - from);
  if (MeetsWall(from, arm, std::min(length(arm), length(way)))) return false;
  float radius = other.characterInfo.bodyRadius;
  if (MeetsWall(muzzle, goal - muzzle, distance(goal, muzzle) - radius)) return false;
  bool fliesStraight = bullet && bullet->bulletMoveType == EBulletMoveType::FixedDirection;
  // With the target 10 away, the muzzle 1 ahead and a radius of 0.5, this tests 8.5.
  return !fliesStraight ||
         !MeetsWall(muzzle, way, length(way) - dot(arm, normalized(way)) - radius);
}

bool IsKeptFrom(ChaState& one, const ChaState& other) {
  Vec3 own = one.transform->position();
  if (CanHit(one, other, own)) return false;
  auto type = static_cast<EAIType>(one.AIType());
  // For towers, drones and characters whose AI is off, a blocked shot is enough.
  bool walks = one.AIEnabled && type != EAIType::TowerCommon && type != EAIType::TeammateUAV1 &&
               type != EAIType::TeammateUAV2;
  return !walks || !engine::Navigation::connects(own, other.transform->position());
}

}  // namespace client::Vorn::ShootingGame
