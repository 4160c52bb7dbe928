#pragma once
#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace client::Vorn::ShootingGame {

// Lets its object follow the hero, or another character, while the camera manager leaves the camera
// alone.
class CamFollow : public engine::Component {
 public:
  CamFollow();

  bool isEnable = false;
  engine::Vec3 offset{0, 11, -10.6f};
  Weak<engine::Transform> followCharacter;
  BOOST_DESCRIBE_CLASS(CamFollow, (engine::Component), (isEnable, offset, followCharacter), (), ())

 protected:
  void lateUpdate() override;
};

}  // namespace client::Vorn::ShootingGame
