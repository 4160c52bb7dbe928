#include "client/world/map/map_config_manager.h"

#include "client/core/manager_bodies.h"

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

}  // namespace client

template class client::ManagerBase<client::MapConfigManager>;
