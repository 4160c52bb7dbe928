/*
 * Turns a finger on the stick into a direction and draws knob and arrow to match. It builds on
 * UniversalButton, which holds the finger and computes rawDir and direction; UpdateAiming() then
 * places the parts from these.
 */
#include "client/shooter/controls/analog_stick.h"

#include "engine/base/record.h"

namespace client::Vorn::ShootingGame {

using engine::PointerEvent;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

void Show(const Weak<Transform>& part, bool visible) {
  if (part) part->object()->setActive(visible);
}

}  // namespace

AnalogStick::AnalogStick() {
  LUA_CONSTRUCTOR(AnalogStick);
  join(engine::Pass::Update);
}

void AnalogStick::wake() {
  LUA_METHOD(wake);
  // Must precede the base wake(), whose UpdateBound() measures the ring only for a button that can
  // aim.
  isAimable = true;
  UniversalButton::wake();
  update();
  Show(directionalPointer, false);
}

void AnalogStick::update() {
  LUA_METHOD(update);
  innerRadius = HalfWidth(dpadInner);
  pointerRadius = HalfWidth(pointer);
}

// The stick moves the hero as soon as it is touched, not only when the finger moves.
void AnalogStick::OnPointerDown(PointerEvent& event) {
  LUA_METHOD(OnPointerDown, event);
  if (!TakeFinger(event)) return;
  Show(dpadCosmetic, false);
  Show(aimer, true);
  Show(pointer, true);
  UpdateAiming(event);
  UpdateColor();
  onPointerDown(btnIndex);
}

void AnalogStick::OnPointerUp(PointerEvent& event) {
  LUA_METHOD(OnPointerUp, event);
  UniversalButton::OnPointerUp(event);
  Show(directionalPointer, false);
  Show(dpadCosmetic, true);
}

void AnalogStick::UpdateAiming(const PointerEvent& event) {
  LUA_METHOD(UpdateAiming, event);
  UniversalButton::UpdateAiming(event);
  if (!aimer) return;
  Vec2 center = aimer->anchoredPosition();
  // The knob's edge stays inside the ring: with radii of 100 and 30 its middle moves at most 70. A
  // knob wider than the ring stays in the middle.
  Vec3 knob = clampLength(rawDir, std::max(aimerRadius - pointerRadius, 0.0f));
  if (pointer) pointer->setAnchoredPosition(center + Vec2{knob.x, knob.y});

  // Near the middle the direction is too short to normalize sensibly, so the arrow is hidden.
  bool points = length(direction) > 0.01f;
  Show(directionalPointer, points);
  if (!points || !directionalPointer) return;
  Vec3 rim = normalized(direction) * aimerRadius;
  directionalPointer->setAnchoredPosition(center + Vec2{rim.x, rim.y});
  directionalPointer->setUp(direction);
}

REGISTER_TYPE(AnalogStick);

}  // namespace client::Vorn::ShootingGame
