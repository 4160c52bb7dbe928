#pragma once
#include <vector>

#include "engine/scene/component.h"

namespace engine {

// Who is called in which part of a frame. Only running components that joined a pass stand here.
class Passes {
 public:
  // A component began to run.
  static void add(Component& component);
  // Starts those who wait for it, then calls everybody of the pass once. Who comes meanwhile has to
  // wait for the next one.
  static void run(Pass pass);
  // Also who came in the last pass, before he is seen.
  static void startNew();
  // Lets go of those who no longer run. Until then they stay in memory.
  static void tidy();
  // A listed component no longer runs.
  static void someoneLeft();

  // From now on, how often each component begins to run: one from a pool lives several times.
  static void countLives();
  static int livesOf(const Component& component);

 private:
  static bool before(const Ref<Component>& a, const Ref<Component>& b);
};

}  // namespace engine
