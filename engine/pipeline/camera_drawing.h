#pragma once
#include "engine/pipeline/pipeline_asset.h"

namespace engine {

// The drawing of one camera in one frame. The cameras on a stack draw one after the other before
// any of them is finished.
class CameraDrawing {
 public:
  CameraDrawing(const Ref<DrawContext>& context, const Ref<Camera>& camera);

  void draw();
  void finishStack();

 private:
  void collectPasses();
  void run(const Ref<RenderPass>& pass);
  void handOutPicture();
  void cleanUp();

  Ref<DrawContext> context_;
  Ref<Camera> camera_;
  std::string name_;
  Ref<FrameData> frame_;
  PassList passes_;
};

}  // namespace engine
