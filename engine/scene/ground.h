#pragma once
#include <array>
#include <optional>
#include <vector>

#include "engine/scene/ground_cell.h"

namespace engine {

// The ground for those who look for ways, as cells that meet at gates: its triangles, cut along the
// outlines of what stands on them. A change costs as much as the triangles below it.
class Ground {
 public:
  // Makes the ground of triangles with three corners each. Triangles whose corners meet
  // are neighbours.
  void build(const std::vector<Vec3>& vertices, const std::vector<int>& triangles);
  // Something comes to stand on this outline, or leaves it: the triangles below are cut anew at
  // the next renewal.
  void change(const GroundOutline& outline);
  // Cuts the changed triangles anew. Takes the outlines of all that stands on the ground now, and
  // numbers their lines. False when nothing has changed.
  bool renew(const std::vector<GroundOutline*>& covered);

  struct Spot {
    GroundCell* cell = nullptr;  // the cell at the place, or none when no ground is near
    Vec3 place;
  };
  // The place on the ground that is nearest to a point, at most so far beside it, and so far
  // above or below.
  Spot nearest(const Vec3& place, float beside, float above);
  // The place nearest to a point among all that can be reached from a start.
  Spot nearestFrom(const Spot& start, const Vec3& place);

  struct Wall {
    Vec3 place, inward;
  };
  // The first wall that stops somebody who walks straight to a place.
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
    std::array<int, 3> neighbours{-1, -1, -1};  // the triangles beyond its three sides, or -1
    std::vector<GroundCell> cells;              // the parts of the triangle on which nothing stands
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
  // Calls for every cell within reach, with its nearest place; for some cells more than once.
  template <class F>
  void forEachNear(const Vec3& place, float beside, float above, F call);

  std::vector<Triangle> triangles_;
  std::vector<int> changed_;
  int cells_ = 0;  // the number of cells in all triangles

  // The triangles in each square of the land, row after row, with as many rows as columns. Near
  // triangles are found by them.
  std::vector<std::vector<int>> squares_;
  int rows_ = 0;
  Vec3 low_, size_;  // the land's lowest corner, and the size of a square
};

}  // namespace engine
