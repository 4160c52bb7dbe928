/*
 * Works out whom a bullet hits, what the hit does and whether the bullet ends. CalculateHit
 * chooses by the damage type: the collider types build an area and strike the enemies in it from
 * near to far, while the others deal with a single target. Both ways meet in OnHit, which shows
 * the effects, pushes the enemy and deals the damage. The bullet's life is shared by all of this:
 * each dealt damage takes one, and at 0 no more is dealt. The last position and the wall come from
 * the flight step, so that must run before.
 */
#include <map>

#include "client/shell/sdk/sdk_manager.h"
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/characters/damage_manager.h"
#include "client/shooter/characters/line_of_fire.h"
#include "client/shooter/characters/sides.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Random;
using engine::Vec3;

namespace {

constexpr float once = 9999999;  // seconds until the same character is hit again: never

float Yaw(Vec3 way) { return toEuler(engine::lookRotation(way)).y; }
Vec3 Body(const ChaState& character) {
  return character.GetBindPointTRS(BulletManager::BindPointNameBody)->position();
}
void Vibrate(const BulletObj& bullet) {
  if (bullet.bulletInfo->vibrate) SDKManager::Instance()->VibrateOnce(100, 0.25f);
}
// How far a spreading bullet reaches in the end. `Spread` is how far it reaches by now.
float FullSpread(const BulletObj& bullet) {
  float own = bullet.bulletInfo->virtualLifeDistance;
  // A distance of 0 or less in the settings means that the shape's own length counts.
  return own > 0 ? own : bullet.shape.Length();
}
float Spread(const BulletObj& bullet) {
  // At a speed of 10 and a full spread of 8 it reaches 3 after 0.3 seconds, and stays at 8 from
  // 0.8 seconds on.
  return std::min(bullet.bulletInfo->virtualMoveSpeed * bullet.timeElapsed, FullSpread(bullet));
}

// The area that a bullet hits in this frame: all that it has passed, as far as the next wall, or
// its shape at its place.
struct Area {
  // For a swept way this is the middle of the box; for a sector in straight flight it is the start
  // of the way.
  Vec3 pivot;
  float yaw;
  Shape shape;
};
Area AreaOf(const BulletObj& bullet, const ChaState& caster, Vec3 start, Vec3 pivot) {
  const Shape& shape = bullet.shape;
  float yaw = Yaw(bullet.direction);
  // Straight flight covers the whole way since the last frame, since a fast bullet could otherwise
  // pass an enemy between two frames.
  if (bullet.bulletInfo->bulletMoveType == EBulletMoveType::FixedDirection) {
    float ahead = distance(start, pivot) + shape.Length();
    // Cuts the area off at the wall, so that enemies behind it are not reached.
    if (bullet.wall) ahead = std::min(ahead, distance(start, bullet.wall->point));
    if (shape.shapeType == EShape::Sector) return {start, yaw, Shape(ahead, shape.degree)};
    // A round bullet also reaches back behind its start by its radius; other shapes begin at the
    // start itself.
    float behind = shape.shapeType == EShape::Circular ? shape.radius : 0;
    float width = behind > 0 ? 2 * behind : shape.size.x;
    // The middle lies between the two ends. With 3 ahead and 0.5 behind, the box is 3.5 long and
    // its middle is 1.25 ahead of the start, so it covers -0.5 to 3.
    return {start + bullet.direction * ((ahead - behind) / 2), yaw,
            Shape(Vec3{width, 0, ahead + behind})};
  }
  if (shape.shapeType == EShape::Box) {
    auto look = bullet.effectBullet;
    // The place of a box is its back edge, so the middle is moved forward by half its length.
    pivot += (look ? look->effectLogicTRS->forward() : caster.Forward()) * (shape.size.z / 2);
  }
  return {pivot, yaw, shape};
}

// The enemies in a bullet's area, those nearest to its start first.
std::multimap<float, Ref<ChaState>> FoesReached(const BulletObj& bullet,
                                                const Ref<ChaState>& caster, Vec3 start, Vec3 place,
                                                const Area& area) {
  auto characters = CharacterManager::Instance();
  bool isOurs = caster->characterInfo.camp == ECamp::Our;
  // A multimap keeps enemies at equal distances; a map would drop all but one of them.
  std::multimap<float, Ref<ChaState>> reached;
  for (const auto& other : isOurs ? characters->enemysChars : characters->ourChars) {
    // The cooldown leaves out those whom this bullet has hit lately, so an area that stays for
    // many frames does not hit them in each one.
    if (!IsFoe(caster, other) || other->IsCannotBeSelected() || bullet.InDamageCD(other->chaId))
      continue;
    Ref<engine::Transform> body = other->transform;
    if (!body) continue;
    Vec3 own = body->position();
    float radius = other->characterInfo.bodyRadius;
    // A spreading bullet has not come to this enemy yet. Later frames try again with a wider
    // spread.
    if (bullet.bulletInfo->virtualMoveSpeed > 0 && distance(own, place) > Spread(bullet)) continue;
    // The order goes by the near edge of the body: an enemy at 5 with a radius of 1 counts as 4
    // and comes before one at 4.5 with a radius of 0.3.
    if (Utils::CircleHitOther(own, radius, area.pivot, area.yaw, area.shape))
      reached.emplace(distance(own, start) - radius, other);
  }
  return reached;
}

// Lets a bullet hit the enemies in its area. True when it has hit anybody; a bullet that has dealt
// all its damage hits nobody any more.
bool HitFoes(BulletManager& bullets, const Ref<BulletObj>& bullet, const Ref<ChaState>& caster,
             const std::multimap<float, Ref<ChaState>>& foes) {
  const BulletInfo& info = *bullet->bulletInfo;
  bool hasHit = false;
  for (const auto& [apart, foe] : foes) {
    // OnHit lowers the life through DoDamage, so this has to be checked anew before each enemy.
    if (bullet->life <= 0) break;
    bullets.OnHit(caster, foe, bullet);
    hasHit = true;
    // Only trailing bullets use up penetrations; other kinds go on through the list. With 2
    // penetrations the first enemy leaves 1 and the bullet goes on, and the second leaves 0 and
    // ends it.
    if (info.virtualGunType != EVirtualGunType::Trailing || --bullet->penetrationTimes > 0)
      continue;
    // Straight flight may have carried the bullet into or past the body, so it is put back before
    // it ends.
    if (info.bulletMoveType == EBulletMoveType::FixedDirection)
      bullets.CorrectBulletPosition(bullet, foe);
    bullet->Destroy(true);
    break;
  }
  return hasHit;
}

// Decides whether a bullet ends now, whether or not it has hit somebody.
void EndAfterHits(BulletObj& bullet) {
  const BulletInfo& info = *bullet.bulletInfo;
  switch (info.virtualGunType) {
    case EVirtualGunType::FrontRange:
      // Without a spreading speed the whole range is struck in one frame. With one, the bullet
      // stays until the spread is complete.
      if (info.virtualMoveSpeed <= 0 || Spread(bullet) >= FullSpread(bullet)) bullet.Destroy(false);
      break;
    case EVirtualGunType::RayPenetrate:
    case EVirtualGunType::PowerStorage:
    case EVirtualGunType::MeleeMultistageAttack: bullet.Destroy(false); break;
    case EVirtualGunType::Parabola: bullet.Destroy(true); break;
    // Other bullets fly on to the end of their way, even when nothing of them is seen.
    default: {
      // A bullet with a range and a speed is ended by UpdateBulletPosition when it has flown its
      // distance, so it is left alone here. The rest end when their life is used up or their
      // effect's time is over; an effect time of 0 sets no limit.
      bool hasEnd = info.bulletLifeDistance > 0 && info.bulletSpeed > 0;
      float seen = bullet.effectBullet ? bullet.effectBullet->LifeTime() : 0;
      bool isOver = bullet.life <= 0 || (seen > 0 && bullet.timeElapsed > seen);
      if (!hasEnd && isOver) bullet.Destroy(true);
    }
  }
}

// A bullet bounces off as many walls as its attacker's strength allows; the next wall ends it.
void HitWall(const Ref<BulletObj>& bullet, const Ref<ChaState>& caster) {
  // Call this only with a wall set, since it is read without a check. The values are copied out of
  // it.
  const auto [point, normal, tag] = *bullet->wall;
  Ref<LTransform> flying = bullet->effectBullet ? bullet->effectBullet->effectLogicTRS : none;
  // Read before the bounce turns the bullet, so that the effect below faces by the way it came in.
  Quat facing = flying ? flying->rotation() : AimOf(*caster);
  // With a strength of 2 the bullet bounces off two walls and ends at the third.
  if (bullet->ejectionWallTimes < caster->property()->trailingEjectionWall) {
    ++bullet->ejectionWallTimes;
    // The range begins again after each bounce.
    bullet->movedDistance = 0;
    // Turning the reversed direction half a circle about the normal mirrors it: (1, 0, -1) at a
    // wall with the normal (0, 0, 1) becomes (1, 0, 1).
    bullet->direction = engine::angleAxis(180, normal) * -bullet->direction;
    // Both positions move to the wall, so that the next sweep does not begin on the way before the
    // bounce.
    bullet->lastPosition = point;
    if (flying) {
      flying->position(point);
      flying->forward(bullet->direction);
    }
    if (bullet->effectSmoke) bullet->effectSmoke->effectLogicTRS->position(point);
  } else {
    bullet->Destroy(true);
  }
  if (bullet->bulletInfo->effectOnHitInfo->IsNotNull()) {
    ShootEffectManager::Instance()->CreateEffect(bullet->bulletInfo->effectOnHitInfo, point,
                                                 inverse(facing), false, 0);
  }
  ShootAudioManager::Instance()->PlayBulletHitBoxCollider(tag);
}

void Land(const Ref<BulletObj>& bullet, Vec3 place) {
  Ref<BulletInfo> info = bullet->bulletInfo;
  if (info->effectOnMoveComplete->IsNotNull()) {
    ShootEffectManager::Instance()->CreateEffect(info->effectOnMoveComplete, place, Quat::identity,
                                                 false, 0);
  }
  ShootAudioManager::Instance()->PlaySound(info->audioOnMoveComplete, none, true);
  bullet->Destroy(false);
}

}  // namespace

void BulletManager::CalculateHit(const Ref<BulletObj>& bulletObj, float deltaTime) {
  LUA_METHOD(CalculateHit, bulletObj, deltaTime);
  Ref<ChaState> caster = bulletObj->caster, target = bulletObj->target;
  switch (bulletObj->bulletDamageCalculateType) {
    case EBulletDamageCalculateType::Collider:
    case EBulletDamageCalculateType::MoveCompleteCollider:
      return CalculateBulletHitCollider(bulletObj, deltaTime);
    case EBulletDamageCalculateType::Delay:
      // Waits for the delay, then strikes once. The bullet ends in either case, also when its
      // target is no longer an enemy.
      if (bulletObj->timeElapsed < bulletObj->bulletInfo->damageDelayTime) return;
      if (IsFoe(caster, target)) {
        OnHit(caster, target, bulletObj);
        Vibrate(*bulletObj);
      }
      return bulletObj->Destroy(false);
    case EBulletDamageCalculateType::MoveComplete: {
      // Without its effect the bullet has no place to measure from.
      if (!caster || !bulletObj->effectBullet) return bulletObj->Destroy(true);
      Vec3 place = bulletObj->effectBullet->effectLogicTRS->position();
      // A bullet without a target flies straight on, and goes for the first enemy whom it meets.
      if (!IsFoe(caster, target)) {
        auto met = Around(FoesOf(caster), place, bulletObj->shape.Length());
        if (met.empty()) {
          // With nobody near, the bullet may still run out of time or meet a wall, so both are
          // handled before it flies on.
          EndAfterHits(*bulletObj);
          if (bulletObj->wall) HitWall(bulletObj, caster);
          return;
        }
        // Kept in the bullet, so that later frames go on with the same enemy if it is still too
        // far for the check below.
        bulletObj->target = target = met.front();
      }
      float apart = distance(place, Body(*target));
      // Within reach of the search is not yet a hit; the bullet must come as near to the body
      // point as the body's radius.
      if (apart > target->characterInfo.bodyRadius) return;
      OnHit(caster, target, bulletObj);
      Vibrate(*bulletObj);
      return bulletObj->Destroy(true);
    }
    case EBulletDamageCalculateType::IntervalTime: return;
  }
}

void BulletManager::CalculateBulletHitCollider(const Ref<BulletObj>& bulletObj, float deltaTime) {
  LUA_METHOD(CalculateBulletHitCollider, bulletObj, deltaTime);
  Ref<ChaState> caster = bulletObj->caster;
  if (!caster) return bulletObj->Destroy(true);
  Ref<BulletInfo> info = bulletObj->bulletInfo;
  Ref<LTransform> flying = bulletObj->effectBullet ? bulletObj->effectBullet->effectLogicTRS : none;
  if (bulletObj->bulletDamageCalculateType == EBulletDamageCalculateType::MoveCompleteCollider) {
    // Without an effect the place is the goal itself, so the distance is 0 and the bullet lands at
    // once.
    Vec3 place = flying ? flying->position() : bulletObj->moveTargetPoint;
    if (distance(place, bulletObj->moveTargetPoint) > 0.1f) return;
    // The method goes on after this: the enemies around the landing place are struck below in the
    // same call.
    Land(bulletObj, place);
  }
  Vec3 pivot = flying ? flying->position() : PlaceOf(caster);
  bool sweeps = flying && info->bulletMoveType == EBulletMoveType::FixedDirection;
  // Straight flight is tested from where the last step began; other bullets just where they are
  // now.
  Vec3 start = sweeps ? bulletObj->lastPosition : pivot;
  Area area = AreaOf(*bulletObj, *caster, start, pivot);
  bool hasHit =
      HitFoes(*this, bulletObj, caster, FoesReached(*bulletObj, caster, start, pivot, area));
  EndAfterHits(*bulletObj);
  // Once per call, however many enemies were hit.
  if (hasHit) Vibrate(*bulletObj);
  // A hit on an enemy goes before the wall, so the bullet does not bounce or end there in the same
  // call.
  if (!hasHit && bulletObj->wall) HitWall(bulletObj, caster);
}

void BulletManager::OnHit(const Ref<ChaState>& attacker, const Ref<ChaState>& defender,
                          const Ref<BulletObj>& bulletObj) {
  LUA_METHOD(OnHit, attacker, defender, bulletObj);
  if (!defender) return;
  auto effects = ShootEffectManager::Instance();
  Ref<BulletInfo> info = bulletObj->bulletInfo;
  Ref<WeaponObj> weapon = bulletObj->weapon;
  Ref<LTransform> flying = bulletObj->effectBullet ? bulletObj->effectBullet->effectLogicTRS : none;
  float yaw = toEuler(flying ? flying->rotation() : AimOf(*attacker)).y;
  // Turns the effect against the flight: a yaw of 200 becomes 380 and then 20.
  Quat facing = engine::angleAxis(std::fmod(yaw + 180, 360.0f), Vec3::up);
  // The side of the body that faces the bullet. Without a direction this is the middle of the
  // body.
  Vec3 skin = PlaceOf(defender) - bulletObj->direction * defender->characterInfo.bodyRadius;

  // An effect at this bind point is placed by hand on the skin, at the bullet's height or at 1
  // without one, and then tied to the enemy so that it moves along. Other bind points are left to
  // CreateEffect.
  if (info->effectOnHitInfo->IsNotNull() &&
      info->effectOnHitInfo->bindPointName == BindPointNameHit) {
    Vec3 place{skin.x, flying ? flying->position().y : 1, skin.z};
    auto effect =
        effects->CreateEffect(info->effectOnHitInfo, place, facing, false, defender->chaId);
    if (effect) effect->effectLogicTRS->SetParent(defender->transform, true);
  } else if (info->effectOnHitInfo->IsNotNull()) {
    effects->CreateEffect(info->effectOnHitInfo, defender, facing, false);
  }
  if (defender->characterInfo.hitEffect > 0) {
    effects->CreateEffect(defender->characterInfo.hitEffect, defender, facing, false);
  }

  const RepelInfo& repel = *info->repelInfo;
  bool isShotgun = weapon && Is(weapon->WeaponInfo()->gunType, EGunType::Shotgun);
  // A probability of 0 cannot pass, as the random number is not below 0.
  if (defender->characterInfo.canattackRepel && repel.repelMinDistance > 0 &&
      repel.repelProbability > Random::range(0, 100)) {
    // The larger value serves as the upper end, so a maximum below the minimum gives the minimum.
    float way = Random::range(repel.repelMinDistance,
                              std::max(repel.repelMinDistance, repel.repelMaxDistance));
    // The bonus counts in parts of 10000, so 2500 makes the push 1.25 times as long. A negative
    // bonus counts as 0 and does not shorten it.
    if (isShotgun) way *= 1 + std::max(bulletObj->propWhileCast->shotgunRepelPer, 0.0f) / 10000;
    Vec3 push = bulletObj->direction;
    if (push == Vec3()) {  // the bullet was fired at its target, and has no direction
      push = normalized(OnGround(PlaceOf(defender) - PlaceOf(attacker)));
    }
    defender->AddForceMove(New<MovePreorder>(push * way, repel.repelDuration));
  }

  DoDamage(attacker, defender, weapon, bulletObj);
  // A cooldown of 0 or less in the settings means a single hit per enemy, while a positive one
  // lets the bullet strike the same enemy again later.
  bulletObj->AddDamageCD(defender->chaId, info->damageCD > 0 ? info->damageCD : once);
  if (info->rangDamageRadius <= 0) return;
  ShootAudioManager::Instance()->PlaySound(info->audioAfterHitRangeDamage, none, true);
  // The direct hit has taken one life already, so a bullet that began with 1 has nothing left for
  // those around.
  if (bulletObj->life < 1) return;
  for (const auto& other : CharacterManager::Instance()->SearchTargetByPos(
           Shape(info->rangDamageRadius), skin, 0, defender->characterInfo.camp, defender->chaId,
           false)) {
    // Each call takes another life. A bullet that began with 3 hurts the defender and two more;
    // for the rest DoDamage returns at once.
    DoDamage(attacker, other, weapon, bulletObj);
  }
}

void BulletManager::DoDamage(const Ref<ChaState>& attacker, const Ref<ChaState>& defender,
                             const Ref<WeaponObj>& weaponObj, const Ref<BulletObj>& bulletObj) {
  LUA_METHOD(DoDamage, attacker, defender, weaponObj, bulletObj);
  // No life is spent when there is no weapon, since the weapon supplies the damage.
  if (bulletObj->life <= 0 || !weaponObj) return;
  --bulletObj->life;
  Ref<WeaponInfo> weapon = weaponObj->WeaponInfo();
  // The properties come from the bullet and not from the attacker, and they go into the damage as
  // well as the choice of buff.
  Ref<PropertyInfo> own = bulletObj->propWhileCast;
  auto gun = static_cast<EGunType>(weapon->gunType);
  float share = bulletObj->damgePer;
  if (gun == EGunType::Flamethrower && defender->characterInfo.isZerg == 1) {
    share *= 1 + own->flamethrowerDamageToZergPer / 10000;
  }
  // The multiplier counts in parts of 10000: a share of 1 with 15000 deals 1.5 times the damage.
  auto hit = DamageManager::Instance()->DoDamage(attacker, own, defender, weapon->fixedDamage,
                                                 share * bulletObj->damageMultiply / 10000,
                                                 EDamageType::Attack, false);
  hit->weaponId = weapon->id;

  int buffId = bulletObj->bulletInfo->buffIdOnHit;
  bool isFullLaser = gun == EGunType::LaserGun &&
                     bulletObj->powerStorageTime >= bulletObj->bulletInfo->powerStorageMaxTime;
  // An id below 1 means no buff. The bullet's own buff goes first, then that of a fully charged
  // laser, then that of the shotgun, so one hit gives at most one of them.
  if (buffId < 1 && isFullLaser) buffId = own->laserGunPowerStorageMaxAddBuffId;
  if (buffId < 1 && gun == EGunType::Shotgun) buffId = own->shotgunDamageAddBuffId;
  if (buffId >= 1) GiveBuff(defender, buffId, attacker);
}

}  // namespace client::Vorn::ShootingGame
