/*
 * Calls one delegate with the stored number as the work and another as its end; both stay set, so
 * the object can run again.
 */
#include "client/core/threads/parallal/fixed_task.h"

namespace client::Parallal {

FixedTask::FixedTask(SlaveFunc workFunc, FinishFunc finishCallback, float arg1)
    : mainFunc(workFunc), finishFunc(finishCallback), arg1(arg1) {
  LUA_CONSTRUCTOR(FixedTask, workFunc, finishCallback, arg1);
}

void FixedTask::Execute() {
  LUA_METHOD(Execute);
  mainFunc(arg1);
}

void FixedTask::OnFinish() {
  LUA_METHOD(OnFinish);
  finishFunc();
}

}  // namespace client::Parallal
