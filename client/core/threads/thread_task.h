#pragma once
#include "client/core/threads/parallal/fixed_task.h"

namespace client {

// Work for a worker thread on one value of any type.
template <class T>
class ThreadTask : public Parallal::Task {
 public:
  void Execute() override {
    LUA_METHOD(Execute);
    mainFunc(arg1);
  }
  void OnFinish() override {
    LUA_METHOD(OnFinish);
    finishFunc();
  }

  Delegate<void(T)> mainFunc;
  FinishFunc finishFunc;
  T arg1{};
  BOOST_DESCRIBE_CLASS(ThreadTask, (Parallal::Task), (mainFunc, finishFunc, arg1), (), ())
};

}  // namespace client
