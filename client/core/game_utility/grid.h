#pragma once
#include <cmath>

#include "engine/math/math.h"

namespace client {

// A grid whose cells are numbered row by row.
struct Grid {
  int columns = 0;

  int Id(int column, int row) const { return static_cast<int>(column + int64_t{row} * columns); }
  // A grid without columns, as before a world is open, has one endless row.
  int Column(int id) const { return id - Row(id) * columns; }
  int Row(int id) const { return engine::divide(id, columns); }
};

// Rounds down, also below 0.
inline int FloorToInt(float x) { return engine::toInt(std::floor(x)); }

}  // namespace client
