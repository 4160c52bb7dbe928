/*
 * Spreads callbacks over frames, with one ActionSequence for each kind of work. Start asks the
 * scripts' QualityConfig for the limits, AppendAction queues work, and Tick runs a share of every
 * queue. Destroy finishes two of the kinds and drops whatever else waits.
 */
#include "client/core/actions/action_sequence_manager.h"

#include <limits>

#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/run_here.h"
#include "client/core/slips.h"
#include "engine/base/log.h"

namespace client {

void ActionSequenceManager::Start() {
  LUA_METHOD(Start);
  using enum ActionSeqEnum;
  auto quality = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("QualityConfig");
  auto maxCount = quality.Get<GetActionMaxCountDelegate>("GetActionMaxCount");
  for (ActionSeqEnum kind : {GFXPlayer, HUDComponent, RCastle}) {
    engine::guarded("QualityConfig.GetActionMaxCount", [&] {
      std::optional<int> count = maxCount(kind);
      // Without an answer no entry is made, and Tick falls back to DefaultProcessCount.
      if (count) processCountOneceFrame_[kind] = *count;
      // An empty optional doesn't equal 0, so only an answered 0 is reported.
      if (count == 0) TellSetting("With a GetActionMaxCount of 0 nothing of its kind runs");
    });
  }
}

void ActionSequenceManager::AppendAction(ActionSeqEnum kind, int caller,
                                         const Delegate<void()>& action) {
  LUA_METHOD(AppendAction, kind, caller, action);
  RunHere(*this);
  CreateSequence(kind)->Append(caller, action);
}

void ActionSequenceManager::RemoveAction(ActionSeqEnum kind, int caller) {
  LUA_METHOD(RemoveAction, kind, caller);
  CreateSequence(kind)->Remove(caller);
}

void ActionSequenceManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  for (auto& [kind, sequence] : actionSequence_) {
    auto count = processCountOneceFrame_.find(kind);
    // The limit holds for each caller, not for the kind as a whole: with a limit of 2, three
    // callers with 5 callbacks each have 6 run in this frame.
    sequence->Run(count == processCountOneceFrame_.end() ? DefaultProcessCount : count->second);
  }
}

void ActionSequenceManager::Destroy() {
  LUA_METHOD(Destroy);
  // Work for the user interface and its effects is done now: these outlive the world, and nobody
  // would go on with it.
  for (ActionSeqEnum kind : {ActionSeqEnum::HUDComponent, ActionSeqEnum::GFXPlayer}) {
    // The largest int lets each caller's whole queue run. HUDComponent goes first, so work that
    // its callbacks append for GFXPlayer is still done. RCastle work is dropped by the clear
    // below.
    CreateSequence(kind)->Run(std::numeric_limits<int>::max());
  }
  actionSequence_.clear();
  processCountOneceFrame_.clear();
}

Ref<ActionSequence> ActionSequenceManager::CreateSequence(ActionSeqEnum kind) {
  LUA_METHOD(CreateSequence, kind);
  // The first request for a kind makes its sequence, so callers needn't check for one, even when
  // they only remove.
  Ref<ActionSequence>& sequence = actionSequence_[kind];
  if (!sequence) sequence = New<ActionSequence>();
  return sequence;
}

}  // namespace client

// Instantiates the members of both base templates for this manager here, which needs their
// definitions to be visible in this file.
template class client::ManagerBase<client::ActionSequenceManager>;
template class client::ModuleManager<client::ActionSequenceManager>;
