#pragma once
#include "client/core/object.h"
#include "engine/scene/transform.h"

namespace client {

// Makes a picture as large as to cover a rectangle, and keeps its proportions.
class BackGroundFit : public engine::Component {
 public:
  static constexpr float DevelopWidth = 1920, DevelopHeigh = 1080;

  void FitCamera();

  Weak<engine::Transform> RootTransform;  // to cover
  float DevelopRate = DevelopHeigh / DevelopWidth;
  BOOST_DESCRIBE_CLASS(BackGroundFit, (engine::Component),
                       (DevelopWidth, DevelopHeigh, RootTransform, DevelopRate), (), ())

 protected:
  void start() override;
};

}  // namespace client
