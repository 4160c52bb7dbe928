#include "client/battle/soldiers/effects/p_effect.h"

namespace client::Parallal {

PEffectBase::PEffectBase(const Ref<EffectDataPtr>& dataptr) : dataptr(dataptr) {
  LUA_CONSTRUCTOR(PEffectBase, dataptr);
}

void PEffectBase::Made() {
  LUA_METHOD(Made);
  InitData();
}

void PEffectBase::InitData() {
  LUA_METHOD(InitData);
  AffectData& data = Data();
  data.position = {};
  data.rotation = engine::Quat::identity;
  data.currTime = data.startTime = data.endTime = -1;
  data.flags = 0;
  data.hubIdx = -1;
}

void PEffectBase::Destroy() {
  LUA_METHOD(Destroy);
  PObject::Destroy();
  dataptr = none;
}

bool PEffectBase::isValid() const {
  LUA_GET(isValid);
  return dataptr && (Data().flags & 1);
}

}  // namespace client::Parallal
