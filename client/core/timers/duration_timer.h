#pragma once
#include "client/core/timers/timer.h"

namespace client {

// A timer that answers true at every update after the delay, until the duration is over.
class DurationTimer : public Timer {
 public:
  DurationTimer(float delay, float duration);

  void Reset() override;
  bool Update(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(DurationTimer, (Timer), (), (), ())

 private:
  float duration_;
  float durationTimer_ = 0;
};

}  // namespace client
