#pragma once
#include "client/core/object.h"

namespace client::GameAction {

// Something that takes time. Its owner starts it and moves it on.
class Action : public Object {
 public:
  virtual void Start() = 0;
  virtual void Revert() = 0;
  virtual void Pause() = 0;
  virtual void Reset() = 0;
  virtual void Resume() = 0;
  virtual void Destroy() = 0;
  virtual void Tick(float deltaTime) = 0;
  virtual void Stop() = 0;
  BOOST_DESCRIBE_CLASS(Action, (Object), (), (), ())
};

}  // namespace client::GameAction
