/*
 * Holds a list element's slot number, its user count and the address of its record.
 */
#include "client/core/collections/index_obj.h"

namespace client::com::VORN::FastGeneric {

int16_t IndexObj::index() const { LUA_GET(index, _index); }
// FastList's Add takes any slot from 0 up as already listed, so a changed number changes what it
// accepts.
void IndexObj::index(int16_t slot) {
  LUA_SET(index, slot);
  _index = slot;
}

void RefObj::IncRef() {
  LUA_METHOD(IncRef);
  ++nRef;
}
void RefObj::DecRef() {
  LUA_METHOD(DecRef);
  --nRef;
}

void DataPtr::SetDataPtr(void* address) {
  LUA_METHOD(SetDataPtr, address);
  rawPtr = address;
}

}  // namespace client::com::VORN::FastGeneric
