// Private fields that the rules know by name.

#include "client/city/buildings/building_manager.h"
#include "client/city/buildings/lcity_building.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/create_city_grid.h"
#include "client/city/wall/wall_actor.h"
#include "client/core/lua/working_field.h"

LUA_FIELD(client::BuildingManager, cacheUnUserPool, cacheUnUserPool_);
LUA_FIELD(client::BuildingManager, _wallPool, wallPool_);
LUA_FIELD(client::BuildingManager, selectedPlayers, selectedPlayers_);
LUA_FIELD(client::BuildingManager, modelConf, modelConf_);
LUA_FIELD(client::BuildingManager, _placeRoadModelIdConf, placeRoadModelIdConf_);
LUA_FIELD(client::BuildingManager, _dontShowEffectListConf, dontShowEffectListConf_);
LUA_FIELD(client::BuildingManager, autoPlaceRoadListConf, autoPlaceRoadListConf_);
LUA_FIELD(client::BuildingManager, CacheSelectedNode, selectedNode_);
LUA_FIELD(client::BuildingManager, CacheCityNode, cityNode_);
LUA_FIELD(client::BuildingManager, _leftArrowTrans, leftArrow_);
LUA_FIELD(client::BuildingManager, _rightArrowTrans, rightArrow_);
LUA_FIELD(client::BuildingManager, _upArrowTrans, upArrow_);
LUA_FIELD(client::BuildingManager, _downArrowTrans, downArrow_);
LUA_FIELD(client::BuildingManager, buildRulerRender, ruler_);

LUA_FIELD(client::CityBuildingBuilder, cityRoot, cityRoot_);
LUA_FIELD(client::CityBuildingBuilder, castleId, castleId_);
LUA_FIELD(client::CityBuildingBuilder, isMySelfCity, isMySelfCity_);
LUA_FIELD(client::CityBuildingBuilder, citySpace, citySpace_);
LUA_FIELD(client::CityBuildingBuilder, _cityWall, cityWall_);
LUA_FIELD(client::CityBuildingBuilder, cityDeleted, cityDeleted_);
LUA_FIELD(client::CityBuildingBuilder, _wallVisible, wallVisible_);
LUA_FIELD(client::CityBuildingBuilder, _firstEnterCity, firstEnterCity_);
LUA_FIELD(client::CityBuildingBuilder, cityPosition, cityPosition_);
LUA_FIELD(client::CityBuildingBuilder, _initBakeState, initBakeState_);
LUA_FIELD(client::CityBuildingBuilder, lastSelectedState, lastSelectedState_);
LUA_FIELD(client::CityBuildingBuilder, _loadBuildingListener, loadListener_);

LUA_FIELD(client::CreateCityGrid, fadeIn, fadeIn_);
LUA_FIELD(client::CreateCityGrid, fadeOut, fadeOut_);
LUA_FIELD(client::CreateCityGrid, escapleAlpha, escapleAlpha_);
LUA_FIELD(client::CreateCityGrid, gridWidth, gridWidth_);
LUA_FIELD(client::CreateCityGrid, maxLimit, maxLimit_);
LUA_FIELD(client::CreateCityGrid, totalIngoreWidth, totalIngoreWidth_);

LUA_FIELD(client::LCityBuilding, _placeVaild, placeVaild_);
LUA_FIELD(client::LCityBuilding, touchStartTime, touchStartTime_);
LUA_FIELD(client::LCityBuilding, _buildingState, state_);
LUA_FIELD(client::LCityBuilding, bBuildingDraging, draging_);
LUA_FIELD(client::LCityBuilding, TouchBeginBuildingPos, touchBeginPos_);
LUA_FIELD(client::LCityBuilding, TouchCurBuildingPos, touchCurPos_);
LUA_FIELD(client::LCityBuilding, begainTouchPos, touchBeginScreen_);

LUA_FIELD(client::WallActor, _castleTrans, castleTrans_);
LUA_FIELD(client::WallActor, _landTexture, landTexture_);
LUA_FIELD(client::WallActor, _isPlayer, isPlayer_);
LUA_FIELD(client::WallActor, cityWall, root_);
LUA_FIELD(client::WallActor, defaultModelScale, modelScale_);
LUA_FIELD(client::WallActor, bCityWallVisible, visible_);
LUA_FIELD(client::WallActor, _landMeshRenderer, landRenderer_);
LUA_FIELD(client::WallActor, _landEffectRender, spreadRenderer_);
LUA_FIELD(client::WallActor, _wallGfxPlayer, player_);
LUA_FIELD(client::WallActor, _aliveStaticBuilding, gates_);
