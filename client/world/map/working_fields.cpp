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

// The arguments are the class, the name that the rules use and the member behind it. A renamed
// member needs only its last argument changed; the name in the middle has to stay.
LUA_FIELD(client::LevelManager, _curLvRMap, render_);

// LUA_FIELDS takes members by their names without the underscore at the end, so a renamed member
// has to be changed in this list, too.
LUA_FIELDS(client::MapAnimTreeActor, spwanPos, radius);
LUA_FIELD(client::MapAnimTreeActor, _brCtrl, role_);
LUA_FIELD(client::MapAnimTreeActor, _objHashCode, hash_);

LUA_FIELDS(client::MapManager, recordMapLoadComplete, manualActorsByMap, manualActorsFlags,
           sortDistanceList, emptyPriorityDic, waitSetBlockDic, lastProcessEmptyEventTime,
           isShowBlockMesh, isDive, lastDiveLastLodId, smallWorldMapId, isBlockActorVisible);
// Further arguments are a path of members to follow from the first one. The rules see two pools,
// _mapLPool and _mapRPool, where C++ has the single member maps_.
LUA_FIELD(client::MapManager, _mapLPool, maps_,
          &client::SplitActors<int, client::LMap, client::RBigWorldMap>::logicPool);
LUA_FIELD(client::MapManager, _mapRPool, maps_,
          &client::SplitActors<int, client::LMap, client::RBigWorldMap>::renderPool);
// Goes from the Worn through now_ to the model of its Look; _blockMeshGo of RBigWorldMap takes the
// same way.
LUA_FIELD(client::MapManager, _heighTowerBlockGo, heighTowerBlock_, &client::Worn::now_,
          &client::Worn::Look::model);

// Holds only what the level of detail wants; that the fog hides the actor is kept apart in
// IsFogHide.
LUA_FIELD(client::MapTreeActor, _isLodVisible, lodVisible_);

LUA_FIELDS(client::MapTreeManager, root, preloadFactor);
// The number that the next new actor gets, not a count of living ones: after three new actors it
// has gone from 0 to 3, and it stays there when they are given back.
LUA_FIELD(client::MapTreeManager, _globalMapTreeId, nextGlobalId_);
// Has two levels, first the kind and then the PoolId, and holds neither animals nor idle actors.
LUA_FIELD(client::MapTreeManager, _lodTreeDic, lodTrees_);
LUA_FIELD(client::MapTreeManager, _isDestroy, isDestroyed_);
// True from the queueing of ProcessSpawnMapActor until that method begins.
LUA_FIELD(client::MapTreeManager, _isRunSpawnQueue, isSpawnQueued_);
// Holds seconds since the last sorting, not a time of the clock. It starts again from 0 at each
// sorting, and a jump of the camera sets it to the full interval.
LUA_FIELD(client::MapTreeManager, _lastCheckSpwanTime, sinceSorting_);

LUA_FIELD(client::MapVTTable, _curVtTable, curVtTable_);

LUA_FIELDS(client::MapVTTerrainManager, isInit, lastLodId, isActive, forceValidate,
           isBlockLayerVisible, blockMat, waterBoundSwitchLod, validCameraHeight);
LUA_FIELD(client::MapVTTerrainManager, _lastMapVt, blocks_);
LUA_FIELD(client::MapVTTerrainManager, _terrainTran, terrain_);
LUA_FIELD(client::MapVTTerrainManager, _isLastWholeTerrainVisible, isWholeTerrainVisible_);
LUA_FIELD(client::MapVTTerrainManager, _worldBoundTran, bound_);
LUA_FIELD(client::MapVTTerrainManager, _worldBoundLodTran, farBound_);
LUA_FIELD(client::MapVTTerrainManager, _worldBoundBlockTran, blockBound_);
LUA_FIELD(client::MapVTTerrainManager, _lastUpdateLod, waitingLodId_);

LUA_FIELDS(client::RBigWorldMap, isShowBlockMesh, blockActorBodies, lastProcessLodId,
           isDelayCheckLodChange, lastStayLodId, lastUpdateViewPort, isDelayUpdateView,
           isPreviewing, isTerrainRenderActive);
LUA_FIELD(client::RBigWorldMap, _blockMeshGo, blockMesh_, &client::Worn::now_,
          &client::Worn::Look::model);

LUA_FIELD(client::RLevelMap, _lvMapData, data_);
LUA_FIELD(client::RLevelMap, _lvMapQuadTree, tree_);

LUA_FIELDS(client::RMap, mapRect, emptyActorDatas, lastViewBodies, mapConfigData, mapQuadTree,
           terrainRender, isWaterAllLoaded, isTerrainLoaded);
LUA_FIELD(client::RMap, DefaultLayer, defaultLayer_);
LUA_FIELD(client::RMap, SpwanTreeBodyList, spwanTreeBodyList_);
// The same member as mapQuadTree in the list above, under a second name.
LUA_FIELD(client::RMap, MapQuadTree, mapQuadTree_);
LUA_FIELD(client::RMap, _waterMapTreeActorList, waterActors_);

LUA_FIELDS(client::VTTable, isLoaded, mapId, isClear);
LUA_FIELD(client::VTTable, TilePrefabPath, tilePrefabPath_);
LUA_FIELD(client::VTTable, _tileTran, tile_);
LUA_FIELD(client::VTTable, _lastCallBack, callBack_);
LUA_FIELD(client::VTTable, _Tex2DArrayIdx, layer_);
