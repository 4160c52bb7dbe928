/*
 * Tells listeners when an emitter's record changes its slot, and builds the store of these
 * records.
 */
#include "client/battle/soldiers/effects/hub_data_ptr.h"

namespace client {

void HubDataPtr::RegHandle(const OnIndexChange& callback) {
  LUA_METHOD(RegHandle, callback);
  onIndexChange.add(callback);
}
void HubDataPtr::UnregHandle(const OnIndexChange& callback) {
  LUA_METHOD(UnregHandle, callback);
  onIndexChange.remove(callback);
}

int16_t HubDataPtr::index() const { LUA_GET(index, _index); }
void HubDataPtr::index(int16_t slot) {
  LUA_SET(index, slot);
  // A record that stays in slot 3 while the block grows is not announced. Listeners are called
  // after the change, so they read the new slot.
  if (slot == _index) return;
  _index = slot;
  onIndexChange(Ref<HubDataPtr>(this));
}

HubDataPtrArray::HubDataPtrArray(int capacity) : DataPtrArray(capacity) {
  LUA_CONSTRUCTOR(HubDataPtrArray, capacity);
}
}  // namespace client

template class client::com::VORN::FastGeneric::DataPtrArray<client::HubDataPtr>;
