#pragma once
#include <deque>
#include <map>

#include "client/core/object.h"

namespace client {

// Callbacks of many callers that wait for their turn.
class ActionSequence : public Object {
 public:
  void Append(int caller, const Delegate<void()>& action);
  void Remove(int caller);
  // Runs the oldest ones of each caller, at most so many. What is appended on the way waits for the next run.
  void Run(int count);
  BOOST_DESCRIBE_CLASS(ActionSequence, (Object), (), (), ())

 private:
  using Action = Delegate<void()>;
  Action TakeOldest(int caller);

  std::map<int, std::deque<Action>> pending_;  // by caller
};

}  // namespace client
