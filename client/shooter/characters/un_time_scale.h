#pragma once
#include "client/core/object.h"
#include "engine/graphics/material.h"
#include "engine/scene/component.h"

namespace client::Vorn::ShootingGame {

// Lets the clips of its object play at their own speed in bullet time.
class AnimUnTimeScale : public engine::Component {
 public:
  AnimUnTimeScale();
  BOOST_DESCRIBE_CLASS(AnimUnTimeScale, (engine::Component), (), (), ())

 protected:
  void lateUpdate() override;

 private:
  float timeScale_ = 1;
};

// The same for what its object's shader moves.
class ShaderUnTimeScale : public engine::Component {
 public:
  ShaderUnTimeScale();
  BOOST_DESCRIBE_CLASS(ShaderUnTimeScale, (engine::Component), (), (), ())

 protected:
  void lateUpdate() override;

 private:
  float timeScale_ = 1;
  Ref<engine::Material> material_;  // that was told of it
};

}  // namespace client::Vorn::ShootingGame
