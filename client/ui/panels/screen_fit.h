#pragma once
#include "client/core/object.h"
#include "engine/graphics/camera.h"

namespace client {

// Fits the game's picture into a part of the screen, so that it keeps the proportions it was
// designed for. The rules switch this on when they want it.
class ScreenFit : public engine::Component {
 public:
  static constexpr float DevelopWidth = 1920, DevelopHeigh = 1080;
  static inline bool IsNeedAdjust = false;
  static inline Weak<engine::SceneObject> backCameraGo;
  static inline engine::Vec2 UICameraRect{1, 1};  // pixels that the interface's camera shows

  ScreenFit();

  // Gives the camera a part of the screen, with bars above and below, or at the sides.
  void FitCamera(const Ref<engine::Camera>& camera);
  void FitUICamera(const Ref<engine::Camera>& camera);
  // Whether a touch lies in the present camera's part of the screen.
  static bool IsInputValidate(engine::Vec2 position);

  float ScreenRate() const;  // the screen's height divided by its width
  // The share of the screen that the picture takes, in height and in width.
  float cameraRectHeightRate() const;
  float cameraRectWidthRate() const;

  float DevelopRate = DevelopHeigh / DevelopWidth;
  int curScreenHeight = 0, curScreenWidth = 0;  // the screen's size when this component was made
  BOOST_DESCRIBE_CLASS(ScreenFit, (engine::Component),
                       (DevelopWidth, DevelopHeigh, IsNeedAdjust, backCameraGo, UICameraRect,
                        DevelopRate, curScreenHeight, curScreenWidth),
                       (), ())
};

}  // namespace client
