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

bool IsLineOfFireWalled(const ChaState& one, const ChaState& other) {
  Ref<MapInfo> map = ShootGameManager::Instance()->mapInfo;
  Ref<WeaponObj> weapon = one.GetCurrWeaponObj(false);
  if (!map || !weapon || weapon->WeaponInfo()->ballistic.empty()) return false;
  Ref<BulletInfo> bullet =
      BulletManager::Instance()->GetBulletInfoById(weapon->WeaponInfo()->ballistic.front());
  if (!bullet || bullet->bulletMoveType != EBulletMoveType::FixedDirection) return false;

  Vec3 own = one.transform->position(), way = OnGround(other.transform->position() - own);
  Vec3 arm = one.GetBindPointTRS(bullet->effectBulletInfo->bindPointName)->position() - own;
  arm = engine::angleAxis(Heading(way) - Heading(one.Forward()), Vec3::up) * arm;  // once it aims
  float flight = length(way) - dot(arm, normalized(way));
  Vec3 wall, reach = OnGround(arm);
  return map->CheckBoxColliderByRay(own, reach, length(reach), wall) ||
         (flight > 0 && map->CheckBoxColliderByRay(own + arm, way, flight, wall));
}

}  // namespace client::Vorn::ShootingGame
