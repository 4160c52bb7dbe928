/*
 * Derives the sizes of the fog's two grids from the map's settings, once for a given scale. The
 * other numbers of the grid follow from the side of the server's grid.
 */
#include "client/world/fog/fog_grid.h"

#include <algorithm>

#include "client/world/map/data/map_config_manager.h"

namespace client {

using engine::divide;
using engine::toInt;
using engine::Vec2;
using engine::Vec2i;

namespace {

Vec2i Truncated(Vec2 v) { return {toInt(v.x), toInt(v.y)}; }

}  // namespace

FogGrid FogGrid::Measure(float scale) {
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  Vec2 client = map->ClientFogMapLogicSize, world = map->WorldSize;
  auto points = [&](Vec2 tiles) {
    return Truncated({divide(tiles.x, scale), divide(tiles.y, scale)});
  };
  FogGrid grid;
  // With a scale of 3, tiles of 10 units, a world of 1200 tiles and a client map of 1260, cell is
  // 30, size 420, serverSize 400 and margin 10. Then side is 400, blockSide 50, blocks 2500 and
  // stateBytes 625, as four blocks share a byte.
  grid.cell = toInt(scale) * toInt(map->LogicSize);
  grid.size = points(client);
  grid.serverSize = points(world);
  grid.margin = {std::max(grid.size.x - grid.serverSize.x, 0) / 2,
                 std::max(grid.size.y - grid.serverSize.y, 0) / 2};
  grid.side = toInt(divide(world.x, static_cast<float>(toInt(scale))));
  grid.points = grid.side * grid.side;
  grid.blockSide = grid.side / blockSize;
  grid.blocks = grid.blockSide * grid.blockSide;
  grid.stateBytes = grid.blocks / 4;
  return grid;
}

}  // namespace client
