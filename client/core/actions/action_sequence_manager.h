#pragma once
#include "client/core/actions/action_sequence.h"
#include "client/core/collections/ordered_map.h"
#include "client/core/module_manager.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(ActionSeqEnum, None, GFXPlayer, HUDComponent, RCastle)

using GetActionMaxCountDelegate = Delegate<std::optional<int>(ActionSeqEnum kind)>;

// Does work of a few kinds in the next frames. The rules say how many callbacks of a kind run for
// each caller in one frame, so that weaker devices do less at once. A caller that changes its mind
// removes its callback and appends the new one.
class ActionSequenceManager : public ModuleManager<ActionSequenceManager> {
 public:
  // Callbacks in a frame, for a kind whose count the rules don't tell.
  static constexpr int DefaultProcessCount = 2;

  void Start() override;
  // The callback runs in a later frame, never inside this call.
  void AppendAction(ActionSeqEnum kind, int caller, const Delegate<void()>& action);
  // Drops all callbacks of this kind that the caller has waiting.
  void RemoveAction(ActionSeqEnum kind, int caller);
  void Tick(float deltaTime) override;
  void Destroy() override;

  Ref<ActionSequence> CreateSequence(ActionSeqEnum kind);
  BOOST_DESCRIBE_CLASS(ActionSequenceManager, (ModuleManager<ActionSequenceManager>),
                       (DefaultProcessCount), (), ())

 private:
  OrderedMap<ActionSeqEnum, Ref<ActionSequence>> actionSequence_;
  std::map<ActionSeqEnum, int> processCountOneceFrame_;
};

}  // namespace client
