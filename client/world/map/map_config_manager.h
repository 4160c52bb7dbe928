#pragma once
#include "client/assets/asset_reference.h"
#include "client/core/manager_base.h"
#include "client/world/map/map_actor.h"
#include "client/world/map/map_lod.h"
#include "engine/math/math.h"

namespace client {

enum class WorldEnum { BigWorld, SmallWorld };
BOOST_DESCRIBE_ENUM(WorldEnum, BigWorld, SmallWorld)

// The sizes of the world map while a world is open. The map is divided twice over: into logic
// tiles, the unit of placement, and into blocks, the unit of streaming. A small world is one block.
class MapConfigManager : public ManagerBase<MapConfigManager> {
 public:
  // Reads the rules' settings and loads the map's assets, then calls back. Without the assets it never
  // does. A small world needs its number.
  void Init(const Delegate<void()>& callBack, WorldEnum worldEnum, int smallWorldMapId);
  Ref<MapActor> GetMapActor() const;
  Ref<MapLod> GetMapLod() const;
  void Destroy() override;

  WorldEnum CurWorldMode() const;
  void CurWorldMode(WorldEnum mode);

  // One side of a logic tile, in world units.
  float LogicSize() const;
  void LogicSize(float size);
  // In tiles.
  engine::Vec2 WorldSize() const;
  void WorldSize(engine::Vec2 size);
  // Of one block, in world units.
  engine::Vec2 MapSize() const;
  void MapSize(engine::Vec2 size);
  // Blocks in a row, and rows of them.
  engine::Vec2 MapCellCount() const;
  void MapCellCount(engine::Vec2 count);
  // Of the territory grid: its cells, and one side of a cell in world units.
  engine::Vec2 TerritoryMapSize() const;
  void TerritoryMapSize(engine::Vec2 size);
  float TerritorySize() const;
  void TerritorySize(float size);
  // Where the first tile of the client's part of the world begins.
  engine::Vec2 ClientWorldBeginPos() const;
  void ClientWorldBeginPos(engine::Vec2 position);

  // What follows from them: the world in world units, and a block in tiles.
  engine::Vec2 WoldRealSize() const;
  engine::Vec2 MapCellLogicSize() const;

  // Of the part that the fog covers, in world units.
  engine::Vec2 ClientFogWorldRealSize;

  // The world's camera: heights, fields of view and speeds.
  float MinCameraHeight = 0, MaxCameraHeight = 0, DefaultCameraHeight = 0;
  float MinCameraFov = 0, MaxCameraFov = 0;
  float OutCityCamHeight = 0, BigWorldCityHeight = 0;
  float CameraCtrlHeight = 0;  // above it a glide is a dive
  float CamMinScaleSpeed = 0, CamMaxScaleSpeed = 0, CamStaticScaleSpeed = 0;
  float CamBottomSpringSpeed = 0;
  BOOST_DESCRIBE_CLASS(MapConfigManager, (ManagerBase<MapConfigManager>),
                       (ClientFogWorldRealSize, MinCameraHeight, MaxCameraHeight,
                        DefaultCameraHeight, MinCameraFov, MaxCameraFov, OutCityCamHeight,
                        BigWorldCityHeight, CameraCtrlHeight, CamMinScaleSpeed, CamMaxScaleSpeed,
                        CamStaticScaleSpeed, CamBottomSpringSpeed),
                       (), ())

 private:
  void LoadWorldBaseConfig(WorldEnum worldEnum, const Delegate<void()>& callBack);
  bool CheckMapAssetLoadSucess() const;

  WorldEnum curWorldMode_ = WorldEnum::BigWorld;
  float logicSize_ = 0;
  engine::Vec2 worldSize_, mapSize_, mapCellCount_, clientWorldBeginPos_, territoryMapSize_;
  float territorySize_ = 0;
  Ref<Vorn::Res::AssetReference> mapActorAsset_, mapLodAsset_;
  Ref<MapActor> mapActor_;
  Ref<MapLod> mapLod_;
};

}  // namespace client
