#pragma once
#include "client/core/timers/timer.h"

namespace client {

// A timer that answers true once in every period after the delay.
class RepeatTimer : public Timer {
 public:
  RepeatTimer(float delay, float repeat);

  void Reset() override;
  bool Update(float deltaTime) override;
  BOOST_DESCRIBE_CLASS(RepeatTimer, (Timer), (), (), ())

 private:
  float repeat_;
  float repeatTimer_ = 0;
};

}  // namespace client
