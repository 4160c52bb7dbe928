#include "engine/scene/ground_search.h"

#include <algorithm>
#include <cmath>
#include <functional>

namespace engine {
namespace {

constexpr float close = 2 * groundGrain;
constexpr int usualViews = 1000;  // a search that needs more may go round in a circle

// Tells on which side a direction lies: above 0 when b points further to the left than a.
float turn(const Vec3& a, const Vec3& b) { return a.x * b.z - a.z * b.x; }

float apart(const Vec3& a, const Vec3& b) {
  float x = b.x - a.x, z = b.z - a.z;
  return std::sqrt(x * x + z * z);
}

// The direction of a way, or of one that leads so far past its end on the right.
Vec3 direction(const Vec3& way, float past = 0) {
  float share = 1 / std::sqrt(way.x * way.x + way.z * way.z);
  past *= share;
  return {share * (way.x + past * way.z), 0, share * (way.z - past * way.x)};
}

// Where the shortest way from one place to another touches the line between two posts.
Vec3 passing(const Vec3& right, const Vec3& left, const Vec3& from, const Vec3& to) {
  Vec3 way = left - right, begin = from - right, end = to - right;
  float near = std::abs(turn(way, begin)), far = std::abs(turn(way, end));
  auto along = [&](const Vec3& place) { return way.x * place.x + way.z * place.z; };
  float place = lerp(along(begin), along(end), divide(near, near + far));
  return lerp(right, left, divide(place, along(way)));
}

// Whether a place lies at a gate. That reaches further than the places from which a gate is seen
// edge-on, since one that is neither touched nor looked through would hide what lies behind it.
bool touches(const GroundGate& gate, const Vec3& place) {
  return apart(passing(gate.right.place, gate.left.place, place, place), place) < 2 * close;
}

}  // namespace

bool GroundSearch::path(const Ground::Spot& from, const Ground::Spot& to,
                        std::vector<Vec3>& corners) {
  corners_.clear();
  done_.clear();
  views_.clear();
  open_.clear();
  end_ = to;
  reach(from.place, from.cell, -1, Wall::None);
  while (!open_.empty()) {
    std::ranges::pop_heap(open_, std::greater(), &Open::cost);
    Open next = open_.back();
    open_.pop_back();
    if (next.kind == Open::View) {
      lookOn(next.number);
    } else if (next.number == 0 || corners_[next.number].wall != Wall::None) {
      lookAround(next.number);
    } else {
      followBack(next.number, corners);
      return true;
    }
  }
  return false;
}

void GroundSearch::followBack(int corner, std::vector<Vec3>& corners) const {
  corners.clear();
  for (; corner >= 0; corner = corners_[corner].before) {
    const Vec3& place = corners_[corner].place;
    if (corners.empty() || apart(place, corners.back()) > close) corners.push_back(place);
  }
  std::ranges::reverse(corners);
}

void GroundSearch::open(const Open& next) {
  open_.push_back(next);
  std::ranges::push_heap(open_, std::greater(), &Open::cost);
}

void GroundSearch::reach(const Vec3& place, GroundCell* cell, int before, Wall wall) {
  float walked = 0;
  if (before >= 0) {
    float way = apart(corners_[before].place, place);
    // The way stands at this corner of the wall already.
    if (wall != Wall::None && way < close) return;
    walked = corners_[before].walked + way;
  }
  open({walked + apart(place, end_.place), Open::Corner, static_cast<int>(corners_.size())});
  corners_.push_back({place, cell, before, walked, wall});
}

// Whether the search has looked around at a corner before. The first way to a corner
// is the shortest.
bool GroundSearch::isDone(const Corner& corner) const {
  return std::ranges::any_of(done_, [&](int other) {
    const Corner& done = corners_[other];
    return done.wall == corner.wall && apart(done.place, corner.place) < close;
  });
}

void GroundSearch::lookAround(int number) {
  const Corner corner = corners_[number];
  if (isDone(corner)) return;
  done_.push_back(number);
  Limits limits;
  if (corner.before >= 0) {
    Vec3 ahead = direction(corner.place - corners_[corner.before].place);
    (corner.wall == Wall::Left ? limits.right : limits.left) = ahead;
  }
  // One can look from the corner through all cells that touch it.
  around_ = {corner.cell};
  for (size_t i = 0; i < around_.size(); ++i) {
    GroundCell* cell = around_[i];
    if (cell == end_.cell) reach(end_.place, cell, number, Wall::None);
    for (const GroundGate& gate : cell->gates) {
      look(gate, number, limits, -1);
      bool isNew = std::ranges::find(around_, gate.to) == around_.end();
      if (isNew && touches(gate, corner.place)) around_.push_back(gate.to);
    }
  }
}

void GroundSearch::lookOn(int view) {
  const auto [gate, number, limits, before] = views_[view];
  // Cells of hardly any width may overlap, and lead round in a circle. But nobody looks straight
  // into the same one twice.
  for (int earlier = view < usualViews ? -1 : before; earlier >= 0;
       earlier = views_[earlier].before) {
    if (views_[earlier].gate->to == gate->to) return;
  }
  Vec3 way = end_.place - corners_[number].place;
  if (gate->to == end_.cell && turn(limits.right, way) > -close && turn(limits.left, way) < close) {
    reach(end_.place, gate->to, number, Wall::None);
  }
  for (const GroundGate& next : gate->to->gates) look(next, number, limits, view);
}

void GroundSearch::look(const GroundGate& gate, int number, const Limits& limits, int before) {
  const Vec3 corner = corners_[number].place;
  Vec3 right = gate.right.place - corner, left = gate.left.place - corner;
  float ahead = -dot(gate.inward, right);
  if (ahead < -close) return;
  // How far the gate's ends lie to the left of both limits of the view.
  float rightOfRight = turn(limits.right, right), leftOfRight = turn(limits.right, left);
  float rightOfLeft = turn(limits.left, right), leftOfLeft = turn(limits.left, left);
  if (gate.right.juts && rightOfRight > -close && rightOfLeft < close) {
    reach(gate.right.place, gate.to, number, Wall::Right);
  }
  if (gate.left.juts && leftOfRight > -close && leftOfLeft < close) {
    reach(gate.left.place, gate.to, number, Wall::Left);
  }
  if (ahead < close) return;  // a gate that is seen edge-on lets nobody look through
  float begin = 0, end = 1;
  if (rightOfRight < 0) begin = leftOfRight > 0 ? rightOfRight / (rightOfRight - leftOfRight) : 1;
  if (leftOfLeft > 0) end = rightOfLeft < 0 ? rightOfLeft / (rightOfLeft - leftOfLeft) : 0;
  // A gate that lies outside of the view by no more than rounding is seen, too.
  if (begin > end || (begin == 1 && leftOfRight < -close) || (end == 0 && rightOfLeft > close)) {
    return;
  }
  // A post nearby may stand a grain too far in, and must not hide the next corner of its own wall.
  Limits seen{direction(right, close), direction(left, -close)};
  if (begin > 0 || turn(limits.right, seen.right) < 0) seen.right = limits.right;
  if (end < 1 || turn(limits.left, seen.left) > 0) seen.left = limits.left;
  Vec3 place = passing(lerp(gate.right.place, gate.left.place, begin),
                       lerp(gate.right.place, gate.left.place, end), corner, end_.place);
  open({corners_[number].walked + apart(corner, place) + apart(place, end_.place), Open::View,
        static_cast<int>(views_.size())});
  views_.push_back({&gate, number, seen, before});
}

}  // namespace engine
