#include "client/scene/drag/uscro_rect_drag.h"

#include <cmath>

#include "engine/base/record.h"

namespace client {

using engine::DragHandler;
using engine::PointerEvent;
using engine::ScrollArea;

template <class Handler>
void UScroRectDrag::Pass(PointerEvent& event, void (Handler::*what)(PointerEvent&)) {
  pass_(*object(), event, what, [&](const Ref<engine::SceneObject>& below) {
    Ref<ScrollArea> area = below->get<ScrollArea>();
    return !area || (isHorizontal_ ? area->horizontal : area->vertical);
  });
}

void UScroRectDrag::onPointerUp(PointerEvent& event) {
  LUA_METHOD(onPointerUp, event);
  if (!drags_) Pass(event, &PressHandler::onPointerUp);
}
void UScroRectDrag::onPointerClick(PointerEvent& event) {
  LUA_METHOD(onPointerClick, event);
  if (!drags_) Pass(event, &ClickHandler::onPointerClick);
}

void UScroRectDrag::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  drags_ = true;
  isHorizontal_ = std::abs(event.movement.x) > std::abs(event.movement.y);
  areas_.FindScrollRect(*object(), event);
  Pass(event, &DragHandler::onBeginDrag);
}

void UScroRectDrag::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  Pass(event, &DragHandler::onDrag);
}

void UScroRectDrag::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  areas_.Tell(&DragHandler::onEndDrag, event);
  areas_.Forget();
  Pass(event, &DragHandler::onEndDrag);
  drags_ = false;
}

void UScroRectDrag::onDisable() {
  LUA_METHOD(onDisable);
  drags_ = false;
}

REGISTER_TYPE(UScroRectDrag);

}  // namespace client
