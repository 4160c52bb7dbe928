#pragma once
#include <atomic>

#include "client/core/object.h"

namespace client::Parallal {

// A piece of work for the worker threads of ThreadTaskMaster.
class Task : public Object {
 public:
  Task();

  virtual void Execute();   // runs on a worker thread
  virtual void OnFinish();  // runs on the main thread when the work is done

  std::atomic<bool> finished = false;
  BOOST_DESCRIBE_CLASS(Task, (Object), (), (), ())
};

}  // namespace client::Parallal
