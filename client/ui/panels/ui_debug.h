#pragma once
#include <string>

#include "client/core/object.h"

namespace client {

// Texts of the debug display.
class UIDebug {
 public:
  static void GUILogLabel(const std::string& text);
};

}  // namespace client
