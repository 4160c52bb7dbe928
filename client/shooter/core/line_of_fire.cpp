/*
 * Asks the level's map whether walls block sight or shots between characters. Sight is one ray
 * between two places; a line of fire is up to two, from the place out to the muzzle and on from
 * there. Without a map nothing is blocked, nor is a line of fire without a weapon or a known
 * bullet.
 */
#include "client/shooter/core/line_of_fire.h"

#include <cmath>

#include "client/shooter/core/bullet_manager.h"
#include "client/shooter/core/cha_state.h"
#include "client/shooter/core/shoot_ai_manager.h"
#include "client/shooter/core/shoot_game_manager.h"
#include "client/shooter/core/utils.h"
#include "engine/scene/navigation.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

bool MeetsWall(Vec3 from, Vec3 way, float distance) {
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  Vec3 wall;
  return map && distance > 0 && map->CheckBoxColliderByRay(from, way, distance, wall);
}

}  // namespace

engine::Quat AimOf(const ChaState& one) { return engine::lookRotation(one.Forward()); }

bool IsWalledFrom(Vec3 place, const ChaState& other) {
  Vec3 way = other.transform->position() - place;
  // Ends at the near side of the body: 5 apart with a radius of 0.5 tests 4.5, and a distance of
  // zero or less meets no wall.
  return MeetsWall(place, way, length(way) - other.characterInfo.bodyRadius);
}

bool IsKeptFrom(ChaState& one, const ChaState& other) {
  Vec3 own = one.transform->position();
  if (!IsWalledFrom(own, other)) return false;
  auto type = static_cast<EAIType>(one.AIType());
  bool walks = one.AIEnabled && type != EAIType::TowerCommon && type != EAIType::TeammateUAV1 &&
               type != EAIType::TeammateUAV2;
  // Towers, the two UAV types and whoever has no AI enabled are kept off by the wall alone; others
  // only when no way leads round it.
  return !walks || !engine::Navigation::connects(own, other.transform->position());
}

Vec3 MuzzleTowards(const ChaState& one, const std::string& bindPoint, Vec3 way) {
  Vec3 arm = one.GetBindPointTRS(bindPoint)->position() - one.transform->position();
  return Turned(arm, Heading(way) - Heading(one.Forward()));
}

bool IsLineOfFireWalled(const ChaState& one, const ChaState& other) {
  return IsLineOfFireWalled(one, other, one.transform->position());
}
bool IsLineOfFireWalled(const ChaState& one, const ChaState& other, Vec3 from) {
  Ref<WeaponObj> weapon = one.GetCurrWeaponObj(false);
  if (!weapon || weapon->WeaponInfo()->ballistic.empty()) return false;
  Ref<BulletInfo> bullet =
      BulletManager::Instance()->GetBulletInfoById(weapon->WeaponInfo()->ballistic.front());
  if (!bullet) return false;
  Vec3 way = OnGround(other.transform->position() - from);
  Vec3 muzzle = from + MuzzleTowards(one, bullet->effectBulletInfo->bindPointName, way);
  Vec3 arm = OnGround(muzzle - from);
  // What is left beyond the muzzle: 10 apart, 1 ahead and a radius of 0.5 leave 8.5.
  float flight = length(way) - dot(arm, normalized(way)) - other.characterInfo.bodyRadius;
  // An enemy nearer than the muzzle shortens the first ray, so a wall behind it doesn't count.
  return MeetsWall(from, arm, std::min(length(arm), length(way))) ||
         (bullet->bulletMoveType == EBulletMoveType::FixedDirection &&
          MeetsWall(muzzle, way, flight));
}

}  // namespace client::Vorn::ShootingGame
