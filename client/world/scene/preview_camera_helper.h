#pragma once
#include "client/scene/scene_camera_helper.h"

namespace client {

// A camera mode that can also show the map from another place.
class PreviewCameraHelper : public SceneCameraHelper {
 public:
  // Draws the map from there into a texture, until it is cancelled.
  Ref<engine::RenderTexture> Preview(engine::Vec3 worldPos, engine::Vec2i resolution,
                                     int cullingMask);
  virtual void CancelPreview();
  bool IsPreviewing() const;
  // That of the present mode, while it shows a preview. No finger moves its camera then, and whoever sends it
  // somewhere leaves the preview first.
  static Ref<PreviewCameraHelper> Running();
  static void Leave();
  void Destory() override;
  BOOST_DESCRIBE_CLASS(PreviewCameraHelper, (SceneCameraHelper), (), (), ())

 protected:
  // What brings the camera back by MoveBigWorldCamera.
  virtual engine::Vec3 PreviewOrigin() = 0;

 private:
  bool EndPreview();

  bool isPreviewing_ = false;
  Ref<engine::RenderTexture> picture_;  // released also when the camera has gone with its scene
  engine::Vec3 originPos_;              // where a preview began
  int originMask_ = 0;
};

}  // namespace client
