/*
 * Converts between logic cells, server positions and world positions. Server positions are flat,
 * and their y is the world's z; positions made here lie at height 0. Only the logic conversion
 * reads the map configuration, the others just rearrange coordinates.
 */
#include "client/core/game_utility/game_utility.h"
#include "client/world/map/data/map_config_manager.h"

using engine::Vec2;
using engine::Vec3;

namespace client {

// The added half moves the result from the cell's corner to its middle. With cells of 2 and the
// world beginning at (-10, 0), cell (3, 4) gives x = 3.5 * 2 - 10 = -3 and z = 4.5 * 2 = 9.
Vec3 GameUtility::ConvertLogicPosToWorldPosCenter(Vec2 logicIdx) {
  LUA_STATIC(GameUtility, ConvertLogicPosToWorldPosCenter, logicIdx);
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  float size = map->LogicSize;
  Vec2 begin = map->ClientWorldBeginPos;
  return {(logicIdx.x + 0.5f) * size + begin.x, 0, (logicIdx.y + 0.5f) * size + begin.y};
}

Vec3 GameUtility::ConvertPosToTerrianPos(Vec3 pos) {
  LUA_STATIC(GameUtility, ConvertPosToTerrianPos, pos);
  return {pos.x, 0, pos.z};
}

Vec3 GameUtility::ConvertServerToClientWorldPos(Vec2 pos) {
  LUA_STATIC(GameUtility, ConvertServerToClientWorldPos, pos);
  return {pos.x, 0, pos.y};
}

Vec3 GameUtility::ConvertServerToTerrianPos(Vec2 pos) {
  LUA_STATIC(GameUtility, ConvertServerToTerrianPos, pos);
  return ConvertPosToTerrianPos(ConvertServerToClientWorldPos(pos));
}

// Reverses ConvertServerToClientWorldPos. The height is lost, so a raised point doesn't survive
// the way there and back.
Vec2 GameUtility::ConverWorldToServerPos(Vec3 pos) {
  LUA_STATIC(GameUtility, ConverWorldToServerPos, pos);
  return {pos.x, pos.z};
}

}  // namespace client
