/*
 * Turns clicks with pointer button 0 into presses of a button or flips of a toggle, while the
 * control runs and answers.
 */
#include "engine/ui/button.h"

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(Button);
REGISTER_TYPE(Toggle);

void Button::onPointerClick(PointerEvent& event) {
  if (event.button == 0) press();
}

void Button::press() {
  if (running() && answers()) onClick();
}

void Toggle::onPointerClick(PointerEvent& event) {
  if (event.button == 0) flip();
}

void Toggle::flip() {
  if (running() && answers()) setOn(!on_);
}

void Toggle::set(bool on, bool tell) {
  // Setting the same value again neither fades the mark nor tells anyone.
  if (on_ == on) return;
  on_ = on;
  showMark(0.1f);
  if (tell) changes_.tell(onChanged, on);
}

void Toggle::showMark(float seconds) {
  if (Ref<Graphic> graphic = mark) graphic->fadeAlpha(on_ ? 1 : 0, seconds);
}

}  // namespace engine
