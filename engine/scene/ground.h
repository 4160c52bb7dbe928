#pragma once
#include <array>
#include <optional>
#include <vector>

#include "engine/scene/ground_cell.h"

namespace engine {

// The ground as cells that meet at gates: its triangles, cut along the outlines of what stands on
// them. A change costs as much as the triangles below it.
class Ground {
 public:
  // Of triangles, three corners each. Those whose corners meet are neighbours.
  void build(const std::vector<Vec3>& vertices, const std::vector<int>& triangles);
  // Something comes here, or goes: what lies below is cut anew at the next renewal.
  void change(const GroundOutline& outline);
  // Takes all that covers the ground now, and numbers its lines. False when nothing has changed.
  bool renew(const std::vector<GroundOutline*>& covered);

  struct Spot {
    GroundCell* cell = nullptr;  // none when no ground is near
    Vec3 place;
  };
  // The nearest place of the ground, at most so far beside, and so far above or below.
  Spot nearest(const Vec3& place, float beside, float above);
  // The nearest place that can be reached from a start.
  Spot nearestFrom(const Spot& start, const Vec3& place);

  struct Wall {
    Vec3 place, inward;
  };
  // What stops somebody who walks straight on.
  std::optional<Wall> wallBetween(const Spot& from, const Vec3& to);

  template <class F>
  void forEachCell(F call) const {
    for (const Triangle& triangle : triangles_) {
      for (const GroundCell& cell : triangle.cells) call(cell);
    }
  }

 private:
  struct Triangle {
    GroundCell whole;
    std::array<int, 3> neighbours{-1, -1, -1};  // at its sides
    std::vector<GroundCell> cells;              // what isn't covered
    bool changed = false;
  };
  struct Bounds;

  void findNeighbours();
  void arrangeSquares();
  void change(int triangle);
  void cut(Triangle& triangle, const std::vector<GroundOutline*>& covered);
  void connect();
  void findIslands();
  std::optional<Wall> wallBetween(const GroundCell& start, const Vec3& from, const Vec3& to) const;

  template <class F>
  void forEachSquare(const Bounds& bounds, F call);
  // Every cell within reach, with its nearest place; some more than once.
  template <class F>
  void forEachNear(const Vec3& place, float beside, float above, F call);

  std::vector<Triangle> triangles_;
  std::vector<int> changed_;
  int cells_ = 0;  // of all triangles

  // The triangles in each square of the land, row after row, with as many rows as columns.
  std::vector<std::vector<int>> squares_;
  int rows_ = 0;
  Vec3 low_, size_;  // of a square
};

}  // namespace engine
