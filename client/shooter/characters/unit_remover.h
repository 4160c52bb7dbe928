#pragma once
#include "client/shooter/characters/cha_life.h"
#include "engine/scene/component.h"

namespace client::Vorn::ShootingGame {

// Lets its object sink into the ground during its last second.
class UnitRemover : public engine::Component {
 public:
  UnitRemover();

  ChaLife chaState;
  float duration = 1;  // seconds until the object is under the ground
  BOOST_DESCRIBE_CLASS(UnitRemover, (engine::Component), (chaState, duration), (), ())

 protected:
  void fixedUpdate() override;
};

}  // namespace client::Vorn::ShootingGame
