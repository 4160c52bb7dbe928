#pragma once
#include <functional>

namespace engine {

// How many workers the processor runs at a time.
int cores();

// Lets the pool's usual work (engine/base/pool.h) take turns, so that a run plays the same each time: actions
// wait, and are done one by one, in the order in which they were handed over, while the main thread waits.
class PoolTurns {
 public:
  // Who no longer wants turns gets done what still waits.
  static void keep(bool inTurn);
  // Of the main thread: returns when no action waits for its turn.
  static void finish();

  // On a worker at once, turns or not: for work whose results don't depend on when it is done, and for what
  // runs on through many frames.
  static void runAtOnce(std::function<void()> action);
  // The same for a hand with work that others finish without it: while all workers are busy it isn't called.
  static void lendHand(std::function<void()> action);
};

}  // namespace engine
