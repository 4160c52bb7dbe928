// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/world/territory/territory_manager.h"

LUA_FIELD(client::TerritoryManager, _paramsInit, paramsInit_);
LUA_FIELD(client::TerritoryManager, _allBlocksInit, allBlocksInit_);
LUA_FIELD(client::TerritoryManager, _unionUid, unionUid_);
LUA_FIELD(client::TerritoryManager, _isTempBlockCanBuild, isTempBlockCanBuild_);
LUA_FIELD(client::TerritoryManager, _needCalBlocks, needCalBlocks_);
LUA_FIELD(client::TerritoryManager, _isPosValid, isPosValid_);
LUA_FIELD(client::TerritoryManager, _tempBlock, tempBlock_);
LUA_FIELD(client::TerritoryManager, _mapSize, mapSize_);
LUA_FIELD(client::TerritoryManager, _scale, scale_);
LUA_FIELD(client::TerritoryManager, _isTempActive, isTempActive_);
LUA_FIELD(client::TerritoryManager, _version, version_);
LUA_FIELD(client::TerritoryManager, _allColors, allColors_);
LUA_FIELD(client::TerritoryManager, _lastView, lastView_);
LUA_FIELD(client::TerritoryManager, _viewChange, viewChange_);
