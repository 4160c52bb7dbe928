/*
 * Answers questions about the size and tiles of the world, and keeps the rectangle that a high
 * tower takes up. WorldSize counts tiles, and multiplied by LogicSize it gives the units in which
 * places are measured. SetHighTowerAvailable stores the switch and has CalHighTowerArea work out
 * the area anew; IsBlock then checks the tower's tile limits besides the stored bits of the map.
 */
#include "client/core/lua_manager.h"
#include "client/core/slips.h"
#include "client/core/text/text_format.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"

namespace client {

engine::Vec2 MapConfigManager::WoldRealSize() const {
  LUA_GET(WoldRealSize);
  return WorldSize * LogicSize;
}

void MapConfigManager::CheckPlace(const std::string& who, engine::Vec3 place) const {
  LUA_METHOD(CheckPlace, who, place);
  constexpr float highest = 200;
  const engine::Vec2 size = WoldRealSize();
  if (place.y > highest)
    TellDoubt(who + " floats " + ToText(place.y) + " above the ground: y is the height, not z");
  const bool isInside = place.x >= 0 && place.z >= 0 && place.x <= size.x && place.z <= size.y;
  // Without a width there are no limits to compare with, and only the big world is held to them.
  if (isInside || size.x <= 0 || CurWorldMode != WorldEnum::BigWorld) return;
  TellDoubt(who + " stands beside the world, which goes from 0 to " + ToText(size.x) + " and " +
            ToText(size.y));
}

engine::Vec2 MapConfigManager::MapCellLogicSize() const {
  LUA_GET(MapCellLogicSize);
  return MapSize / LogicSize;
}

int MapConfigManager::MaxTileId() const {
  LUA_GET(MaxTileId);
  // Ids begin at 0, so a world of 100 by 100 tiles ends at 9999.
  return engine::toInt(WorldSize.x * WorldSize.y) - 1;
}

int MapConfigManager::ClientMapMaxId() const {
  LUA_GET(ClientMapMaxId);
  return engine::toInt(MapCellCount.x * MapCellCount.y) - 1;
}

std::string MapConfigManager::MapTerrainPrefabName() const {
  LUA_GET(MapTerrainPrefabName);
  if (CurWorldMode == WorldEnum::BigWorld) return "MapTerrain";
  return AssetPrefix() + std::to_string(smallWorldMapId_) + "MapTerrain";
}

std::string MapConfigManager::AssetPrefix() const {
  LUA_METHOD(AssetPrefix);
  return CurWorldMode == WorldEnum::SmallWorld ? "S" : "";
}

bool MapConfigManager::IsBlock(int tileId) const {
  LUA_METHOD(IsBlock, tileId);
  if (mapGlobal_ && mapGlobal_->IsBlock(tileId)) return true;
  // The tile limits keep their last values when the tower is switched off, so they count only
  // while the area has a size.
  if (!IsHightTowerAvaiable()) return false;
  int row = engine::toInt(WorldSize.x);
  if (row <= 0) return false;
  // Ids run along x first: in a world 100 tiles wide, tile 205 has x 5 and y 2. The test above
  // keeps a width of 0 from becoming a divisor.
  int x = tileId % row, y = tileId / row;
  return x >= highTowerMin_.x && x <= highTowerMax_.x && y >= highTowerMin_.y &&
         y <= highTowerMax_.y;
}

void MapConfigManager::CalHighTowerArea() {
  LUA_METHOD(CalHighTowerArea);
  // Emptied before the switch is asked, since IsHightTowerAvaiable takes an area without size to
  // mean that there is no tower.
  highTowerArea_ = {};
  if (!isHighTowerAvailable_) return;
  highTowerArea_ = LuaManager::Instance()->CallLuaRectFunc("GlobalConfig.GetHighTowerArea");
  // Rounds down, also below zero: with a LogicSize of 2, place 5 lies on tile 2 and place -1 on
  // tile -1.
  auto tile = [&](float place) { return engine::toInt(std::floor(place / LogicSize)); };
  highTowerMin_ = {tile(highTowerArea_.x), tile(highTowerArea_.y)};
  highTowerMax_ = {tile(highTowerArea_.right()), tile(highTowerArea_.top())};
}

void MapConfigManager::SetHighTowerAvailable(bool isAvailable) {
  LUA_METHOD(SetHighTowerAvailable, isAvailable);
  isHighTowerAvailable_ = isAvailable;
  // The area has to be new before the blocks are told to show the tower.
  CalHighTowerArea();
  if (Ref<MapManager> blocks = MapManager::InstanceIfAlive()) blocks->ShowHighTower();
}

engine::Rect MapConfigManager::GetHighTowerArea() const {
  LUA_METHOD(GetHighTowerArea);
  return highTowerArea_;
}

bool MapConfigManager::IsHightTowerAvaiable() const {
  LUA_METHOD(IsHightTowerAvaiable);
  float width = highTowerArea_.width, height = highTowerArea_.height;
  return width * width + height * height >= 1e-10f;
}

}  // namespace client
