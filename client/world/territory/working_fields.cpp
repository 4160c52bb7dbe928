// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/world/territory/map_area_line_manager.h"
#include "client/world/territory/territory_manager.h"

// Lists fields of two managers for access from Lua.
LUA_FIELDS(client::MapAreaLineManager, curLod, areaLineLodId, areaLineHideLodId, lineMat, wholeMesh,
           preivewMesh, tilingScale, isVisible, lastAreaLineEnum, lastDeltaTime, lodFactor,
           solidLodFactor, lastLodFactor, lastSolidLodFactor, isContainPreivewLine, isFilterOn);

// Here scale stands for the member scale_, and so on; renaming a member needs a change here and in
// the rules that use it.
LUA_FIELDS(client::TerritoryManager, paramsInit, allBlocksInit, unionUid, isTempBlockCanBuild,
           needCalBlocks, isPosValid, tempBlock, mapSize, scale, isTempActive, version, allColors,
           lastView, viewChange);
