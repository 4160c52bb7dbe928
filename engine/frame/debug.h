#pragma once
#include <string>
#include <vector>

#include "engine/graphics/texture.h"
#include "engine/math/math.h"

namespace engine {

// The immediate debug display: whoever draws it asks for its texts, lines and pictures anew each time.
class DebugDisplay {
 public:
  struct Line {
    Vec3 from, to;
    Color color;
  };
  struct Picture {
    Ref<Texture> texture;
    Rect place;  // on the screen, measured from its upper left corner
  };

  static void label(const std::string& text);
  static void line(const Line& line);
  static void picture(const Ref<Texture>& texture, const Rect& place);
  // What was drawn since the last call, for whoever shows it.
  static std::vector<std::string> takeLabels();
  static std::vector<Line> takeLines();
  static std::vector<Picture> takePictures();
};

// The engine's profiler as it was last switched. There is none here to write its logs.
struct Profiler {
  std::string logFile;
  bool enabled = false;
  bool binaryLog = false;  // goes to the log file's name with ".raw"
};

Profiler& profiler();

}  // namespace engine
