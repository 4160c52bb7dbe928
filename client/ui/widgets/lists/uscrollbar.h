#pragma once
#include "client/core/object.h"
#include "engine/ui/slider.h"

namespace client::Vorn::UI {

// The bar of the game's lists.
class UScrollbar : public engine::Scrollbar {
 public:
  BOOST_DESCRIBE_CLASS(UScrollbar, (engine::Scrollbar), (), (), ())
};

}  // namespace client::Vorn::UI
