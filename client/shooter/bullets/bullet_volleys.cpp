/*
 * Turns one shot of a launcher into its bullets and works out their way, damage and size.
 * CreateBulletObj leads: it spends a single round for the whole volley, then for each angle shows
 * the fire, finds muzzle and direction, builds the effects and the bullet, and sends it off. The
 * helpers for damage and size read the weapon's count of shots and the launcher's charging time,
 * so they rely on the round being spent and the bullet being built before them.
 */
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/cha_state.h"
#include "client/shooter/characters/line_of_fire.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "client/shooter/show/shoot_camera_manager.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/math/random.h"

namespace client::Vorn::ShootingGame {

using engine::Quat;
using engine::Random;
using engine::Vec3;

namespace {

// Shares are counted in ten-thousandths: 2500 adds a quarter.
constexpr float whole = 10000;

// Whether the player stands so close to a wall that his bullet would begin inside it. A wall behind
// the target is in nobody's way.
bool StandsAtWall(const Ref<ChaState>& player, const Ref<ChaState>& target) {
  // A target 1 away with a body radius of 0.4 shortens the reach to 0.6.
  float arm = 1.5f;
  if (target) {
    float room = distance(PlaceOf(player), PlaceOf(target)) - target->characterInfo.bodyRadius;
    arm = std::min(arm, room);
  }
  return MeetsWall(PlaceOf(player), player->Forward(), arm);
}
// Tests the stretch from the character's place to the muzzle, so a barrel that pokes through a
// wall doesn't shoot on the far side.
bool IsBehindWall(const Ref<ChaState>& character, Vec3 muzzle) {
  Vec3 way = OnGround(muzzle - PlaceOf(character));
  return MeetsWall(PlaceOf(character), way, length(way));
}
// Shows and plays a shot at its attacker: fire, smoke, sound, a shaking camera.
void ShowFire(const Ref<BulletLauncher>& launcher, const Ref<ChaState>& caster,
              const BulletInfo& stage) {
  auto effects = ShootEffectManager::Instance();
  ShootAudioManager::Instance()->PlaySound(stage.audioOnFire, none, false);
  Quat ahead = AimOf(*caster);
  // Made once and then kept by the launcher, so later shots don't stack further loops on it.
  if (stage.effectOnFireAndDissipate->IsNotNull() && !launcher->effectOnFireAndDissipate) {
    auto effect = effects->CreateEffect(stage.effectOnFireAndDissipate, caster, ahead, false);
    if (effect) {
      effect->LifeTime(-1);
      effect->SetLoop(true);
    }
    launcher->effectOnFireAndDissipate = effect;
  }
  if (stage.effectOnFireInfo->IsNotNull()) {
    auto flash = effects->CreateEffect(stage.effectOnFireInfo, caster, ahead, false);
    // One that would last until somebody puts it out goes with the last shot.
    if (flash && stage.effectOnFireInfo->lifeTime < 0) {
      const float cycle = stage.totalTime + stage.recoverAnimDuration;
      // A cycle of 0.8 + 0.2 seconds at double attack speed gives 1 / 2 + 0.2 = 0.7 seconds.
      flash->LifeTime(cycle / caster->property()->AttackSpeedMultiply() + 0.2f);
      flash->timeElapsed = 0;
    }
  }
  if (stage.cameraShakeIdOnFire > 0)
    ShootCameraManager::Instance()->CameraShakeById(stage.cameraShakeIdOnFire);
}

}  // namespace

bool BulletManager::MainPlayerConsumeBullet(const Ref<ChaState>& chaState) const {
  LUA_METHOD(MainPlayerConsumeBullet, chaState);
  if (!chaState->IsMainPlayer()) return true;
  Ref<WeaponObj> weapon = chaState->GetCurrWeaponObj(false);
  // Without a weapon or with an empty magazine there is no shot at all, not even its flash.
  if (!weapon || weapon->NeedFillingBullets()) return false;
  weapon->ConsumeBullet();
  return true;
}

void BulletManager::CreateBulletObj(const Ref<BulletLauncher>& bulletLauncher,
                                    const std::vector<float>& offsetList) {
  LUA_METHOD(CreateBulletObj, bulletLauncher, offsetList);
  Ref<ChaState> caster = bulletLauncher->caster;
  bulletLauncher->fireOneTimes = true;  // fired even if another barrel has the last shot
  if (!caster || !MainPlayerConsumeBullet(caster)) return;
  auto effects = ShootEffectManager::Instance();
  for (float offset : offsetList) {
    // Read anew for each bullet, since the first step of the one before may already have hit.
    Ref<ChaState> target = caster->GetAttackTarget();
    Ref<BulletInfo> stage = bulletLauncher->bulletInfo();
    bool hitsLater = stage->bulletDamageCalculateType == EBulletDamageCalculateType::Delay;
    if (hitsLater && !caster->AICheckAttackTargetDistnace()) return;
    ShowFire(bulletLauncher, caster, *stage);
    bool fliesStraight = stage->bulletMoveType == EBulletMoveType::FixedDirection;
    // By now the shot has been seen and heard and its round spent; only the bullet, and the rest
    // of the volley, is left out.
    if (fliesStraight && caster->IsMainPlayer() && StandsAtWall(caster, target)) return;
    Vec3 direction, muzzle;
    GetFireDirection(bulletLauncher, offset, direction, muzzle);
    if (fliesStraight && IsBehindWall(caster, muzzle)) return;
    Quat facing = engine::lookRotation(direction);
    bool isReplaced =
        stage->effectBulletRifleReplaceInfo->IsNotNull() && RifleBulletReplace(caster);
    Ref<EffectInfo> look =
        isReplaced ? stage->effectBulletRifleReplaceInfo : stage->effectBulletInfo;
    Ref<EffectEntity> visual;
    // A flying bullet needs an effect for its place, even if nothing of it is seen.
    if (stage->bulletMoveType != EBulletMoveType::None) {
      visual = effects->CreateEffect(look, muzzle, facing, false, 0);
    } else if (!look->prefabPath.empty()) {  // the effect stays at the muzzle
      // The muzzle may have been drawn back from the bind point to a near target, so the effect is
      // shifted by the difference.
      Vec3 aside = muzzle - caster->GetBindPointTRS(look->bindPointName)->position();
      visual = effects->CreateEffect(look, caster, aside, facing, false);
      // While the effect shows, the shooter still turns to his target, or walks past it, so it
      // keeps pointing at the same place.
      if (visual && target) {
        // A target 0.3 away still gives a point 1 ahead, so the effect has a clear way to point.
        float reach = distance(OnGround(muzzle), OnGround(PlaceOf(target)));
        visual->effectLogicTRS->PointAt(muzzle + direction * std::max(reach, 1.0f));
      }
    }
    auto bullet = New<BulletObj>(bulletLauncher, visual);
    if (stage->effectSmokeInfo->IsNotNull()) {
      bullet->effectSmoke = effects->CreateEffect(stage->effectSmokeInfo, muzzle, facing, false, 0);
    }
    // Damage and size have to be set before Fly, which can already land a hit.
    CalculateBulletDamageMultiply(bulletLauncher, bullet);
    // Such a bullet keeps its target and leaves direction unset; the others keep a direction and
    // no target.
    bool goesForTarget =
        hitsLater || bullet->bulletDamageCalculateType == EBulletDamageCalculateType::MoveComplete;
    if (goesForTarget)
      bullet->target = target;
    else
      bullet->direction = direction;
    bullet->moveTargetPoint = target ? PlaceOf(target) : PlaceOf(caster) + caster->Forward() * 3;
    bullet->lastPosition = muzzle;
    bulletObjs->push_back(bullet);
    UpdateBulletScale(bullet);
    // The first step turns the bullet's effect to its way, and hits whoever stands at the muzzle.
    Fly(bullet, 0);
  }
}

std::vector<float> BulletManager::GetBulletScatteringOffsetList(
    const Ref<ChaState>& chaState, const Ref<BulletLauncher>& bulletLauncher) const {
  LUA_METHOD(GetBulletScatteringOffsetList, chaState, bulletLauncher);
  bool isRifle = Is(bulletLauncher->gunType, EGunType::Rifles);
  // The property overrides the configured angles, so a rifle then fires three bullets for one
  // round.
  if (isRifle && chaState->property()->rifleScattering) return {0, -30, 30};
  std::vector<float> own = bulletLauncher->bulletInfo()->offsetList;
  return own.empty() ? std::vector<float>{0} : own;
}

void BulletManager::GetFireDirection(const Ref<BulletLauncher>& bulletLauncher, float offsetY,
                                     Out<Vec3> fireDirection, Out<Vec3> firePosition) const {
  LUA_METHOD(GetFireDirection, bulletLauncher, offsetY, fireDirection, firePosition);
  Ref<ChaState> caster = bulletLauncher->caster, target = caster->GetAttackTarget();
  Ref<EffectInfo> look = bulletLauncher->bulletInfo()->effectBulletInfo;
  Vec3 own = PlaceOf(caster), direction;
  // With nothing to show, no bind point is needed, and the shot runs from the attacker's own place
  // to the target.
  if (target && look->prefabPath.empty()) {
    direction = PlaceOf(target) - own;
    *firePosition = own;
  } else {
    firePosition = caster->GetBindPointTRS(look->bindPointName)->position();
    // The barrel of a long weapon may reach past the target. Then the shot starts at the target,
    // and isn't aimed back at it.
    Vec3 barrel = OnGround(*firePosition - own);
    // Without a target, room equals the barrel's length, so the clamp below changes nothing.
    float room = target ? length(OnGround(PlaceOf(target) - own)) : length(barrel);
    float aims = caster->characterInfo.bulletDirToTarget;  // only farther targets are aimed at
    // With a barrel of 1.2 and aims of 2, a target at 5 is aimed at, but one at 1.5 is shot at
    // straight ahead. An aims of 0 means straight ahead at any distance.
    bool atTarget = target && aims > 0 && room > std::max(aims, length(barrel));
    direction = OnGround(atTarget ? PlaceOf(target) - *firePosition : caster->Forward());
    // Only the part along the ground is shortened, so the muzzle keeps its height. A barrel of 1.2
    // with a target at 0.8 starts the shot at 0.8.
    firePosition = *firePosition - barrel + clampLength(barrel, room);
  }
  Ref<WeaponObj> weapon = caster->GetCurrWeaponObj(false);
  int recoil = weapon ? weapon->WeaponInfo()->recoilForce : 0;
  // Lowering the draw by half centres it: with a recoil of 10, a draw of 2 swerves by -3 and one
  // of 8 by 3.
  float swerve = static_cast<float>(Random::range(0, recoil) - recoil / 2);
  fireDirection = Turned(normalized(direction), offsetY + swerve);
}

// How much damage a bullet deals

bool BulletManager::RifleBulletReplace(const Ref<ChaState>& attacker) const {
  LUA_METHOD(RifleBulletReplace, attacker);
  int every = attacker->property()->rifleBulletReplace;
  Ref<WeaponObj> weapon = attacker->GetCurrWeaponObj(false);
  // With every at 3, shots 3, 6 and 9 are replaced. The tests for above 0 come first, as they
  // prevent a division by zero and keep a count of 0 from matching.
  return attacker->IsMainPlayer() && every > 0 && weapon &&
         Is(weapon->WeaponInfo()->gunType, EGunType::Rifles) && weapon->launchCount > 0 &&
         weapon->launchCount % every == 0;
}

void BulletManager::CalculateBulletDamageMultiply(const Ref<BulletLauncher>& bulletLauncher,
                                                  const Ref<BulletObj>& bulletObj) const {
  LUA_METHOD(CalculateBulletDamageMultiply, bulletLauncher, bulletObj);
  Ref<ChaState> caster = bulletLauncher->caster;
  Ref<PropertyInfo> own = caster->property();
  float& factor = bulletObj->damageMultiply;
  switch (static_cast<EGunType>(bulletLauncher->gunType)) {
    case EGunType::Rifles:
      // The replacement is added before the share multiplies: 10000 + 5000, then 2000 for rifles,
      // gives 15000 * 1.2 = 18000.
      if (RifleBulletReplace(caster)) factor += own->rifleReplaceBulletDamagePer;
      factor *= 1 + own->rifleDamagePer / whole;
      break;
    case EGunType::Sniper: factor *= 1 + own->snipeDamagePer / whole; break;
    case EGunType::Shotgun: factor *= 1 + own->shotgunDamagePer / whole; break;
    case EGunType::Flamethrower: factor *= 1 + own->flamethrowerDamagePer / whole; break;
    case EGunType::LaserGun: {
      Ref<BulletInfo> stage = bulletObj->bulletInfo;
      if (bulletObj->powerStorageTime > 0 && stage->powerStorageMaxDamage > 0) {
        float share = engine::divide(bulletObj->powerStorageTime, stage->powerStorageMaxTime);
        // Runs from plain to full damage with the charge: half charged with a maximum of 3 gives
        // 0.5 * (30000 - 10000) + 10000 = 20000. It replaces the factor, so the laser's own share
        // has to follow.
        factor = share * (stage->PowerStorageMaxDamage(caster) * whole - whole) + whole;
      }
      factor *= 1 + own->laserGunDamagePer / whole;
      break;
    }
    default: break;
  }
}

void BulletManager::UpdateBulletScale(const Ref<BulletObj>& bulletObj) const {
  LUA_METHOD(UpdateBulletScale, bulletObj);
  Ref<BulletInfo> stage = bulletObj->bulletInfo;
  // Weapons that don't charge have no maximum time, which would also be the divisor below.
  if (!bulletObj->effectBullet || stage->powerStorageMaxTime <= 0) return;
  float share = bulletObj->powerStorageTime / stage->powerStorageMaxTime;
  // Charging never shrinks a bullet: a maximum length of 3 gives 1.5 at half charge, but 0.6 at a
  // fifth is raised to 1.
  float length = std::max(1.0f, stage->powerStorageMaxLength * share);
  float width = std::max(1.0f, share * stage->PowerStorageMaxWidth(bulletObj->caster));
  bulletObj->effectBullet->effectLogicTRS->localScale({width, 1, length});
  // What hits grows along with what is seen.
  bulletObj->shape.size.z *= length;
  bulletObj->shape.size.x *= width;
}

}  // namespace client::Vorn::ShootingGame
