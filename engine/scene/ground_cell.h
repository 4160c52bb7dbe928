#pragma once
#include <vector>

#include "engine/math/math.h"

// The pieces of which the ground consists for those who look for ways. All is seen from above.
namespace engine {

struct GroundCell;

// From its corner to that of the next side.
struct GroundSide {
  Vec3 corner;
  Vec3 inward;        // level, of length 1; exactly the same for all that is left of a longer side
  int line = 0;       // cells meet only at sides of the same line
  bool juts = false;  // at its corner a wall may stick out, around which ways bend

  // How far a place lies on the inner side, as if it went on for ever.
  float depth(const Vec3& place) const { return dot(inward, place - corner); }
};
using GroundOutline = std::vector<GroundSide>;  // convex, counter-clockwise

// Where one can walk from a cell into another.
struct GroundGate {
  struct Post {
    Vec3 place;
    bool juts;
  };
  GroundCell* to = nullptr;
  int side = 0;      // of the cell that it leaves
  Post right, left;  // its ends, for those who leave
  float width = 0;
};

struct GroundCell {
  GroundOutline sides;
  Vec3 up;  // of its slope
  std::vector<GroundGate> gates;
  int island = 0;  // there is a way between any two cells of the same one

  const Vec3& cornerAfter(size_t side) const {
    return sides[side + 1 < sides.size() ? side + 1 : 0].corner;
  }
  // Quick, and sure when it says so.
  bool isFurther(const Vec3& place, float distance) const;
  // The place itself, on the ground, when it lies within.
  Vec3 nearest(const Vec3& place) const;
};

// Cuts closer to a corner than this go through it, and nothing thinner is a cell.
inline constexpr float groundGrain = 0.0003f;
// Cuts leave gaps of this size between gates, in which nobody must get caught.
inline constexpr float groundGap = 0.003f;

// Of three corners or more, whichever way round they go. Its sides have the lines from this one on.
GroundOutline outlineOf(std::vector<Vec3> corners, int line = 0);
// Whether they lie over each other, that much at least.
bool overlap(const GroundOutline& one, const GroundOutline& other, float least = groundGrain);
// Adds what an outline leaves of a cell.
void carve(const GroundCell& cell, const GroundOutline& covered, std::vector<GroundCell>& rest);
// Opens the gates between two cells where these sides of theirs meet.
void openGates(GroundCell& one, int side, GroundCell& other, int otherSide);

}  // namespace engine
