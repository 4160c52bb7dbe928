/*
 * Numbers the tiles of the world and finds those around a tile, along with the map blocks they
 * touch. Ids come from a grid as wide as the world, read from the map configuration on each call.
 * Two overloads take their own cell size instead, and their ids belong to that other grid. The
 * surroundings are a square cut off at the edges of the map, not a circle.
 */
#include "client/core/game_utility/game_utility.h"
#include "client/core/game_utility/grid.h"
#include "client/world/map/data/map_config_manager.h"

using engine::Vec2;
using engine::Vec3;

namespace client {
namespace {

auto WorldMap() { return MapConfigManager::Instance(); }

Grid Tiles() { return {engine::toInt(WorldMap()->WorldSize.x)}; }

// The part of a tile's surroundings that lies on the map. The end row and the end column don't
// belong to it.
struct Square {
  int row, endRow, column, endColumn;

  Square(int tileId, float radius) {
    Grid tiles = Tiles();
    int rows = engine::toInt(WorldMap()->WorldSize.y);
    // The sums are done in 64 bits because a very large radius would overflow an int. Once limited
    // to the map, the results fit again. A tile in row 1 with a reach of 3 starts at row 0, not at
    // -2.
    int64_t centerRow = tiles.Row(tileId), centerColumn = tiles.Column(tileId);
    int64_t reach = FloorToInt(radius / WorldMap()->LogicSize);
    row = static_cast<int>(std::max<int64_t>(0, centerRow - reach));
    endRow = static_cast<int>(std::min<int64_t>(rows, centerRow + reach + 1));
    column = static_cast<int>(std::max<int64_t>(0, centerColumn - reach));
    endColumn = static_cast<int>(std::min<int64_t>(tiles.columns, centerColumn + reach));
  }
};

}  // namespace

// The coordinates aren't checked. With 100 columns, column 100 of row 0 gets the same id as column
// 0 of row 1.
int GameUtility::GetTileId(int worldIdx, int worldIdy) {
  LUA_STATIC(GameUtility, GetTileId, worldIdx, worldIdy);
  return Tiles().Id(worldIdx, worldIdy);
}

int GameUtility::GetLocalDataTileId(int localDataIdx, int localDataIdy) {
  LUA_STATIC(GameUtility, GetLocalDataTileId, localDataIdx, localDataIdy);
  return Tiles().Id(localDataIdx, localDataIdy);
}

int GameUtility::GetTileId(Vec3 pos) {
  LUA_STATIC_N(2, GameUtility, GetTileId, pos);
  return GetTileId(Vec2{pos.x, pos.z});
}

// Divides by the tile size and rounds down. With tiles of 2 and 100 columns, (7, 5) falls on
// column 3 and row 2, which is id 203.
int GameUtility::GetTileId(Vec2 pos) {
  LUA_STATIC_N(3, GameUtility, GetTileId, pos);
  float scale = 1 / WorldMap()->LogicSize;
  return Tiles().Id(FloorToInt(pos.x * scale), FloorToInt(pos.y * scale));
}

// Numbers cells of the given size. A world 100 wide has 12 columns of 8, so (20, 9) is at column 2
// and row 1, id 14. Such an id must go back through the GetTileWorldPos that takes the same size.
int GameUtility::GetTileId(Vec2 pos, int logicSize) {
  LUA_STATIC_N(4, GameUtility, GetTileId, pos, logicSize);
  float scale = 1.f / logicSize;
  Grid cells{FloorToInt(scale * WorldMap()->WorldSize.x)};
  return cells.Id(FloorToInt(pos.x * scale), FloorToInt(pos.y * scale));
}

// Adds to the list without clearing it, row by row.
void GameUtility::GetTileIds(int tileId, float radius, std::vector<int>& tileIds) {
  LUA_STATIC(GameUtility, GetTileIds, tileId, radius, tileIds);
  Grid tiles = Tiles();
  Square square(tileId, radius);
  for (int y = square.row; y < square.endRow; ++y) {
    for (int x = square.column; x < square.endColumn; ++x) tileIds.push_back(tiles.Id(x, y));
  }
}

std::vector<int> GameUtility::CalTileIdToMapIds(int tileId, float radius) {
  LUA_STATIC(GameUtility, CalTileIdToMapIds, tileId, radius);
  Square square(tileId, radius);
  // An empty square has no last tile: the end values less 1 would point outside it.
  if (square.row >= square.endRow || square.column >= square.endColumn) return {};
  Grid maps{engine::toInt(WorldMap()->MapCellCount.x)};
  // The blocks of two opposite corner tiles enclose all the others. With 4 blocks in a row, first
  // = 5 and last = 10 span columns 1 to 2 and rows 1 to 2, which gives 5, 6, 9 and 10.
  int first = CalTileIdToMapId(Tiles().Id(square.column, square.row));
  int last = CalTileIdToMapId(Tiles().Id(square.endColumn - 1, square.endRow - 1));
  std::vector<int> found;
  for (int y = maps.Row(first); y <= maps.Row(last); ++y) {
    for (int x = maps.Column(first); x <= maps.Column(last); ++x) found.push_back(maps.Id(x, y));
  }
  return found;
}

// Gives the corner of the tile with the lowest coordinates, not its middle.
Vec2 GameUtility::GetTileWorldPos(int tileId) {
  LUA_STATIC(GameUtility, GetTileWorldPos, tileId);
  Grid tiles = Tiles();
  float size = WorldMap()->LogicSize;
  return {size * tiles.Column(tileId), size * tiles.Row(tileId)};
}

// Reverses the GetTileId that takes a cell size, down to the cell's corner: with a world 100 wide
// and cells of 8, id 14 gives (16, 8).
Vec2 GameUtility::GetTileWorldPos(int tileId, int logicSize) {
  LUA_STATIC_N(2, GameUtility, GetTileWorldPos, tileId, logicSize);
  float size = logicSize;
  Grid cells{FloorToInt(WorldMap()->WorldSize.x / size)};
  return {size * cells.Column(tileId), size * cells.Row(tileId)};
}

}  // namespace client
