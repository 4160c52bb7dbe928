#include "client/battle/soldiers/effects/effect_data_ptr.h"

namespace client {

using com::VORN::FastGeneric::DataPtr;

LUA_EXPOSE(EffectDataPtr);

EffectDataPtrArray::EffectDataPtrArray(int capacity) : DataPtrArray(capacity) {
  LUA_CONSTRUCTOR(EffectDataPtrArray, capacity);
}
void EffectDataPtrArray::ResetPtr(const Ref<DataPtr>& handle) {
  LUA_METHOD(ResetPtr, handle);
  handle->SetDataPtr(RecordOf(handle));
}
Ref<DataPtr> EffectDataPtrArray::MakePtrObj() {
  LUA_METHOD(MakePtrObj);
  return New<EffectDataPtr>();
}

}  // namespace client

template class client::com::VORN::FastGeneric::DataPtrArray<client::AffectData>;
