/*
 * Builds the store of effect records and instantiates its template here, so its code is compiled
 * for this handle.
 */
#include "client/battle/soldiers/effects/effect_data_ptr.h"

namespace client {

LUA_EXPOSE(EffectDataPtr);

EffectDataPtrArray::EffectDataPtrArray(int capacity) : DataPtrArray(capacity) {
  LUA_CONSTRUCTOR(EffectDataPtrArray, capacity);
}
}  // namespace client

template class client::com::VORN::FastGeneric::DataPtrArray<client::EffectDataPtr>;
