#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/graphics/render_texture.h"
#include "engine/scene/component.h"
#include "engine/ui/raw_image.h"

namespace client {

// Shows one frame of the current scene's camera in the UI image on the same object.
class RenderCameraToTexture : public engine::Component {
 public:
  // Takes the picture, and calls back with the tag two frames later.
  void RenderFrameToTexture(int tag, const Delegate<void(int)>& callback);
  engine::Routine RunTask(int tag, Delegate<void(int)> callback);

  int textureWidth = 100, textureHeight = 100;  // count from the first picture on
  BOOST_DESCRIBE_CLASS(RenderCameraToTexture, (engine::Component), (textureWidth, textureHeight),
                       (), ())

 protected:
  void onDestroy() override;

 private:
  void TakeTexture();

  Ref<engine::RenderTexture> texture_;
  Weak<engine::RawImage> image_;
};

}  // namespace client
