#pragma once
#include <map>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/content/buffs/run_buff.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/show/effect_entity.h"

namespace client::Vorn::ShootingGame {

// A weapon that fights by itself for the rest of a run. It loads its numbers anew when a buff that scales it
// changes. The rules may set them instead, by the names that stand here.
class RunWeapon : public RunBuff {
 public:
  void DoUpdate() override;
  bool CheckNeedUpdateBuff();
  BOOST_DESCRIBE_CLASS(RunWeapon, (RunBuff), (), (), ())

 protected:
  enum Scale : int { Pause = 302001, Duration = 302201, Reach = 302601, Speed = 302701 };

  virtual void Fight(float deltaTime) = 0;

  // 1 without such a buff; pauses become shorter, all else more. It is watched from then on.
  float Factor(Scale scale);
  // An effect that it closes itself, at the latest when it ends.
  Ref<EffectEntity> Keep(int effectId, engine::Vec3 place);
  void Close(const Ref<EffectEntity>& effect);
  engine::Vec3 Centre() const {
    LUA_METHOD(Centre);
    return PlaceOf(caster);
  }
  engine::Vec3 CameraForward() const;  // along the ground

 private:
  std::map<int, int> watched_;  // levels of what scales it, by id
  float last_ = 0;
};

// One that hits by itself.
class StrikingWeapon : public RunWeapon {
 public:
  int _fixedDamage = 0, _damagePer = 0;
  float _damageCD = 0;  // seconds for which it spares whom it has hit
  BOOST_DESCRIBE_CLASS(StrikingWeapon, (RunWeapon), (_fixedDamage, _damagePer, _damageCD), (), ())

 protected:
  Strike Blow() const;
  void HitUnspared(const std::vector<Ref<ChaState>>& enemies);

  HitPause hit_;
};

// One that fires several times, then waits.
class BurstWeapon : public StrikingWeapon {
 public:
  void ReloadBuff() override;  // and begins at once

  float _cd = 0, _interval = 0;  // seconds between bursts, and between shots
  int _num = 0;                  // shots
  int step = 0;                  // 1 while it fires
  BOOST_DESCRIBE_CLASS(BurstWeapon, (StrikingWeapon), (_cd, _interval, _num, step), (), ())

 protected:
  virtual void Fire(int number) = 0;
  virtual void Fly(float deltaTime) {
    LUA_METHOD(Fly, deltaTime);
  }  // what has been fired, also while it waits
  virtual bool IsQuiet() const {
    LUA_METHOD(IsQuiet);
    return true;
  }  // the burst may end

 private:
  void Fight(float deltaTime) override;

  float wait_ = 0, time_ = 0;
};

}  // namespace client::Vorn::ShootingGame
