#pragma once
#include "client/core/object.h"
#include "engine/ui/ui.h"

namespace client::Vorn::UI {

// A slider of the game.
class USlider : public engine::Graphic {
 public:
  float value = 0;  // 0 to 1
  BOOST_DESCRIBE_CLASS(USlider, (engine::Graphic), (value), (), ())
};

}  // namespace client::Vorn::UI
