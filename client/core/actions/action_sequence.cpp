#include "client/core/actions/action_sequence.h"

#include "engine/base/log.h"

namespace client {

void ActionSequence::Append(int caller, const Delegate<void()>& action) {
  LUA_METHOD(Append, caller, action);
  int64_t number = appended_++;
  pending_[number] = {caller, action};
  ofCallers_[caller].push_back(number);
}

void ActionSequence::Remove(int caller) {
  LUA_METHOD(Remove, caller);
  auto found = ofCallers_.find(caller);
  if (found == ofCallers_.end()) return;
  for (int64_t number : found->second) pending_.erase(number);
  ofCallers_.erase(found);
}

void ActionSequence::Run(int count) {
  LUA_METHOD(Run, count);
  int64_t later = appended_;
  for (; count > 0 && !pending_.empty() && pending_.begin()->first < later; --count) {
    engine::guarded("ActionSequence", TakeOldest());
  }
}

Delegate<void()> ActionSequence::TakeOldest() {
  LUA_METHOD(TakeOldest);
  if (pending_.empty()) return none;
  auto oldest = pending_.begin();
  auto caller = ofCallers_.find(oldest->second.caller);
  caller->second.erase(caller->second.begin());
  if (caller->second.empty()) ofCallers_.erase(caller);
  return pending_.extract(oldest).mapped().action;
}

}  // namespace client
