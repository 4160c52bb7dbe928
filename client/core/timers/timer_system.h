#pragma once
#include <deque>
#include <set>
#include <vector>

#include "client/core/singleton.h"
#include "client/core/timers/timer_data.h"

namespace client {

// One-shot callbacks after some seconds of real time, which the time scale doesn't touch. The
// start-up component ticks it once a frame.
class TimerSystem : public Singleton<TimerSystem> {
 public:
  TimerSystem();

  // Calls back after this delay. Answers the timer's id, from 1 on, or -1 without a callback.
  int DelaySeconds(float delay, Delegate<void()> callback);
  // Cancels a timer. An id that has fired already, or never was one, is ignored.
  void DelTimer(int timerId);
  void Tick(float deltaTime);

  int GetNewTimerId();
  // Takes a timer out of service and keeps it for later use.
  void ReceiveTimer(Ref<TimerData> timer);
  BOOST_DESCRIBE_CLASS(TimerSystem, (Singleton<TimerSystem>), (), (), ())

 private:
  std::vector<Ref<TimerData>> waitAddTimer_;  // timers added since the last tick
  std::vector<Ref<TimerData>> tickTimer_;
  std::set<int> waitDelTimer_;  // ids of cancelled timers that are still listed
  std::deque<Ref<TimerData>> receivedTimer_;
  int timerId_ = 0;
  bool isTicking_ = false;
};

}  // namespace client
