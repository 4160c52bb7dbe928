#pragma once
#include <string>
#include <vector>

namespace engine {

// The immediate debug display: whoever draws it asks for its texts anew each time.
class DebugDisplay {
 public:
  static void label(const std::string& text);
  // What was drawn since the last call, for whoever shows it.
  static std::vector<std::string> takeLabels();
};

}  // namespace engine
