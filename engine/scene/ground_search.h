#pragma once
#include "engine/scene/ground.h"

namespace engine {

// Finds the way from cell to cell, then pulls it straight.
class GroundSearch {
 public:
  // Fills in the corners, from the first place to the last. False when the end can't be reached: the
  // way then leads to the nearest place that can.
  bool path(const Ground::Spot& from, const Ground::Spot& to, std::vector<Vec3>& corners);

 private:
  struct Open {
    float cost;  // of the whole way by this cell, as far as one can tell
    GroundCell* cell;
  };

  bool explore(const Ground::Spot& from, const Ground::Spot& to);
  void reach(GroundCell& cell, const GroundCell::Reached& how, const Vec3& end);
  Ground::Spot nearestReached(const Vec3& place) const;
  void pullStraight(const Vec3& from, const Vec3& to, std::vector<Vec3>& corners) const;

  unsigned number_ = 0;     // of this search
  std::vector<Open> open_;  // a heap, the cheapest on top
  std::vector<GroundCell*> done_;
  std::vector<const GroundGate*> gates_;  // on the way
};

}  // namespace engine
