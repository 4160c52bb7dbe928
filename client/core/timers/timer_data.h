#pragma once
#include "client/core/object.h"

namespace client {

// One callback that TimerSystem is to make.
class TimerData : public Object {
 public:
  TimerData();

  // Calls back when the time has come. True when that is done, or nobody is left to call.
  bool Tick(float deltaTime);
  double Due() const;  // in real time
  // Empties it for its next use.
  void Receive();

  int timerId = -1;
  float targetTime = 0;  // seconds from the start
  double startTime = 0;  // real time
  Delegate<void()> finishAction;
  BOOST_DESCRIBE_CLASS(TimerData, (Object), (timerId, targetTime, startTime, finishAction), (), ())
};

}  // namespace client
