#pragma once
#include <functional>

namespace engine {

// How many threads the processor runs at a time.
int cores();

// Lets the pool's usual work (engine/base/pool.h) take turns, so that a run plays the same each
// time: actions wait, and are done one by one, in the order in which they were handed over, while
// the main thread waits.
class PoolTurns {
 public:
  // Begins or ends taking turns. At the end, all actions that still wait are done first.
  static void keep(bool inTurn);
  // Does all actions that wait for their turn, and returns then. For the main thread only.
  static void finish();

  // Runs an action on a worker at once, turns or not: for work whose results don't depend on when
  // it is done, and for what runs on through many frames.
  static void runAtOnce(std::function<void()> action);
  // Offers an action that only helps with work which others would finish without it. While all
  // workers are busy it is dropped.
  static void lendHand(std::function<void()> action);
};

}  // namespace engine
