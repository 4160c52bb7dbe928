/*
 * Relays releases, clicks and the beginnings of drags to the objects below the finger. From
 * onBeginDrag to onEndDrag, drags_ is set and holds back releases and clicks, so what lies below
 * doesn't take a drag for a tap.
 */
#include "client/scene/drag/uscro_rect_drag.h"

#include <cmath>

#include "client/scene/drag/below_finger.h"
#include "engine/base/record.h"
#include "engine/ui/scroll_area.h"

namespace client {

using engine::PointerEvent;
using engine::SceneObject;

void UScroRectDrag::onPointerUp(PointerEvent& event) {
  LUA_METHOD(onPointerUp, event);
  if (drags_ || event.canceled) return;
  ForEachBelow(*object(), event.position, [&](const Ref<SceneObject>& below) {
    engine::tell(below, &PressHandler::onPointerUp, event);
  });
}
void UScroRectDrag::onPointerClick(PointerEvent& event) {
  LUA_METHOD(onPointerClick, event);
  if (drags_) return;
  ForEachBelow(*object(), event.position, [&](const Ref<SceneObject>& below) {
    engine::tell(below, &ClickHandler::onPointerClick, event);
  });
}

void UScroRectDrag::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  drags_ = true;
  // The axis is chosen once for the whole drag. A movement of (3, -8) is vertical, and so is a
  // tie.
  bool isHorizontal = std::abs(event.movement.x) > std::abs(event.movement.y);
  // Looks below the place of the press, since the finger may have left it by now.
  ForEachBelow(*object(), event.pressedAt, [&](const Ref<SceneObject>& below) {
    Ref<engine::ScrollArea> area = below->get<engine::ScrollArea>();
    // Objects without a scroll area join drags along either axis.
    if (!area || (isHorizontal ? area->horizontal : area->vertical)) JoinDrag(below, event);
  });
}
// Does nothing until the rules replace it. What lies below the component hears of drags by itself.
void UScroRectDrag::onDrag(PointerEvent& event) { LUA_METHOD(onDrag, event); }

void UScroRectDrag::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  drags_ = false;
}

REGISTER_TYPE(UScroRectDrag);

}  // namespace client
