#include "client/core/singletons.h"

#include <algorithm>
#include <vector>

namespace client {
namespace {

std::vector<void (*)()>& Slots() {
  static auto* slots = new std::vector<void (*)()>;
  return *slots;
}

}  // namespace

void Singletons::Remember(void (*forget)()) {
  std::erase(Slots(), forget);  // a manager that was made anew moves to the end of the list
  Slots().push_back(forget);
}

void Singletons::ForgetAll() {
  for (engine::dropKeptForFrame(); !Slots().empty(); engine::dropKeptForFrame()) {
    auto* forget = Slots().back();
    Slots().pop_back();
    forget();
  }
}

}  // namespace client
