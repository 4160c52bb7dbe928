/*
 * Moves bullets by their kind of flight, keeps their smoke with them and clears up their effects
 * at the end. Each move leaves behind the place it began at and, for straight flight, the wall it
 * has met; the hit test reads both, so the move has to come first. The distance flown is summed
 * here too and ends bullets of limited range. Smoke that has begun to fade is marked, so that
 * removing the bullet does not fade it twice.
 */
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/sides.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/show/effect_entity.h"

namespace client::Vorn::ShootingGame {

using engine::Vec3;

namespace {

// The wall that a bullet's tip reaches on the next stretch of its way, if there is one.
std::optional<BulletObj::Wall> WallAhead(const BulletObj& bullet, Vec3 start, float way) {
  BulletObj::Wall wall;
  // The ray is longer than the step by the bullet's length: a step of 0.5 and a length of 0.3 look
  // 0.8 ahead.
  bool isMet = ShootGameManager::Instance()->mapInfo->CheckBoxColliderByRay(
      start, bullet.direction, way + bullet.shape.Length(), wall.point, wall.normal, wall.tag);
  return isMet ? std::optional(wall) : std::nullopt;
}
void FadeOut(const Ref<EffectEntity>& trail) { trail->FadeTo(trail->LifeTime(), 0, true); }

}  // namespace

void BulletManager::UpdateBulletSmoke(const Ref<BulletObj>& bulletObj) {
  LUA_METHOD(UpdateBulletSmoke, bulletObj);
  float end = bulletObj->bulletInfo->smokeDestroyTime;
  // An end time of 0 or less means no fading by time. The flag keeps later frames from starting
  // the fade again.
  if (end <= 0 || bulletObj->timeElapsed <= end || !bulletObj->effectSmoke ||
      bulletObj->smokeIsFading)
    return;
  bulletObj->smokeIsFading = true;
  FadeOut(bulletObj->effectSmoke);
}

void BulletManager::UpdateBulletPosition(const Ref<BulletObj>& bulletObj, float deltaTime) {
  LUA_METHOD(UpdateBulletPosition, bulletObj, deltaTime);
  Ref<BulletInfo> info = bulletObj->bulletInfo;
  // The check for a speed of 0 also protects the division in the parabola case.
  if (!bulletObj->effectBullet || bulletObj->isDestroy || info->bulletSpeed == 0 ||
      info->bulletMoveType == EBulletMoveType::None)
    return;
  Ref<LTransform> flying = bulletObj->effectBullet->effectLogicTRS;
  Vec3 place = flying->position();
  float step = info->bulletSpeed * deltaTime;
  // Cuts the last step to the range that is left: with a range of 10 and 9.8 flown, a step of 0.5
  // becomes 0.2.
  if (info->bulletLifeDistance > 0)
    step = std::min(step, info->bulletLifeDistance - bulletObj->movedDistance);
  // Must be stored before the move, since the hit test sweeps from here to the new place.
  bulletObj->lastPosition = place;
  switch (info->bulletMoveType) {
    case EBulletMoveType::None: break;
    case EBulletMoveType::Track: {
      Ref<ChaState> target = bulletObj->target;
      if (IsFoe(bulletObj->caster, target)) {
        Vec3 way = target->GetBindPointTRS(BindPointNameBody)->position() - place;
        flying->position(place + clampLength(way, step));  // the bullet never flies past its target
        flying->forward(normalized(way));
        break;
      }
      // The case below moves along this direction, so it has to take over the present heading
      // first.
      bulletObj->direction = flying->forward();  // without a target the bullet flies straight on
      [[fallthrough]];
    }
    case EBulletMoveType::FixedDirection: {
      float way = step;
      // Set anew each step, also to nothing, so that a wall from an earlier step is not hit again.
      bulletObj->wall = WallAhead(*bulletObj, place, step);
      if (bulletObj->wall) {
        // Stops the bullet with its tip just inside the wall. With the wall 1.0 away and a length
        // of 0.5 it may go 0.55, which puts the tip at 1.05. The clamp keeps a bullet that is
        // already too near from moving backwards.
        float room = distance(place, bulletObj->wall->point) - bulletObj->shape.Length() * 0.9f;
        way = std::clamp(room, 0.0f, step);
      }
      flying->position(place + bulletObj->direction * way);
      break;
    }
    case EBulletMoveType::Parabola: {
      // The flag also marks that the path was started; DOPath then moves the bullet, and later
      // frames must not start it again.
      if (std::exchange(flying->looksAhead, true)) break;  // the bullet has begun its curve already
      Vec3 end = bulletObj->moveTargetPoint, top = (place + end) / 2 + Vec3{0, 3, 0};
      // The time comes from the straight distance, not from the longer curve: 20 at a speed of 10
      // takes 2 seconds.
      flying->DOPath(Utils::Bezier2Path(place, top, end, 10),
                     distance(place, end) / info->bulletSpeed, {});
      break;
    }
  }
  bulletObj->effectBullet->timeElapsed = 0;  // a bullet is seen for as long as it flies
  if (bulletObj->effectSmoke) {
    bulletObj->effectSmoke->effectLogicTRS->position(flying->position());
    bulletObj->effectSmoke->timeElapsed = 0;
  }
  // Counts the whole step even where a wall or a near target has cut the move short.
  bulletObj->movedDistance += step;
  if (info->bulletLifeDistance > 0 && bulletObj->movedDistance >= info->bulletLifeDistance)
    bulletObj->Destroy(true);
}

// Puts a bullet back out of the character that it has hit.
void BulletManager::CorrectBulletPosition(const Ref<BulletObj>& bulletObj,
                                          const Ref<ChaState>& defender) {
  LUA_METHOD(CorrectBulletPosition, bulletObj, defender);
  Ref<ChaState> caster = bulletObj->caster;
  if (!bulletObj->effectBullet || !caster) return;
  const Shape& shape = bulletObj->bulletInfo->shape;
  if (shape.shapeType == EShape::Sector) return;
  float reach = shape.Length();
  Ref<LTransform> flying = bulletObj->effectBullet->effectLogicTRS;
  Vec3 muzzle =
      caster->GetBindPointTRS(bulletObj->bulletInfo->effectBulletInfo->bindPointName)->position();
  // Stepping back by the full reach would put the bullet behind the muzzle when the enemy stands
  // this close, so the muzzle itself is used.
  bool isAtMuzzle = distance(OnGround(muzzle), PlaceOf(defender)) < reach;
  flying->position(isAtMuzzle ? muzzle : flying->position() - flying->forward() * reach);
}

void BulletManager::RemoveBulletObj(const Ref<BulletObj>& bulletObj, bool effectRetrieve) {
  LUA_METHOD(RemoveBulletObj, bulletObj, effectRetrieve);
  // Holds the bullet for the rest of the method. The parameter may refer to the list's own entry,
  // which the removal takes away.
  Ref<BulletObj> bullet = bulletObj;
  bulletObjs->remove(bullet);
  // Effects of the bullet that end by themselves may stay until then.
  auto goes = [&](const Ref<EffectEntity>& look) {
    return look && (effectRetrieve || look->LifeTime() <= 0);
  };
  if (goes(bullet->effectBullet)) bullet->effectBullet->unUse = true;
  // Smoke is faded instead of dropped at once, unless UpdateBulletSmoke has started that already.
  if (goes(bullet->effectSmoke) && !bullet->smokeIsFading) FadeOut(bullet->effectSmoke);
}

}  // namespace client::Vorn::ShootingGame
