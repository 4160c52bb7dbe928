#pragma once
#include "client/shooter/bullets/bullet_info.h"
#include "client/shooter/characters/cha_life.h"
#include "client/shooter/show/shoot_audio_source_obj.h"

namespace client::Vorn::ShootingGame {

class EffectEntity;
class PropertyInfo;

// An attack under way: it fires its volleys cycle by cycle, charges, and goes from stage to stage.
class BulletLauncher : public Object {
 public:
  BulletLauncher() = default;
  BulletLauncher(int gunType, const Ref<BulletInfo>& bulletInfo, const Ref<ChaState>& caster);

  Ref<BulletInfo> bulletInfo() const;  // values of the attack's present stage
  bool IsMultistage() const;
  int CurrMultistageIndex() const;
  bool IsInMultistageEnd() const;
  bool IsMultistageCanPinchOff() const;
  bool IsInPowerStorage() const;
  void UpdateMultistageIndex();  // the player wants the attack's next stage
  void CheckNextMultistage();
  bool CanRemove() const;

  int gunType = 0;
  ChaLife caster;
  Ref<PropertyInfo> propWhileCast;
  Ref<EffectEntity> effectOnAnimStart, effectOnAnimStart2, effectOnFireAndDissipate,
      effectOnPowerStorage;
  float powerStorageCurrTime = 0;
  Ref<ShootAudioSourceObj> audioOnAnimStartLoop, audioOnPowerStorageLoop;
  // Time of the attack, which runs faster for a quick attacker.
  float timeElapsed = 0, lastTimeElapsed = 0;
  bool fireOneTimes = false;
  bool isDestroy = false;                           // the attack ends as soon as it may
  Ref<BulletInfo> _bulletInfo = New<BulletInfo>();  // values of the whole attack, with all stages
  int _currMultistageIndex = 0;
  bool _nextMultistage = false;  // the player wants the next stage
  BOOST_DESCRIBE_CLASS(BulletLauncher, (Object),
                       (gunType, caster, propWhileCast, effectOnAnimStart, effectOnAnimStart2,
                        effectOnFireAndDissipate, effectOnPowerStorage, powerStorageCurrTime,
                        audioOnAnimStartLoop, audioOnPowerStorageLoop, timeElapsed, lastTimeElapsed,
                        fireOneTimes, isDestroy, _bulletInfo, _currMultistageIndex,
                        _nextMultistage),
                       (), ())

  bool isOver = false;  // the manager has removed the attack
  float late = 0;       // seconds by which the present stage has begun too late
};

}  // namespace client::Vorn::ShootingGame
