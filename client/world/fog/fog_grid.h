#pragma once
#include "engine/math/math.h"

namespace client {

// How the fog's points lie on the world map. The server's grid covers the world; around it lies a
// margin that is always fog, and together they make the client's grid.
struct FogGrid {
  static constexpr int blockSize = 8;  // fog points in a row of a block

  // Works the grids out from the world's size and the tiles along a fog point.
  static FogGrid Measure(float scale);

  // The point of the server's grid at a place in the world.
  engine::Vec2i PointAt(engine::Vec2 worldPos) const {
    if (cell <= 0) return {};
    return {engine::toInt(worldPos.x) / cell, engine::toInt(worldPos.y) / cell};
  }

  // Whether the server's grid has the point.
  bool Contains(engine::Vec2i point) const {
    auto end = static_cast<unsigned>(side);
    return static_cast<unsigned>(point.x) < end && static_cast<unsigned>(point.y) < end;
  }

  engine::Vec2 MiddleOf(engine::Vec2i point) const {
    return engine::Vec2{point.x + 0.5f, point.y + 0.5f} * static_cast<float>(cell);
  }
  // A point's number in the client's grid, row by row, also for one beside the server's grid.
  int64_t IndexOf(engine::Vec2i point) const {
    return point.x + margin.x + (int64_t{point.y} + margin.y) * size.x;
  }

  int cell = 0;              // side of a fog point, in world units
  engine::Vec2i size;        // size of the client's grid
  engine::Vec2i serverSize;  // size of the server's grid, as the world's tiles tell
  engine::Vec2i margin;

  int side = 0, points = 0;  // points of the server's grid: along a side, and in all
  int blockSide = 0, blocks = 0;
  int stateBytes = 0;  // bytes for the states of all blocks
};
constexpr int blockPoints = FogGrid::blockSize;

}  // namespace client
