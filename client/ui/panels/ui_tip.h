#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// A message whose one button ends the application.
class UITip : public engine::Component {
 public:
  void Quit();
  BOOST_DESCRIBE_CLASS(UITip, (engine::Component), (), (), ())
};

}  // namespace client
