#pragma once
#include "client/core/singleton.h"

namespace client {

// The alliances' territories on the world map.
class TerritoryManager : public Singleton<TerritoryManager> {
 public:
  // Shows the blocks that have changed, which are none yet.
  void Update();
  BOOST_DESCRIBE_CLASS(TerritoryManager, (Singleton<TerritoryManager>), (), (), ())
};

}  // namespace client
