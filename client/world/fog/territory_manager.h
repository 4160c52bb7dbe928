#pragma once
#include "client/core/object.h"

namespace client {

// The alliances' territories on the world map.
class TerritoryManager : public Object {
 public:
  static Ref<TerritoryManager> Instance();

  // Shows the blocks that have changed, which are none yet.
  void Update();
  BOOST_DESCRIBE_CLASS(TerritoryManager, (Object), (), (), ())
};

}  // namespace client
