#pragma once
#include "client/core/object.h"

namespace client {

// Makes room when the system runs short of memory, while the player plays.
class GameMemory {
 public:
  static void Init();
  static void Fini();
  static void OnLowMemory();
  BOOST_DESCRIBE_CLASS(GameMemory, (), (), (), ())
};

}  // namespace client
