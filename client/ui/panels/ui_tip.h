#pragma once
#include "client/core/object.h"
#include "engine/ui/button.h"

namespace client {

// A message whose one button ends the application.
class UITip : public engine::Component {
 public:
  void Quit();

  Weak<engine::Button> btn;
  BOOST_DESCRIBE_CLASS(UITip, (engine::Component), (btn), (), ())

 protected:
  void start() override;
};

}  // namespace client
