#pragma once
#include <deque>

#include "engine/base/callback.h"
#include "engine/base/error.h"

namespace engine {

// Tells the listeners of a control how its value changes. When a listener sets the value again,
// that is told after all have heard of the change before. So each listener ends with the value that
// the control has.
template <class T>
class Changes {
 public:
  template <class Argument>
  void tell(CallbackList<void(Argument)>& listeners, const T& value) {
    constexpr size_t most = 100;
    if (waiting_.size() == most) throw Error("Listeners change a value again and again");
    waiting_.push_back(value);
    if (waiting_.size() > 1) return;
    struct Telling {
      ~Telling() { waiting.clear(); }
      std::deque<T>& waiting;
    } telling{waiting_};
    for (size_t i = 0; i < waiting_.size(); ++i) listeners(waiting_[i]);
  }

 private:
  std::deque<T> waiting_;  // values to tell, with those that were told since the first
};

}  // namespace engine
