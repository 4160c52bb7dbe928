#pragma once
#include "client/core/object.h"

namespace client {

// Base of timers that their owner moves on with a frame time of its own choosing, and that answer
// whether the owner should act now.
class Timer : public Object {
 public:
  explicit Timer(float delay);

  virtual void Reset();
  virtual bool Update(float deltaTime) = 0;

  void Pause();
  void Resume();
  // Ends the timer: it answers false from now on, until a reset.
  void Kill();
  bool IsOver() const;
  bool IsPause() const;
  float Remaining() const;
  BOOST_DESCRIBE_CLASS(Timer, (Object), (), (), ())

 protected:
  // Adds the passed time. True once the delay is over.
  bool Gather(float deltaTime);

 private:
  float delay_;
  float delayTimer_ = 0;
  bool isOver_ = false;
  bool isPause_ = false;
};

}  // namespace client
