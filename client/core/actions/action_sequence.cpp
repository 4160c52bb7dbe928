/*
 * Queues callbacks by caller and runs a limited number from the front of each queue. Run first
 * fixes how many each caller may have, then fetches them one at a time through TakeOldest.
 */
#include "client/core/actions/action_sequence.h"

#include <algorithm>
#include <vector>

#include "engine/base/log.h"

namespace client {

void ActionSequence::Append(int caller, const Delegate<void()>& action) {
  LUA_METHOD(Append, caller, action);
  pending_[caller].push_back(action);
}

void ActionSequence::Remove(int caller) {
  LUA_METHOD(Remove, caller);
  pending_.erase(caller);
}

void ActionSequence::Run(int count) {
  LUA_METHOD(Run, count);
  // The shares are noted before anything runs, since a callback may append or remove and so change
  // `pending_` during a loop over it. With a count of 2, a caller with 5 waiting gets 2 and one
  // with 1 gets 1.
  std::vector<std::pair<int, int>> due;
  for (const auto& [caller, actions] : pending_) {
    due.emplace_back(caller, std::min(count, static_cast<int>(actions.size())));
  }
  for (auto [caller, left] : due) {
    for (; left > 0; --left) engine::guarded("ActionSequence", TakeOldest(caller));
  }
}

// Takes the caller's oldest callback. None when an earlier callback has removed it.
ActionSequence::Action ActionSequence::TakeOldest(int caller) {
  LUA_METHOD(TakeOldest, caller);
  auto found = pending_.find(caller);
  if (found == pending_.end()) return none;
  Action oldest = std::move(found->second.front());
  found->second.pop_front();
  // An empty queue never stays in the map, so `front()` above has an element whenever the caller
  // is found.
  if (found->second.empty()) pending_.erase(found);
  return oldest;
}

}  // namespace client
