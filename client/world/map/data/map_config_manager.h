#pragma once
#include "client/assets/held_asset.h"
#include "client/core/lua/value.h"
#include "client/core/manager_base.h"
#include "client/scene/lod/map_actor.h"
#include "client/scene/lod/map_lod.h"
#include "client/world/map/data/map_actor_block.h"
#include "client/world/map/data/map_config_data.h"
#include "client/world/map/data/map_global.h"
#include "client/world/map/pages/map_vt_config.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(WorldEnum, BigWorld, SmallWorld)

// The sizes and the assets of the world map while a world is open. The map is divided twice over:
// into logic tiles, the unit of placement, and into blocks, the unit of streaming. Both are
// numbered row by row. A small world is one block.
class MapConfigManager : public ManagerBase<MapConfigManager> {
 public:
  // Reads the rules' settings and loads the map's common assets, then calls back. Without the
  // assets it never does. A small world needs its number.
  void Init(const Delegate<void()>& callBack, WorldEnum worldEnum, int smallWorldMapId);
  void LoadWorldBaseConfig(WorldEnum worldEnum, const Delegate<void()>& callBack);
  bool CheckMapAssetLoadSucess() const;
  void Destroy() override;

  Ref<MapActor> GetMapActor() const;
  Ref<MapLod> GetMapLod() const;
  Ref<MapVTConfig> GetMapVTConfig() const;
  Ref<MapQuadTreeIndexConfig> MapQuadTreeIndexData() const;
  // The camera height of a height point, -1 for an unknown one.
  float GetResLodHeightPoint(int lodResId) const;

  // The data of one block, for as long as the caller holds it. He is called back when all has come,
  // or has failed to: the record then lacks it. None, and no call, outside the world.
  Ref<MapConfigData> LoadMapConfig(int id, const Delegate<void(Ref<MapConfigData>)>& callBack);
  void ReleaseMapConfig(int id);
  Ref<MapData> GetMapData(int id) const;

  // These hand an asset over for the length of the call only, or none when there is no such asset.
  void GetMapQuadTree(int id, const Delegate<void(Ref<MapQuadTree>)>& callBack);
  void LoadMapQuadTree(int id, const Delegate<void(Ref<MapQuadTree>)>& callBack);
  void GetMapActorBlock(int id, const Delegate<void(Ref<MapActorBlock>)>& callBack);
  void LoadMapActorBlock(int id, const Delegate<void(Ref<MapActorBlock>)>& callBack);

  // The tree with which a block shares its scenery. True when the block is nothing but
  // a copy of it.
  bool CheckIsDependentBaseQuadTree(int id, Out<Ref<MapQuadTree>> baseMapQuadTree) const;
  Ref<MapQuadTree> GetBaseMapQuadTree(int id) const;

  // How urgent an empty place is: 0 is the most.
  int GetEmptyActorLoadPriority(int64_t id) const;

  // Whether nobody may build on a tile. The high tower's ground counts while the rules say so.
  bool IsBlock(int tileId) const;
  void SetHighTowerAvailable(bool isAvailable);
  void CalHighTowerArea();
  engine::Rect GetHighTowerArea() const;
  bool IsHightTowerAvaiable() const;

  // The size of the world in world units, and of a block in tiles.
  engine::Vec2 WoldRealSize() const;
  // Tells the author who puts somebody beside the world, where nobody ever looks.
  void CheckPlace(const std::string& who, engine::Vec3 place) const;
  engine::Vec2 MapCellLogicSize() const;
  int MaxTileId() const;
  int ClientMapMaxId() const;
  std::string MapTerrainPrefabName() const;  // the model of a block's ground

  WorldEnum CurWorldMode = WorldEnum::BigWorld;
  float LogicSize = 0;               // one side of a logic tile, in world units
  engine::Vec2 WorldSize;            // size of the world, in tiles
  engine::Vec2 MapSize;              // size of one block, in world units
  engine::Vec2 MapCellCount;         // blocks in a row of the world, and rows of them
  engine::Vec2 ClientWorldBeginPos;  // the lower left corner of the client's part of the world
  // Size of the part that the fog covers, in world units and in tiles.
  engine::Vec2 ClientFogWorldRealSize, ClientFogMapLogicSize;
  // Size of one cell of the territories in world units, and of all territories in cells.
  float TerritorySize = 0;
  engine::Vec2 TerritoryMapSize;

  int MaxLodIdAllLoad = 0;  // from this band on, blocks show all that stands on them
  float YRotation = 0;      // turn of castles and marks
  float CaslteRadius = 0;
  std::string HighTowerBlockPath;  // the model laid over the high tower's ground
  int PriorityLvCount = 0;         // levels of priority that empty places have

  // The world's camera: heights, fields of view and speeds.
  float MinCameraHeight = 0, MaxCameraHeight = 0, DefaultCameraHeight = 0;
  float MinCameraFov = 0, MaxCameraFov = 0;
  float OutCityCamHeight = 0, BigWorldCityHeight = 0;
  float CameraCtrlHeight = 0;  // above this height a glide of the camera is a dive
  float CamMinScaleSpeed = 0, CamMaxScaleSpeed = 0, CamStaticScaleSpeed = 0;
  float CamBottomSpringSpeed = 0;
  BOOST_DESCRIBE_CLASS(MapConfigManager, (ManagerBase<MapConfigManager>),
                       (CurWorldMode, LogicSize, WorldSize, MapSize, MapCellCount,
                        ClientWorldBeginPos, ClientFogWorldRealSize, ClientFogMapLogicSize,
                        TerritorySize, TerritoryMapSize, MaxLodIdAllLoad, YRotation, CaslteRadius,
                        HighTowerBlockPath, PriorityLvCount, MinCameraHeight, MaxCameraHeight,
                        DefaultCameraHeight, MinCameraFov, MaxCameraFov, OutCityCamHeight,
                        BigWorldCityHeight, CameraCtrlHeight, CamMinScaleSpeed, CamMaxScaleSpeed,
                        CamStaticScaleSpeed, CamBottomSpringSpeed),
                       (), ())

 private:
  void ReadSettings();
  void ReadSmallWorldSettings();
  void ReadBigWorldSettings();
  // Calls `arrived` with the asset, then `callBack` if it was the last that lacked.
  template <class T>
  void LoadBase(const std::string& path, const Delegate<void()>& callBack,
                std::function<void(const Ref<T>&)> arrived);
  // Calls `arrived` with the asset, or none, and holds the asset until it is taken back.
  template <class T>
  void Lend(const std::string& path, std::function<void(int loan, const Ref<T>& asset)> arrived);
  void TakeBack(int loan);
  std::string AssetPrefix() const;  // folder of the present world's assets

  bool isDestroyed_ = false;
  int smallWorldMapId_ = -1;
  // The rules tell whether the high tower's ground counts, also before the world opens.
  bool isHighTowerAvailable_ = true;
  engine::Rect highTowerArea_;  // the tower's ground in world units; empty while it doesn't count
  engine::Vec2i highTowerMin_, highTowerMax_;  // corners of the tower's ground in tiles
  std::unordered_map<int64_t, int> emptyActorPriorities_;

  Ref<MapActor> mapActor_;
  Ref<MapLod> mapLod_;
  Ref<MapVTConfig> mapVtConfig_;
  Ref<MapQuadTreeIndexConfig> quadTreeIndex_;
  // Base trees, by the block that each was made for.
  std::unordered_map<int, Ref<MapQuadTree>> baseQuadTrees_;
  Ref<MapGlobal> mapGlobal_;
  std::vector<HeldAsset> baseAssets_;
  std::map<int, HeldAsset> lent_;
  int lastLoan_ = 0;
  std::unordered_map<int, Ref<MapConfigData>> mapConfigs_;
};

}  // namespace client
