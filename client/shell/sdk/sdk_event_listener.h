#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Tells the rules that the device's back key is down.
class SDKEventListener : public engine::Component {
 public:
  SDKEventListener();
  // Called when the screen turns.
  void OnLandscapeChange(const std::string& orientation);
  BOOST_DESCRIBE_CLASS(SDKEventListener, (engine::Component), (), (), ())

 protected:
  void start() override;
  void update() override;
};

}  // namespace client
