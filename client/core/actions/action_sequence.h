#pragma once
#include <map>
#include <unordered_map>
#include <vector>

#include "client/core/object.h"

namespace client {

// Callbacks of many callers that wait for their turn, oldest first.
class ActionSequence : public Object {
 public:
  void Append(int caller, const Delegate<void()>& action);
  void Remove(int caller);
  // Runs the oldest ones, at most so many. What is appended on the way waits for the next run.
  void Run(int count);
  BOOST_DESCRIBE_CLASS(ActionSequence, (Object), (), (), ())

 private:
  struct Pending {
    int caller;
    Delegate<void()> action;
  };
  Delegate<void()> TakeOldest();

  std::map<int64_t, Pending> pending_;                       // by their numbers
  std::unordered_map<int, std::vector<int64_t>> ofCallers_;  // the numbers of each caller
  int64_t appended_ = 0;
};

}  // namespace client
