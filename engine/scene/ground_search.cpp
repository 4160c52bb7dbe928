#include "engine/scene/ground_search.h"

#include <algorithm>
#include <limits>

namespace engine {
namespace {

// Above 0 when the third place lies to the left of the way from the first to the second.
float turn(const Vec3& from, const Vec3& to, const Vec3& place) {
  return (to.x - from.x) * (place.z - from.z) - (to.z - from.z) * (place.x - from.x);
}

// Where the straight way leads through a gate, or the end that is nearer to it.
Vec3 passing(const GroundGate& gate, const Vec3& from, const Vec3& to) {
  float right = turn(from, to, gate.right), left = turn(from, to, gate.left);
  return lerp(gate.right, gate.left, divide(right, right - left, 0.5f));
}

}  // namespace

bool GroundSearch::path(const Ground::Spot& from, const Ground::Spot& to,
                        std::vector<Vec3>& corners) {
  bool whole = explore(from, to);
  Ground::Spot end = whole ? to : nearestReached(to.place);
  gates_.clear();
  for (const GroundCell* cell = end.cell; cell != from.cell; cell = cell->reached.from) {
    gates_.push_back(cell->reached.gate);
  }
  std::ranges::reverse(gates_);
  pullStraight(from.place, end.place, corners);
  return whole;
}

bool GroundSearch::explore(const Ground::Spot& from, const Ground::Spot& to) {
  ++number_;
  open_.clear();
  done_.clear();
  reach(*from.cell, {.place = from.place}, to.place);
  while (!open_.empty()) {
    std::ranges::pop_heap(open_, std::ranges::greater(), &Open::cost);
    GroundCell& cell = *open_.back().cell;
    open_.pop_back();
    if (std::exchange(cell.reached.done, true)) continue;
    done_.push_back(&cell);
    if (&cell == to.cell) return true;
    const GroundCell::Reached& here = cell.reached;
    for (const GroundGate& gate : cell.gates) {
      Vec3 place = passing(gate, here.place, to.place);
      float walked = here.walked + distance(here.place, place);
      const GroundCell::Reached& known = gate.to->reached;
      if (known.search == number_ && (known.done || known.walked <= walked)) continue;
      reach(*gate.to, {.walked = walked, .place = place, .from = &cell, .gate = &gate}, to.place);
    }
  }
  return false;
}

void GroundSearch::reach(GroundCell& cell, const GroundCell::Reached& how, const Vec3& end) {
  cell.reached = how;
  cell.reached.search = number_;
  open_.push_back({how.walked + distance(how.place, end), &cell});
  std::ranges::push_heap(open_, std::ranges::greater(), &Open::cost);
}

Ground::Spot GroundSearch::nearestReached(const Vec3& place) const {
  Ground::Spot nearest;
  float least = std::numeric_limits<float>::infinity();
  for (GroundCell* cell : done_) {
    Vec3 found = cell->nearest(place);
    float far = distance(found, place);
    if (far >= least) continue;
    least = far;
    nearest = {cell, found};
  }
  return nearest;
}

// Both ends of the gates are walls of a funnel. It narrows from gate to gate; where one wall crosses the
// other, the way has a corner, and a new funnel begins there.
void GroundSearch::pullStraight(const Vec3& from, const Vec3& to,
                                std::vector<Vec3>& corners) const {
  Vec3 tip = from, right = from, left = from;
  size_t rightAt = 0, leftAt = 0;
  corners.push_back(from);
  auto bend = [&](const Vec3& corner, size_t at) {
    if (corner != corners.back()) corners.push_back(corner);
    tip = left = right = corner;
    leftAt = rightAt = at;
    return at;
  };
  for (size_t i = 0; i <= gates_.size(); ++i) {
    const Vec3& newRight = i < gates_.size() ? gates_[i]->right : to;
    const Vec3& newLeft = i < gates_.size() ? gates_[i]->left : to;
    if (turn(tip, right, newRight) >= 0) {
      if (tip != right && turn(tip, left, newRight) >= 0) {
        i = bend(left, leftAt);
        continue;
      }
      right = newRight;
      rightAt = i;
    }
    if (turn(tip, left, newLeft) <= 0) {
      if (tip != left && turn(tip, right, newLeft) <= 0) {
        i = bend(right, rightAt);
        continue;
      }
      left = newLeft;
      leftAt = i;
    }
  }
  if (to != corners.back()) corners.push_back(to);
}

}  // namespace engine
