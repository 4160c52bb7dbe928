#include "client/scene/drag/ulegion_drag.h"

#include "client/scene/drag/below_finger.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/base/record.h"
#include "engine/scene/transform.h"

namespace client {

using engine::PointerEvent;

void ULegionDrag::SetLegionUid(int64_t uid) {
  LUA_METHOD(SetLegionUid, uid);
  legionUid_ = uid;
}

void ULegionDrag::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  handedOver_ = false;
  ForEachBelow(*object(), event.pressedAt, [&](const auto& below) { JoinDrag(below, event); });
}

void ULegionDrag::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  event.eligibleForClick = false;
  if (legionUid_ <= 0 || handedOver_) return;
  // The drag is taken from the list, which would otherwise go on following the finger
  // and keep its entry below it.
  if (IsOffOthers(event)) engine::Pointers::claimDrag(*this, event);
  // The finger hasn't left the user interface yet.
  if (engine::Pointers::under(event.pointer)) return;
  handedOver_ = true;
  BigWorldManager::Instance()->UIDragLegionToTerrian(legionUid_);
}

bool ULegionDrag::IsOffOthers(const PointerEvent& event) const {
  LUA_METHOD(IsOffOthers, event);
  bool isOff = true;
  ForEachBelow(*object(), event.position, [&](const auto& below) {
    if (!below->transform()->isChildOf(transform())) isOff = false;
  });
  return isOff;
}

void ULegionDrag::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  handedOver_ = false;
}

REGISTER_TYPE(ULegionDrag);

}  // namespace client
