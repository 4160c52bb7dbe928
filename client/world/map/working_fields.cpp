// Private fields that the rules know by name.

#include "client/core/lua/working_field.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/blocks/rbig_world_map.h"
#include "client/world/map/blocks/rmap.h"
#include "client/world/map/levels/level_manager.h"
#include "client/world/map/levels/rlevel_map.h"
#include "client/world/map/pages/map_vt_table.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "client/world/map/pages/vt_table.h"
#include "client/world/map/trees/map_anim_tree_actor.h"
#include "client/world/map/trees/map_tree_actor.h"
#include "client/world/map/trees/map_tree_manager.h"

LUA_FIELD(client::LevelManager, _curLvRMap, render_);

LUA_FIELD(client::MapAnimTreeActor, _spwanPos, spwanPos_);
LUA_FIELD(client::MapAnimTreeActor, _radius, radius_);
LUA_FIELD(client::MapAnimTreeActor, _brCtrl, role_);
LUA_FIELD(client::MapAnimTreeActor, _objHashCode, hash_);

LUA_FIELD(client::MapManager, _recordMapLoadComplete, recordMapLoadComplete_);
LUA_FIELD(client::MapManager, _manualActorsByMap, manualActorsByMap_);
LUA_FIELD(client::MapManager, _manualActorsFlags, manualActorsFlags_);
LUA_FIELD(client::MapManager, _sortDistanceList, sortDistanceList_);
LUA_FIELD(client::MapManager, _emptyPriorityDic, emptyPriorityDic_);
LUA_FIELD(client::MapManager, _waitSetBlockDic, waitSetBlockDic_);
LUA_FIELD(client::MapManager, _lastProcessEmptyEventTime, lastProcessEmptyEventTime_);
LUA_FIELD(client::MapManager, _isShowBlockMesh, isShowBlockMesh_);
LUA_FIELD(client::MapManager, _isDive, isDive_);
LUA_FIELD(client::MapManager, _lastDiveLastLodId, lastDiveLastLodId_);
LUA_FIELD(client::MapManager, _smallWorldMapId, smallWorldMapId_);
LUA_FIELD(client::MapManager, _isBlockActorVisible, isBlockActorVisible_);
LUA_FIELD(client::MapManager, _mapLPool, maps_,
          &client::SplitActors<int, client::LMap, client::RBigWorldMap>::logicPool);
LUA_FIELD(client::MapManager, _mapRPool, maps_,
          &client::SplitActors<int, client::LMap, client::RBigWorldMap>::renderPool);
LUA_FIELD(client::MapManager, _heighTowerBlockGo, heighTowerBlock_, &client::Worn::now_,
          &client::Worn::Look::model);

LUA_FIELD(client::MapTreeActor, _isLodVisible, lodVisible_);

LUA_FIELD(client::MapTreeManager, _root, root_);
LUA_FIELD(client::MapTreeManager, _preloadFactor, preloadFactor_);
LUA_FIELD(client::MapTreeManager, _globalMapTreeId, nextGlobalId_);
LUA_FIELD(client::MapTreeManager, _lodTreeDic, lodTrees_);
LUA_FIELD(client::MapTreeManager, _isDestroy, isDestroyed_);
LUA_FIELD(client::MapTreeManager, _isRunSpawnQueue, isSpawnQueued_);
LUA_FIELD(client::MapTreeManager, _lastCheckSpwanTime, sinceSorting_);

LUA_FIELD(client::MapVTTable, _curVtTable, curVtTable_);

LUA_FIELD(client::MapVTTerrainManager, _isInit, isInit_);
LUA_FIELD(client::MapVTTerrainManager, _lastLodId, lastLodId_);
LUA_FIELD(client::MapVTTerrainManager, _isActive, isActive_);
LUA_FIELD(client::MapVTTerrainManager, _forceValidate, forceValidate_);
LUA_FIELD(client::MapVTTerrainManager, _isBlockLayerVisible, isBlockLayerVisible_);
LUA_FIELD(client::MapVTTerrainManager, _blockMat, blockMat_);
LUA_FIELD(client::MapVTTerrainManager, _waterBoundSwitchLod, waterBoundSwitchLod_);
LUA_FIELD(client::MapVTTerrainManager, _validCameraHeight, validCameraHeight_);
LUA_FIELD(client::MapVTTerrainManager, _lastMapVt, blocks_);
LUA_FIELD(client::MapVTTerrainManager, _terrainTran, terrain_);
LUA_FIELD(client::MapVTTerrainManager, _isLastWholeTerrainVisible, isWholeTerrainVisible_);
LUA_FIELD(client::MapVTTerrainManager, _worldBoundTran, bound_);
LUA_FIELD(client::MapVTTerrainManager, _worldBoundLodTran, farBound_);
LUA_FIELD(client::MapVTTerrainManager, _worldBoundBlockTran, blockBound_);
LUA_FIELD(client::MapVTTerrainManager, _lastUpdateLod, waitingLodId_);

LUA_FIELD(client::RBigWorldMap, _isShowBlockMesh, isShowBlockMesh_);
LUA_FIELD(client::RBigWorldMap, _blockActorBodies, blockActorBodies_);
LUA_FIELD(client::RBigWorldMap, _lastProcessLodId, lastProcessLodId_);
LUA_FIELD(client::RBigWorldMap, _isDelayCheckLodChange, isDelayCheckLodChange_);
LUA_FIELD(client::RBigWorldMap, _lastStayLodId, lastStayLodId_);
LUA_FIELD(client::RBigWorldMap, _lastUpdateViewPort, lastUpdateViewPort_);
LUA_FIELD(client::RBigWorldMap, _isDelayUpdateView, isDelayUpdateView_);
LUA_FIELD(client::RBigWorldMap, _isPreviewing, isPreviewing_);
LUA_FIELD(client::RBigWorldMap, _isTerrainRenderActive, isTerrainRenderActive_);
LUA_FIELD(client::RBigWorldMap, _blockMeshGo, blockMesh_, &client::Worn::now_,
          &client::Worn::Look::model);

LUA_FIELD(client::RLevelMap, _lvMapData, data_);
LUA_FIELD(client::RLevelMap, _lvMapQuadTree, tree_);

LUA_FIELD(client::RMap, _mapRect, mapRect_);
LUA_FIELD(client::RMap, _emptyActorDatas, emptyActorDatas_);
LUA_FIELD(client::RMap, _lastViewBodies, lastViewBodies_);
LUA_FIELD(client::RMap, _mapConfigData, mapConfigData_);
LUA_FIELD(client::RMap, _mapQuadTree, mapQuadTree_);
LUA_FIELD(client::RMap, _terrainRender, terrainRender_);
LUA_FIELD(client::RMap, _isWaterAllLoaded, isWaterAllLoaded_);
LUA_FIELD(client::RMap, _isTerrainLoaded, isTerrainLoaded_);
LUA_FIELD(client::RMap, DefaultLayer, defaultLayer_);
LUA_FIELD(client::RMap, SpwanTreeBodyList, spwanTreeBodyList_);
LUA_FIELD(client::RMap, MapQuadTree, mapQuadTree_);
LUA_FIELD(client::RMap, _waterMapTreeActorList, waterActors_);

LUA_FIELD(client::VTTable, _isLoaded, isLoaded_);
LUA_FIELD(client::VTTable, _mapId, mapId_);
LUA_FIELD(client::VTTable, _isClear, isClear_);
LUA_FIELD(client::VTTable, TilePrefabPath, tilePrefabPath_);
LUA_FIELD(client::VTTable, _tileTran, tile_);
LUA_FIELD(client::VTTable, _lastCallBack, callBack_);
LUA_FIELD(client::VTTable, _Tex2DArrayIdx, layer_);
