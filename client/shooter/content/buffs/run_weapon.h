#pragma once
#include <map>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/buffs/run_buff.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/show/effect_entity.h"

namespace client::Vorn::ShootingGame {

// A weapon that fights by itself for the rest of a run. It reads its numbers anew when a buff that
// scales weapons changes. The rules may set the numbers instead, by the names of the public fields.
class RunWeapon : public RunBuff {
 public:
  void DoUpdate() override;
  bool CheckNeedUpdateBuff();
  BOOST_DESCRIBE_CLASS(RunWeapon, (RunBuff), (), (), ())

 protected:
  enum Scale : int { Pause = 302001, Duration = 302201, Reach = 302601, Speed = 302701 };

  virtual void Fight(float deltaTime) = 0;

  // The factor by which a buff of the hero scales this weapon: below 1 for pauses, above 1 for the
  // rest, and 1 without such a buff. From then on the weapon watches that buff.
  float Factor(Scale scale);
  // Shows an effect that the weapon closes itself, at the latest when it ends. What flies points
  // ahead.
  Ref<EffectEntity> Keep(int effectId, engine::Vec3 place,
                         engine::Vec3 ahead = engine::Vec3::forward);
  void Close(const Ref<EffectEntity>& effect);
  engine::Vec3 Centre() const {
    LUA_METHOD(Centre);
    return PlaceOf(caster);
  }
  engine::Vec3 CameraForward() const;  // direction of the camera along the ground

 private:
  std::map<int, int> watched_;  // levels of the scaling buffs, by their id
  float last_ = 0;
};

// A weapon of a run that deals hits itself.
class StrikingWeapon : public RunWeapon {
 public:
  int _fixedDamage = 0, _damagePer = 0;
  float _damageCD = 0;  // seconds until the same enemy is hit again
  BOOST_DESCRIBE_CLASS(StrikingWeapon, (RunWeapon), (_fixedDamage, _damagePer, _damageCD), (), ())

 protected:
  Strike Blow() const;
  void HitUnspared(const std::vector<Ref<ChaState>>& enemies);

  HitPause hit_;
};

// A weapon of a run that fires several shots, then waits.
class BurstWeapon : public StrikingWeapon {
 public:
  void ReloadBuff() override;  // the next burst begins at once

  float _cd = 0, _interval = 0;  // seconds between bursts, and between shots
  int _num = 0;                  // number of shots in a burst
  int step = 0;                  // 1 during a burst, else 0
  BOOST_DESCRIBE_CLASS(BurstWeapon, (StrikingWeapon), (_cd, _interval, _num, step), (), ())

 protected:
  virtual void Fire(int number) = 0;
  virtual void Fly(float deltaTime) {
    LUA_METHOD(Fly, deltaTime);
  }  // moves the shots, even between bursts
  virtual bool IsQuiet() const {
    LUA_METHOD(IsQuiet);
    return true;
  }  // whether the burst may end

 private:
  void Fight(float deltaTime) override;

  float wait_ = 0, time_ = 0;
};

}  // namespace client::Vorn::ShootingGame
