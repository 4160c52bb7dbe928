#pragma once
#include "client/core/module_manager.h"

namespace client {

// Shows the effects of attacks and of the world. There are none yet.
class EffectMngr : public ModuleManager<EffectMngr> {
 public:
  // Drops the idle effects of all pools.
  void CloseAllUnusedEffects();

  // How detailed the effects are, how many an emitter may show at once, and the seconds between two
  // of the same kind in the world, -1 for none.
  int CurEffectLevel() const;
  int GetEffectAnimCountByEffectLv() const;
  float CurWorldEffectFreq() const;
  // Pins the last two.
  void LockEffectLv(int count, float freq);
  void CancelLockEffectLv();
  BOOST_DESCRIBE_CLASS(EffectMngr, (ModuleManager<EffectMngr>), (), (), ())

 private:
  int effectLevel_ = 0;
  int effectCount_ = 10, lockedCount_ = -1;  // -1 while not pinned
  float worldFrequency_ = -1, lockedFrequency_ = -1;
};

}  // namespace client
