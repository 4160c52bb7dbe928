#pragma once
#include <vector>

#include "client/core/object.h"
#include "engine/base/log.h"

namespace client::Vorn::UI {

// Lets the rules change a list while it goes over its cells: the list calls the rules then, and
// they may want a change from inside such a call. That change waits until the pass over the cells
// is over.
struct CellPasses {
  // One pass over the cells. The end of the outermost pass makes the changes that were put off.
  struct Pass {
    explicit Pass(CellPasses& passes) : passes(passes) { ++passes.running; }
    ~Pass() {
      if (--passes.running == 0) passes.DoPostponed();
    }
    CellPasses& passes;
  };

  void Postpone(Delegate<void()> change) { postponed.push_back(std::move(change)); }

  // Makes a change as a pass: now, or when the running pass is over.
  template <class List, class Change>
  void Run(List* list, Change change) {
    auto run = [this, change] {
      Pass pass(*this);
      change();
    };
    running > 0 ? Postpone({list, run}) : run();
  }

  // Makes the changes that were put off. What the rules ask for from inside these waits for the
  // list's next frame: else a cell that always refills its list would never let it go.
  void DoPostponed() {
    if (settles || postponed.empty()) return;
    settles = true;
    for (const auto& change : std::exchange(postponed, {})) engine::guarded("list", change);
    settles = false;
  }

  // Whether the running pass may end early, since a change waits for it.
  bool Interrupted() const { return !postponed.empty() && !settles; }

  int running = 0;
  bool settles = false;
  std::vector<Delegate<void()>> postponed;
};

}  // namespace client::Vorn::UI
