#include "client/scene/drag/ulegion_drag.h"

#include "client/scene/uinput.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/base/record.h"

namespace client {

using engine::DragHandler;
using engine::PointerEvent;

void ULegionDrag::wake() {
  LUA_METHOD(wake);
  list_ = object()->inParents<engine::ScrollArea>(true);
}

void ULegionDrag::SetLegionUid(int64_t uid) {
  LUA_METHOD(SetLegionUid, uid);
  legionUid_ = uid;
}

void ULegionDrag::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  handedOver_ = false;
  pass_(*object(), event, &DragHandler::onBeginDrag);
}

void ULegionDrag::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  if (legionUid_ > 0 && !handedOver_ && UInput::Instance()->isTap3DInput()) {
    handedOver_ = true;
    BigWorldManager::Instance()->UIDragLegionToTerrian(legionUid_);
  }
  event.eligibleForClick = false;
  pass_(*object(), event, &DragHandler::onDrag);
}

void ULegionDrag::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  handedOver_ = false;
  list_ ? list_->onEndDrag(event) : pass_(*object(), event, &DragHandler::onEndDrag);
}

REGISTER_TYPE(ULegionDrag);

}  // namespace client
