#pragma once
#include "client/core/timers/timer.h"

namespace client {

// A timer that answers true once, when the delay has passed.
class OnceTimer : public Timer {
 public:
  explicit OnceTimer(float delay);

  bool Update(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(OnceTimer, (Timer), (), (), ())
};

}  // namespace client
