/*
 * Converts between world positions, world tile ids and the ids of the map blocks that make up the
 * world. Blocks and tiles are both numbered row by row through Grid, and the sizes are read from
 * the map configuration on each call, so an id has meaning only for the configuration it was made
 * with. Origins, centres and rectangles of blocks build on one another, starting from the 2D
 * origin.
 */
#include "client/core/game_utility/game_utility.h"
#include "client/core/game_utility/grid.h"
#include "client/scene/view_port.h"
#include "client/world/map/data/map_config_manager.h"

using engine::Rect;
using engine::toInt;
using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

namespace client {
namespace {

auto Map() { return MapConfigManager::Instance(); }

// The y of a 2D point becomes z in the world, and the height is 0.
Vec3 OnGround(const Vec2& point) { return {point.x, 0, point.y}; }

Grid Blocks() { return {toInt(Map()->MapCellCount.x)}; }

struct Corners {
  float left, right, bottom, top;
};

// The corners of a view, kept inside the world. Only its lower and left sides may lie beyond the
// far edges of the world.
Corners WithinWorld(const Vec2& center, const Vec2& size) {
  // In a world 100 wide, a view 40 wide around x = 10 reaches from -10 to 30, and its left side is
  // moved to 0.
  Vec2 world = Map()->WoldRealSize();
  return {
      .left = std::max(0.f, center.x - size.x / 2),
      .right = std::max(0.f, std::min(center.x + size.x / 2, world.x)),
      .bottom = std::max(0.f, center.y - size.y / 2),
      .top = std::max(0.f, std::min(center.y + size.y / 2, world.y)),
  };
}

}  // namespace

int GameUtility::CalMapId(Vec2 point) {
  LUA_STATIC(GameUtility, CalMapId, point);
  return CalMapId(point.x, point.y);
}

// Divides by the block size, rounds down and numbers the block. With blocks of 100 and 4 in a row,
// (250, 130) is in column 2 and row 1, which is id 6. Coordinates must not be below 0, as just the
// upper end is limited here.
int GameUtility::CalMapId(float x, float y) {
  LUA_STATIC_N(2, GameUtility, CalMapId, x, y);
  Vec2 count = Map()->MapCellCount;
  // The width of a map block is used on both axes.
  float scale = 1 / Map()->MapSize.x;
  int columns = toInt(count.x), rows = toInt(count.y);
  // A point right on the far edge would fall into a column past the last one: x = 400 gives 4 and
  // is brought back to 3.
  return Grid{columns}.Id(std::min(FloorToInt(x * scale), columns - 1),
                          std::min(FloorToInt(y * scale), rows - 1));
}

int GameUtility::ConvertWorldPosToMapId(Vec2 worldPos) {
  LUA_STATIC(GameUtility, ConvertWorldPosToMapId, worldPos);
  return CalMapId(worldPos);
}

// Splits the tile id into column and row, then divides each by the number of tiles along a block.
// With 100 tiles in a world row, blocks of 25 by 25 and 4 blocks in a row, tile 5230 is at column
// 30 and row 52, so in block column 1 and row 2, which is id 9.
int GameUtility::CalTileIdToMapId(int tileId) {
  LUA_STATIC(GameUtility, CalTileIdToMapId, tileId);
  Grid tiles{toInt(Map()->WorldSize.x)};
  Vec2 block = Map()->MapCellLogicSize();
  return Blocks().Id(FloorToInt(tiles.Column(tileId) / block.x),
                     FloorToInt(tiles.Row(tileId) / block.y));
}

// Gives the blocks under the four corners of the view. A view that fits into one block gives the
// same id four times.
void GameUtility::CalRectOverLapMapIds(ViewPort viewPort, Out<int> lbId, Out<int> rtId,
                                       Out<int> ltId, Out<int> rbId) {
  LUA_STATIC(GameUtility, CalRectOverLapMapIds, viewPort, lbId, rtId, ltId, rbId);
  Corners view = WithinWorld(viewPort.Center, viewPort.Size);
  lbId = CalMapId(view.left, view.bottom);
  rtId = CalMapId(view.right, view.top);
  ltId = CalMapId(view.left, view.top);
  rbId = CalMapId(view.right, view.bottom);
}

// Lists the blocks under the rectangle row by row, working from three of its corners. With 10
// blocks in a row and corners in blocks 12, 14 and 32, there are (32 - 12) / 10 + 1 = 3 rows, and
// the list is 12 to 14, 22 to 24 and 32 to 34.
std::vector<int> GameUtility::CalRectOverLapMapIds(Rect rect) {
  LUA_STATIC_N(2, GameUtility, CalRectOverLapMapIds, rect);
  Corners view = WithinWorld(rect.center(), rect.size());
  int first = CalMapId(view.left, view.bottom);
  int firstOfLastRow = CalMapId(view.left, view.top);
  int lastOfFirstRow = CalMapId(view.right, view.bottom);
  float mapsInRow = Map()->MapCellCount.x;
  // Both ids are in the same column, so their difference is a whole number of rows.
  int rows = toInt((firstOfLastRow - first) / mapsInRow) + 1;

  std::vector<int> maps;
  for (int row = 0; row < rows; ++row) {
    int shift = row * toInt(mapsInRow);
    for (int map = first; map <= lastOfFirstRow; ++map) maps.push_back(map + shift);
  }
  return maps;
}

// Adds the tiles that lie before the block on each axis. With 100 tiles in a world row and 4
// blocks of 25 in a block row, local tile (3, 4) of block 9 is world tile (28, 54), id 5428.
int GameUtility::GetMapWorldTileId(int mapId, int localIdx, int localIdy) {
  LUA_STATIC(GameUtility, GetMapWorldTileId, mapId, localIdx, localIdy);
  Vec2 block = Map()->MapCellLogicSize();
  Grid maps{FloorToInt(Map()->MapCellCount.x)};
  return GetTileId(localIdx + maps.Column(mapId) * FloorToInt(block.x),
                   localIdy + maps.Row(mapId) * FloorToInt(block.y));
}

// Undoes GetMapWorldTileId: tile 5428 in block 9 gives (28 - 25, 54 - 50) = (3, 4). The tile
// should lie in that block, or the result falls outside the block's range.
Vec2i GameUtility::WorldTileIdToLocalTile(int mapId, int worldTile) {
  LUA_STATIC(GameUtility, WorldTileIdToLocalTile, mapId, worldTile);
  Grid tiles{toInt(Map()->WorldSize.x)};
  Vec2 block = Map()->MapCellLogicSize();
  // Worlds are square: the number of rows is that of columns.
  int mapRow = engine::divide(mapId, toInt(Map()->MapCellCount.y));
  return {tiles.Column(worldTile) - toInt(block.x) * Blocks().Column(mapId),
          tiles.Row(worldTile) - toInt(block.y) * mapRow};
}

// Outside the BigWorld mode each map starts at the world's origin, whatever its number. The centre
// and rectangle methods below inherit this.
Vec2 GameUtility::GetMapOrigin2D(int mapNum) {
  LUA_STATIC(GameUtility, GetMapOrigin2D, mapNum);
  if (Map()->CurWorldMode != WorldEnum::BigWorld) return {};
  Vec2 size = Map()->MapSize;
  Grid blocks = Blocks();
  return {size.x * blocks.Column(mapNum), size.y * blocks.Row(mapNum)};
}

Vec3 GameUtility::GetMapOrigin(int mapNum) {
  LUA_STATIC(GameUtility, GetMapOrigin, mapNum);
  return OnGround(GetMapOrigin2D(mapNum));
}

Vec2 GameUtility::GetMapCenter2D(int mapNum) {
  LUA_STATIC(GameUtility, GetMapCenter2D, mapNum);
  return GetMapOrigin2D(mapNum) + Map()->MapSize / 2;
}

Vec3 GameUtility::GetMapCenter(int mapNum) {
  LUA_STATIC(GameUtility, GetMapCenter, mapNum);
  return OnGround(GetMapCenter2D(mapNum));
}

Rect GameUtility::GetMapRect(int mapNum) {
  LUA_STATIC(GameUtility, GetMapRect, mapNum);
  Vec2 size = Map()->MapSize;
  Vec2 corner = GetMapCenter2D(mapNum) - size / 2;
  return {corner.x, corner.y, size.x, size.y};
}

Vec3 GameUtility::ConvertMapLocalPosToWorldPos(int mapId, Vec3 localPos) {
  LUA_STATIC(GameUtility, ConvertMapLocalPosToWorldPos, mapId, localPos);
  return GetMapOrigin(mapId) + localPos;
}

// Folds the blocks into a repeating pattern of 2 by 2, using the parity of column and row. With 4
// blocks in a row the results are 0, 1, 4 and 5; block 11, at column 3 and row 2, gives 1.
int GameUtility::GetMapRelativeMap(int mapId) {
  LUA_STATIC(GameUtility, GetMapRelativeMap, mapId);
  Grid blocks = Blocks();
  return blocks.Id(blocks.Column(mapId) % 2, blocks.Row(mapId) % 2);
}

// Packs x into the upper 16 bits and z into the lower ones: (2, 3) becomes 131075. z must be from
// 0 to 65535, or its upper bits mix with x.
int GameUtility::TerritoryPosToKey(int x, int z) {
  LUA_STATIC(GameUtility, TerritoryPosToKey, x, z);
  return x << 16 | z;
}

std::tuple<uint16_t, uint16_t> GameUtility::TerritoryKeyToPos(int key) {
  LUA_STATIC(GameUtility, TerritoryKeyToPos, key);
  // The casts keep 16 bits each, which also drops the sign bits that the shift brings in when the
  // key is negative.
  return {static_cast<uint16_t>(key >> 16), static_cast<uint16_t>(key)};
}

}  // namespace client
