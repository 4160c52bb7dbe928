#pragma once
#include "client/shooter/controls/universal_button.h"

namespace client::Vorn::ShootingGame {

// The stick that moves the hero.
class AnalogStick : public UniversalButton {
 public:
  AnalogStick();

  void OnPointerDown(engine::PointerEvent& event) override;
  void OnPointerUp(engine::PointerEvent& event) override;
  void UpdateAiming(const engine::PointerEvent& event) override;

  Weak<engine::Transform> dpadInner, dpadOuter;  // the stick's disc and ring
  Weak<engine::Transform> directionalPointer;    // an arrow in the stick's direction
  Weak<engine::Transform> dpadCosmetic;          // shows while nobody holds the stick
  float innerRadius = 0, pointerRadius = 0;
  BOOST_DESCRIBE_CLASS(AnalogStick, (UniversalButton),
                       (dpadInner, dpadOuter, directionalPointer, dpadCosmetic, innerRadius,
                        pointerRadius),
                       (), ())

 protected:
  void wake() override;
  void update() override;
};

}  // namespace client::Vorn::ShootingGame
