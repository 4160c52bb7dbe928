#include "client/scene/drag/udrag_component.h"

#include <cmath>

#include "engine/base/record.h"

namespace client {

using engine::DragHandler;
using engine::PointerEvent;

void UDragComponent::AddHorListener(const Delegate<void(float)>& action) {
  LUA_METHOD(AddHorListener, action);
  horizontal_ = action;
}
void UDragComponent::AddVerListener(const Delegate<void(float)>& action) {
  LUA_METHOD(AddVerListener, action);
  vertical_ = action;
}
void UDragComponent::AddEndDragListener(const Delegate<void()>& action) {
  LUA_METHOD(AddEndDragListener, action);
  endDrag_ = action;
}

void UDragComponent::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  areas_.FindScrollRect(*object(), event);
  areas_.Tell(&DragHandler::onBeginDrag, event);
}

void UDragComponent::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  engine::Vec2 step = event.movement;
  engine::guarded("UDragComponent", [&] {
    std::abs(step.x) >= std::abs(step.y) ? horizontal_(step.x) : vertical_(step.y);
  });
  areas_.Tell(&DragHandler::onDrag, event);
}

void UDragComponent::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  engine::guarded("UDragComponent", endDrag_);  // the areas must hear of the end, too
  areas_.Tell(&DragHandler::onEndDrag, event);
  areas_.Forget();
}

REGISTER_TYPE(UDragComponent);

}  // namespace client
