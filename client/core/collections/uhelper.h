#pragma once
#include <vector>

namespace client {

// Walks over containers whose content may change on the way.
class UHelper {
 public:
  // Calls the action on every value that the list has now, first to last.
  template <class List, class Action>
  static void ForEach(const List& list, Action action) {
    for (auto& value : std::vector(list.begin(), list.end())) action(value);
  }
};

}  // namespace client
