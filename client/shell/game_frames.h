#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Leads the modules, and whatever else needs every frame, through the engine's passes.
// In each pass the scene's components have had their turn before.
class GameFrames : public engine::Component {
 public:
  GameFrames();
  BOOST_DESCRIBE_CLASS(GameFrames, (engine::Component), (), (), ())

 protected:
  void update() override;
  void lateUpdate() override;
  void follow() override;
};

}  // namespace client
