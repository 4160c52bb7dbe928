#pragma once
#include <string>
#include <vector>

#include "engine/base/callback.h"
#include "engine/graphics/camera.h"

namespace engine {

// The last part of a frame: every camera draws, the lowest depth first. Nothing is shown; what would
// have been drawn can be read as text.
class Rendering {
 public:
  static CallbackList<void()>& onBeginFrame();
  static CallbackList<void(const Ref<Camera>&)>& onBeginCamera();
  static CallbackList<void()>& onEndFrame();

  // Of the last frame: a line for each camera, then one for each of its steps, indented.
  static const std::vector<std::string>& record();

  // For the frame loop.
  static void drawFrame();
};

}  // namespace engine
