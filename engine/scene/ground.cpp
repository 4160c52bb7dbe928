#include "engine/scene/ground.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>
#include <set>
#include <utility>

namespace engine {
namespace {

constexpr float sameCorner = 0.01f;  // corners of triangles that lie closer are one
constexpr int mostRows = 256;

const GroundGate* gateAt(const GroundCell& cell, int side, const Vec3& place) {
  const GroundGate* nearest = nullptr;
  float least = groundGap;
  for (const GroundGate& gate : cell.gates) {
    if (gate.side != side) continue;
    Vec3 way = gate.left.place - gate.right.place, to = place - gate.right.place;
    float along = (way.x * to.x + way.z * to.z) / gate.width;
    float off = std::max({-along, along - gate.width, 0.0f});
    if (off >= least) continue;
    least = off;
    nearest = &gate;
  }
  return nearest;
}

// Where a straight way leaves a cell of the ground.
struct Exit {
  int side;
  float walked;  // where on the way the exit is, as a share of the whole way
  Vec3 place;
  const GroundGate* gate;  // the gate through which the way goes on, or none at a wall
};

// Where a straight way leaves a cell; none when the way ends in it. The end may lie a grain behind
// a wall, so that nobody is stopped who walks along one.
std::optional<Exit> exitOf(const GroundCell& cell, const Vec3& from, const Vec3& to, float walked) {
  std::optional<Exit> exit;
  float slack = divide(groundGap, distance(from, to));
  for (int side = 0; side < std::ssize(cell.sides); ++side) {
    float here = cell.sides[side].depth(from), there = cell.sides[side].depth(to);
    if (there > -groundGrain) continue;
    float at = here > there ? std::max(walked, here / (here - there)) : walked;
    if (exit && at > exit->walked + slack) continue;
    Vec3 place = lerp(from, to, at);
    const GroundGate* gate = gateAt(cell, side, place);
    // Where a gate and the wall beside it are as near, the gate counts.
    bool near = exit && at > exit->walked - slack;
    if (near && !gate == !exit->gate ? at < exit->walked : !near || gate) {
      exit = {side, at, place, gate};
    }
  }
  return exit;
}

}  // namespace

struct Ground::Bounds {
  Vec3 low, high;

  Bounds(const Vec3& low, const Vec3& high) : low(low), high(high) {}
  explicit Bounds(const GroundOutline& outline) : low(outline[0].corner), high(low) {
    grow(outline);
  }
  void grow(const GroundOutline& outline) {
    for (const GroundSide& side : outline) {
      low = lowest(low, side.corner);
      high = highest(high, side.corner);
    }
  }
};

void Ground::build(const std::vector<Vec3>& vertices, const std::vector<int>& triangles) {
  triangles_.clear();
  changed_.clear();
  std::vector<Triangle> found;
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    const Vec3 &a = vertices.at(triangles[i]), &b = vertices.at(triangles[i + 1]),
               &c = vertices.at(triangles[i + 2]);
    Vec3 up = normalized(cross(b - a, c - a));
    if (up.y == 0) continue;  // an upright triangle is no ground, nor is a line
    Triangle triangle;
    triangle.whole.sides = outlineOf({a, b, c}, static_cast<int>(3 * found.size()));
    triangle.whole.up = up;
    found.push_back(std::move(triangle));
  }
  triangles_ = std::move(found);
  findNeighbours();
  arrangeSquares();
  for (int i = 0; i < std::ssize(triangles_); ++i) change(i);
}

void Ground::findNeighbours() {
  std::map<std::array<int, 3>, int> corners;
  auto number = [&](const Vec3& place) {
    auto rounded = [](float x) { return toInt(std::round(x / sameCorner)); };
    std::array key{rounded(place.x), rounded(place.y), rounded(place.z)};
    return corners.try_emplace(key, static_cast<int>(corners.size())).first->second;
  };
  // The sides of triangles that have met no neighbour yet, by the corners at their ends.
  std::map<std::pair<int, int>, int> lines;
  for (int i = 0; i < std::ssize(triangles_); ++i) {
    GroundCell& whole = triangles_[i].whole;
    for (int side = 0; side < 3; ++side) {
      int from = number(whole.sides[side].corner), to = number(whole.cornerAfter(side));
      auto opposite = lines.find({to, from});
      if (opposite == lines.end()) {
        lines.try_emplace({from, to}, whole.sides[side].line);
        continue;
      }
      int line = whole.sides[side].line = opposite->second;
      triangles_[i].neighbours[side] = line / 3;
      triangles_[line / 3].neighbours[line % 3] = i;
      lines.erase(opposite);
    }
  }
  // Lines that found no neighbour are the edge of the ground.
  std::set<int> shore;
  for (auto& [ends, line] : lines) shore.insert({ends.first, ends.second});
  for (Triangle& triangle : triangles_) {
    for (GroundSide& side : triangle.whole.sides) side.juts = shore.contains(number(side.corner));
  }
}

void Ground::arrangeSquares() {
  rows_ = std::clamp(toInt(std::sqrt(triangles_.size())), 1, mostRows);
  squares_.assign(rows_ * rows_, {});
  if (triangles_.empty()) return;
  Bounds all(triangles_[0].whole.sides);
  for (const Triangle& triangle : triangles_) all.grow(triangle.whole.sides);
  low_ = all.low;
  size_ = (all.high - all.low) / static_cast<float>(rows_);
  for (int i = 0; i < std::ssize(triangles_); ++i) {
    forEachSquare(Bounds(triangles_[i].whole.sides),
                  [&](std::vector<int>& square) { square.push_back(i); });
  }
}

template <class F>
void Ground::forEachSquare(const Bounds& bounds, F call) {
  auto number = [&](float place, float low, float size) {
    return std::clamp(toInt((place - low) / size), 0, rows_ - 1);
  };
  int left = number(bounds.low.x, low_.x, size_.x), right = number(bounds.high.x, low_.x, size_.x);
  int bottom = number(bounds.low.z, low_.z, size_.z), top = number(bounds.high.z, low_.z, size_.z);
  for (int row = bottom; row <= top; ++row) {
    for (int column = left; column <= right; ++column) call(squares_[row * rows_ + column]);
  }
}

void Ground::change(const GroundOutline& outline) {
  if (triangles_.empty()) return;
  forEachSquare(Bounds(outline), [&](const std::vector<int>& square) {
    for (int triangle : square) {
      if (overlap(triangles_[triangle].whole.sides, outline)) change(triangle);
    }
  });
}

void Ground::change(int triangle) {
  if (std::exchange(triangles_[triangle].changed, true)) return;
  changed_.push_back(triangle);
}

bool Ground::renew(const std::vector<GroundOutline*>& covered) {
  if (changed_.empty()) return false;
  int line = static_cast<int>(3 * triangles_.size());
  for (GroundOutline* outline : covered) {
    for (GroundSide& side : *outline) side.line = line++;
  }
  for (int triangle : changed_) cut(triangles_[triangle], covered);
  connect();
  for (int triangle : changed_) triangles_[triangle].changed = false;
  changed_.clear();
  findIslands();
  return true;
}

void Ground::cut(Triangle& triangle, const std::vector<GroundOutline*>& covered) {
  triangle.cells = {triangle.whole};
  for (const GroundOutline* outline : covered) {
    if (!overlap(triangle.whole.sides, *outline)) continue;
    std::vector<GroundCell> rest;
    for (const GroundCell& cell : triangle.cells) carve(cell, *outline, rest);
    triangle.cells = std::move(rest);
  }
}

// Opens the gates between the cells of changed triangles, and to their neighbours.
void Ground::connect() {
  struct End {
    // The number of the side's line, and for a line of an obstacle also that of the triangle. Such
    // a line may run through triangles that lie over each other, or nearly along a side of one.
    std::pair<int, int> line;
    GroundCell* cell;
    int side;
  };
  std::vector<End> ends;
  const int obstacleLines = static_cast<int>(3 * triangles_.size());
  for (int number : changed_) {
    Triangle& triangle = triangles_[number];
    for (GroundCell& cell : triangle.cells) {
      for (int side = 0; side < std::ssize(cell.sides); ++side) {
        int line = cell.sides[side].line;
        ends.push_back({{line, line < obstacleLines ? -1 : number}, &cell, side});
      }
    }
    for (int side = 0; side < 3; ++side) {
      int neighbour = triangle.neighbours[side];
      if (neighbour < 0 || triangles_[neighbour].changed) continue;
      int line = triangle.whole.sides[side].line;
      for (GroundCell& cell : triangles_[neighbour].cells) {
        // The old gates across this line led to cells that are gone.
        std::erase_if(cell.gates,
                      [&](const GroundGate& gate) { return cell.sides[gate.side].line == line; });
        for (int other = 0; other < std::ssize(cell.sides); ++other) {
          if (cell.sides[other].line == line) ends.push_back({{line, -1}, &cell, other});
        }
      }
    }
  }
  std::ranges::stable_sort(ends, {}, &End::line);
  for (auto one = ends.begin(); one != ends.end(); ++one) {
    for (auto other = one + 1; other != ends.end() && other->line == one->line; ++other) {
      openGates(*one->cell, one->side, *other->cell, other->side);
    }
  }
}

void Ground::findIslands() {
  cells_ = 0;
  for (Triangle& triangle : triangles_) {
    for (GroundCell& cell : triangle.cells) cell.island = 0;
    cells_ += static_cast<int>(triangle.cells.size());
  }
  int island = 0;
  std::vector<GroundCell*> reached;
  for (Triangle& triangle : triangles_) {
    for (GroundCell& cell : triangle.cells) {
      if (cell.island > 0) continue;
      cell.island = ++island;
      reached = {&cell};
      while (!reached.empty()) {
        GroundCell* next = reached.back();
        reached.pop_back();
        for (const GroundGate& gate : next->gates) {
          if (std::exchange(gate.to->island, island) != island) reached.push_back(gate.to);
        }
      }
    }
  }
}

template <class F>
void Ground::forEachNear(const Vec3& place, float beside, float above, F call) {
  if (triangles_.empty()) return;
  const Vec3 reach{beside, above, beside};
  forEachSquare({place - reach, place + reach}, [&](const std::vector<int>& square) {
    for (int triangle : square) {
      for (GroundCell& cell : triangles_[triangle].cells) {
        if (cell.isFurther(place, beside)) continue;
        Vec3 nearest = cell.nearest(place), off = nearest - place;
        bool within = off.x * off.x + off.z * off.z <= beside * beside && std::abs(off.y) <= above;
        if (within) call(cell, nearest);
      }
    }
  });
}

Ground::Spot Ground::nearest(const Vec3& place, float beside, float above) {
  Spot spot;
  float least = std::numeric_limits<float>::infinity();
  forEachNear(place, beside, above, [&](GroundCell& cell, const Vec3& found) {
    float far = distance(found, place);
    if (far >= least) return;
    least = far;
    spot = {&cell, found};
  });
  return spot;
}

Ground::Spot Ground::nearestFrom(const Spot& start, const Vec3& place) {
  Spot spot = start;
  float least = std::numeric_limits<float>::infinity();
  for (Triangle& triangle : triangles_) {
    for (GroundCell& cell : triangle.cells) {
      if (cell.island != start.cell->island) continue;
      Vec3 found = cell.nearest(place);
      float far = distance(found, place);
      if (far >= least) continue;
      least = far;
      spot = {&cell, found};
    }
  }
  return spot;
}

std::optional<Ground::Wall> Ground::wallBetween(const Spot& from, const Vec3& to) {
  std::optional<Wall> wall = wallBetween(*from.cell, from.place, to);
  // When the walker stands where cells meet, the way may lie in another of them than
  // he was found in.
  forEachNear(from.place, groundGrain, groundGap, [&](const GroundCell& cell, const Vec3&) {
    if (!wall || &cell == from.cell) return;
    std::optional<Wall> other = wallBetween(cell, from.place, to);
    if (!other || distance(other->place, to) < distance(wall->place, to)) wall = other;
  });
  return wall;
}

std::optional<Ground::Wall> Ground::wallBetween(const GroundCell& start, const Vec3& from,
                                                const Vec3& to) const {
  const GroundCell* cell = &start;
  float walked = 0;
  // A straight way enters no cell twice, so there are no more steps than cells.
  for (int left = cells_; left > 0; --left) {
    std::optional<Exit> exit = exitOf(*cell, from, to, walked);
    if (!exit) break;
    if (!exit->gate) return Wall{cell->nearest(exit->place), cell->sides[exit->side].inward};
    cell = exit->gate->to;
    walked = exit->walked;
  }
  return std::nullopt;
}

}  // namespace engine
