/*
 * Follows one finger from press to release and reports it to listeners with the button's number.
 * TakeFinger() claims the finger, the drag handlers turn its place into a direction, and
 * OnPointerUp() frees it and decides between using and cancelling the skill. UpdateBound()
 * supplies the radii that these steps measure against, so it runs on waking and again with each
 * finger taken. Colors follow from state(), which is derived from isActive and fingerId.
 */
#include "client/shooter/controls/universal_button.h"

#include "client/core/lua/working_field.h"
#include "client/shooter/content/skill_canceller.h"
#include "engine/base/record.h"
#include "engine/ui/ui.h"

namespace client::Vorn::ShootingGame {

using engine::Color;
using engine::PointerEvent;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

void UniversalButton::wake() {
  LUA_METHOD(wake);
  // Set before UpdateBound(), which measures this rectangle.
  btn = transform();
  UpdateBound();
  refScale = transform()->localScale();
  onPressedScale = refScale * 0.75f;
  img = object()->get<engine::Image>();
  if (img) colorActive = img->color();
  UpdateButtonState();
}

// Whether the button takes a finger that was on the screen before it could be pressed. A button
// that uses a skill when the finger is lifted wants a press of its own.
bool UniversalButton::takesWaitingFingers() const {
  LUA_METHOD(takesWaitingFingers);
  return isActive && onActivateSkill.empty();
}

UniversalButton::ButtonState UniversalButton::state() const {
  LUA_GET(state);
  if (!isActive) return ButtonState::Inactive;
  return isFingerDown() ? ButtonState::Pressed : ButtonState::Active;
}
bool UniversalButton::isFingerDown() const { LUA_GET(isFingerDown, fingerId != noFinger); }

bool UniversalButton::TakeFinger(const PointerEvent& event) {
  LUA_METHOD(TakeFinger, event);
  // A second finger is refused while the first holds the button, as the state is then Pressed.
  if (state() != ButtonState::Active) return false;
  UpdateBound();  // the screen may have another shape by now
  fingerId = event.pointer;
  // FingerFrom() needs this camera to turn screen places into places on the panel.
  camera_ = event.camera;
  initialFingerPosition = fingerPosition = {event.position.x, event.position.y, 0};
  isPointerUpOutOfBound = false;
  return true;
}

void UniversalButton::OnPointerDown(PointerEvent& event) {
  LUA_METHOD(OnPointerDown, event);
  Shrink(0.95f);
  if (!TakeFinger(event)) return;
  if (isAimable && aimer && pointer) {
    aimer->object()->setActive(true);
    pointer->object()->setActive(true);
    pointer->setAnchoredPosition(aimer->anchoredPosition());
  }
  UpdateSkillCancellerState();
  UpdateColor();
  onPointerDown(btnIndex);
}

void UniversalButton::OnBeginDrag(PointerEvent& event) {
  LUA_METHOD(OnBeginDrag, event);
  if (!isAimable || !isFingerDown()) return;
  isManualAimOverride = true;
  // Runs before the listeners are called, so that they read the new direction.
  UpdateAiming(event);
  onBeginDrag(btnIndex);
}

void UniversalButton::OnDrag(PointerEvent& event) {
  LUA_METHOD(OnDrag, event);
  if (!isAimable || !isFingerDown()) return;
  UpdateAiming(event);
  UpdateSkillCancellerState();
  onDrag(btnIndex);
}

void UniversalButton::OnPointerUp(PointerEvent& event) {
  LUA_METHOD(OnPointerUp, event);
  // Comes before the check for a holding finger, because OnPointerDown() shrinks the picture even
  // when the press is refused.
  Shrink(1);
  if (!isFingerDown()) return;
  // Freed before the updates below, so that button and canceller are no longer shown as pressed.
  fingerId = noFinger;
  // A cancelled touch keeps the last known place.
  if (!event.canceled) fingerPosition = {event.position.x, event.position.y, 0};
  Vec3 way = FingerFrom(btn, fingerPosition) - FingerFrom(btn, initialFingerPosition);
  // Measured from where the press began, not from the button's middle. With a radius of 50, going
  // from x = 10 to x = 70 is 60 and counts as outside.
  isPointerUpOutOfBound = length(way) > btnRadius;
  if (isAimable) {
    if (aimer && pointer) pointer->setAnchoredPosition(aimer->anchoredPosition());
    UpdateSkillCancellerState();
  }
  UpdateColor();
  bool isUsed = !event.canceled && canActivateSkill && !onActivateSkill.empty();
  // Exactly one of the two is told. Without a listener for use, even a normal release goes to
  // onCancelSkill.
  isUsed ? onActivateSkill(btnIndex) : onCancelSkill(btnIndex);
  onPointerUp(btnIndex);
}

void UniversalButton::OnEndDrag(PointerEvent& event) {
  LUA_METHOD(OnEndDrag, event);
  if (!isAimable) return;
  // Reset without asking for a holding finger, since the release may already have freed it.
  isManualAimOverride = false;
  onEndDrag(btnIndex);
}

void UniversalButton::Shrink(float scale) {
  LUA_METHOD(Shrink, scale);
  if (!TargetGraphic) return;
  // Two tweens would otherwise pull at the same scale.
  kill(scaleDownTween_);
  scaleDownTween_ = engine::scaleTo(TargetGraphic->transform(), Vec3::one * scale, 0.2f)
                        ->ease(engine::Ease::InOutElastic);
}

Vec3 UniversalButton::FingerFrom(const Weak<Transform>& part, const Vec3& finger) const {
  LUA_METHOD(FingerFrom, part, finger);
  if (!part) return {};
  // A place that can't be converted counts as the middle of the part.
  Vec2 way = engine::screenToLocal(part, {finger.x, finger.y}, camera_).value_or(Vec2());
  return {way.x, way.y, 0};
}

void UniversalButton::UpdateAiming(const PointerEvent& event) {
  LUA_METHOD(UpdateAiming, event);
  fingerPosition.x = event.position.x;
  fingerPosition.y = event.position.y;
  rawDir = clampLength(FingerFrom(aimer, fingerPosition), aimerRadius);
  if (aimer && pointer)
    pointer->setAnchoredPosition(aimer->anchoredPosition() + Vec2{rawDir.x, rawDir.y});
  UpdateDirection();
}

void UniversalButton::UpdateDirection() {
  LUA_METHOD(UpdateDirection);
  // At most 1 long, as rawDir is clamped to the ring: with a radius of 80, a finger 40 to the
  // right gives 0.5 and one at 120 gives 1. A missing or unmeasured ring has radius 0 and gives no
  // direction.
  direction = aimerRadius > 0 ? rawDir / aimerRadius : Vec3();
  // Up on the screen becomes forward on the ground.
  directionXZ = {direction.x, 0, direction.y};
}

void UniversalButton::SetActiveState(bool active) {
  LUA_METHOD(SetActiveState, active);
  if (!active) engine::Pointers::letGo(*this);
  isActive = active;
  UpdateButtonState();
}

void UniversalButton::UpdateButtonState() {
  LUA_METHOD(UpdateButtonState);
  UpdateColor();
}

void UniversalButton::UpdateColor() {
  LUA_METHOD(UpdateColor);
  if (!img) return;
  // The order must match ButtonState: Active, Inactive, Pressed.
  const Color* colors[] = {&colorActive, &colorInactive, &colorPressed};
  img->setColor(ColorOr(*colors[static_cast<int>(state())], colorActive));
}

void UniversalButton::UpdateSkillCancellerState() {
  LUA_METHOD(UpdateSkillCancellerState);
  if (!skillCanceller) return;
  canActivateSkill = !IsFingerOverSkillCancellerButton();
  // Asks for a holding finger too, so the canceller returns to its active look on release though
  // the last place is still over it.
  bool isHeldThere = isFingerDown() && !canActivateSkill;
  ButtonState shown = isHeldThere ? ButtonState::Pressed : ButtonState::Active;
  // The canceller is looked up each time, since the rules may change it.
  cachedSkillCanceller_ = skillCanceller->object()->get<SkillCanceller>();
  if (cachedSkillCanceller_) cachedSkillCanceller_->state = static_cast<int>(shown);
}

bool UniversalButton::IsFingerOverSkillCancellerButton() const {
  LUA_METHOD(IsFingerOverSkillCancellerButton);
  // The canceller counts as a circle around its middle, half its width in radius. Without one the
  // answer is false.
  return skillCanceller && length(FingerFrom(skillCanceller, fingerPosition)) < cancellerRadius;
}

void UniversalButton::SetText(const std::string& text) {
  LUA_METHOD(SetText, text);
  // The parameter hides the member of the same name, hence this->.
  if (hasText && this->text) this->text->setText(text);
}

void UniversalButton::UpdateBound() {
  LUA_METHOD(UpdateBound);
  btnRadius = HalfWidth(btn);
  // Skipped for buttons that don't aim, so isAimable has to be set before measuring.
  if (isAimable) aimerRadius = HalfWidth(aimer);
  if (skillCanceller) cancellerRadius = HalfWidth(skillCanceller);
}

float UniversalButton::horizontal() const { LUA_GET(horizontal, direction.x); }
float UniversalButton::vertical() const { LUA_GET(vertical, direction.y); }

REGISTER_TYPE(UniversalButton);

}  // namespace client::Vorn::ShootingGame

// The rules know these two private members by names that differ from the C++ ones.
LUA_FIELD(client::Vorn::ShootingGame::UniversalButton, _scaleDownTween, scaleDownTween_);
LUA_FIELD(client::Vorn::ShootingGame::UniversalButton, cachedSkillCanceller, cachedSkillCanceller_);
