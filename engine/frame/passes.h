#pragma once
#include <vector>

#include "engine/scene/component.h"

namespace engine {

// The lists of components that are called in each part of a frame. Only running components that
// joined a part, called a pass, are listed.
class Passes {
 public:
  // Lists a component that began to run.
  static void add(Component& component);
  // Starts new components, then calls everybody who joined the pass once. Components that come
  // meanwhile have to wait for the next pass.
  static void run(Pass pass);
  // Starts all new components, so that those which came in a frame's last pass have started before
  // they are seen.
  static void startNew();
  // Takes components that no longer run off the lists. Until then they stay in memory.
  static void tidy();
  // Notes that a listed component no longer runs.
  static void someoneLeft();

  // From now on, counts how often each component begins to run: one from a pool lives
  // several times.
  static void countLives();
  static int livesOf(const Component& component);

 private:
  static bool before(const Ref<Component>& a, const Ref<Component>& b);
};

}  // namespace engine
