#pragma once
#include <functional>

#include "engine/base/turn.h"

namespace client {

// News for the rules, who hear it in order when the turn that has brought it about is over. So a
// change is whole when they know of it, and nothing of it is written over what they answer.
class HeldNews : public engine::Turn {
 public:
  // Makes a call that tells the rules something, as soon as no turn is under way.
  static void Tell(std::function<void()> news);
};

}  // namespace client
