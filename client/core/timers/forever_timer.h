#pragma once
#include "client/core/timers/timer.h"

namespace client {

// A timer that answers true at every update after the delay.
class ForeverTimer : public Timer {
 public:
  explicit ForeverTimer(float delay);

  bool Update(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(ForeverTimer, (Timer), (), (), ())
};

}  // namespace client
