#pragma once
#include <string>
#include <vector>

#include "engine/graphics/texture.h"
#include "engine/math/math.h"

namespace engine {

// Texts, lines and pictures that debug tools draw over the game, anew in each frame. Whoever shows
// them takes them here.
class DebugDisplay {
 public:
  struct Line {
    Vec3 from, to;
    Color color;
  };
  struct Picture {
    Ref<Texture> texture;
    Rect place;  // the picture's place on the screen, from its upper left corner
  };

  static void label(const std::string& text);
  static void line(const Line& line);
  static void picture(const Ref<Texture>& texture, const Rect& place);
  // What debug tools have drawn since the last call, for whoever shows it.
  static std::vector<std::string> takeLabels();
  static std::vector<Line> takeLines();
  static std::vector<Picture> takePictures();
};

// The settings of the engine's profiler. Nothing here writes its logs; a real one
// would follow them.
struct Profiler {
  std::string logFile;
  bool enabled = false;
  bool binaryLog = false;  // the profiler's log is binary, and ".raw" is added to its name
};

Profiler& profiler();

}  // namespace engine
