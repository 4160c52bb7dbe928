/*
 * Splits a drag into horizontal and vertical steps for its listeners, while scroll areas and lists
 * below take part in the same drag. Each kind of event has one listener, and adding another
 * replaces it.
 */
#include "client/scene/drag/udrag_component.h"

#include <cmath>

#include "client/scene/drag/below_finger.h"
#include "client/ui/widgets/lists/uloop_scroll_rect_base.h"
#include "engine/base/record.h"
#include "engine/ui/scroll_area.h"

namespace client {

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

// Lets scroll areas and lists below the finger join the drag. Other components on their
// objects hear nothing.
void UDragComponent::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  ForEachBelow(*object(), event.pressedAt, [&](const Ref<engine::SceneObject>& below) {
    Ref<engine::Component> area = below->get<engine::ScrollArea>();
    // The list is looked for only if the object has no scroll area, so one object joins at most
    // once.
    if (!area) area = below->get<Vorn::UI::ULoopScrollRectBase>();
    if (area) engine::Pointers::joinDrag(*area, event);
  });
}

void UDragComponent::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  engine::Vec2 step = event.movement;
  // Each event goes to one listener, by its larger part, and the smaller part is dropped: (2, -7)
  // gives vertical -7, while a tie such as (5, -5) gives horizontal 5. One drag can thus reach
  // both listeners in turn.
  std::abs(step.x) >= std::abs(step.y) ? horizontal_(step.x) : vertical_(step.y);
}

void UDragComponent::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  endDrag_();
}

REGISTER_TYPE(UDragComponent);

}  // namespace client
