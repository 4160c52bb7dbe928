#pragma once
#include <vector>

#include "engine/math/math.h"

// The pieces of which the ground consists for those who look for ways. They are all measured as
// seen from above.
namespace engine {

struct GroundCell;

// A side of a cell or of an obstacle's outline. It runs from its corner to the corner of
// the next side.
struct GroundSide {
  Vec3 corner;
  Vec3 inward;        // level, to the inner side; exactly equal for all pieces of a longer side
  int line = 0;       // number of the side's line: cells meet only at sides of the same line
  bool juts = false;  // whether a wall may stick out at the side's corner, so that ways bend there

  // How far a place lies on the inner side, as if the side went on for ever.
  float depth(const Vec3& place) const { return dot(inward, place - corner); }
};
using GroundOutline = std::vector<GroundSide>;  // a convex outline, counter-clockwise

// A gap through which one can walk from a cell of the ground into another.
struct GroundGate {
  struct Post {
    Vec3 place;
    bool juts;
  };
  GroundCell* to = nullptr;
  int side = 0;      // number of the side through which the gate leaves its cell
  Post right, left;  // the gate's ends, as seen by those who leave
  float width = 0;
  Vec3 inward;  // that of the side; the ends of a narrow gate tell its direction too roughly
};

struct GroundCell {
  GroundOutline sides;
  Vec3 up;  // points up from the cell's slope
  std::vector<GroundGate> gates;
  int island = 0;  // there is a way between any two cells of the same island

  const Vec3& cornerAfter(size_t side) const {
    return sides[side + 1 < sides.size() ? side + 1 : 0].corner;
  }
  // Whether a place is further from the cell than this distance. Quick, and sure when it is true;
  // else the place may be further, too.
  bool isFurther(const Vec3& place, float distance) const;
  // The nearest place of the cell, as seen from above. A place within it stays and gets the height
  // of the ground.
  Vec3 nearest(const Vec3& place) const;
};

// The finest measure of the ground: cuts closer to a corner than this go through it, and nothing
// thinner is a cell.
inline constexpr float groundGrain = 0.0003f;
// Cuts leave gaps of this size between gates, in which nobody must get caught.
inline constexpr float groundGap = 0.003f;

// Makes an outline of three corners or more, whichever way round they go. The lines of its sides
// are numbered from this one on.
GroundOutline outlineOf(std::vector<Vec3> corners, int line = 0);
// Whether two outlines lie over each other, by at least this much.
bool overlap(const GroundOutline& one, const GroundOutline& other, float least = groundGrain);
// Cuts a covered outline out of a cell, and adds what is left of the cell.
void carve(const GroundCell& cell, const GroundOutline& covered, std::vector<GroundCell>& rest);
// Opens the gates between two cells where these sides of theirs meet.
void openGates(GroundCell& one, int side, GroundCell& other, int otherSide);

}  // namespace engine
