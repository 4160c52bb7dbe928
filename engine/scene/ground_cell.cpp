#include "engine/scene/ground_cell.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace engine {
namespace {

// Gates are at least this wide. The touching corners of cells, where cuts leave less, are no gates.
constexpr float narrowest = 4 * groundGrain;
constexpr float near = 2 * groundGrain;

float snappedDepth(const GroundSide& line, const Vec3& place) {
  float depth = line.depth(place);
  return std::abs(depth) < groundGrain ? 0 : depth;
}

// The part of an outline on the inner side of a line; empty when nothing is there.
GroundOutline partWithin(const GroundSide& line, const GroundOutline& whole) {
  GroundOutline part;
  part.reserve(whole.size() + 1);
  bool any = false;
  for (size_t i = 0; i < whole.size(); ++i) {
    const GroundSide& side = whole[i];
    const Vec3& next = whole[i + 1 < whole.size() ? i + 1 : 0].corner;
    float here = snappedDepth(line, side.corner), there = snappedDepth(line, next);
    any |= here > 0;
    if (here > 0 || (here == 0 && there >= 0)) part.push_back(side);
    if (here == 0 && there < 0) part.push_back({side.corner, line.inward, line.line, side.juts});
    if (here * there >= 0) continue;
    Vec3 crossing = lerpUnclamped(side.corner, next, here / (here - there));
    if (here > 0) part.push_back({crossing, line.inward, line.line});
    if (here < 0) part.push_back({crossing, side.inward, side.line});
  }
  if (!any) part.clear();
  return part;
}

// The numbers of the two lines that meet at a corner of an outline.
std::pair<int, int> linesAt(const GroundOutline& outline, size_t corner) {
  return std::minmax(outline[corner].line,
                     outline[corner > 0 ? corner - 1 : outline.size() - 1].line);
}

// Marks the corners of a cell at which a covered outline juts out into the ground, and moves them
// exactly there. Cuts that meet at a flat angle may miss their corner by more than a grain.
void markCorners(const GroundOutline& covered, GroundOutline& part) {
  for (size_t i = 0; i < part.size(); ++i) {
    Vec3& corner = part[i].corner;
    for (size_t j = 0; j < covered.size(); ++j) {
      const Vec3& jutting = covered[j].corner;
      float x = corner.x - jutting.x, z = corner.z - jutting.z;
      if (x * x + z * z > near * near && linesAt(part, i) != linesAt(covered, j)) continue;
      corner = {jutting.x, corner.y, jutting.z};
      part[i].juts = true;
    }
  }
}

}  // namespace

bool GroundCell::isFurther(const Vec3& place, float distance) const {
  return std::ranges::any_of(sides,
                             [&](const GroundSide& side) { return side.depth(place) < -distance; });
}

Vec3 GroundCell::nearest(const Vec3& place) const {
  Vec3 found;
  float least = std::numeric_limits<float>::infinity();
  for (size_t i = 0; i < sides.size(); ++i) {
    if (sides[i].depth(place) >= 0) continue;
    Vec3 way = cornerAfter(i) - sides[i].corner, to = place - sides[i].corner;
    way.y = to.y = 0;
    Vec3 point = lerp(sides[i].corner, cornerAfter(i), divide(dot(to, way), dot(way, way)));
    Vec3 off = point - place;
    float squared = off.x * off.x + off.z * off.z;
    if (squared >= least) continue;
    least = squared;
    found = point;
  }
  if (least < std::numeric_limits<float>::infinity()) return found;
  const Vec3& corner = sides.front().corner;
  float rise = up.x * (place.x - corner.x) + up.z * (place.z - corner.z);
  return {place.x, corner.y - rise / up.y, place.z};
}

GroundOutline outlineOf(std::vector<Vec3> corners, int line) {
  Vec3 one = corners[1] - corners[0], other = corners[2] - corners[0];
  if (one.x * other.z < one.z * other.x) std::reverse(corners.begin() + 1, corners.end());
  GroundOutline outline;
  for (size_t i = 0; i < corners.size(); ++i) {
    Vec3 way = corners[i + 1 < corners.size() ? i + 1 : 0] - corners[i];
    outline.push_back({corners[i], normalized(Vec3{-way.z, 0, way.x}), line++});
  }
  return outline;
}

bool overlap(const GroundOutline& one, const GroundOutline& other, float least) {
  // Two outlines are apart when all of one lies before a side of the other.
  auto reaches = [least](const GroundOutline& outline, const GroundSide& line) {
    return std::ranges::any_of(
        outline, [&](const GroundSide& side) { return line.depth(side.corner) >= least; });
  };
  return std::ranges::all_of(one, [&](const GroundSide& line) { return reaches(other, line); }) &&
         std::ranges::all_of(other, [&](const GroundSide& line) { return reaches(one, line); });
}

void carve(const GroundCell& cell, const GroundOutline& covered, std::vector<GroundCell>& rest) {
  rest.push_back(cell);
  if (!overlap(cell.sides, covered, -near)) return;
  markCorners(covered, rest.back().sides);
  if (!overlap(cell.sides, covered)) return;
  GroundOutline inside = std::move(rest.back().sides);
  rest.pop_back();
  // Each side of the covered outline cuts off what lies before it.
  for (const GroundSide& side : covered) {
    GroundOutline before = partWithin({side.corner, -side.inward, side.line}, inside);
    if (before.empty()) continue;
    markCorners(covered, before);
    inside = partWithin(side, inside);
    rest.push_back({std::move(before), cell.up, {}});
  }
}

void openGates(GroundCell& one, int side, GroundCell& other, int otherSide) {
  using Post = GroundGate::Post;
  auto post = [](const GroundCell& cell, int side) {
    const GroundSide& at = cell.sides[side < std::ssize(cell.sides) ? side : 0];
    return Post{at.corner, at.juts};
  };
  // The neighbour's side runs the other way round.
  Post right = post(one, side), left = post(one, side + 1);
  Post otherRight = post(other, otherSide + 1), otherLeft = post(other, otherSide);
  Vec3 way = left.place - right.place;
  way.y = 0;
  float whole = length(way);
  if (whole < narrowest) return;
  way = way / whole;
  auto along = [&, begin = right.place](const Post& post) { return dot(post.place - begin, way); };
  float begin = along(otherRight), end = along(otherLeft);
  float width = std::min(end, whole) - std::max(begin, 0.0f);
  if (width < narrowest) return;
  // At each end the gate is as narrow as the narrower side. But where only a gap lies between the
  // two ends, ways need the one at which a wall juts out.
  auto narrow = [](Post& mine, const Post& theirs, float further) {
    bool same = std::abs(further) < groundGap && mine.juts != theirs.juts;
    if (same ? theirs.juts : further > 0) mine = theirs;
  };
  narrow(right, otherRight, begin);
  narrow(left, otherLeft, whole - end);
  one.gates.push_back({&other, side, right, left, width, one.sides[side].inward});
  other.gates.push_back({&one, otherSide, left, right, width, other.sides[otherSide].inward});
}

}  // namespace engine
