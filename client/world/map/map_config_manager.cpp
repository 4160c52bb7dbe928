/*
 * Holds the measures of the open world and its camera, along with two loaded assets. Init reads
 * the numbers from the Lua rules, first those common to both kinds of world, then those of the
 * chosen kind. For the big world it goes on to LoadWorldBaseConfig, whose two loads may end in
 * either order and which calls back when both assets are there. Destroy drops the assets and
 * releases their references.
 */
#include "client/world/map/map_config_manager.h"

#include "client/assets/res_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"

namespace client {

void MapConfigManager::Init(const Delegate<void()>& callBack, WorldEnum worldEnum,
                            int smallWorldMapId) {
  LUA_METHOD(Init, callBack, worldEnum, smallWorldMapId);
  CurWorldMode(worldEnum);
  Ref<LuaManager> rules = LuaManager::Instance();
  auto number = [&](const char* name) {
    return rules->CallLuaFloatFunc(std::string("GlobalConfig.") + name);
  };
  auto pair = [&](const char* name) {
    return rules->CallLuaVector2Func(std::string("GlobalConfig.") + name);
  };
  // The rules give a whole number, but it is kept as a float so that the sizes derived from it
  // aren't cut to integers.
  LogicSize(static_cast<float>(rules->CallLuaIntFunc("GlobalConfig.GetLogicSize")));
  MinCameraFov = number("GetMinCameraFov");
  MaxCameraFov = number("GetMaxCameraFov");
  OutCityCamHeight = number("GetOutWorldCityHeight");
  CamMaxScaleSpeed = number("MaxShrinkMagnifySpeed");
  CamMinScaleSpeed = number("MinShrinkMagnifySpeed");
  // The names don't pair up here: the rules' default height goes to CameraCtrlHeight, and their
  // height on entering goes to DefaultCameraHeight.
  CameraCtrlHeight = number("GetDefaultCameraHeight");
  DefaultCameraHeight = number("GetEnterCameraHeight");
  CamStaticScaleSpeed = number("StaticShrinkMagnifySpeed");
  CamBottomSpringSpeed = number("CamBottomSpringSpeed");
  // What both kinds of world need must be read above this point, since a small world leaves early
  // and keeps whatever block and territory sizes were set before.
  if (worldEnum != WorldEnum::BigWorld) {
    MinCameraHeight = number("GetSmallWorldCameraMinHeight");
    MaxCameraHeight = number("GetSmallWorldCameraMaxHeight");
    return;  // nobody opens a small world yet
  }
  WorldSize(pair("GetWorldLogicSize"));
  MapSize(pair("GetMapTileSize"));
  TerritoryMapSize(pair("GetTerritoryMapSize"));
  TerritorySize(static_cast<float>(rules->CallLuaIntFunc("GlobalConfig.GetTerritorySize")));
  MapCellCount(pair("GetClientMapCellCount"));
  MinCameraHeight = number("GetBigWorldCameraMinHeight");
  MaxCameraHeight = number("GetBigWorldCameraMaxHeight");
  BigWorldCityHeight = number("GetBigWorldCityHeight");
  ClientFogWorldRealSize = pair("GetWorldFogSize");
  ClientWorldBeginPos(pair("GetClientMapBeginPos"));
  LoadWorldBaseConfig(worldEnum, callBack);
}

void MapConfigManager::LoadWorldBaseConfig(WorldEnum worldEnum, const Delegate<void()>& callBack) {
  LUA_METHOD(LoadWorldBaseConfig, worldEnum, callBack);
  // The parameter is bound to a member of the manager, so the reference caught by the inner
  // callback still holds when the load ends after this function has returned.
  auto load = [&](const std::string& path, auto& asset) {
    return ResManager::Instance()->AsyncLoadAsset(
        path, {this, [this, callBack, &asset](Ref<engine::Entity> loaded) {
                 // The type to cast to is taken from the member itself: for mapActor_, a
                 // Ref<MapActor>, it is MapActor. Another asset therefore needs only a member and
                 // one more call of load.
                 asset = refCast<typename std::remove_reference_t<decltype(asset)>::Target>(loaded);
                 // The asset that arrives first finds the other one missing and stays silent; the
                 // second one calls back. If either comes back as none, the callback isn't called.
                 if (asset && CheckMapAssetLoadSucess()) callBack();
               }});
  };
  // The returned references are kept so that Destroy can release them.
  mapActorAsset_ = load("Asset/MapActor", mapActor_);
  mapLodAsset_ = load("Asset/MapLod", mapLod_);
}

bool MapConfigManager::CheckMapAssetLoadSucess() const {
  LUA_METHOD(CheckMapAssetLoadSucess);
  return mapActor_ && mapLod_;
}

Ref<MapActor> MapConfigManager::GetMapActor() const {
  LUA_METHOD(GetMapActor);
  return mapActor_;
}
Ref<MapLod> MapConfigManager::GetMapLod() const {
  LUA_METHOD(GetMapLod);
  return mapLod_;
}

void MapConfigManager::Destroy() {
  LUA_METHOD(Destroy);
  mapActor_ = none;
  mapLod_ = none;
  // A reference is none when nothing was loaded, as for a small world. Setting it to none while
  // releasing keeps a second Destroy from releasing it again.
  for (Ref<Vorn::Res::AssetReference>* asset : {&mapActorAsset_, &mapLodAsset_}) {
    if (*asset) std::exchange(*asset, none)->Release();
  }
  ManagerBase::Destroy();
}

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

engine::Vec2 MapConfigManager::TerritoryMapSize() const {
  LUA_GET(TerritoryMapSize);
  return territoryMapSize_;
}
void MapConfigManager::TerritoryMapSize(engine::Vec2 size) {
  LUA_SET(TerritoryMapSize, size);
  territoryMapSize_ = size;
}

float MapConfigManager::TerritorySize() const {
  LUA_GET(TerritorySize);
  return territorySize_;
}
void MapConfigManager::TerritorySize(float size) {
  LUA_SET(TerritorySize, size);
  territorySize_ = size;
}

engine::Vec2 MapConfigManager::ClientWorldBeginPos() const {
  LUA_GET(ClientWorldBeginPos);
  return clientWorldBeginPos_;
}
void MapConfigManager::ClientWorldBeginPos(engine::Vec2 position) {
  LUA_SET(ClientWorldBeginPos, position);
  clientWorldBeginPos_ = position;
}

// Worked out on each read, so it follows later changes of either value: 500 by 400 tiles of side 2
// make 1000 by 800 units.
engine::Vec2 MapConfigManager::WoldRealSize() const {
  LUA_GET(WoldRealSize);
  return worldSize_ * logicSize_;
}

// A block of 200 by 100 units with tiles of side 2 has 100 by 50 tiles. LogicSize starts at 0, so
// it must be set before this is read.
engine::Vec2 MapConfigManager::MapCellLogicSize() const {
  LUA_GET(MapCellLogicSize);
  return mapSize_ / logicSize_;
}

}  // namespace client

// Explicit instantiation puts the code of the base's members for this manager into this file.
template class client::ManagerBase<client::MapConfigManager>;
