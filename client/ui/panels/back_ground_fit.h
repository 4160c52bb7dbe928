#pragma once
#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace engine {
class Texture;
}

namespace client {

// Makes a picture large enough to cover a rectangle, and keeps its proportions.
class BackGroundFit : public engine::Component {
 public:
  BackGroundFit();

  static constexpr float DevelopWidth = 1920, DevelopHeigh = 1080;

  void FitCamera();

  Weak<engine::Transform> RootTransform;  // the rectangle that the picture covers
  float DevelopRate = DevelopHeigh / DevelopWidth;
  BOOST_DESCRIBE_CLASS(BackGroundFit, (engine::Component),
                       (DevelopWidth, DevelopHeigh, RootTransform, DevelopRate), (), ())

 protected:
  void lateUpdate() override;

 private:
  engine::Vec2 BaseSize() const;

  Weak<engine::Texture> fitted_;
  engine::Vec2 covered_;
};

}  // namespace client
