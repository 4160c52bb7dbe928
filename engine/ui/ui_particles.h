#pragma once
#include "engine/motion/emitter.h"
#include "engine/ui/ui.h"

namespace engine {

// Shows the particles of its object and of those below it among the graphics of the user interface.
// Pointers pass through them.
class UiParticles : public Graphic {
 public:
  UiParticles() { pointerTarget = false; }

  void play();
  void stop();
  BOOST_DESCRIBE_CLASS(UiParticles, (Graphic), (), (), ())

 protected:
  void buildMesh(VertexHelper&) override {}  // particles move too fast for a mesh of their own
};

}  // namespace engine
