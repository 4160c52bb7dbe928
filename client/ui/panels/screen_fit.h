#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"
#include "engine/scene/component.h"

namespace client {

// Fits the game's picture into a part of the screen, so that it keeps the proportions it was designed
// for. Off until the rules switch it on.
class ScreenFit : public engine::Component {
 public:
  static constexpr float DevelopWidth = 1920, DevelopHeigh = 1080;
  static inline bool IsNeedAdjust = false;

  // Whether a touch lies in the present camera's part of the screen.
  static bool IsInputValidate(engine::Vec2 position);
  BOOST_DESCRIBE_CLASS(ScreenFit, (engine::Component), (DevelopWidth, DevelopHeigh, IsNeedAdjust),
                       (), ())
};

}  // namespace client
