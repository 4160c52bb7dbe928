#pragma once
#include "client/core/object.h"
#include "engine/graphics/material.h"
#include "engine/scene/component.h"

namespace client::Vorn::ShootingGame {

// Lets the animation clips of its object keep their speed in bullet time.
class AnimUnTimeScale : public engine::Component {
 public:
  AnimUnTimeScale();
  BOOST_DESCRIBE_CLASS(AnimUnTimeScale, (engine::Component), (), (), ())

 protected:
  void lateUpdate() override;

 private:
  float timeScale_ = 1;
};

// Lets the movements in its object's shader keep their speed in bullet time.
class ShaderUnTimeScale : public engine::Component {
 public:
  ShaderUnTimeScale();
  BOOST_DESCRIBE_CLASS(ShaderUnTimeScale, (engine::Component), (), (), ())

 protected:
  void lateUpdate() override;

 private:
  float timeScale_ = 1;
  Ref<engine::Material> material_;  // material that was last told the speed
};

}  // namespace client::Vorn::ShootingGame
