#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Makes one of the large background pictures cover the whole screen, but never smaller than it is.
class BackgroundScaler : public engine::Component {
 public:
  void RefershTranSize();
  BOOST_DESCRIBE_CLASS(BackgroundScaler, (engine::Component), (), (), ())

 protected:
  void wake() override;
  void start() override;
};

}  // namespace client
