#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/graphics/render_texture.h"
#include "engine/scene/component.h"
#include "engine/ui/raw_image.h"

namespace client {

// Shows one frame of the current scene camera in the image of its object.
class RenderCameraToTexture : public engine::Component {
 public:
  // Two frames later the callback gets the tag.
  void RenderFrameToTexture(int tag, const Delegate<void(int)>& callback);
  engine::Routine RunTask(int tag, Delegate<void(int)> callback);

  int textureWidth = 100, textureHeight = 100;
  BOOST_DESCRIBE_CLASS(RenderCameraToTexture, (engine::Component), (textureWidth, textureHeight),
                       (), ())

 protected:
  void wake() override;
  void onDestroy() override;

 private:
  Ref<engine::RenderTexture> texture_;
  Weak<engine::RawImage> image_;
};

}  // namespace client
