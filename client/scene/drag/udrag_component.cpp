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
  std::vector<Ref<engine::SceneObject>> found;
  engine::Pointers::castAll(event.position, found);
  for (const auto& below : found) {
    if (below != object() && below->get<engine::ScrollArea>()) scrollAreas_.emplace_back(below);
  }
  for (const auto& area : scrollAreas_) engine::tell(area, &DragHandler::onBeginDrag, event);
}

void UDragComponent::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  engine::Vec2 step = event.movement;
  std::abs(step.x) >= std::abs(step.y) ? horizontal_(step.x) : vertical_(step.y);
  for (const auto& area : scrollAreas_) engine::tell(area, &DragHandler::onDrag, event);
}

void UDragComponent::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  endDrag_();
  for (const auto& area : std::exchange(scrollAreas_, {})) {
    engine::tell(area, &DragHandler::onEndDrag, event);
  }
}

REGISTER_TYPE(UDragComponent);

}  // namespace client
