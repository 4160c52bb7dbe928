#pragma once
#include <vector>

#include "engine/scene/ground.h"

namespace engine {

// Finds the shortest way, as seen from above. It runs straight from corner to corner of what stands in the
// way. From each corner one looks through gate after gate for the next ones, the most promising first.
class GroundSearch {
 public:
  // Adds the corners, from the first place to the last. False when there is no way.
  bool path(const Ground::Spot& from, const Ground::Spot& to, std::vector<Vec3>& corners);

 private:
  // Where the wall is that the way turns around. It turns nowhere else.
  enum class Wall { None, Left, Right };
  struct Corner {
    Vec3 place;
    GroundCell* cell;  // one that it touches
    int before;        // the corner from which it was seen
    float walked;
    Wall wall;
  };
  // Directions from a corner, of length 1. A zero vector is no limit.
  struct Limits {
    Vec3 right, left;
  };
  struct View {
    const GroundGate* gate;
    int corner;
    Limits limits;
  };
  // What comes next: to look around at a corner, or on through a gate.
  struct Open {
    float cost;  // of the shortest way that may be found there
    enum { Corner, View } kind;
    int number;
  };

  void reach(const Vec3& place, GroundCell* cell, int before, Wall wall);
  bool isDone(const Corner& corner) const;
  void lookAround(int corner);
  void lookOn(const View& view);
  void look(const GroundGate& gate, int corner, const Limits& limits);
  void open(const Open& next);
  void followBack(int corner, std::vector<Vec3>& corners) const;

  Ground::Spot end_;
  std::vector<Corner> corners_;
  std::vector<int> done_;  // those from which one has looked
  std::vector<View> views_;
  std::vector<Open> open_;  // a heap, the cheapest on top
  std::vector<GroundCell*> around_;
};

}  // namespace engine
