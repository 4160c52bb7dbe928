#pragma once
#include "client/core/event_manager.h"

namespace client {

// Makes room when the system runs short of memory, while the player plays.
class GameMemory {
 public:
  static void Init();
  static void Fini();
  // Drops what is pooled but idle, what is loaded but unused, and what Lua no longer needs.
  static void OnLowMemory();
  // The game goes to the background, for which nothing is dropped.
  static void OnCleanMemory(const Ref<IMessage>& message);
  BOOST_DESCRIBE_CLASS(GameMemory, (), (), (), ())
};

}  // namespace client
