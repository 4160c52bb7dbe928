#pragma once
#include <atomic>

#include "client/core/object.h"

namespace client::Parallal {

// A piece of work for the worker threads of ThreadTaskMaster.
class Task : public Object {
 public:
  Task();

  virtual void Execute();   // on a worker
  virtual void OnFinish();  // on the main thread, afterwards

  std::atomic<bool> finished = false;
  BOOST_DESCRIBE_CLASS(Task, (Object), (), (), ())
};

}  // namespace client::Parallal
