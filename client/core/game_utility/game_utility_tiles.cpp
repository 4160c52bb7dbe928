#include "client/core/game_utility/game_utility.h"
#include "client/core/game_utility/grid.h"
#include "client/world/map/data/map_config_manager.h"

using engine::Vec2;
using engine::Vec3;

namespace client {
namespace {

auto Map() { return MapConfigManager::Instance(); }

Grid Tiles() { return {engine::toInt(Map()->WorldSize().x)}; }

}  // namespace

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

int GameUtility::GetTileId(Vec2 pos) {
  LUA_STATIC_N(3, GameUtility, GetTileId, pos);
  float scale = 1 / Map()->LogicSize();
  return Tiles().Id(FloorToInt(pos.x * scale), FloorToInt(pos.y * scale));
}

int GameUtility::GetTileId(Vec2 pos, int logicSize) {
  LUA_STATIC_N(4, GameUtility, GetTileId, pos, logicSize);
  float scale = 1.f / logicSize;
  Grid cells{FloorToInt(scale * Map()->WorldSize().x)};
  return cells.Id(FloorToInt(pos.x * scale), FloorToInt(pos.y * scale));
}

void GameUtility::GetTileIds(int tileId, float radius, std::vector<int>& tileIds) {
  LUA_STATIC(GameUtility, GetTileIds, tileId, radius, tileIds);
  Grid tiles = Tiles();
  int rows = engine::toInt(Map()->WorldSize().y);
  int64_t row = tiles.Row(tileId), column = tiles.Column(tileId);
  int64_t reach = FloorToInt(radius / Map()->LogicSize());

  auto from = [&](int64_t center) {
    return static_cast<int>(std::max<int64_t>(0, center - reach));
  };
  int endRow = static_cast<int>(std::min<int64_t>(rows, row + reach + 1));
  int endColumn = static_cast<int>(std::min<int64_t>(tiles.columns, column + reach));
  for (int y = from(row); y < endRow; ++y) {
    for (int x = from(column); x < endColumn; ++x) tileIds.push_back(tiles.Id(x, y));
  }
}

Vec2 GameUtility::GetTileWorldPos(int tileId) {
  LUA_STATIC(GameUtility, GetTileWorldPos, tileId);
  Grid tiles = Tiles();
  float size = Map()->LogicSize();
  return {size * tiles.Column(tileId), size * tiles.Row(tileId)};
}

Vec2 GameUtility::GetTileWorldPos(int tileId, int logicSize) {
  LUA_STATIC_N(2, GameUtility, GetTileWorldPos, tileId, logicSize);
  float size = logicSize;
  Grid cells{FloorToInt(Map()->WorldSize().x / size)};
  return {size * cells.Column(tileId), size * cells.Row(tileId)};
}

}  // namespace client
