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
  // Runs the oldest callbacks of each caller, `count` at most. Callbacks that are appended
  // meanwhile wait for the next run.
  void Run(int count);
  BOOST_DESCRIBE_CLASS(ActionSequence, (Object), (), (), ())

 private:
  using Action = Delegate<void()>;
  Action TakeOldest(int caller);

  std::map<int, std::deque<Action>> pending_;  // callbacks that wait, by caller
};

}  // namespace client
