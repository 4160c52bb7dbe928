#pragma once
#include <string>
#include <vector>

#include "engine/base/callback.h"
#include "engine/graphics/camera.h"
#include "engine/pipeline/draw_context.h"

namespace engine {

// What was drawn in one pass of a camera, or by a listener outside of any.
struct DrawnPass {
  std::string camera;
  std::string name;
  std::vector<std::string> targets;  // in the order of their first draw
  int draws = 0;
  std::vector<std::string> steps;  // after the name of their command buffer
};
BOOST_DESCRIBE_STRUCT(DrawnPass, (), (camera, name, targets, draws, steps))

// The last part of a frame: every camera draws, the lowest depth first, each with its passes in the
// order of their events. Nothing is shown; what would have been drawn is written down.
class Rendering {
 public:
  static CallbackList<void(const Ref<DrawContext>&)>& onBeginFrame();
  static CallbackList<void(const Ref<DrawContext>&, const Ref<Camera>&)>& onBeginCamera();
  static CallbackList<void(const Ref<DrawContext>&)>& onEndFrame();

  // Of the last frame, without passes that did nothing.
  static const std::vector<DrawnPass>& passes();
  // The same as text: a line for each camera, indented ones for its passes and their steps.
  static std::vector<std::string> record();

  // For the frame loop.
  static void drawFrame();
};

}  // namespace engine
