// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/world/territory/map_area_line_manager.h"
#include "client/world/territory/territory_manager.h"

LUA_FIELD(client::MapAreaLineManager, _curLod, curLod_);
LUA_FIELD(client::MapAreaLineManager, _areaLineLodId, areaLineLodId_);
LUA_FIELD(client::MapAreaLineManager, _areaLineHideLodId, areaLineHideLodId_);
LUA_FIELD(client::MapAreaLineManager, _lineMat, lineMat_);
LUA_FIELD(client::MapAreaLineManager, _wholeMesh, wholeMesh_);
LUA_FIELD(client::MapAreaLineManager, _preivewMesh, preivewMesh_);
LUA_FIELD(client::MapAreaLineManager, _tilingScale, tilingScale_);
LUA_FIELD(client::MapAreaLineManager, _isVisible, isVisible_);
LUA_FIELD(client::MapAreaLineManager, _lastAreaLineEnum, lastAreaLineEnum_);
LUA_FIELD(client::MapAreaLineManager, _lastDeltaTime, lastDeltaTime_);
LUA_FIELD(client::MapAreaLineManager, _lodFactor, lodFactor_);
LUA_FIELD(client::MapAreaLineManager, _solidLodFactor, solidLodFactor_);
LUA_FIELD(client::MapAreaLineManager, _lastLodFactor, lastLodFactor_);
LUA_FIELD(client::MapAreaLineManager, _lastSolidLodFactor, lastSolidLodFactor_);
LUA_FIELD(client::MapAreaLineManager, _isContainPreivewLine, isContainPreivewLine_);
LUA_FIELD(client::MapAreaLineManager, _isFilterOn, isFilterOn_);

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
