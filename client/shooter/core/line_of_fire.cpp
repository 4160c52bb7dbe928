#include "client/shooter/core/line_of_fire.h"

#include <cmath>

#include "client/shooter/core/bullet_manager.h"
#include "client/shooter/core/cha_state.h"
#include "client/shooter/core/shoot_game_manager.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

Vec3 OnGround(Vec3 way) { return {way.x, 0, way.z}; }
float Heading(Vec3 way) { return std::atan2(way.x, way.z) * engine::radiansToDegrees; }

}  // namespace

Vec3 MuzzleTowards(const ChaState& one, const std::string& bindPoint, const ChaState& other) {
  Vec3 own = one.transform->position(), way = other.transform->position() - own;
  Vec3 arm = one.GetBindPointTRS(bindPoint)->position() - own;
  return own + engine::angleAxis(Heading(way) - Heading(one.Forward()), Vec3::up) * arm;
}

bool IsLineOfFireWalled(const ChaState& one, const ChaState& other) {
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  Ref<WeaponObj> weapon = one.GetCurrWeaponObj(false);
  if (!map || !weapon || weapon->WeaponInfo()->ballistic.empty()) return false;
  Ref<BulletInfo> bullet =
      BulletManager::Instance()->GetBulletInfoById(weapon->WeaponInfo()->ballistic.front());
  if (!bullet) return false;
  auto isWalled = [&](Vec3 from, Vec3 way, float distance) {
    Vec3 wall;
    return distance > 0 && map->CheckBoxColliderByRay(from, way, distance, wall);
  };
  Vec3 own = one.transform->position(), way = OnGround(other.transform->position() - own);
  Vec3 muzzle = MuzzleTowards(one, bullet->effectBulletInfo->bindPointName, other);
  Vec3 arm = OnGround(muzzle - own);
  return isWalled(own, arm, length(arm)) ||
         (bullet->bulletMoveType == EBulletMoveType::FixedDirection &&
          isWalled(muzzle, way, length(way) - dot(arm, normalized(way))));
}

}  // namespace client::Vorn::ShootingGame
