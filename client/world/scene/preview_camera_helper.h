#pragma once
#include "client/scene/scene_camera_helper.h"

namespace client {

// A camera mode that can also show the map from another place.
class PreviewCameraHelper : public SceneCameraHelper {
 public:
  // Draws the map from another place into a texture, until that is cancelled.
  Ref<engine::RenderTexture> Preview(engine::Vec3 worldPos, engine::Vec2i resolution,
                                     int cullingMask);
  virtual void CancelPreview();
  bool IsPreviewing() const;
  // The present mode's helper while it shows a preview, or none. No finger moves its camera then,
  // and whoever sends it somewhere leaves the preview first.
  static Ref<PreviewCameraHelper> Running();
  static void Leave();
  void Destory() override;
  BOOST_DESCRIBE_CLASS(PreviewCameraHelper, (SceneCameraHelper), (), (), ())

 protected:
  // The position with which MoveBigWorldCamera brings the camera back.
  virtual engine::Vec3 PreviewOrigin() = 0;

 private:
  bool EndPreview();

  bool isPreviewing_ = false;
  Ref<engine::RenderTexture> picture_;  // released also when the camera has gone with its scene
  engine::Vec3 originPos_;              // the camera returns there after a preview
  int originMask_ = 0;
};

}  // namespace client
