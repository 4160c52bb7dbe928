#include "client/city/layout/city_building_builder.h"

#include <utility>

#include "client/city/buildings/building_manager.h"
#include "client/city/ground/bake_city_road_render.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/held_news.h"
#include "client/core/logger.h"
#include "client/core/player_leaves.h"
#include "engine/base/log.h"

using engine::Transform;
using engine::Vec2i;

namespace client {

CityBuildingBuilder::CityBuildingBuilder(int64_t castleId, int castleType,
                                         const Ref<Transform>& cityRoot, bool isMySelf)
    : castleId_(castleId), cityRoot_(cityRoot), isMySelfCity_(isMySelf) {
  LUA_CONSTRUCTOR(CityBuildingBuilder, castleId, castleType, cityRoot, isMySelf);
  Vorn::Rendering::RenderContext::Instance()->Begin();
}

CityBuildingBuilder::Building CityBuildingBuilder::SpawnMainBuilding(int buildSpace, int64_t uid,
                                                                     int confid, int model_id,
                                                                     Vec2i buildsize, int index,
                                                                     bool placeFinish,
                                                                     bool formatGrid, bool OnlyHD) {
  LUA_METHOD(SpawnMainBuilding, buildSpace, uid, confid, model_id, buildsize, index, placeFinish,
             formatGrid, OnlyHD);
  if (const Building* known = alive_->find(uid)) return *known;
  citySpace_ = CitySide(buildSpace);
  InitLandTexture();
  Ref<CityBuildingBuilder> self(this);
  mainBuilding_ = BuildingManager::Instance()->SpwanCityBuilding(
      self, castleId_, uid, confid, true, model_id, buildsize, isMySelfCity_, cityRoot_, self,
      placeFinish ? 0 : index, 1, placeFinish, formatGrid, false, OnlyHD);
  Building main = mainBuilding_;
  main->ChangeBuildingIndex(index, false);
  main->UpdateBounds();
  main->PlaceVaild(placeFinish || CheckBuildingValid(uid, buildsize, index, main->BuildingBounds));
  (*alive_)[uid] = main;
  if (placeFinish) {
    OnPlaceReChangeHandler(uid);
    growth_.moving.reset();  // a new main building may have replaced another
    growth_.process = -1;
    ExpandCity(100);
  }
  TreatLikeOthers(main);
  return main;
}

CityBuildingBuilder::Building CityBuildingBuilder::SpawnBuilding(int64_t buildinguId, int confid,
                                                                 int model_id, Vec2i buildsize,
                                                                 int buildIndex, int buildType,
                                                                 bool isPlacing, bool formatGrid,
                                                                 bool autoPlace) {
  LUA_METHOD(SpawnBuilding, buildinguId, confid, model_id, buildsize, buildIndex, buildType,
             isPlacing, formatGrid, autoPlace);
  Ref<CityBuildingBuilder> self(this);
  if (const Building* known = alive_->find(buildinguId)) {
    (*known)->cityBakeDelegate = self;
    return *known;
  }
  if (!IsCell(buildIndex)) {
    Logger::LogError("A city has no cell {0}, where building {1} is to stand",
                     {buildIndex, buildinguId});
  }
  Building building = BuildingManager::Instance()->SpwanCityBuilding(
      self, castleId_, buildinguId, confid, false, model_id, buildsize, isMySelfCity_, cityRoot_,
      self, buildIndex, buildType, !isPlacing, formatGrid, autoPlace, true);
  building->PlaceVaild(
      CheckBuildingValid(buildinguId, buildsize, buildIndex, building->BuildingBounds));
  (*alive_)[buildinguId] = building;
  growth_.moving.reset();  // from now on the building grows with the others
  bool isAlone = growth_.process >= CityGrowth::gathered;  // whether only the main building shows
  bool waits = growth_.process > 0 && (isAlone || CheckBuildIsDecorate(building));
  if (waits) building->ShowBuilding(false, true);
  if (!isAlone) GatherAgain();
  TreatLikeOthers(building);
  if (!isPlacing) OnPlaceReChangeHandler(buildinguId);
  return building;
}

// What was switched for all buildings holds for a new one, too, as soon as it has got its place,
// and again for one that was edited.
void CityBuildingBuilder::TreatLikeOthers(const Building& building) {
  LUA_METHOD(TreatLikeOthers, building);
  if (!building->isPlaceFinish || building->buildingState() != BuildingState::Normal) return;
  if (marksCells_) MarkCells(building);
  if (!canBeTouched_) building->SetBoxColliderVisible(false);
}

void CityBuildingBuilder::DelBuilding(int64_t buildinguId) {
  LUA_METHOD(DelBuilding, buildinguId);
  const Building* known = alive_->find(buildinguId);
  if (!known) return;
  Building building = *known;
  bool isAwaited = !building->IsModelLoaded();
  Buildings around;
  if (building->autoPlace) {
    GetAroundTypeByBuildingIndex(building, false, building->buildingIndex(), around);
  }
  cells_.Remove(building);
  Forget(building);
  BuildingManager::Instance()->DeleteCityBuilding(buildinguId);
  alive_->erase(buildinguId);
  for (const Building& neighbour : around) ShapeRoad(neighbour, false);
  OnPlaceReChangeHandler(buildinguId);
  if (isAwaited) UpdateBuildingProcess();
}

// Drops all traces of a building, as its actor will soon serve another city.
void CityBuildingBuilder::Forget(const Building& building) {
  LUA_METHOD(Forget, building);
  if (drag_.IsOf(building)) OnBuildingEndDrag(building->uniqueId);
  if (mainBuilding_ == building) mainBuilding_ = none;
  growth_.Forget(building);
  line_.Forget(building);
  land_.isWhole = false;
}

void CityBuildingBuilder::ClearAllBuilding() {
  LUA_METHOD(ClearAllBuilding);
  mainBuilding_ = none;
  growth_ = {};  // the next main building gathers its city anew
  line_.Clear();
  OnBuildingEndDrag(0);
  // At the game's end the buildings have gone already.
  Ref<BuildingManager> buildings = BuildingManager::InstanceIfAlive();
  for (const auto& [uid, building] : *alive_) {
    if (buildings) buildings->DeleteCityBuilding(uid);
  }
  alive_->clear();
  cells_.Clear();
  SetLandVisible(false, false);
  land_.End();
  if (!cityDeleted_) ForceUpdateFindPath();  // the city's people walk where buildings stood
}

Ref<CityBuildingBuilder::Table> CityBuildingBuilder::GetBuildingData() const {
  LUA_METHOD(GetBuildingData);
  return alive_;
}

CityBuildingBuilder::Building CityBuildingBuilder::mainBuilding() const {
  LUA_GET(mainBuilding);
  return mainBuilding_;
}

void CityBuildingBuilder::ChangeBuildingUniquieId(int64_t originId, int64_t newUid) {
  LUA_METHOD(ChangeBuildingUniquieId, originId, newUid);
  if (originId == newUid) return;
  if (const Building* known = alive_->find(originId)) {
    Building building = *known;
    DelBuilding(newUid);  // nobody could reach a building that has this uid already
    alive_->erase(originId);
    (*alive_)[newUid] = building;
    building->ChangeUid(newUid);
  }
  BuildingManager::Instance()->ChangeBuildingUniquieId(originId, newUid);
}

// Gives the main building its uid and its cell. It may have been made under the castle's id, before
// its own was known.
void CityBuildingBuilder::ChangeMainBuildingIndex(int64_t uid, int index) {
  LUA_METHOD(ChangeMainBuildingIndex, uid, index);
  Building main = mainBuilding_;
  if (!main) return;
  ChangeBuildingUniquieId(main->uniqueId, uid);
  main->ChangeBuildingIndex(index, false);
  main->UpdateBounds();
  if (growth_.process <= 0) main->SetCurPosition(main->buildingLocalPos, false);
  main->PlaceVaild(CheckBuildingValid(uid, main->buildingSize, index, main->BuildingBounds));
  OnPlaceReChangeHandler(uid);
}

void CityBuildingBuilder::SetSelfMainBuildSpace(int citySpace) {
  LUA_METHOD(SetSelfMainBuildSpace, citySpace);
  GameDefine::CITY_BUILD_SET_LENGTH = CitySide(citySpace);
}

const PlayerLeaves ownSize("size of the player's city", [] {
  GameDefine::CITY_BUILD_SET_LENGTH = GameDefine::CITY_BUILD_MAX_LENGTH;
});

void CityBuildingBuilder::AddModelListener(const Delegate<void(float)>& loadModelCb) {
  LUA_METHOD(AddModelListener, loadModelCb);
  loadListener_ = loadModelCb;
  UpdateBuildingProcess();
}

void CityBuildingBuilder::UpdateBuildingProcess() {
  LUA_METHOD(UpdateBuildingProcess);
  // A model that was used before comes while its building is still being made, and many may come
  // together.
  if (std::exchange(tellsLoading_, true)) return;
  HeldNews::Tell([city = Ref(this)] {
    city->tellsLoading_ = false;
    const Table& all = *city->alive_;
    if (all.empty()) return;
    int loaded = 0;
    for (const auto& [uid, building] : all) loaded += building->IsModelLoaded();
    float share = static_cast<float>(loaded) / static_cast<float>(all.size());
    engine::guarded("load listener", [&] { city->loadListener_(share); });
  });
}

void CityBuildingBuilder::OnBuildingLoadFinish(bool bSucess) {
  LUA_METHOD(OnBuildingLoadFinish, bSucess);
  if (bSucess) {
    ChangeBakeParams();
    BakeRoad();
  }
  drag_.OnModelChange();
  UpdateBuildingProcess();
}

// While the city grows, its workers don't walk yet.
void CityBuildingBuilder::OnPlaceReChangeHandler(int64_t uid) {
  LUA_METHOD(OnPlaceReChangeHandler, uid);
  const Building building = Find(uid);
  if (building) TreatLikeOthers(building);
  growth_.hasNewWays = growth_.process > 0;
  if (!growth_.hasNewWays) ForceUpdateFindPath();
  // Beside a main building that stands alone the others are hidden, and gather in the next frame.
  if (growth_.process < CityGrowth::gathered || building == mainBuilding_) GatherAgain();
  CheckPlacing();
}

// A building that has another place, or has made room for others, shows so at once, however far the
// city has gathered.
void CityBuildingBuilder::GatherAgain() {
  LUA_METHOD(GatherAgain);
  if (growth_.process <= 0 || growth_.moving || !mainBuilding_) return;
  ExpandCity(std::exchange(growth_.process, -1));
}

void CityBuildingBuilder::ForceUpdateFindPath() {
  LUA_METHOD(ForceUpdateFindPath);
  growth_.moving.reset();  // the list of moving buildings is made anew when it is needed
  HeldNews::Tell(
      [hear = OnBuildingRePlaceHandler] { engine::guarded("OnBuildingRePlaceHandler", hear); });
}

void CityBuildingBuilder::OnBuildingIndexChange(const Building& building) {
  LUA_METHOD(OnBuildingIndexChange, building);
  cells_.Move(building);
  growth_.moving.reset();
  land_.isWhole = false;
}

void CityBuildingBuilder::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  GatherAgain();
  if (wallVisible_) {
    if (land_.isOpen && !land_.isWhole) ResetAllBuildingsInTexture();
    Ref<Transform> root = cityRoot_;
    if (root && root->position() != cityPosition_) {  // the city has moved, and its roads with it
      cityPosition_ = root->position();
      ChangeBakeParams();
      BakeRoad();
    }
  }
  ForWalls([=](WallActor& wall) { wall.Tick(deltaTime); });
}

void CityBuildingBuilder::SetCityDeletedFlag() {
  LUA_METHOD(SetCityDeletedFlag);
  cityDeleted_ = true;
  for (const auto& [uid, building] : *alive_) building->isCityDeleted = true;
  ForWalls([](WallActor& wall) { wall.cityDeleted = true; });
  if (land_.mask) land_.mask->cityDeleted = true;
}

void CityBuildingBuilder::Destory() {
  LUA_METHOD(Destory);
  DeleteCityWall();
  ClearAllBuilding();
  ForgetRuler();
  loadListener_ = none;
  // A city that isn't deleted is founded anew by its castle, which still listens.
  if (cityDeleted_) OnBuildingRePlaceHandler = none;
  initBakeState_ = land_.isShared = false;
  firstEnterCity_ = true;
  roads->clear();
  uvs->clear();
}

}  // namespace client
