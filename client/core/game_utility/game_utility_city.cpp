/*
 * Converts cells of the city's square building grid between their index, build position, city cell
 * position and city position by chaining small steps. From an index come column and row, then the
 * city offset is added and the cell length multiplied in; the way back divides, subtracts and
 * rounds to an index. Apart from this, `checkShowQuad` picks the visible cells of a diamond.
 */
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/game_utility/grid.h"

using engine::roundEven;
using engine::toInt;
using engine::Vec2;
using engine::Vec2i;

namespace client {
namespace {

constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
constexpr float cell = GameDefine::CITY_PER_GRIDE_LENGTH;
constexpr Grid cells{side};

Vec2 Floats(const Vec2i& v) { return {static_cast<float>(v.x), static_cast<float>(v.y)}; }

}  // namespace

Vec2i GameUtility::ConverBuildIndexToBuildPos(int index) {
  LUA_STATIC(GameUtility, ConverBuildIndexToBuildPos, index);
  return {cells.Column(index), cells.Row(index)};
}

int GameUtility::ConvertBuildPosToBuildIndex(Vec2 buildPos) {
  LUA_STATIC(GameUtility, ConvertBuildPosToBuildIndex, buildPos);
  // The row is first rounded up to the next 55th, and so reaches the next whole number earlier than
  // the column does.
  constexpr float part = 1.f / side;
  // For 10.495 the row goes up to 578/55, about 10.51, and becomes 11, while the same value as a
  // column becomes 10.
  int row = toInt(roundEven(std::ceil(buildPos.y / part) * part));
  int column = toInt(roundEven(buildPos.x));
  // The margin is equal on both sides and `end` is already outside. Were the buildable length 45
  // of 55, cells 5 to 49 would count.
  int margin = (side - GameDefine::CITY_BUILD_SET_LENGTH) / 2, end = side - margin;
  bool inside = column >= margin && row >= margin && column < end && row < end;
  return inside ? cells.Id(column, row) : -1;
}

Vec2 GameUtility::ConvertBuildPosToCityPos(Vec2 buildPos) {
  LUA_STATIC(GameUtility, ConvertBuildPosToCityPos, buildPos);
  return buildPos + GameDefine::CityBuildingOffset;
}

Vec2 GameUtility::ConvertBuildPosToCityPosition(Vec2 buildPos) {
  LUA_STATIC(GameUtility, ConvertBuildPosToCityPosition, buildPos);
  return ConvertBuildPosToCityPos(buildPos) * cell;
}

Vec2 GameUtility::ConvertCityPositionToBuildPos(Vec2 cityPosition) {
  LUA_STATIC(GameUtility, ConvertCityPositionToBuildPos, cityPosition);
  return cityPosition / cell - Vec2{4, 4};  // always 4 cells, whatever `CityBuildingOffset` is
}

Vec2 GameUtility::ConvertBuildIndexToCityPos(int buildIndex) {
  LUA_STATIC(GameUtility, ConvertBuildIndexToCityPos, buildIndex);
  return ConvertBuildPosToCityPos(Floats(ConverBuildIndexToBuildPos(buildIndex)));
}

Vec2 GameUtility::ConvertBuildIndexToCityPosition(int index) {
  LUA_STATIC(GameUtility, ConvertBuildIndexToCityPosition, index);
  return ConvertBuildPosToCityPosition(Floats(ConverBuildIndexToBuildPos(index)));
}

int GameUtility::ConvertCityPositionToBuildIndex(Vec2 cityPos) {
  LUA_STATIC(GameUtility, ConvertCityPositionToBuildIndex, cityPos);
  return ConvertBuildPosToBuildIndex(ConvertCityPositionToBuildPos(cityPos));
}

Vec2 GameUtility::FormatGridCityPosition(Vec2 cityPosition) {
  LUA_STATIC(GameUtility, FormatGridCityPosition, cityPosition);
  // A place halfway between corners goes to the even one: with cells 2 long, both 3 and 5 become
  // 4.
  return {roundEven(cityPosition.x / cell) * cell, roundEven(cityPosition.y / cell) * cell};
}

bool GameUtility::checkShowQuad(int gridWidth, int totalIngoreWidth, int maxLimit, int x, int y) {
  LUA_STATIC(GameUtility, checkShowQuad, gridWidth, totalIngoreWidth, maxLimit, x, y);
  // Widths below 1 must leave here, as `half` would be 0 for some and the remainders below would
  // divide by it.
  if (gridWidth < 1 || x > gridWidth || y > gridWidth) return false;
  int half = (gridWidth + 1) / 2;
  int fromCenterX = std::abs(x - half), fromCenterY = std::abs(y - half);
  // Cuts the corners off. For width 9 `half` is 5, so cell (1, 1) gives 10 - 4 - 4 = 2 and is
  // hidden once `totalIngoreWidth` is 1; cell (1, 2) gives 3 and passes.
  if (2 * half - fromCenterX - fromCenterY <= totalIngoreWidth + 1) return false;
  // Limits each axis: a `maxLimit` of 5 allows distances up to 2. A distance of exactly `half`, as
  // at x = 0, wraps to 0 and passes.
  return fromCenterX % half <= maxLimit / 2 && fromCenterY % half <= maxLimit / 2;
}

}  // namespace client
