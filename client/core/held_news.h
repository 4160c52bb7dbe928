#pragma once
#include <functional>

#include "engine/base/turn.h"

namespace client {

// What the rules are told waits until the turn that has brought it about is over. They hear it then,
// in order: so they know of a change when it is whole, and nothing of it is written over what they
// answer.
class HeldNews : public engine::Turn {
 public:
  // Makes a call that tells the rules something, as soon as no turn is under way.
  static void Tell(std::function<void()> news);
};

}  // namespace client
