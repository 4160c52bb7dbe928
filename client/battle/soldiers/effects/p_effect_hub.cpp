#include "client/battle/soldiers/effects/p_effect_hub.h"

namespace client::Parallal {

PHubData::PHubData(const Ref<HubDataPtr>& dataptr) : dataptr(dataptr) {
  LUA_CONSTRUCTOR(PHubData, dataptr);
  InitData();
}

void PHubData::InitData() {
  LUA_METHOD(InitData);
  dataptr->dataptr().effectScale = 1;
  dataptr->dataptr().isReDir = 0;
}

void PHubData::Destroy() {
  LUA_METHOD(Destroy);
  PObject::Destroy();
  dataptr = none;
}

PEffectHub::PEffectHub(const Ref<HubDataPtr>& dataptr) : PHubData(dataptr) {
  LUA_CONSTRUCTOR(PEffectHub, dataptr);
}

PCityEffectHub::PCityEffectHub(const Ref<HubDataPtr>& dataptr) : PEffectHub(dataptr) {
  LUA_CONSTRUCTOR(PCityEffectHub, dataptr);
}

}  // namespace client::Parallal
