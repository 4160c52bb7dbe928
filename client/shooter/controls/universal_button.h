#pragma once
#include "client/ui/widgets/uimage.h"
#include "engine/base/describe.h"
#include "engine/motion/tween.h"
#include "engine/ui/pointer.h"
#include "engine/ui/text.h"

namespace client::Vorn::ShootingGame {

class SkillCanceller;

// Hands touches on by the method names that the rules know.
class FingerHandler : public engine::PressHandler, public engine::DragHandler {
 public:
  void onPointerDown(engine::PointerEvent& event) override { OnPointerDown(event); }
  void onPointerUp(engine::PointerEvent& event) override { OnPointerUp(event); }
  void onBeginDrag(engine::PointerEvent& event) override { OnBeginDrag(event); }
  void onDrag(engine::PointerEvent& event) override { OnDrag(event); }
  void onEndDrag(engine::PointerEvent& event) override { OnEndDrag(event); }

  virtual void OnPointerDown(engine::PointerEvent& event) = 0;
  virtual void OnBeginDrag(engine::PointerEvent& event) = 0;
  virtual void OnDrag(engine::PointerEvent& event) = 0;
  virtual void OnPointerUp(engine::PointerEvent& event) = 0;
  virtual void OnEndDrag(engine::PointerEvent& event) = 0;
};

// The color of a button's state, or the usual one when the state has none of its own.
inline engine::Color ColorOr(const engine::Color& own, const engine::Color& usual) {
  return own == engine::Color::clear ? usual : own;
}

inline float HalfWidth(const Weak<engine::Transform>& rect) {
  return rect ? rect->rect().width / 2 : 0;
}

// A button of the fight, which may aim: then a knob follows the finger inside a ring, and the
// button tells the direction. Every event brings the button's number. When a hold ends without the
// finger being lifted, no skill is used.
class UniversalButton : public engine::Component, public FingerHandler {
 public:
  DEFINE_NESTED_ENUM(ButtonState, Active, Inactive, Pressed)
  using IntEvent = DelegateList<void(int button)>;
  static constexpr int noFinger = -99;

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnBeginDrag(engine::PointerEvent& event) override;
  void OnDrag(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;
  bool takesWaitingFingers() const override;

  virtual void UpdateAiming(const engine::PointerEvent& event);
  virtual void UpdateDirection();
  virtual void SetActiveState(bool active);
  virtual void UpdateButtonState();
  virtual void UpdateColor();
  virtual void SetText(const std::string& text);
  virtual void UpdateBound();
  void UpdateSkillCancellerState();
  bool IsFingerOverSkillCancellerButton() const;
  ButtonState state() const;
  bool isFingerDown() const;
  float horizontal() const;
  float vertical() const;

  bool isAimable = false;
  Weak<engine::Transform> btn;             // the button's own rectangle
  Weak<engine::Transform> aimer, pointer;  // ring for aiming, and the knob in it
  Weak<engine::Transform> skillCanceller;  // letting go here cancels the skill
  Weak<UI::UImage> TargetGraphic;          // the picture that shrinks while the button is pressed
  bool hasText = false;
  Weak<engine::TextView> text;
  Weak<engine::Image> img;
  bool isActive = true;
  float btnRadius = 0, aimerRadius = 0, cancellerRadius = 0;  // half the widths of the parts
  bool isManualAimOverride = false;
  bool isPointerUpOutOfBound = false;  // the last finger left the button before it was lifted
  engine::Vec3 initialFingerPosition, fingerPosition;  // places on the screen
  int fingerId = noFinger;                             // the finger that holds the button
  engine::Vec3 direction;                              // direction of the knob, at most 1 long
  engine::Vec3 directionXZ;                            // direction of the knob, on the ground
  engine::Vec3 rawDir;
  engine::Vec3 refScale, onPressedScale;
  engine::Color colorActive = engine::Color::white, colorInactive, colorPressed;
  int btnIndex = 0;
  IntEvent onPointerDown, onBeginDrag, onDrag, onPointerUp, onEndDrag;
  IntEvent onActivateSkill, onCancelSkill;
  bool canActivateSkill = true;
  BOOST_DESCRIBE_CLASS(UniversalButton, (engine::Component),
                       (isAimable, btn, aimer, pointer, skillCanceller, TargetGraphic, hasText,
                        text, img, isActive, btnRadius, aimerRadius, cancellerRadius,
                        isManualAimOverride, isPointerUpOutOfBound, initialFingerPosition,
                        fingerPosition, fingerId, direction, directionXZ, rawDir, refScale,
                        onPressedScale, colorActive, colorInactive, colorPressed, btnIndex,
                        onPointerDown, onBeginDrag, onDrag, onPointerUp, onEndDrag, onActivateSkill,
                        onCancelSkill, canActivateSkill),
                       (), ())

 protected:
  void wake() override;
  // Lets a finger hold the button; false while that is off or held.
  bool TakeFinger(const engine::PointerEvent& event);

 private:
  // Where a finger is as seen from the middle of a part, in units of the panel.
  engine::Vec3 FingerFrom(const Weak<engine::Transform>& part, const engine::Vec3& finger) const;
  void Shrink(float scale);

  Weak<engine::Camera> camera_;  // the camera that shows the button
  Ref<engine::Tween> scaleDownTween_;
  Weak<SkillCanceller> cachedSkillCanceller_;
};

}  // namespace client::Vorn::ShootingGame
