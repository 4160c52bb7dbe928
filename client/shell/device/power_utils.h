#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Shows developers what the game takes from the battery.
class PowerUtils : public engine::Component {
 public:
  PowerUtils();

  // Rich text: capacity and voltage, then current, power and the hours that a full battery lasts.
  static std::string CurPowerState();
  BOOST_DESCRIBE_CLASS(PowerUtils, (engine::Component), (), (), ())
};

}  // namespace client
