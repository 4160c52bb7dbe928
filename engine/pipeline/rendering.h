#pragma once
#include <string>
#include <vector>

#include "engine/base/callback.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/draw_context.h"

namespace engine {

// The last part of a frame: every camera draws, the lowest depth first, each with its passes in the
// order of their events. Nothing is shown; what would have been drawn is written down.
class Rendering {
 public:
  static CallbackList<void(const Ref<DrawContext>&)>& onBeginFrame();
  static CallbackList<void(const Ref<DrawContext>&, const Ref<Camera>&)>& onBeginCamera();
  static CallbackList<void(const Ref<DrawContext>&)>& onEndFrame();

  // Of the last frame, without passes that did nothing.
  static std::vector<DrawnPass> passes();
  // The same as text: a line for each camera, indented ones for its passes and their steps.
  static std::vector<std::string> record();

  // For the frame loop.
  static void drawFrame();
  // For Camera::drawNow.
  static void drawNow(const Ref<Camera>& camera);
  // Outside all cameras, so it sets a texture as its target first.
  static void drawNow(const Ref<CommandBuffer>& buffer);
};

}  // namespace engine
