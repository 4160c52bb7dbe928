/*
 * Collects the functions that objects register in their constructors, and runs them in order of
 * registration.
 */
#include "client/core/player_leaves.h"

#include <utility>
#include <vector>

#include "engine/base/log.h"

namespace client {
namespace {

using Forget = std::pair<const char*, void (*)()>;

std::vector<Forget>& All() {
  // Made at the first call, so static objects of other source files can register during start-up
  // in whatever order.
  static std::vector<Forget> all;
  return all;
}

}  // namespace

PlayerLeaves::PlayerLeaves(const char* what, void (*forget)()) { All().emplace_back(what, forget); }

void PlayerLeaves::Tell() {
  for (const auto& [what, forget] : All()) engine::guarded(what, forget);
}

}  // namespace client
