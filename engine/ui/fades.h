#pragma once
#include <vector>

#include "engine/math/math.h"

namespace engine {

class Graphic;
struct RunningFade;

// Graphics whose tint changes over time.
struct Fades {
  static void start(Graphic& graphic, const Color& tint, float seconds);
  // For the layout step.
  static void step();

 private:
  static std::vector<RunningFade>& running();
};

}  // namespace engine
