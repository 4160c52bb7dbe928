#pragma once
#include "client/core/object.h"
#include "engine/graphics/camera.h"

namespace client {

// Fits the game's picture into a part of the screen, so that it keeps the proportions it was designed
// for. Off until the rules switch it on.
class ScreenFit : public engine::Component {
 public:
  static constexpr float DevelopWidth = 1920, DevelopHeigh = 1080;
  static inline bool IsNeedAdjust = false;
  static inline Weak<engine::SceneObject> backCameraGo;
  static inline engine::Vec2 UICameraRect{1, 1};  // what the interface's camera shows, in pixels

  ScreenFit();

  // Bars above and below, or at the sides.
  void FitCamera(const Ref<engine::Camera>& camera);
  void FitUICamera(const Ref<engine::Camera>& camera);
  // Whether a touch lies in the present camera's part of the screen.
  static bool IsInputValidate(engine::Vec2 position);

  float ScreenRate() const;  // height by width
  // The picture's share of the screen.
  float cameraRectHeightRate() const;
  float cameraRectWidthRate() const;

  float DevelopRate = DevelopHeigh / DevelopWidth;
  int curScreenHeight = 0, curScreenWidth = 0;  // when it was made
  BOOST_DESCRIBE_CLASS(ScreenFit, (engine::Component),
                       (DevelopWidth, DevelopHeigh, IsNeedAdjust, backCameraGo, UICameraRect,
                        DevelopRate, curScreenHeight, curScreenWidth),
                       (), ())
};

}  // namespace client
