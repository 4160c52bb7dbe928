#include "client/world/map/map_config_manager.h"

namespace client {

WorldEnum MapConfigManager::CurWorldMode() const {
  LUA_GET(CurWorldMode);
  return _curWorldMode;
}
void MapConfigManager::CurWorldMode(WorldEnum mode) {
  LUA_SET(CurWorldMode, mode);
  _curWorldMode = mode;
}

float MapConfigManager::LogicSize() const {
  LUA_GET(LogicSize);
  return _logicSize;
}
void MapConfigManager::LogicSize(float size) {
  LUA_SET(LogicSize, size);
  _logicSize = size;
}

engine::Vec2 MapConfigManager::WorldSize() const {
  LUA_GET(WorldSize);
  return _worldSize;
}
void MapConfigManager::WorldSize(engine::Vec2 size) {
  LUA_SET(WorldSize, size);
  _worldSize = size;
}

engine::Vec2 MapConfigManager::MapSize() const {
  LUA_GET(MapSize);
  return _mapSize;
}
void MapConfigManager::MapSize(engine::Vec2 size) {
  LUA_SET(MapSize, size);
  _mapSize = size;
}

engine::Vec2 MapConfigManager::MapCellCount() const {
  LUA_GET(MapCellCount);
  return _mapCellCount;
}
void MapConfigManager::MapCellCount(engine::Vec2 count) {
  LUA_SET(MapCellCount, count);
  _mapCellCount = count;
}

engine::Vec2 MapConfigManager::ClientWorldBeginPos() const {
  LUA_GET(ClientWorldBeginPos);
  return _clientWorldBeginPos;
}
void MapConfigManager::ClientWorldBeginPos(engine::Vec2 position) {
  LUA_SET(ClientWorldBeginPos, position);
  _clientWorldBeginPos = position;
}

engine::Vec2 MapConfigManager::WoldRealSize() const {
  LUA_GET(WoldRealSize);
  return _worldSize * _logicSize;
}

engine::Vec2 MapConfigManager::MapCellLogicSize() const {
  LUA_GET(MapCellLogicSize);
  return _mapSize / _logicSize;
}

}  // namespace client

template class client::ManagerBase<client::MapConfigManager>;
