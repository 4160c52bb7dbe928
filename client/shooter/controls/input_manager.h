#pragma once
#include "client/core/scene_singleton.h"
#include "client/shooter/characters/cha_life.h"
#include "client/shooter/controls/analog_stick.h"

namespace client::Vorn::ShootingGame {

// Lets the player lead the hero with stick and buttons.
class InputManager : public SceneSingleton<InputManager> {
 public:
  Ref<ChaState> chaState();  // the main player's character
  void DoStart();            // lets the fire button work from here on
  void DoUpdate(float deltaTime);
  void Move(engine::Vec3 moveDir);

  void OnActivateAttack(int i);
  void OnCancelAttack(int i);
  void OnActivateLightSaberAttack(int i);
  void OnCancelLightSaberAttack(int i);

  Weak<AnalogStick> inputMove;
  Weak<engine::Transform> skillCanceller;
  Weak<UniversalButton> attackButtons, lightSaberAttackButton;
  Weak<UI::UImage> attackImage;
  bool lerpStopping = false;  // the hero runs out when the stick is let go
  float moveSpeed = 0;        // how fast the hero stops when the stick is let go
  engine::Vec3 cachedInput;
  bool IsAttackBtnHold = false, IsLightSaberAttackBtnHold = false;
  BOOST_DESCRIBE_CLASS(InputManager, (SceneSingleton<InputManager>),
                       (inputMove, skillCanceller, attackButtons, lightSaberAttackButton,
                        attackImage, lerpStopping, moveSpeed, cachedInput, IsAttackBtnHold,
                        IsLightSaberAttackBtnHold, _chaState),
                       (), ())

 private:
  ChaLife _chaState;
};

}  // namespace client::Vorn::ShootingGame
