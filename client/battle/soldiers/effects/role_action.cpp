#include "client/battle/soldiers/effects/role_action.h"

#include "engine/base/describe.h"

namespace client {
namespace {

template <class T>
Ref<T> CopyOf(const T& record) {
  auto copy = New<T>();
  boost::mp11::mp_for_each<engine::Fields<T>>(
      [&](auto field) { (*copy).*field.pointer = record.*field.pointer; });
  return copy;
}

}  // namespace

Ref<BulletItem> BulletItem::Clone() const {
  LUA_METHOD(Clone);
  return CopyOf(*this);
}
Ref<RoleAction> RoleAction::Clone() const {
  LUA_METHOD(Clone);
  return CopyOf(*this);
}

}  // namespace client
