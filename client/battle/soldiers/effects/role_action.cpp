/*
 * Copies action records and finds flying effects that could not move.
 */
#include "client/battle/soldiers/effects/role_action.h"

#include "engine/base/describe.h"

namespace client {
namespace {

template <class T>
Ref<T> CopyOf(const T& record) {
  // Copies the described fields only, so a field missing from the describe macro keeps its default
  // in the copy.
  auto copy = New<T>();
  boost::mp11::mp_for_each<engine::Fields<T>>(
      [&](auto field) { (*copy).*field.pointer = record.*field.pointer; });
  return copy;
}

}  // namespace

std::string BulletItem::slip() const {
  LUA_METHOD(slip);
  const bool gathersSpeed = otherParm.otherParm5 > 0;  // a missile may begin at rest
  const bool flies = bulletType == BulletType::levelBullet ||
                     (bulletType == BulletType::missileBullet && !gathersSpeed) ||
                     bulletType == BulletType::tailBullet;
  // A level bullet of speed 0 is reported, but a missile of speed 0 with otherParm5 at 2 is not.
  return flies && speed == 0 ? "it flies nowhere without a speed" : "";
}

Ref<BulletItem> BulletItem::Clone() const {
  LUA_METHOD(Clone);
  return CopyOf(*this);
}
Ref<RoleAction> RoleAction::Clone() const {
  LUA_METHOD(Clone);
  return CopyOf(*this);
}

}  // namespace client
