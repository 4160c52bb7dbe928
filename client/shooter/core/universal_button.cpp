/*
 * Turns pointer events on a button into press, aim and release callbacks, each carrying btnIndex.
 * OnPointerDown takes an Active button to Pressed and notes the finger; drags then move the
 * pointer graphic and work out the direction. Release ends the hold, whether the finger was lifted
 * or the button was hidden or switched off, and fires either the skill or its cancelling. The
 * radii that all this is measured against come from UpdateBound, first called in wake.
 */
#include "client/shooter/core/universal_button.h"

#include "client/shooter/content/skill_canceller.h"
#include "engine/base/record.h"

namespace client::Vorn::ShootingGame {

using engine::PointerEvent;
using engine::Transform;
using engine::Vec2;
using engine::Vec3;

namespace {

// What fingerId holds after a release; OnDrag compares that field with the pointer of the event.
constexpr int noFinger = -99;

Vec3 Anchored(const Weak<Transform>& rect) {
  return rect ? Vec3{rect->anchoredPosition().x, rect->anchoredPosition().y, 0} : Vec3();
}
// Treats the rect as a circle and takes only its width: 200 wide gives a radius of 100 whatever
// the height. A missing rect gives 0.
float HalfWidth(const Weak<Transform>& rect) { return rect ? rect->rect().width / 2 : 0; }

// Callers kill the previous tween first, or two of them would pull at the same scale.
Ref<engine::Tween> Resize(const Weak<UI::UImage>& graphic, float scale) {
  return engine::scaleTo(graphic->transform(), Vec3::one * scale, 0.2f)
      ->ease(engine::Ease::InOutElastic);
}

}  // namespace

void UniversalButton::wake() {
  LUA_METHOD(wake);
  btn = transform();
  // Needs btn from the line above, whose width gives btnRadius.
  UpdateBound();
  refScale = transform()->localScale();
  onPressedScale = refScale * 0.75f;
  img = object()->get<engine::Image>();
  // The image's own colour becomes the active one, and must be read before UpdateButtonState
  // paints over it.
  if (img) colorActive = img->color();
  UpdateButtonState();
}

void UniversalButton::onDisable() {
  LUA_METHOD(onDisable);
  // Release fires its callbacks here as well, so hiding a held button activates or cancels the
  // skill.
  if (state == ButtonState::Pressed) Release();
}

void UniversalButton::OnPointerDown(PointerEvent& event) {
  LUA_METHOD(OnPointerDown, event);
  if (TargetGraphic) {
    kill(scaleDownTween_);
    scaleDownTween_ = Resize(TargetGraphic, 0.95f);
  }
  // The shrinking above answers every touch, but a hold starts only from Active. A second finger
  // finds Pressed and cannot take over the hold.
  if (state != ButtonState::Active) return;
  isFingerDown = true;
  fingerId = event.pointer;
  // Both positions start out equal, so a tap without a drag has moved by 0 and counts as within
  // bounds.
  initialFingerPosition = fingerPosition = {event.position.x, event.position.y, 0};
  isPointerUpOutOfBound = false;
  if (isAimable && aimer && pointer) {
    aimer->object()->setActive(true);
    pointer->object()->setActive(true);
    pointer->setAnchoredPosition(aimer->anchoredPosition());
  }
  // Sets canActivateSkill anew for this finger; otherwise the outcome of the previous hold would
  // linger.
  if (skillCanceller) UpdateSkillCancellerState();
  state = ButtonState::Pressed;
  onPointerDown(btnIndex);
}

void UniversalButton::OnBeginDrag(PointerEvent& event) {
  LUA_METHOD(OnBeginDrag, event);
  if (!isAimable || state != ButtonState::Pressed) return;
  isManualAimOverride = true;
  UpdateAiming(event);
  onBeginDrag(btnIndex);
}

void UniversalButton::OnDrag(PointerEvent& event) {
  LUA_METHOD(OnDrag, event);
  // Only the finger that began the hold may steer the aim.
  if (!isAimable || event.pointer != fingerId || state != ButtonState::Pressed) return;
  UpdateAiming(event);
  if (skillCanceller) UpdateSkillCancellerState();
  onDrag(btnIndex);
}

void UniversalButton::OnPointerUp(PointerEvent& event) {
  LUA_METHOD(OnPointerUp, event);
  if (TargetGraphic) {
    kill(scaleDownTween_);
    scaleDownTween_ = Resize(TargetGraphic, 1);
  }
  if (state == ButtonState::Pressed) Release();
}

void UniversalButton::OnEndDrag(PointerEvent& event) {
  LUA_METHOD(OnEndDrag, event);
  if (!isAimable) return;
  // There is no test for Pressed, because the hold may already be over when the drag ends and the
  // override still has to be lifted.
  isManualAimOverride = false;
  onEndDrag(btnIndex);
}

// The end of a hold: the finger has left, or the button was switched off or hidden under it.
void UniversalButton::Release() {
  LUA_METHOD(Release);
  isFingerDown = false;
  fingerId = noFinger;
  // From (100, 100) to (160, 180) the finger has moved by 100, which is out of bounds for a radius
  // of 80.
  isPointerUpOutOfBound = distance(initialFingerPosition, fingerPosition) > btnRadius;
  if (isAimable) {
    if (aimer && pointer) pointer->setAnchoredPosition(aimer->anchoredPosition());
    if (skillCanceller) UpdateSkillCancellerState();
  }
  // The button leaves Pressed before the callbacks run, so one that hides it or switches it off
  // does not enter Release again.
  state = ButtonState::Active;
  UpdateButtonState();
  // With nobody listening to onActivateSkill the release counts as cancelled. onPointerUp follows
  // in either case.
  if (canActivateSkill && !onActivateSkill.empty()) {
    onActivateSkill(btnIndex);
  } else {
    onCancelSkill(btnIndex);
  }
  onPointerUp(btnIndex);
}

void UniversalButton::UpdateAiming(const PointerEvent& event) {
  LUA_METHOD(UpdateAiming, event);
  fingerPosition.x = event.position.x;
  fingerPosition.y = event.position.y;
  // With the aimer at (200, 200), a radius of 100 and the finger at (500, 600), the offset (300,
  // 400) of length 500 is cut to (60, 80). UpdateDirection makes that (0.6, 0.8), and (0.6, 0,
  // 0.8) on the ground plane.
  rawDir = clampLength(fingerPosition - Anchored(aimer), aimerRadius);
  if (aimer && pointer)
    pointer->setAnchoredPosition(aimer->anchoredPosition() + Vec2{rawDir.x, rawDir.y});
  UpdateDirection();
}

void UniversalButton::UpdateDirection() {
  LUA_METHOD(UpdateDirection);
  // A radius of 0 gives no direction instead of a division by zero.
  direction = aimerRadius > 0 ? rawDir / aimerRadius : Vec3();
  directionXZ = {direction.x, 0, direction.y};
}

void UniversalButton::SetActiveState(bool active) {
  LUA_METHOD(SetActiveState, active);
  isActive = active;
  // isActive is already false here, so Release itself leaves the button Inactive and coloured to
  // match.
  if (!active && state == ButtonState::Pressed) return Release();
  UpdateButtonState();
}

void UniversalButton::UpdateButtonState() {
  LUA_METHOD(UpdateButtonState);
  // Yields only Active or Inactive; Pressed is set by OnPointerDown alone.
  state = isActive ? ButtonState::Active : ButtonState::Inactive;
  UpdateColor();
}

void UniversalButton::UpdateColor() {
  LUA_METHOD(UpdateColor);
  if (!img) return;
  img->setColor(state == ButtonState::Pressed    ? colorPressed
                : state == ButtonState::Inactive ? colorInactive
                                                 : colorActive);
}

void UniversalButton::UpdateSkillCancellerState() {
  LUA_METHOD(UpdateSkillCancellerState);
  if (!skillCanceller) return;
  if (!cachedSkillCanceller_)
    cachedSkillCanceller_ = skillCanceller->object()->get<SkillCanceller>();
  canActivateSkill = !IsFingerOverSkillCancellerButton();
  // The canceller shows as pressed while the finger rests on it, which is just when letting go
  // would not fire the skill.
  ButtonState shown = canActivateSkill ? ButtonState::Active : ButtonState::Pressed;
  if (cachedSkillCanceller_) cachedSkillCanceller_->state = static_cast<int>(shown);
}

bool UniversalButton::IsFingerOverSkillCancellerButton() const {
  LUA_METHOD(IsFingerOverSkillCancellerButton);
  // The edge is outside: a distance equal to the radius does not count. A canceller of radius 0 is
  // therefore never hit.
  return skillCanceller && distance(fingerPosition, Anchored(skillCanceller)) < cancellerRadius;
}

void UniversalButton::SetText(const std::string& text) {
  LUA_METHOD(SetText, text);
  if (hasText && this->text) this->text->setText(text);
}

// The radii are measured only here, so a change of size or of isAimable needs another call.
void UniversalButton::UpdateBound() {
  LUA_METHOD(UpdateBound);
  btnRadius = HalfWidth(btn);
  if (isAimable) aimerRadius = HalfWidth(aimer);
  if (skillCanceller) cancellerRadius = HalfWidth(skillCanceller);
}

float UniversalButton::horizontal() const {
  LUA_GET(horizontal);
  return direction.x;
}
float UniversalButton::vertical() const {
  LUA_GET(vertical);
  return direction.y;
}

REGISTER_TYPE(UniversalButton);

}  // namespace client::Vorn::ShootingGame
