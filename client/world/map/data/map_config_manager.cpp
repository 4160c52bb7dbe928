/*
 * Opens a world: reads its settings from Lua, works out the sizes they leave open and loads the
 * assets that all blocks share. A big world has its sizes before loading starts, while a small one
 * first loads its single block and takes the sizes from that. Each asset that arrives fills its
 * own slot and then checks whether the set is complete, so the last arrival is the one that calls
 * back. Destroy empties the slots and shuts out late arrivals.
 */
#include "client/world/map/data/map_config_manager.h"

#include <set>

#include "client/core/logger.h"
#include "client/core/lua_data_interface.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"

namespace client {

namespace {

using engine::Vec2;

float Number(const char* name) {
  return LuaManager::Instance()->CallLuaFloatFunc(std::string("GlobalConfig.") + name);
}
// The least and the greatest of something.
void ReadRange(const char* least, float& low, const char* greatest, float& high) {
  low = Number(least);
  high = Number(greatest);
  // A reversed pair is only reported. Both values are kept as they were read.
  if (low > high) TellDoubt(std::string(least) + " is above " + greatest);
}
int Whole(const char* name) {
  return LuaManager::Instance()->CallLuaIntFunc(std::string("GlobalConfig.") + name);
}
Vec2 Pair(const char* name) {
  return LuaManager::Instance()->CallLuaVector2Func(std::string("GlobalConfig.") + name);
}

// A size with a zero or negative side counts as left out.
bool IsKnown(Vec2 size) { return size.x > 0 && size.y > 0; }
Vec2 Divided(Vec2 a, Vec2 b) { return {engine::divide(a.x, b.x), engine::divide(a.y, b.y)}; }

// Tiles, blocks and cells of territories cover the same ground, and the fog lies evenly around it.
// So what the rules leave out follows from the rest.
void CompleteSizes(MapConfigManager& map) {
  // These are copies, so the tests below still see what the rules gave, even after the members
  // have been filled in.
  const Vec2 count = map.MapCellCount, block = map.MapSize;
  const Vec2 blocks{count.x * block.x, count.y * block.y};
  // The order matters: the tile size comes first, because the world's size in tiles and then in
  // world units rest on it. With 4 by 4 blocks of 300 units and a world of 400 tiles, a tile is
  // 1200 / 400 = 3 units wide. Tiles are square, so x is enough.
  if (map.LogicSize <= 0) map.LogicSize = Divided(blocks, map.WorldSize).x;
  const Vec2 tile{map.LogicSize, map.LogicSize};
  if (!IsKnown(map.WorldSize)) map.WorldSize = Divided(blocks, tile);
  const Vec2 world = map.WoldRealSize();
  if (!IsKnown(block)) map.MapSize = Divided(world, count);
  if (!IsKnown(count)) map.MapCellCount = Divided(world, block);

  float& cell = map.TerritorySize;
  // The reference writes straight into TerritorySize. A world of 1200 units with 40 cells in a row
  // gives cells of 30.
  if (cell <= 0) cell = Divided(world, map.TerritoryMapSize).x;
  if (!IsKnown(map.TerritoryMapSize)) map.TerritoryMapSize = Divided(world, {cell, cell});

  Vec2 &fog = map.ClientFogWorldRealSize, &fogTiles = map.ClientFogMapLogicSize;
  // The fog's size in tiles is used if it is known, otherwise the fog is as large as the world.
  // 500 tiles of 3 units make 1500 units.
  if (!IsKnown(fog)) fog = IsKnown(fogTiles) ? fogTiles * tile.x : world;
  if (!IsKnown(fogTiles)) fogTiles = Divided(fog, tile);
  // A corner at the origin counts as left out. A world of 1200 units under 1500 units of fog
  // begins at (1200 - 1500) / 2 = -150, which leaves 150 units of fog on either side.
  if (map.ClientWorldBeginPos == Vec2()) map.ClientWorldBeginPos = (world - fog) / 2;
}

// The four blocks in a corner of the world, whose scenery all others share. Narrow worlds have
// fewer.
std::set<int> BaseBlocks(Vec2 blocks) {
  // With 10 blocks in a row these are 0, 1, 10 and 11. With a single one, row is 1 and the set
  // merges the repeated number, which leaves 0, 1 and 2.
  int row = engine::toInt(blocks.x);
  return {0, 1, row, row + 1};
}

}  // namespace

void MapConfigManager::Init(const Delegate<void()>& callBack, WorldEnum worldEnum,
                            int smallWorldMapId) {
  LUA_METHOD(Init, callBack, worldEnum, smallWorldMapId);
  CurWorldMode = worldEnum;
  smallWorldMapId_ = smallWorldMapId;
  ReadSettings();
  if (worldEnum == WorldEnum::BigWorld) {
    ReadBigWorldSettings();
    LoadWorldBaseConfig(worldEnum, callBack);
  } else if (worldEnum == WorldEnum::SmallWorld) {
    ReadSmallWorldSettings();
    // Without a number only the settings are read. Nothing is loaded and callBack isn't called.
    if (smallWorldMapId == -1) return;
    LoadMapConfig(smallWorldMapId,
                  {this, [this, callBack](const Ref<MapConfigData>& map) {
                     // This also runs when an asset of the block failed to load. The callback then
                     // stays listed with the block and runs again on a later arrival, so the world
                     // opens only once both assets are there.
                     if (!map->IsDataReady()) return;
                     engine::Vec2i size = map->Data->SmallWorldSize;
                     MapSize = {static_cast<float>(size.x), static_cast<float>(size.y)};
                     WorldSize = MapSize;
                     ClientWorldBeginPos = {0, 0};
                     LoadWorldBaseConfig(WorldEnum::SmallWorld, callBack);
                   }});
  }
}

void MapConfigManager::ReadSettings() {
  LUA_METHOD(ReadSettings);
  LogicSize = static_cast<float>(Whole("GetLogicSize"));
  MaxLodIdAllLoad = Whole("GetMapLoadAllByLod");
  ReadRange("GetMinCameraFov", MinCameraFov, "GetMaxCameraFov", MaxCameraFov);
  YRotation = Number("GetBuildRotation");
  CaslteRadius = Number("GetCastleRadius");
  OutCityCamHeight = Number("GetOutWorldCityHeight");
  CamMaxScaleSpeed = Number("MaxShrinkMagnifySpeed");
  CamMinScaleSpeed = Number("MinShrinkMagnifySpeed");
  CameraCtrlHeight = Number("GetDefaultCameraHeight");
  DefaultCameraHeight = Number("GetEnterCameraHeight");
  CamStaticScaleSpeed = Number("StaticShrinkMagnifySpeed");
  CamBottomSpringSpeed = Number("CamBottomSpringSpeed");
}

void MapConfigManager::ReadSmallWorldSettings() {
  LUA_METHOD(ReadSmallWorldSettings);
  ReadRange("GetSmallWorldCameraMinHeight", MinCameraHeight, "GetSmallWorldCameraMaxHeight",
            MaxCameraHeight);
  MapCellCount = {1, 1};
}

void MapConfigManager::ReadBigWorldSettings() {
  LUA_METHOD(ReadBigWorldSettings);
  WorldSize = Pair("GetWorldLogicSize");
  MapSize = Pair("GetMapTileSize");
  TerritoryMapSize = Pair("GetTerritoryMapSize");
  TerritorySize = static_cast<float>(Whole("GetTerritorySize"));
  MapCellCount = Pair("GetClientMapCellCount");
  ReadRange("GetBigWorldCameraMinHeight", MinCameraHeight, "GetBigWorldCameraMaxHeight",
            MaxCameraHeight);
  BigWorldCityHeight = Number("GetBigWorldCityHeight");
  ClientFogWorldRealSize = Pair("GetWorldFogSize");
  ClientFogMapLogicSize = Pair("GetWorldFogLogicSize");
  ClientWorldBeginPos = Pair("GetClientMapBeginPos");
  // Needs every size read above, and LogicSize from ReadSettings, which therefore has to run
  // first.
  CompleteSizes(*this);
  // Places that this table lacks get the default in GetEmptyActorLoadPriority.
  emptyActorPriorities_ = LuaDataInterface::CallGlobalLuaFunction<std::unordered_map<int64_t, int>>(
      "GetExploreBuildPriorityTab");
  HighTowerBlockPath =
      LuaManager::Instance()->CallLuaStringFunc("GlobalConfig.GetHighTowerBlockRes");
  PriorityLvCount = LuaManager::Instance()->GetLuaGlobalTable<int>("explore_buildConfig_Len");
  CalHighTowerArea();
}

template <class T>
void MapConfigManager::LoadBase(const std::string& path, const Delegate<void()>& callBack,
                                std::function<void(const Ref<T>&)> arrived) {
  baseAssets_.emplace_back().LoadUnpaced("Asset/" + path, this, [=, this](const Ref<T>& asset) {
    // An arrival after Destroy must not fill a slot again. A failed asset leaves its slot empty,
    // which keeps the set incomplete.
    if (!asset || isDestroyed_) return false;
    arrived(asset);
    // The check has to follow arrived, which fills the slot that the check looks at.
    if (CheckMapAssetLoadSucess()) callBack();
    return true;
  });
}

// For a big world MapCellCount must be final by now, since it decides which base trees are loaded
// here and how many CheckMapAssetLoadSucess expects.
void MapConfigManager::LoadWorldBaseConfig(WorldEnum worldEnum, const Delegate<void()>& callBack) {
  LUA_METHOD(LoadWorldBaseConfig, worldEnum, callBack);
  if (worldEnum == WorldEnum::BigWorld) {
    // A repeated call would otherwise drop the earlier MapGlobal without releasing it.
    // Completeness doesn't depend on this object, so callBack may run before its load has ended.
    if (mapGlobal_) mapGlobal_->Release();
    mapGlobal_ = New<MapGlobal>();
    mapGlobal_->Load();
    LoadBase<MapQuadTreeIndexConfig>("MapQuadTreeIndexConfigs", callBack,
                                     [this](auto& index) { quadTreeIndex_ = index; });
    for (int key : BaseBlocks(MapCellCount)) {
      LoadBase<MapQuadTree>("BaseMapQuadTree" + std::to_string(key), callBack,
                            [this, key](auto& tree) { baseQuadTrees_[key] = tree; });
    }
  }
  // This handler and the next two prepare their asset at once, before the check for completeness,
  // so whoever is called back finds it ready for use.
  LoadBase<MapActor>(AssetPrefix() + "MapActor", callBack, [this](auto& kinds) {
    mapActor_ = kinds;
    kinds->InitRunTimeData();
  });
  LoadBase<MapLod>(AssetPrefix() + "MapLod", callBack, [this](auto& bands) {
    mapLod_ = bands;
    bands->InitRunTimeData();
  });
  LoadBase<MapVTConfig>(AssetPrefix() + "MapVTConfig", callBack, [this](auto& pages) {
    mapVtConfig_ = pages;
    pages->Init();
  });
}

bool MapConfigManager::CheckMapAssetLoadSucess() const {
  LUA_METHOD(CheckMapAssetLoadSucess);
  if (!mapActor_ || !mapLod_ || !mapVtConfig_) return false;
  if (CurWorldMode != WorldEnum::BigWorld) return true;
  // The trees are keyed by block, so one that arrives twice counts once. A world with 10 blocks in
  // a row waits for four trees.
  return quadTreeIndex_ && baseQuadTrees_.size() == BaseBlocks(MapCellCount).size();
}

void MapConfigManager::Destroy() {
  LUA_METHOD(Destroy);
  // Set first, so that no base asset that arrives from here on is accepted.
  isDestroyed_ = true;
  // Blocks are destroyed however many holders they still have. The member is emptied beforehand,
  // so a call back into the manager can't disturb the loop.
  for (auto& [id, map] : std::exchange(mapConfigs_, {})) map->Destroy();
  lent_.clear();
  mapActor_ = none;
  mapLod_ = none;
  mapVtConfig_ = none;
  quadTreeIndex_ = none;
  baseQuadTrees_.clear();
  if (mapGlobal_) std::exchange(mapGlobal_, none)->Release();
  baseAssets_.clear();
}

// None until the asset has arrived and again after Destroy, as with the three getters below.
Ref<MapActor> MapConfigManager::GetMapActor() const {
  LUA_METHOD(GetMapActor);
  return mapActor_;
}
Ref<MapLod> MapConfigManager::GetMapLod() const {
  LUA_METHOD(GetMapLod);
  return mapLod_;
}
Ref<MapVTConfig> MapConfigManager::GetMapVTConfig() const {
  LUA_METHOD(GetMapVTConfig);
  return mapVtConfig_;
}
Ref<MapQuadTreeIndexConfig> MapConfigManager::MapQuadTreeIndexData() const {
  LUA_GET(MapQuadTreeIndexData);
  return quadTreeIndex_;
}

// Both failures give -1, but only the lack of the MapLod asset is logged. An unknown point passes
// silently.
float MapConfigManager::GetResLodHeightPoint(int lodResId) const {
  LUA_METHOD(GetResLodHeightPoint, lodResId);
  if (!mapLod_) {
    Logger::LogError("MapConfigManager.GetResLodHeightPoint failed: _mapLod is null");
    return -1;
  }
  std::optional<LodResLodData> point = mapLod_->GetLodResLData(lodResId);
  return point ? point->HeightPoint : -1;
}

}  // namespace client

// Emits the members of this base here. The language allows only one such explicit instantiation in
// the whole program.
template class client::ManagerBase<client::MapConfigManager>;
