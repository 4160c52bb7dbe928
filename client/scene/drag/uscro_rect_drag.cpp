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
  std::vector<Ref<engine::SceneObject>> found;
  engine::Pointers::castAll(event.position, found);
  for (const auto& below : found) {
    if (below != object() && below->get<ScrollArea>()) scrollAreas_.emplace_back(below);
  }
  Pass(event, &DragHandler::onBeginDrag);
}

void UScroRectDrag::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  Pass(event, &DragHandler::onDrag);
}

void UScroRectDrag::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  for (const auto& area : std::exchange(scrollAreas_, {})) {
    engine::tell(area, &DragHandler::onEndDrag, event);
  }
  Pass(event, &DragHandler::onEndDrag);
  drags_ = false;
}

REGISTER_TYPE(UScroRectDrag);

}  // namespace client
