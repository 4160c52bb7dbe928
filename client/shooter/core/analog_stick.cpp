/*
 * Turns a finger held on an on-screen stick into a direction, and places the knob and a pointer on
 * the rim to match. A press is taken only in the Active state; it shows the stick, aims once and
 * then reports the button. UpdateAiming reads the radius that update measures, so wake measures it
 * before the first press.
 */
#include "client/shooter/core/analog_stick.h"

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
float HalfWidth(const Weak<Transform>& rect) { return rect ? rect->rect().width / 2 : 0; }

}  // namespace

AnalogStick::AnalogStick() {
  LUA_CONSTRUCTOR(AnalogStick);
  join(engine::Pass::Update);
}

void AnalogStick::wake() {
  LUA_METHOD(wake);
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

void AnalogStick::OnPointerDown(PointerEvent& event) {
  LUA_METHOD(OnPointerDown, event);
  if (state != ButtonState::Active) return;
  isFingerDown = true;
  fingerId = event.pointer;
  initialFingerPosition = fingerPosition = {event.position.x, event.position.y, 0};
  Show(aimer, true);
  Show(pointer, true);
  Show(dpadCosmetic, false);
  // Aims before onPointerDown, so that whoever listens finds the aim of this press already worked
  // out.
  UpdateAiming(event);
  state = ButtonState::Pressed;
  onPointerDown(btnIndex);
}

void AnalogStick::Release() {
  LUA_METHOD(Release);
  UniversalButton::Release();
  Show(directionalPointer, false);
  Show(dpadCosmetic, true);
}

void AnalogStick::UpdateAiming(const PointerEvent& event) {
  LUA_METHOD(UpdateAiming, event);
  if (!safeArea_) safeArea_ = object()->inParents<SafeArea>();
  if (!aimer) return;
  fingerPosition.x = event.position.x;
  fingerPosition.y = event.position.y;
  Vec2 center = aimer->anchoredPosition();
  Vec3 finger = fingerPosition;
  if (safeArea_)
    finger = (finger - Vec3{safeArea_->LastSafeArea.x, 0, 0}) * safeArea_->scale_factory_x;
  rawDir = clampLength(finger - Vec3{center.x, center.y, 0}, aimerRadius);
  // The knob stays wholly inside the rim while rawDir may reach it: with radii of 100 and 30 the
  // knob moves up to 70. A knob larger than the stick stays at the center.
  Vec3 knob = clampLength(rawDir, std::max(aimerRadius - pointerRadius, 0.0f));
  if (pointer) pointer->setAnchoredPosition(center + Vec2{knob.x, knob.y});
  UpdateDirection();

  // Too short a direction has no heading to normalize, so the rim pointer hides.
  bool points = length(direction) > 0.01f;
  Show(directionalPointer, points);
  if (!points || !directionalPointer) return;
  Vec3 rim = normalized(direction) * aimerRadius;
  directionalPointer->setAnchoredPosition(center + Vec2{rim.x, rim.y});
  directionalPointer->setUp(direction);
}

REGISTER_TYPE(AnalogStick);

}  // namespace client::Vorn::ShootingGame
