#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/base/log.h"

namespace client::Vorn::UI {

// Lists call the rules while they go over their cells, and the rules may want the list changed from
// inside such a call. That change waits until the pass is over.
struct CellPasses {
  // One pass. With the outermost one's end the changes come that were put off.
  struct Pass {
    explicit Pass(CellPasses& passes) : passes(passes) { ++passes.running; }
    ~Pass() {
      if (--passes.running == 0) passes.DoPostponed();
    }
    CellPasses& passes;
  };

  void Postpone(Delegate<void()> change) { postponed.push_back(std::move(change)); }

  // A pass that changes the list: now, or when the running one is over.
  template <class List, class Change>
  void Run(List* list, Change change) {
    auto run = [this, change] {
      Pass pass(*this);
      change();
    };
    running > 0 ? Postpone({list, run}) : run();
  }

  // What the rules ask for from inside these changes waits for the list's next frame: else a cell that
  // always refills its list would never let it go.
  void DoPostponed() {
    if (settles || postponed.empty()) return;
    settles = true;
    for (const auto& change : std::exchange(postponed, {})) engine::guarded("list", change);
    settles = false;
  }

  // The running pass may end early.
  bool Interrupted() const { return !postponed.empty() && !settles; }

  int running = 0;
  bool settles = false;
  std::vector<Delegate<void()>> postponed;
};

}  // namespace client::Vorn::UI
