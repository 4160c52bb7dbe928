#pragma once
#include <vector>

#include "engine/math/math.h"

namespace engine {

class Graphic;
struct RunningFade;

// A colour that may be on its way to another one.
struct Fading {
  Color now = Color::white;
  int latest = 0;  // the number of the fade that counts
};

// Changes over time the colours by which graphics are multiplied. Follows unscaled time.
struct Fades {
  // Begins a fade of a graphic, and ends an earlier one of the same colour. With 0 seconds it
  // is done at once.
  static void start(Graphic& graphic, Fading Graphic::*fading, const Color& to, float seconds);
  // Moves all fades on by a frame. The layout step calls this.
  static void step();

 private:
  static std::vector<RunningFade>& running();
};

}  // namespace engine
