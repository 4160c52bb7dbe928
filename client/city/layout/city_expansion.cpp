// A city grows out of its main building when the camera dives into it, and gathers there again.
#include <algorithm>
#include <cmath>
#include <utility>

#include "client/castles/castle_manager.h"
#include "client/castles/guide_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "engine/math/random.h"

using engine::Vec2i;
using engine::Vec3;

namespace client {
namespace {

// Buildings that change while the city grows: the main one has a model for each height of the
// camera, and roads are painted where they are.
bool ChangesOnTheWay(const LCityBuilding& building) {
  return building.isMainBuilding ||
         BuildingManager::Instance()->CheckIsCityRoad(building.buildType);
}

// The main building of a gathered city has its full size.
void ScaleModel(LCityBuilding& main, float process) {
  // Process 0 gives the model's scale for the city and 100 gives 1: with an inCityScale of 0.6,
  // process 50 gives 0.8.
  float inCity = BuildingManager::Instance()->GetModelConf(main.modelId).inCityScale;
  main.SetBuildingScale(engine::lerpUnclamped(inCity, 1, 0.01f * process));
}

// The place where buildings gather: the main one fills the width of the city then, and stands
// in its middle.
Vec3 MeetingPlace(int citySpace, Vec2i main) {
  constexpr int grid = GameDefine::CITY_GRIDE_LENGTH, side = GameDefine::CITY_BUILD_MAX_LENGTH;
  constexpr float half = GameDefine::CITY_PER_GRIDE_HALF_LENGTH;
  // This is a whole-number division, so a fraction of the width is dropped before the cast.
  auto width = static_cast<float>(citySpace * grid / side);
  // The depth keeps the proportions of the footprint: a main building of 4 by 2 cells gets half
  // the width as its depth. The lower bound of 1 keeps a size of zero from dividing by zero.
  float depth = width * static_cast<float>(main.y) / static_cast<float>(std::max(main.x, 1));
  return {(grid - width) * half, 0, (grid - depth) * half};
}

}  // namespace

// Blends from a scale that follows the building's size, at process 0, to the city's share of the
// grid, at 100. A buildingSize of 10 starts at 0.16; if the city takes half the side it ends at
// 0.5, and process 50 gives 0.33.
float CityBuildingBuilder::ScaleRemap(float process, float buildingSize) const {
  LUA_METHOD(ScaleRemap, process, buildingSize);
  constexpr float side = GameDefine::CITY_BUILD_MAX_LENGTH;
  return engine::lerpUnclamped(buildingSize * 0.016f, static_cast<float>(citySpace_) / side,
                               0.01f * process);
}

// Moves a place towards the meeting place. The scale sets how much of the way is covered at
// process 100: with a scale of 0.5, process 50 covers a quarter of it. Without a main building a
// footprint of one cell is assumed, which makes the meeting area square.
Vec3 CityBuildingBuilder::LocalPositionRemap(float process, Vec3 worldPos, float scale) const {
  LUA_METHOD(LocalPositionRemap, process, worldPos, scale);
  Vec2i main = mainBuilding_ ? mainBuilding_->buildingSize : Vec2i{1, 1};
  return engine::lerp(worldPos, worldPos + (MeetingPlace(citySpace_, main) - worldPos) * scale,
                      0.01f * process);
}

// Moves the whole city to one step between spread out, at process 0, and gathered. Places and
// scales are set first, then it is decided what shows: all at 0, what fits in between, and only
// the main building at the end.
void CityBuildingBuilder::ExpandCity(float process) {
  LUA_METHOD(ExpandCity, process);
  // A copy of its own, because mainBuilding_ may change while the buildings move.
  Building main = mainBuilding_;
  if (alive_->empty() || !main) return;
  bool isThere = std::abs(growth_.process - process) < 0.00001f;
  // The main building may have got another model out of view.
  if (isThere) return ScaleModel(*main, process);
  // Stored before the rest, since ShowWhatFits compares this value with how long each building
  // stays.
  growth_.process = process;
  // The list is built only when there is none, and then serves the following steps.
  if (!growth_.moving) MakeSortBuildingList();
  if (!growth_.moving || growth_.moving->empty()) return;

  // Buildings may be deleted while the others move.
  for (size_t i = 0; growth_.moving && i < growth_.moving->size(); ++i) {
    LCityBuilding& building = *(*growth_.moving)[i];
    Spot spot = SpotOf(*this, building, process);
    building.SetCurScale(spot.scale);
    building.SetCurPosition(spot.corner, false);
  }
  ScaleModel(*main, process);

  if (ruler_) ruler_->SetVisible(process < CityGrowth::gathered);
  // What stays is asked anew on each way, since other models may matter more by then.
  if (process <= 0 || process >= CityGrowth::gathered) growth_.stays.clear();
  if (process >= CityGrowth::gathered) return MakeAllBuildingVisiable(false);
  SetCityWallActive(true);
  if (process > 0) return ShowWhatFits();
  // Tells the next step away from 0 to hide the decorations again, which ShowWhatFits then does
  // just once.
  growth_.showsDecorations = true;
  MakeAllBuildingVisiable(true);
  // Ways are searched only once the city is spread out again. The flag is taken down before the
  // call, so one change leads to one search.
  if (std::exchange(growth_.hasNewWays, false)) ForceUpdateFindPath();
}

void CityBuildingBuilder::ShowWhatFits() {
  LUA_METHOD(ShowWhatFits);
  if (std::exchange(growth_.showsDecorations, false)) MakeAllDecorateVisiable(false);
  if (!growth_.moving) return;
  // Worked out on the first step of a way and kept until the list is cleared.
  if (growth_.stays.empty()) growth_.stays = HowLongTheyStay(*this, *growth_.moving);
  // Works on a copy, because growth_.stays may be cleared while buildings are shown or hidden, as
  // OnBuildingSelectState does.
  const std::vector<Stay> stays = growth_.stays;
  for (const auto& [building, until] : stays) {
    // The limit itself still counts: a building with a limit of 40 shows at process 40 and is
    // hidden at 41.
    bool shows = growth_.process <= until;
    // Buildings that already look right are skipped, but the main one and roads are told on each
    // step.
    if (building->isShowing == shows && !ChangesOnTheWay(*building)) continue;
    bool isThere = Find(building->uniqueId) == building;  // buildings may be deleted on the way
    if (isThere) building->ShowBuilding(shows, true);
  }
}

void CityBuildingBuilder::UpdateExpandCity() {
  LUA_METHOD(UpdateExpandCity);
  ExpandCity(CastleManager::Instance()->WantedLook().gathered);
}

// Splits the living buildings into decorations, which stay in place, and those that move. Without
// a main building there is no centre to sort around, so growth_.moving is left as it was.
void CityBuildingBuilder::MakeSortBuildingList() {
  LUA_METHOD(MakeSortBuildingList);
  growth_.decorations.clear();
  Buildings others;
  for (const auto& [uid, building] : *alive_) {
    (CheckBuildIsDecorate(building) ? growth_.decorations : others).push_back(building);
  }
  // A decoration may have moved with another model, as a house.
  for (const Building& decoration : growth_.decorations) {
    // ExpandCity no longer moves it, so it has to get back its full size and its own place here.
    decoration->SetCurScale(1);
    decoration->SetCurPosition(decoration->buildingLocalPos, false);
  }
  if (!mainBuilding_) return;
  SortByDistance(others, mainBuilding_->buildingLocalPos);
  growth_.moving = std::move(others);
  // The limits belong to the former list and must be worked out again.
  growth_.stays.clear();
}

// A priority of 99 or more makes a decoration; 98 is still a building.
bool CityBuildingBuilder::CheckBuildIsDecorate(const Building& building) const {
  LUA_METHOD(CheckBuildIsDecorate, building);
  constexpr int highestOfBuildings = 98;
  return BuildingManager::Instance()->GetModelConf(building->modelId).priority > highestOfBuildings;
}

// True if cityB matters more than cityA: priorities 5 and 3 give true, 3 and 5 or equal ones
// false. It is also false when either model has no skin, so false in both orders doesn't prove
// equal priorities.
bool CityBuildingBuilder::CompareBuildingPriority(const Building& cityA,
                                                  const Building& cityB) const {
  LUA_METHOD(CompareBuildingPriority, cityA, cityB);
  Ref<BuildingManager> models = BuildingManager::Instance();
  ModelConfInfo a = models->GetModelConf(cityA->modelId), b = models->GetModelConf(cityB->modelId);
  // Models with a lower priority are more important.
  return !a.skin.empty() && !b.skin.empty() && b.priority < a.priority;
}

// Shows or hides the wall and the buildings, but leaves the main one alone, as it stands for the
// gathered city.
void CityBuildingBuilder::MakeAllBuildingVisiable(bool state) {
  LUA_METHOD(MakeAllBuildingVisiable, state);
  SetCityWallActive(state);
  for (const auto& [uid, building] : *alive_) {
    if (building != mainBuilding_) building->ShowBuilding(state, true);
  }
}

void CityBuildingBuilder::MakeAllDecorateVisiable(bool state) {
  LUA_METHOD(MakeAllDecorateVisiable, state);
  const Buildings decorations = growth_.decorations;
  for (const Building& building : decorations) building->ShowBuilding(state, true);
}

// Puts each building, decorations included, back at its own place in full size, whatever the
// growth was. growth_.process keeps its value.
void CityBuildingBuilder::RefreshInCityBuildingStyle() {
  LUA_METHOD(RefreshInCityBuildingStyle);
  for (const auto& [uid, building] : *alive_) {
    building->SetCurScale(1);
    building->SetCurPosition(building->buildingLocalPos, false);
    building->ShowBuilding(true, true);
  }
}

void CityBuildingBuilder::ChangeCityInOutWorld(bool inWorld) {
  LUA_METHOD(ChangeCityInOutWorld, inWorld);
  if (mainBuilding_) {
    mainBuilding_->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::ONCHANGEBUILDMODEL),
                               {!inWorld});
  }
  // True only when the city is entered from outside. With inWorld false and _inCity false before,
  // the old value matches and the new one is true; a second such call finds true and no longer
  // matches.
  bool comesIn = std::exchange(_inCity, !inWorld) == inWorld && _inCity;
  if (comesIn) SetLandVisible(false, false);
  // The first call bakes the roads even if it leads into the world; later calls that lead there
  // release them.
  if (_inCity || firstEnterCity_) {
    BakeRoad();
  } else {
    ReleaseBake();
  }
  firstEnterCity_ = false;
}

void CityBuildingBuilder::BanBuildingLight(bool banLight) {
  LUA_METHOD(BanBuildingLight, banLight);
  for (const auto& [uid, building] : *alive_) {
    building->SetBuildingLight(!banLight, engine::Random::range(0.1f, 2.f));
  }
  if (cityWall_) cityWall_->OnShowBuildingLight(!banLight);
}

void CityBuildingBuilder::SetMainBuildingVisible(bool visible) {
  LUA_METHOD(SetMainBuildingVisible, visible);
  if (mainBuilding_) mainBuilding_->ShowBuilding(visible, true);
}

void CityBuildingBuilder::SetBuildingBcVisible(bool visible) {
  LUA_METHOD(SetBuildingBcVisible, visible);
  canBeTouched_ = visible;
  for (const auto& [uid, building] : *alive_) building->SetBoxColliderVisible(visible);
}

void CityBuildingBuilder::SetBuildingGridStenceilVisible(bool visible) {
  LUA_METHOD(SetBuildingGridStenceilVisible, visible);
  // Must be set before the loop, because MarkCells sends this member.
  marksCells_ = visible;
  for (const auto& [uid, building] : *alive_) MarkCells(building);
}
void CityBuildingBuilder::MarkCells(const Building& building) {
  LUA_METHOD(MarkCells, building);
  // A building still looking for its place is passed over, both when marks are turned on and when
  // they are turned off.
  if (!building->isPlaceFinish) return;
  building->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::GRIDSTENCILVISIBLE),
                        {marksCells_});
}

}  // namespace client
