#pragma once
#include <vector>

#include "engine/scene/ground.h"

namespace engine {

// Finds the shortest way over the ground, as seen from above. It runs straight from corner to
// corner of what stands in the way. From each corner one looks through gate after gate for the next
// corners, the most promising first.
class GroundSearch {
 public:
  // Finds the corners of the way, from the first place to the last. False when there is no way.
  bool path(const Ground::Spot& from, const Ground::Spot& to, std::vector<Vec3>& corners);

 private:
  // On which side the wall is that the way turns around at a corner. Without a wall
  // it doesn't turn.
  enum class Wall { None, Left, Right };
  struct Corner {
    Vec3 place;
    GroundCell* cell;  // any cell that touches the corner
    int before;        // the number of the corner from which this one was seen
    float walked;
    Wall wall;
  };
  // Directions between which one can see from a corner, of length 1. A zero vector is no limit.
  struct Limits {
    Vec3 right, left;
  };
  struct View {
    const GroundGate* gate;
    int corner;
    Limits limits;
    int before;  // the number of the view through the last gate; -1 for the first one
  };
  // A next step of the search: to look around at a corner, or on through a gate.
  struct Open {
    float cost;  // length of the shortest way that may be found there
    enum { Corner, View } kind;
    int number;
  };

  void reach(const Vec3& place, GroundCell* cell, int before, Wall wall);
  bool isDone(const Corner& corner) const;
  void lookAround(int corner);
  void lookOn(int view);
  void look(const GroundGate& gate, int corner, const Limits& limits, int before);
  void open(const Open& next);
  void followBack(int corner, std::vector<Vec3>& corners) const;

  Ground::Spot end_;
  std::vector<Corner> corners_;
  std::vector<int> done_;  // corners from which the search has looked around
  std::vector<View> views_;
  std::vector<Open> open_;  // next steps as a heap, the cheapest on top
  std::vector<GroundCell*> around_;
};

}  // namespace engine
