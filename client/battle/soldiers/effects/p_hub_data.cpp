/*
 * Manages an emitter's hold on its data slot, which others may read at the same time.
 * UseNewDataBlock moves the emitter to a slot of its own before changes, so that the other readers
 * keep the old values.
 */
#include "client/battle/soldiers/effects/p_effect_hub.h"
#include "client/presentation/effects/effect_mngr.h"

namespace client::Parallal {

PHubData::PHubData(const Ref<HubDataPtr>& dataptr) : dataptr(dataptr) {
  LUA_CONSTRUCTOR(PHubData, dataptr);
  InitData();
}

void PHubData::InitData() {
  LUA_METHOD(InitData);
  dataptr->dataptr() = {};  // nothing of the slot's last owner
  dataptr->dataptr().effectScale = 1;
}

void PHubData::Destroy() {
  LUA_METHOD(Destroy);
  PObject::Destroy();
  // Unregistered while the slot is still known, so that it does not call a destroyed object.
  if (dataptr) dataptr->UnregHandle({this, &PHubData::OnIndexChange});
  dataptr = none;
}

void PHubData::OnIndexChange(const Ref<HubDataPtr>& newPtr) { LUA_METHOD(OnIndexChange, newPtr); }

void PHubData::SetDataPtr(const Ref<HubDataPtr>& newPtr) {
  LUA_METHOD(SetDataPtr, newPtr);
  dataptr = newPtr;
  newPtr->RegHandle({this, &PHubData::OnIndexChange});
  OnIndexChange(newPtr);
}

void PHubData::UseNewDataBlock() {
  LUA_METHOD(UseNewDataBlock);
  Ref<HubDataPtr> old = dataptr;
  if (!old || old->nRef <= 1) return;  // nobody else reads it
  Ref<EffectMngr> effects = EffectMngr::Instance();
  Ref<HubDataPtr> fresh = effects->SpawnHubDataPtr();
  // Without a fresh slot the emitter stays on the shared one.
  if (!fresh) return;
  fresh->dataptr() = old->dataptr();
  // The values are copied by now, so the old slot can be let go.
  old->UnregHandle({this, &PHubData::OnIndexChange});
  effects->Retrieve(old);
  SetDataPtr(fresh);
}

}  // namespace client::Parallal
