#pragma once
#include <vector>

#include "engine/math/math.h"

namespace engine {

class Graphic;
struct RunningFade;

// A colour that may be on its way to another.
struct Fading {
  Color now = Color::white;
  int latest = 0;  // the number of the fade that counts
};

// What a graphic is multiplied by changes over time. Follows unscaled time.
struct Fades {
  // Ends a former one. Without seconds it is done at once.
  static void start(Graphic& graphic, Fading Graphic::*fading, const Color& to, float seconds);
  // For the layout step.
  static void step();

 private:
  static std::vector<RunningFade>& running();
};

}  // namespace engine
