#pragma once
#include <string>
#include <vector>

#include "engine/math/math.h"

namespace engine {

// The immediate debug display: whoever draws it asks for its texts and lines anew each time.
class DebugDisplay {
 public:
  static void label(const std::string& text);
  struct Line {
    Vec3 from, to;
    Color color;
  };
  static void line(const Line& line);
  // What was drawn since the last call, for whoever shows it.
  static std::vector<std::string> takeLabels();
  static std::vector<Line> takeLines();
};

// The engine's profiler as it was last switched. There is none here to write its logs.
struct Profiler {
  std::string logFile;
  bool enabled = false;
  bool binaryLog = false;  // goes to the log file's name with ".raw"
};

Profiler& profiler();

}  // namespace engine
