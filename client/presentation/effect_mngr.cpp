/*
 * Holds the detail settings of effects, of which the count and the frequency can be pinned: the
 * getters answer the pinned value unless it is -1, and the ordinary one otherwise.
 */
#include "client/presentation/effect_mngr.h"

#include "client/core/manager_bodies.h"

namespace client {

void EffectMngr::CloseAllUnusedEffects() { LUA_METHOD(CloseAllUnusedEffects); }

int EffectMngr::CurEffectLevel() const {
  LUA_GET(CurEffectLevel);
  return effectLevel_;
}
int EffectMngr::GetEffectAnimCountByEffectLv() const {
  LUA_METHOD(GetEffectAnimCountByEffectLv);
  // Count and frequency are tested apart, so LockEffectLv(5, -1) pins the count at 5 and leaves
  // the frequency unpinned.
  return lockedCount_ == -1 ? effectCount_ : lockedCount_;
}
float EffectMngr::CurWorldEffectFreq() const {
  LUA_GET(CurWorldEffectFreq);
  return lockedFrequency_ == -1 ? worldFrequency_ : lockedFrequency_;
}
void EffectMngr::LockEffectLv(int count, float freq) {
  LUA_METHOD(LockEffectLv, count, freq);
  lockedCount_ = count;
  lockedFrequency_ = freq;
}
void EffectMngr::CancelLockEffectLv() {
  LUA_METHOD(CancelLockEffectLv);
  lockedCount_ = -1;
  lockedFrequency_ = -1;
}

}  // namespace client

template class client::ManagerBase<client::EffectMngr>;
template class client::ModuleManager<client::EffectMngr>;
