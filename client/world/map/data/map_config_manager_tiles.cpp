#include "client/core/lua_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/data/map_config_manager.h"

namespace client {

WorldEnum MapConfigManager::CurWorldMode() const {
  LUA_GET(CurWorldMode);
  return curWorldMode_;
}
void MapConfigManager::CurWorldMode(WorldEnum mode) {
  LUA_SET(CurWorldMode, mode);
  curWorldMode_ = mode;
}

float MapConfigManager::LogicSize() const {
  LUA_GET(LogicSize);
  return logicSize_;
}
void MapConfigManager::LogicSize(float size) {
  LUA_SET(LogicSize, size);
  logicSize_ = size;
}

engine::Vec2 MapConfigManager::WorldSize() const {
  LUA_GET(WorldSize);
  return worldSize_;
}
void MapConfigManager::WorldSize(engine::Vec2 size) {
  LUA_SET(WorldSize, size);
  worldSize_ = size;
}

engine::Vec2 MapConfigManager::MapSize() const {
  LUA_GET(MapSize);
  return mapSize_;
}
void MapConfigManager::MapSize(engine::Vec2 size) {
  LUA_SET(MapSize, size);
  mapSize_ = size;
}

engine::Vec2 MapConfigManager::MapCellCount() const {
  LUA_GET(MapCellCount);
  return mapCellCount_;
}
void MapConfigManager::MapCellCount(engine::Vec2 count) {
  LUA_SET(MapCellCount, count);
  mapCellCount_ = count;
}

engine::Vec2 MapConfigManager::ClientWorldBeginPos() const {
  LUA_GET(ClientWorldBeginPos);
  return clientWorldBeginPos_;
}
void MapConfigManager::ClientWorldBeginPos(engine::Vec2 position) {
  LUA_SET(ClientWorldBeginPos, position);
  clientWorldBeginPos_ = position;
}

engine::Vec2 MapConfigManager::WoldRealSize() const {
  LUA_GET(WoldRealSize);
  return worldSize_ * logicSize_;
}

engine::Vec2 MapConfigManager::MapCellLogicSize() const {
  LUA_GET(MapCellLogicSize);
  return mapSize_ / logicSize_;
}

int MapConfigManager::MaxTileId() const {
  LUA_GET(MaxTileId);
  return engine::toInt(worldSize_.x * worldSize_.y) - 1;
}

int MapConfigManager::ClientMapMaxId() const {
  LUA_GET(ClientMapMaxId);
  return engine::toInt(mapCellCount_.x * mapCellCount_.y) - 1;
}

std::string MapConfigManager::MapTerrainPrefabName() const {
  LUA_GET(MapTerrainPrefabName);
  if (curWorldMode_ == WorldEnum::BigWorld) return "MapTerrain";
  return AssetPrefix() + std::to_string(smallWorldMapId_) + "MapTerrain";
}

std::string MapConfigManager::AssetPrefix() const {
  LUA_METHOD(AssetPrefix);
  return curWorldMode_ == WorldEnum::SmallWorld ? "S" : "";
}

bool MapConfigManager::IsBlock(int tileId) const {
  LUA_METHOD(IsBlock, tileId);
  if (mapGlobal_ && mapGlobal_->IsBlock(tileId)) return true;
  if (!IsHightTowerAvaiable()) return false;
  int row = engine::toInt(worldSize_.x);
  if (row <= 0) return false;
  int x = tileId % row, y = tileId / row;
  return x >= highTowerMin_.x && x <= highTowerMax_.x && y >= highTowerMin_.y &&
         y <= highTowerMax_.y;
}

void MapConfigManager::CalHighTowerArea() {
  LUA_METHOD(CalHighTowerArea);
  highTowerArea_ = {};
  if (!isHighTowerAvailable_) return;
  highTowerArea_ = LuaManager::Instance()->CallLuaRectFunc("GlobalConfig.GetHighTowerArea");
  auto tile = [&](float place) { return engine::toInt(std::floor(place / logicSize_)); };
  highTowerMin_ = {tile(highTowerArea_.x), tile(highTowerArea_.y)};
  highTowerMax_ = {tile(highTowerArea_.right()), tile(highTowerArea_.top())};
}

void MapConfigManager::SetHighTowerAvailable(bool isAvailable) {
  LUA_METHOD(SetHighTowerAvailable, isAvailable);
  isHighTowerAvailable_ = isAvailable;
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
