#pragma once
#include "client/core/threads/parallal/task.h"

namespace client {

using SlaveFunc = Delegate<void(float)>;
using FinishFunc = Delegate<void()>;

}  // namespace client

namespace client::Parallal {

// Work for a worker thread with one number. The object is used again once it is finished.
class FixedTask : public Task {
 public:
  FixedTask(SlaveFunc workFunc, FinishFunc finishCallback, float arg1);

  void Execute() override;
  void OnFinish() override;

  SlaveFunc mainFunc;
  FinishFunc finishFunc;
  float arg1;
  BOOST_DESCRIBE_CLASS(FixedTask, (Task), (mainFunc, finishFunc, arg1), (), ())
};

}  // namespace client::Parallal
