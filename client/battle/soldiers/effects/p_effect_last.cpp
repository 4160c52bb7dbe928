#include "client/battle/soldiers/effects/p_effect_last.h"

namespace client::Parallal {

PEffectLast::PEffectLast(const Ref<EffectDataPtr>& dataptr)
    : PEffectShow(dataptr, BulletType::lastingEffect) {
  LUA_CONSTRUCTOR(PEffectLast, dataptr);
}

// Answers false, since a lasting effect stays on its shooter, whomever he fights meanwhile.
bool PEffectLast::FacesTarget() const {
  LUA_METHOD(FacesTarget);
  return false;
}

bool PEffectLast::IsArriveEndTime() const {
  LUA_METHOD(IsArriveEndTime);
  return false;
}
bool PEffectLast::IsCanRetrieve() const {
  LUA_METHOD(IsCanRetrieve);
  return waitToDead_;
}

}  // namespace client::Parallal
