#pragma once
#include <functional>
#include <vector>

#include "engine/base/turn.h"

namespace client {

// News for the rules, who hear it in order when the turn that has brought it about is over. So a
// change is whole when they know of it, and nothing of it is written over what they answer. What an
// answer causes they hear within it, and nothing else.
class HeldNews : public engine::Turn {
 public:
  using List = std::vector<std::function<void()>>;

  // Makes a call that tells the rules something, as soon as no turn is under way.
  static void Tell(std::function<void()> news);
  // Tells what waits already now, where their answer decides how the turn goes on.
  static void TellNow() { Break now; }

  // While this lives, a function of the rules runs in the midst of a turn, as those in place of a
  // method do. What has happened before they hear when that turn is over.
  class Answer {
    struct Earlier {
      Earlier();
      ~Earlier();
      List news;
    } earlier_;
    Break break_;
  };
};

}  // namespace client
