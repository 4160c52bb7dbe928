#pragma once
#include "client/city/ground/land_colours.h"
#include "client/city/layout/building_drag.h"
#include "client/city/layout/cell_table.h"
#include "client/city/layout/city_growth.h"
#include "client/city/layout/city_ruler.h"
#include "client/city/layout/land_cells.h"
#include "client/city/layout/selected_line.h"
#include "client/city/wall/wall_actor.h"
#include "client/core/collections/live_list.h"
#include "client/core/collections/live_map.h"

namespace client {

// The layout of one city: which buildings stand where, its wall and its ground. Its castle
// makes one, and the rules address buildings through it by their uids; those that it doesn't
// know it ignores.
//
// A place is the index of a cell: row * 55 + column. A building is known by its lowest cell.
class CityBuildingBuilder : public Object,
                            public CityBuildingDelegate,
                            public CityBakeDelegate,
                            public ICommandBufferRenderContainer {
 public:
  using Building = Ref<LCityBuilding>;
  using Buildings = std::vector<Building>;
  using Table = LiveMap<int64_t, Building>;  // buildings by uid

  CityBuildingBuilder(int64_t castleId, int castleType, const Ref<engine::Transform>& cityRoot,
                      bool isMySelf);

  // All buildings of the city (city_building_builder.cpp). If one with this uid is there already,
  // that is answered.
  //   placeFinish  the building stands there; else the player is still choosing its place
  //   isPlacing    the opposite of that
  //   formatGrid   a finger moves it from cell to cell; else smoothly
  //   OnlyHD       the world sees the same model as the city; else a simpler one
  //   autoPlace    a road tile, which takes the shape that fits its neighbours
  Building SpawnMainBuilding(int buildSpace, int64_t uid, int confid, int model_id,
                             engine::Vec2i buildsize, int index, bool placeFinish, bool formatGrid,
                             bool OnlyHD);
  Building SpawnBuilding(int64_t buildinguId, int confid, int model_id, engine::Vec2i buildsize,
                         int buildIndex, int buildType, bool isPlacing, bool formatGrid,
                         bool autoPlace);
  void DelBuilding(int64_t buildinguId);
  void ClearAllBuilding();
  Ref<Table> GetBuildingData() const;
  Building mainBuilding() const;  // the main building; none once it is gone
  void ChangeBuildingUniquieId(int64_t originId, int64_t newUid);
  void ChangeMainBuildingIndex(int64_t uid, int index);
  void SetSelfMainBuildSpace(int citySpace);
  // The listener hears which share of all buildings has loaded, at once and whenever it may
  // have changed.
  void AddModelListener(const Delegate<void(float)>& loadModelCb);
  void UpdateBuildingProcess();
  void OnBuildingLoadFinish(bool bSucess) override;
  void OnPlaceReChangeHandler(int64_t uid) override;
  void ForceUpdateFindPath();
  void OnBuildingIndexChange(const Building& building) override;
  void Tick(float deltaTime);
  void SetCityDeletedFlag();
  void Destory();

  // Places for buildings (city_places.cpp)
  static constexpr int MiddleCell = 1511;  // cell in the middle of the city, for who finds no room
  bool CheckBuildingValid(int64_t uid, engine::Vec2i size, int curIndex,
                          engine::Box curBounds) const;
  bool CheckOutShowArena(int buildingIndex, engine::Vec2i buildingSize) const;
  bool CheckOverDrawCityBuilding(int64_t uid, engine::Box placingBuildBounds) const;
  bool CheckOverDrawBounds(engine::Box checkBound) const;
  bool CheckIsVaildPlaceArena(engine::Box checkBound, engine::Vec3 localPos,
                              engine::Vec2i size) const;
  bool CheckIndexVaildPlaceArena(int index, engine::Vec2i size) const;
  bool isPlaceBuilding() const;
  // Finds a free place for a building near the middle of the screen.
  engine::Vec3 FindVaildCityPosPlaceBuilding(const Ref<engine::Transform>& worldCityTrans,
                                             int width, int heigth) const;
  engine::Vec3 FindNoOverLapArenaWithBuilding(const Building& curBuilding, engine::Box targetBound,
                                              engine::Vec2i size) const;
  int FindVaildArenaPlaceBuilding(int width, int heigth) const;

  // Roads (city_roads.cpp)
  int GetAroundTypeByBuildingIndex(const Building& building, bool sameState, int curIndex,
                                   Out<Buildings> aroundList) const;
  void ChangeAroundBuildings(const Building& building, bool changeAround, bool changeSelf,
                             bool changeLastAround, bool sameState);
  void OnChangeBuildingModel(const Building& building) override;
  // Adds the line of equal buildings that begins with this one. In its direction 2 and 4 are
  // swapped against BuildingAroundType.
  void GetBuildingsLineList(const Building& building, int direction, Buildings& list) const;
  Buildings GetJuxtapositionBuildingList(const Building& building,
                                         BuildingDirection direction) const;
  bool CheckDirectionVaild(int curBuildIndex, int direction, engine::Vec2i size,
                           Out<int> nextBuildingIndex) const;
  // The cell where the next tile of a road goes.
  int FindVaildArenaAutoPlaceBuilding(const Building& building) const;

  // Drags of one building, and of a whole line (city_drags.cpp)
  void OnBuildingBeginDraging(int64_t uid) override;
  void OnBuildingDraging(int64_t uid, int curIndex, engine::Box curBounds) override;
  void OnBuildingEndDrag(int64_t uid) override;
  void OnBuildingSelectState(const Building& building) override;
  void SelectBuildingsLine(const Building& building);
  // Turns the line by a quarter, around this building.
  void RotateBuildingsLine(const Building& building);
  void ClearMultiSelectState() override;
  void OnMultiBuildingDragStart() override;
  void OnMultiBuildingDraging(engine::Vec3 moveDelta) override;
  void OnMultiBuildingDragEnd(const Building& selectbuilding) override;

  // The land's colours (city_land.cpp)
  bool CheckCanChangeColor() const;
  void InitLandTexture();
  void SetLandVisible(bool visible, bool forceUpdate);
  bool openChangeLand() const;
  void openChangeLand(bool open);
  void AddBuildingColor(int buildingIndex, engine::Vec2i buildingSize, bool changeAround);
  void DeleteBuildingColor(int buildingIndex, engine::Vec2i buildingSize);
  // Whether the corners of a building's land are cut, since no neighbour's land closes them.
  std::array<bool, 4> CheckBuildingCornerColor(int buildingIndex, engine::Vec2i buildingSize) const;
  bool CheckCorenrCross(const Buildings& list, engine::Box bounds) const;
  void UpdateMaskData();
  void ResetAllBuildingsInTexture();
  void OnChangeBuildingState(bool add, const Building& building) override;

  // Baked ground (city_bake.cpp)
  void BakeRoad() override;
  void AddRoad(const Ref<engine::Renderer>& road, engine::Vec4 uv) override;
  void RemoveRoad(const Ref<engine::Renderer>& road) override;
  void ChangeBakeParams() override;
  void AddCommandBufferRender(const Ref<Vorn::Rendering::ICommandBufferRender>& cmdRender) override;
  void RemoveCommandBufferRender(
      const Ref<Vorn::Rendering::ICommandBufferRender>& cmdRender) override;
  void InitBakeState();
  void ReleaseBake();
  void FocusCenter();
  void NotifyCastleVisible(bool castleVisible);

  // Wall, size and grid (city_wall_control.cpp)
  Ref<WallActor> cityWall() const;
  void cityWall(const Ref<WallActor>& wall);
  void CreateCityWall(bool isplayerCity, int wallModelId, int64_t wallUid, int wallConfId,
                      int64_t towerUid, int towerConfId, const Delegate<void()>& changeWallFinish);
  void ChangeCityWall(bool isplayerCity, int wallModelId, int64_t wallUid, int wallConfId,
                      int64_t towerUid, int towerConfId, const Delegate<void()>& changeWallFinish);
  void DeleteCityWall();
  void SetCityWallActive(bool state);
  void ScaleCityWall(float scale);
  void ScaleWallModel(float scale);
  void ChangeCityTowerConfid(int id);
  void SpreadWallLand(const std::string& effectPrefab, float leftTime,
                      const Delegate<void()>& finishCb);
  void BeginWallUpdate(const std::string& shaderName, float lefttime, float cd, bool bTickProcess);
  void ResetWallUpdate();
  void SetWallUptColorState(bool isShow, engine::Color color);
  void SetTurretUptState(bool isShow, engine::Color color);
  void PlayEffectAtCityWall(const std::string& effectPath, engine::Vec3 scale, engine::Vec3 offset,
                            const std::string& rootName);
  void StopEffectAtCityWall(const std::string& effectPath, const std::string& rootName);
  void PlayEffectAtCityTurret(const std::string& effectPath, engine::Vec3 scale,
                              engine::Vec3 offset, const std::string& rootName);
  void StopEffectAtCityTurret(const std::string& effectPath, const std::string& rootName);
  bool OnCheckStaticCast(const Ref<engine::SceneObject>& go, Out<Ref<LBuilding>> castActor) const;
  Ref<LBuilding> GetStaticBuilding(int index) const;
  void ChangeCitySize(int space);
  void ChangeCityGridSize(int citySpace);
  void SpawnCityRuler(int showWidth, bool bFadeIn);
  void CityGridFadeIn(bool immediate);
  void CityGridFadeOut(bool immediate);

  // The city grows out of its main building: 100 is the main building alone, 0 the whole city
  // (city_expansion.cpp).
  void ExpandCity(float process);
  void UpdateExpandCity();
  float ScaleRemap(float process, float buildingSize) const;
  engine::Vec3 LocalPositionRemap(float process, engine::Vec3 worldPos, float scale) const;
  void MakeSortBuildingList();
  bool CheckBuildIsDecorate(const Building& building) const;
  bool CompareBuildingPriority(const Building& cityA, const Building& cityB) const;
  void MakeAllBuildingVisiable(bool state);
  void MakeAllDecorateVisiable(bool state);
  void RefreshInCityBuildingStyle();
  void ChangeCityInOutWorld(bool inWorld);
  void BanBuildingLight(bool banLight);
  void SetMainBuildingVisible(bool visible);
  void SetBuildingBcVisible(bool visible);
  void SetBuildingGridStenceilVisible(bool visible);

  // Calls for one building, the wall or its towers, by uid (city_forwarders.cpp)
  void UpdateBuildingLevel(int64_t uid, int confId, int modelId);
  void BeginBuildingUpDate(int64_t uid, const std::string& srcShaderName,
                           const std::string& shaderName, float leftTime, float timeCd,
                           bool bShowProcess);
  void ResetBuildingUpdate(int64_t uid);
  void SetBuildStaging(int64_t uid, bool isShow, const std::string& path, float scale,
                       bool isShowAnim, int skillIndex);
  void SetBuildUptColorState(int64_t uid, bool isShow, engine::Color color);
  void PlayBuildingEffectsInRD(const std::vector<int64_t>& uids, const std::string& effectPath,
                               engine::Vec3 scale, engine::Vec3 offsetVec3);
  void StopBuildingEffects(const std::vector<int64_t>& uids, const std::string& effectPath);

 private:
  // Fields that each frame reads of every city stand together in memory.
  Ref<WallActor> cityWall_;
  Ref<WallActor> nextWall_;  // replaces the present wall as soon as it has loaded
  bool wallVisible_ = false;
  CityGrowth growth_;

 public:
  Delegate<void()> OnBuildingRePlaceHandler;  // called when the layout has settled
  bool _inCity = false;                       // whether the camera is in the city
  // What is baked into the ground: each road with the place of its picture.
  Ref<LiveList<Ref<engine::Renderer>>> roads = New<LiveList<Ref<engine::Renderer>>>();
  Ref<LiveList<engine::Vec4>> uvs = New<LiveList<engine::Vec4>>();
  BOOST_DESCRIBE_CLASS(CityBuildingBuilder,
                       (Object, CityBuildingDelegate, CityBakeDelegate,
                        ICommandBufferRenderContainer),
                       (MiddleCell, OnBuildingRePlaceHandler, _inCity, roads, uvs), (), ())

 private:
  Building Find(int64_t uid) const;
  void TreatLikeOthers(const Building& building);
  void Forget(const Building& building);
  void GatherAgain();
  bool IsWall(int64_t uid) const;
  bool IsTower(int64_t uid) const;
  int InCity(int cell) const;  // the cell, or -1 if it lies outside the city
  void ShapeRoad(const Building& building, bool sameState);
  bool CheckPlace(const Building& building, int cell, engine::Box bounds);
  void CheckPlacing();
  void CheckLine();
  Buildings LandNeighbours(int buildingIndex, engine::Vec2i buildingSize) const;
  void RepaintNeighbours(int buildingIndex, engine::Vec2i buildingSize);
  void MoveLand();
  void MarkCells(const Building& building);
  // Calls the present wall, even if it is hidden, and one that still loads: both show what is asked
  // of them later.
  template <class Call>
  void ForWalls(Call call);
  void TakeWall(const Ref<WallActor>& wall);
  void GiveUpNextWall();
  void ForgetRuler();
  void ShowWhatFits();

  const int64_t castleId_;
  const Weak<engine::Transform> cityRoot_;
  const bool isMySelfCity_;

  int citySpace_ = 55;  // cells of the city along a side
  Building mainBuilding_;
  Ref<Table> alive_ = New<Table>();
  CellTable cells_;
  bool cityDeleted_ = false;
  bool marksCells_ = false;   // whether the cells below all buildings are marked
  bool canBeTouched_ = true;  // whether fingers hit the player's buildings
  Delegate<void(float)> loadListener_;
  bool tellsLoading_ = false;  // the listener will hear in this turn how much is loaded

  BuildingDrag drag_;
  SelectedLine line_;
  BuildingState lastSelectedState_ = BuildingState::Normal;

  LandColours land_{castleId_};
  std::optional<LandCells> landCells_;  // none unless the land of all buildings is painted

  Delegate<void()> wallFinish_;  // called when the next wall has come
  Ref<CityRuler> ruler_;

  bool firstEnterCity_ = true;
  bool initBakeState_ = false;
  engine::Vec3 cityPosition_;  // place of the city at the latest Tick with a wall
};

template <class Call>
void CityBuildingBuilder::ForWalls(Call call) {
  for (const Ref<WallActor>* each : {&cityWall_, &nextWall_}) {
    Ref<WallActor> wall = *each;
    if (wall && !wall->cityDeleted) call(*wall);
  }
}

}  // namespace client
