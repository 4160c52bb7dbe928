#pragma once
#include "client/core/object.h"

namespace client {

// One callback that TimerSystem is to make.
class TimerData : public Object {
 public:
  TimerData();

  // Calls back when the time has come. True when that is done, or when nobody is left to call.
  bool Tick(float deltaTime);
  double Due() const;  // the real time of the callback
  // Empties the timer for its next use.
  void Receive();

  int timerId = -1;
  float targetTime = 0;  // seconds from the start to the callback
  double startTime = 0;  // the real time of the start
  Delegate<void()> finishAction;
  BOOST_DESCRIBE_CLASS(TimerData, (Object), (timerId, targetTime, startTime, finishAction), (), ())
};

}  // namespace client
