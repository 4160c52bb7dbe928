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

  Ref<BulletInfo> bulletInfo() const;  // that of the present stage
  bool IsMultistage() const;
  int CurrMultistageIndex() const;
  bool IsInMultistageEnd() const;
  bool IsMultistageCanPinchOff() const;
  bool IsInPowerStorage() const;
  void UpdateMultistageIndex();  // the player wants the next stage
  void CheckNextMultistage();
  bool CanRemove() const;

  int gunType = 0;
  ChaLife caster;
  Ref<PropertyInfo> propWhileCast;
  Ref<EffectEntity> effectOnAnimStart, effectOnAnimStart2, effectOnFireAndDissipate,
      effectOnPowerStorage;
  float powerStorageCurrTime = 0;
  Ref<ShootAudioSourceObj> audioOnAnimStartLoop, audioOnPowerStorageLoop;
  float timeElapsed = 0, lastTimeElapsed = 0;  // by the attacker's speed
  bool fireOneTimes = false;
  bool isDestroy = false;                           // it ends as soon as it may
  Ref<BulletInfo> _bulletInfo = New<BulletInfo>();  // with all stages
  int _currMultistageIndex = 0;
  bool _nextMultistage = false;  // it is wanted
  BOOST_DESCRIBE_CLASS(BulletLauncher, (Object),
                       (gunType, caster, propWhileCast, effectOnAnimStart, effectOnAnimStart2,
                        effectOnFireAndDissipate, effectOnPowerStorage, powerStorageCurrTime,
                        audioOnAnimStartLoop, audioOnPowerStorageLoop, timeElapsed, lastTimeElapsed,
                        fireOneTimes, isDestroy, _bulletInfo, _currMultistageIndex,
                        _nextMultistage),
                       (), ())

  bool isOver = false;  // the manager has removed it
  float late = 0;       // by which the present stage has begun too late
};

}  // namespace client::Vorn::ShootingGame
