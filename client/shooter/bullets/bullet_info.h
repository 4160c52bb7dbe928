#pragma once
#include "client/shooter/characters/cha_records.h"
#include "client/shooter/layout/shape.h"
#include "client/shooter/show/effect_info.h"
#include "engine/assets/asset.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// Kinds of attacks. Each decides how its bullets move, hit and end.
BOOST_DEFINE_ENUM_CLASS(EVirtualGunType, Ray, Trailing, RayPenetrate, Lock, LockTrack, FrontRange,
                        Parabola, PowerStorage, MeleeMultistageAttack)
BOOST_DEFINE_ENUM_CLASS(EBulletMoveType, None, FixedDirection, Track, Parabola)
BOOST_DEFINE_ENUM_CLASS(EBulletDamageCalculateType, Collider, Delay, MoveComplete, IntervalTime,
                        MoveCompleteCollider)
BOOST_DEFINE_ENUM_CLASS(EBulletScaleType, None, Ray, FullScreen)
BOOST_DEFINE_ENUM_CLASS(EBulletDamageType, Ray, Collider)

// One kind of attack, as its designers wrote it. Times are in seconds, angles in degrees.
class BulletInfo : public Object {
 public:
  void Init();  // makes the other values fit the kind of attack
  // Whether all stages take time. An attack with one that doesn't would never end.
  bool HasCycles() const;
  std::string slip() const;
  float PowerStorageMaxDamage(const Ref<ChaState>& chaState) const;
  float PowerStorageMaxWidth(const Ref<ChaState>& chaState) const;
  // All effects and sounds that the attack may show or play, in any stage.
  std::vector<Ref<EffectInfo>> Looks() const;
  std::vector<std::string> Sounds() const;

  bool foldout = false, mul_stagefoldout = false;
  EBulletMoveType bulletMoveType{};
  EBulletDamageCalculateType bulletDamageCalculateType{};
  std::string name;
  int id = 0;
  float totalTime = 0;              // seconds of one cycle of the attack
  std::vector<float> fireTimeList;  // moments of the cycle at which bullets are fired
  EVirtualGunType virtualGunType{};
  int life = 1;              // how many hits one bullet can deal
  int penetrationTimes = 0;  // how many characters a trailing bullet hits
  int cameraShakeIdOnFire = 0;
  bool vibrate = false;
  bool scaleZOnCreate = false, scaleZOnUpdate = false;
  EBulletScaleType scaleType{};
  float damageDelayTime = 0;
  Shape shape;
  float bulletSpeed = 0;
  float bulletLifeDistance = 0;
  float rangDamageRadius = 0;  // enemies so near to the one that was hit are hurt, too
  int buffIdOnHit = 0;
  Ref<RepelInfo> repelInfo = New<RepelInfo>();
  // How the attacker lunges forward.
  float moveDistance = 0, moveStartTime = 0, moveTimeDuration = 0;
  // Time in which a press leads to the next stage.
  float nextStageStartTime = 0, nextStageEndTime = 0;
  float recoverAnimDuration = 0;
  std::vector<float> offsetList;  // directions of the bullets of one volley
  float powerStorageMaxTime = 0;  // how long the attack can charge; 0: not at all
  float powerStorageMaxLength = 0, powerStorageMaxWidth = 0, powerStorageMaxDamage = 0;
  std::vector<Ref<BulletInfo>> multistageInfos;
  Ref<EffectInfo> effectOnAnimStart = New<EffectInfo>(), effectOnAnimStart2 = New<EffectInfo>(),
                  effectOnFireInfo = New<EffectInfo>(), effectOnMoveComplete = New<EffectInfo>(),
                  effectBulletInfo = New<EffectInfo>(),
                  effectBulletRifleReplaceInfo = New<EffectInfo>(),
                  effectOnHitInfo = New<EffectInfo>(), effectSmokeInfo = New<EffectInfo>();
  float smokeDestroyTime = 0;
  Ref<EffectInfo> effectOnFireAndDissipate = New<EffectInfo>(),
                  effectOnPowerStorage = New<EffectInfo>();
  float virtualMoveSpeed = 0, virtualLifeDistance = 0;  // how a bullet's reach grows, and how far
  float damageCD = 0;  // time until a bullet hits the same character again; 0: never
  std::string audioOnFire, audioOnAnimStart, audioOnAnimStartLoop, audioOnPowerStorageLoop,
      audioAfterHitRangeDamage, audioOnMoveComplete;
  static constexpr engine::Limit limits[] = {
      {"totalTime", 0}, {"bulletSpeed", 0}, {"damageDelayTime", 0}};
  DESCRIBE_LONG(BulletInfo, (Object),
                (foldout, mul_stagefoldout, bulletMoveType, bulletDamageCalculateType, name, id,
                 totalTime, fireTimeList, virtualGunType, life, penetrationTimes,
                 cameraShakeIdOnFire, vibrate, scaleZOnCreate, scaleZOnUpdate, scaleType,
                 damageDelayTime, shape, bulletSpeed, bulletLifeDistance, rangDamageRadius,
                 buffIdOnHit, repelInfo, moveDistance, moveStartTime, moveTimeDuration,
                 nextStageStartTime, nextStageEndTime, recoverAnimDuration, offsetList,
                 powerStorageMaxTime, powerStorageMaxLength, powerStorageMaxWidth,
                 powerStorageMaxDamage, multistageInfos),
                (effectOnAnimStart, effectOnAnimStart2, effectOnFireInfo, effectOnMoveComplete,
                 effectBulletInfo, effectBulletRifleReplaceInfo, effectOnHitInfo, effectSmokeInfo,
                 smokeDestroyTime, effectOnFireAndDissipate, effectOnPowerStorage, virtualMoveSpeed,
                 virtualLifeDistance, damageCD, audioOnFire, audioOnAnimStart, audioOnAnimStartLoop,
                 audioOnPowerStorageLoop, audioAfterHitRangeDamage, audioOnMoveComplete))
};

// The table of all kinds of attacks.
class BulletInfoScriptObj : public engine::Record {
 public:
  std::vector<std::string> GetDependces() const;  // paths of the effects that the attacks show
  std::string slip() const;

  std::vector<Ref<BulletInfo>> gunList;
  BOOST_DESCRIBE_CLASS(BulletInfoScriptObj, (engine::Record), (gunList), (), ())
};

}  // namespace client::Vorn::ShootingGame
