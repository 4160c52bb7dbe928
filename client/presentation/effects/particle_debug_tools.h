#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/graphics/texture.h"
#include "engine/motion/emitter.h"

namespace client {

// Marks the particle systems that are on the screen, for developers, and switches them on and off.
class ParticleDebugTools : public engine::Component {
 public:
  ParticleDebugTools();

  std::vector<Ref<engine::Emitter>> RenderParticleSystems() const;  // all systems of the scene

  bool IsShowDebug = false;
  bool IsCloseAll = false;  // turned on it switches the systems on, turned off it switches them off
  BOOST_DESCRIBE_CLASS(ParticleDebugTools, (engine::Component), (IsShowDebug, IsCloseAll), (), ())

 protected:
  void wake() override;
  void update() override;
  void lateUpdate() override;

 private:
  Ref<engine::Texture> mark_;
  std::vector<Weak<engine::Emitter>> all_, onScreen_;
  float lastLook_ = -1;  // unscaled time of the last look for systems
  bool wasCloseAll_ = false;
};

}  // namespace client
