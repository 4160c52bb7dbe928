// Private fields that the rules know by name.

#include "client/city/buildings/building_manager.h"
#include "client/city/buildings/lcity_building.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/create_city_grid.h"
#include "client/city/wall/wall_actor.h"
#include "client/core/lua/working_field.h"

// Ties names that Lua scripts use to C++ members of five city classes, from the building manager
// to the wall. The single-field form spells out the script's name first and the member second,
// while the list forms take one name for each field. The script names, odd spellings included, are
// a contract with the scripts: a renamed member needs a new second name here, and the first must
// stay.
LUA_BARE_FIELDS(client::BuildingManager, cacheUnUserPool, selectedPlayers, modelConf,
                autoPlaceRoadListConf);
LUA_FIELDS(client::BuildingManager, wallPool, placeRoadModelIdConf, dontShowEffectListConf);
// From here on the two names differ, so a search for `CacheSelectedNode` finds the member
// `selectedNode_` only through this entry.
LUA_FIELD(client::BuildingManager, CacheSelectedNode, selectedNode_);
LUA_FIELD(client::BuildingManager, CacheCityNode, cityNode_);
LUA_FIELD(client::BuildingManager, _leftArrowTrans, leftArrow_);
LUA_FIELD(client::BuildingManager, _rightArrowTrans, rightArrow_);
LUA_FIELD(client::BuildingManager, _upArrowTrans, upArrow_);
LUA_FIELD(client::BuildingManager, _downArrowTrans, downArrow_);
LUA_FIELD(client::BuildingManager, buildRulerRender, ruler_);

LUA_BARE_FIELDS(client::CityBuildingBuilder, cityRoot, castleId, isMySelfCity, citySpace,
                cityDeleted, cityPosition, lastSelectedState);
LUA_FIELDS(client::CityBuildingBuilder, cityWall, wallVisible, firstEnterCity, initBakeState);
LUA_FIELD(client::CityBuildingBuilder, _loadBuildingListener, loadListener_);

LUA_BARE_FIELDS(client::CreateCityGrid, fadeIn, fadeOut, escapleAlpha, gridWidth, maxLimit,
                totalIngoreWidth);

// The script's spelling `_placeVaild` has to match letter for letter, as do `bBuildingDraging` and
// `begainTouchPos` below.
LUA_FIELD(client::LCityBuilding, _placeVaild, placeVaild_);
LUA_FIELD(client::LCityBuilding, touchStartTime, touchStartTime_);
LUA_FIELD(client::LCityBuilding, _buildingState, state_);
LUA_FIELD(client::LCityBuilding, bBuildingDraging, draging_);
LUA_FIELD(client::LCityBuilding, TouchBeginBuildingPos, touchBeginPos_);
LUA_FIELD(client::LCityBuilding, TouchCurBuildingPos, touchCurPos_);
LUA_FIELD(client::LCityBuilding, begainTouchPos, touchBeginScreen_);

LUA_FIELDS(client::WallActor, castleTrans, landTexture, isPlayer);
// For a wall actor `cityWall` means `root_`, whereas CityBuildingBuilder lists a field `cityWall`
// of its own above.
LUA_FIELD(client::WallActor, cityWall, root_);
LUA_FIELD(client::WallActor, defaultModelScale, modelScale_);
LUA_FIELD(client::WallActor, bCityWallVisible, visible_);
LUA_FIELD(client::WallActor, _landMeshRenderer, landRenderer_);
// The extra member pointer leads one step further, so the name reaches the `renderer` inside
// `spread_` and not the whole Spread.
LUA_FIELD(client::WallActor, _landEffectRender, spread_, &client::WallActor::Spread::renderer);
LUA_FIELD(client::WallActor, _wallGfxPlayer, player_);
LUA_FIELD(client::WallActor, _aliveStaticBuilding, gates_);
