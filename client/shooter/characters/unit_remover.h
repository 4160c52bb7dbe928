#pragma once
#include "client/shooter/characters/cha_life.h"
#include "engine/scene/component.h"

namespace client::Vorn::ShootingGame {

// Lets what it stands on sink into the ground during its last second.
class UnitRemover : public engine::Component {
 public:
  UnitRemover();

  ChaLife chaState;
  float duration = 1;  // seconds
  BOOST_DESCRIBE_CLASS(UnitRemover, (engine::Component), (chaState, duration), (), ())

 protected:
  void fixedUpdate() override;
};

}  // namespace client::Vorn::ShootingGame
