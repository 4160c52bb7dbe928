#pragma once
#include <string>
#include <vector>

#include "engine/base/callback.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/draw_context.h"

namespace engine {

// The last part of a frame, in which every camera draws, the lowest depth first, each
// with its passes in the order of their events. Nothing is shown; what would have been
// drawn is written down.
class Rendering {
 public:
  static CallbackList<void(const Ref<DrawContext>&)>& onBeginFrame();
  static CallbackList<void(const Ref<DrawContext>&, const Ref<Camera>&)>& onBeginCamera();
  static CallbackList<void(const Ref<DrawContext>&)>& onEndFrame();

  // What the passes of the last frame have drawn, without passes that did nothing.
  static std::vector<DrawnPass> passes();
  // What the last frame has drawn, as text: a line for each camera, indented ones for its passes
  // and their steps.
  static std::vector<std::string> record();

  // Lets all cameras draw. The frame loop calls this.
  static void drawFrame();
  // Lets one camera draw at once; for Camera::drawNow.
  static void drawNow(const Ref<Camera>& camera);
  // Carries out a buffer at once, outside all cameras, so the buffer has to set a texture as
  // its target first.
  static void drawNow(const Ref<CommandBuffer>& buffer);
};

}  // namespace engine
