/*
 * Turns the touches on a surface into click, drag, drag end and scale callbacks. The count
 * fingers_ rises in onBeginDrag and falls in onEndDrag, and holds back clicks and the drag end
 * while it is above zero. UInput tells a pinch from a drag.
 */
#include "client/scene/drag/uonly_drag_panel.h"

#include "client/scene/uinput.h"
#include "client/shell/game_settings.h"
#include "client/ui/panels/screen_fit.h"
#include "engine/base/record.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client {

using engine::PointerEvent;

void UOnlyDragPanel::RegiestEvent(const Delegate<void()>& clickCb,
                                  const Delegate<void(engine::Vec2)>& dragCb,
                                  const Delegate<void()>& dragEndCb,
                                  const Delegate<void(float)>& scaleCb) {
  LUA_METHOD(RegiestEvent, clickCb, dragCb, dragEndCb, scaleCb);
  click_ = clickCb;
  drag_ = dragCb;
  dragEnd_ = dragEndCb;
  scale_ = scaleCb;
}

// Counts the fingers also where nobody else does.
void UOnlyDragPanel::onLanding(PointerEvent& event) {
  LUA_METHOD(onLanding, event);
  UInput::Instance()->Tick(engine::Time::delta());
}

void UOnlyDragPanel::onBeginDrag(PointerEvent& event) {
  LUA_METHOD(onBeginDrag, event);
  ++fingers_;
}

void UOnlyDragPanel::onDrag(PointerEvent& event) {
  LUA_METHOD(onDrag, event);
  Ref<UInput> fingers = UInput::Instance();
  fingers->Tick(engine::Time::delta());
  // Without a scale callback, a pinch is told as a drag.
  if (fingers->isInputScale() && scale_) {
    const int frame = engine::Time::frame();  // both fingers of a pinch may come here in one frame
    // The exchange stores this frame and returns the former one, so the second event of a pinch in
    // the same frame stops here and the scale isn't applied twice.
    if (std::exchange(pinchedIn_, frame) == frame) return;
    const float pixel = ScreenFit::DevelopHeigh / GameSettings::GetScreenHeight();
    scale_(fingers->scaleValue * pixel * engine::tunedFrame);
  } else {
    drag_(event.movement);
  }
}

void UOnlyDragPanel::onEndDrag(PointerEvent& event) {
  LUA_METHOD(onEndDrag, event);
  // Of two dragging fingers, the first to end takes the count from 2 to 1 silently and the second
  // calls dragEnd_. The floor of 0 keeps an uncounted end from upsetting later counts.
  fingers_ = std::max(fingers_ - 1, 0);
  if (fingers_ == 0) dragEnd_();
}

void UOnlyDragPanel::onPointerClick(PointerEvent& event) {
  LUA_METHOD(onPointerClick, event);
  if (fingers_ == 0 && UInput::Instance()->curTouchCount == 1) click_();
}

bool UOnlyDragPanel::takesAllFingers() const {
  LUA_METHOD(takesAllFingers);
  return true;
}

REGISTER_TYPE(UOnlyDragPanel);

}  // namespace client
