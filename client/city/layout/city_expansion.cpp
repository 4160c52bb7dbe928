// A city grows out of its main building when the camera dives into it, and gathers there again.
#include <algorithm>
#include <cmath>
#include <unordered_map>
#include <utility>

#include "client/castles/castle_manager.h"
#include "client/castles/guide_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "engine/math/random.h"

using engine::Vec3;

namespace client {
namespace {

constexpr int highestOfBuildings = 98;  // decorations have higher priorities

// Which of two buildings in each other's way is shown.
struct Rank {
  explicit Rank(const ModelConfInfo& model)
      : hasModel(!model.skin.empty()), priority(model.priority) {}
  bool yieldsTo(const Rank& other) const {
    return hasModel && other.hasModel && other.priority < priority;
  }

  bool hasModel;
  int priority;
};

// Asks once for each model: hundreds of buildings share a few.
class Ranks {
 public:
  const Rank& of(int modelId) {
    auto known = ranks_.find(modelId);
    if (known != ranks_.end()) return known->second;
    return ranks_.emplace(modelId, Rank(BuildingManager::Instance()->GetModelConf(modelId)))
        .first->second;
  }

 private:
  std::unordered_map<int, Rank> ranks_;
};

// A building on its way, from above.
struct Moving {
  explicit Moving(const LCityBuilding& building)
      : modelId(building.modelId),
        isMain(building.isMainBuilding),
        isPlacing(building.buildingState() == BuildingState::Placing) {
    Vec3 corner = building.GetMoveCurPosition();
    Vec3 size = building.BuildingBounds.extents * (2 * building.GetCurScale());
    left = corner.x, right = corner.x + size.x;
    bottom = corner.z, top = corner.z + size.z;
  }
  bool meets(const Moving& other) const {
    return right >= other.left && left <= other.right && top >= other.bottom && bottom <= other.top;
  }

  float left, right, bottom, top;
  int modelId;
  bool isMain, isPlacing;
  bool isShown = false;
};

}  // namespace

// Where buildings gather.
void CityBuildingBuilder::InitLeftBuildPos() {
  LUA_METHOD(InitLeftBuildPos);
  constexpr int grid = GameDefine::CITY_GRIDE_LENGTH, side = GameDefine::CITY_BUILD_MAX_LENGTH;
  auto free = static_cast<float>(grid - citySpace_ * grid / side);
  float corner = free * GameDefine::CITY_PER_GRIDE_HALF_LENGTH;
  leftBuildingPos_ = {corner, 0, corner};
}

float CityBuildingBuilder::ScaleRemap(float process, float buildingSize) const {
  LUA_METHOD(ScaleRemap, process, buildingSize);
  constexpr float side = GameDefine::CITY_BUILD_MAX_LENGTH;
  return engine::lerpUnclamped(buildingSize * 0.016f, static_cast<float>(citySpace_) / side,
                               0.01f * process);
}

Vec3 CityBuildingBuilder::LocalPositionRemap(float process, Vec3 worldPos, float scale) const {
  LUA_METHOD(LocalPositionRemap, process, worldPos, scale);
  return engine::lerp(worldPos, worldPos + (leftBuildingPos_ - worldPos) * scale, 0.01f * process);
}

void CityBuildingBuilder::ExpandCity(float process) {
  LUA_METHOD(ExpandCity, process);
  Building main = mainBuilding_;
  if (alive_->empty() || !main || std::abs(curProcess_ - process) < 0.00001f) return;
  curProcess_ = process;
  if (!sorted_) MakeSortBuildingList();
  if (!sorted_ || sorted_->empty()) return;

  constexpr float grid = GameDefine::CITY_GRIDE_LENGTH;
  auto width = static_cast<float>(std::max(main->buildingSize.x, 1));
  bool isPlain = GuideManager::Instance()->IsNewGuideAnimation();
  float scale = isPlain ? 1 : ScaleRemap(process, width) * grid / width;
  for (size_t i = 0; sorted_ && i < sorted_->size(); ++i) {  // a building may go on the way
    LCityBuilding& building = *(*sorted_)[i];
    building.SetCurScale(scale);
    float share = static_cast<float>(building.buildingSize.x) / width;
    building.SetCurPosition(LocalPositionRemap(process, building.buildingLocalPos, share), false);
  }
  float inCity = BuildingManager::Instance()->GetModelConf(main->modelId).inCityScale;
  main->SetBuildingScale(engine::lerpUnclamped(inCity, 1, 0.01f * process));

  if (process >= allGathered) return MakeAllBuildingVisiable(false);
  SetCityWallActive(true);
  if (process > 0) return ShowWhatFits();
  decorationsShown_ = true;
  MakeAllBuildingVisiable(true);
}

// Of buildings that meet on their way only one shows, and always the main building. Those next to it come
// first.
void CityBuildingBuilder::ShowWhatFits() {
  LUA_METHOD(ShowWhatFits);
  if (std::exchange(decorationsShown_, false)) MakeAllDecorateVisiable(false);
  if (!sorted_) return;
  std::vector<Moving> all;
  all.reserve(sorted_->size());
  for (const Building& building : *sorted_) all.emplace_back(*building);
  Ranks ranks;
  std::vector<Moving*> shown;
  for (Moving& next : all) {
    next.isShown = true;
    if (next.isPlacing) continue;
    for (Moving* other : shown) {
      if (!next.meets(*other)) continue;
      bool yields = ranks.of(next.modelId).yieldsTo(ranks.of(other->modelId));
      next.isShown = next.isMain || (!other->isMain && !yields);
      if (!next.isShown) break;
      other->isShown = false;
    }
    std::erase_if(shown, [](const Moving* other) { return !other->isShown; });
    if (next.isShown) shown.push_back(&next);
  }
  for (size_t i = 0; sorted_ && i < all.size() && i < sorted_->size(); ++i) {
    if (i == 0 || !all[i].isPlacing) (*sorted_)[i]->ShowBuilding(all[i].isShown, true);
  }
}

void CityBuildingBuilder::UpdateExpandCity() {
  LUA_METHOD(UpdateExpandCity);
  ExpandCity(CastleManager::Instance()->cityExpandProcess);
}

void CityBuildingBuilder::MakeSortBuildingList() {
  LUA_METHOD(MakeSortBuildingList);
  decorations_.clear();
  Buildings others;
  for (const auto& [uid, building] : *alive_) {
    (CheckBuildIsDecorate(building) ? decorations_ : others).push_back(building);
  }
  if (!mainBuilding_) return;
  SortByDistance(others, mainBuilding_->buildingLocalPos);
  sorted_ = std::move(others);
}

bool CityBuildingBuilder::CheckBuildIsDecorate(const Building& building) const {
  LUA_METHOD(CheckBuildIsDecorate, building);
  return BuildingManager::Instance()->GetModelConf(building->modelId).priority > highestOfBuildings;
}

bool CityBuildingBuilder::CompareBuildingPriority(const Building& cityA,
                                                  const Building& cityB) const {
  LUA_METHOD(CompareBuildingPriority, cityA, cityB);
  Ranks ranks;
  return ranks.of(cityA->modelId).yieldsTo(ranks.of(cityB->modelId));
}

void CityBuildingBuilder::MakeAllBuildingVisiable(bool state) {
  LUA_METHOD(MakeAllBuildingVisiable, state);
  SetCityWallActive(state);
  for (const auto& [uid, building] : *alive_) {
    if (building != mainBuilding_) building->ShowBuilding(state, true);
  }
}

void CityBuildingBuilder::MakeAllDecorateVisiable(bool state) {
  LUA_METHOD(MakeAllDecorateVisiable, state);
  const Buildings decorations = decorations_;
  for (const Building& building : decorations) building->ShowBuilding(state, true);
}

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
  _inCity = !inWorld;
  if (_inCity) openChangeLand_ = false;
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
  for (const auto& [uid, building] : *alive_) building->SetBoxColliderVisible(visible);
}

void CityBuildingBuilder::SetBuildingGridStenceilVisible(bool visible) {
  LUA_METHOD(SetBuildingGridStenceilVisible, visible);
  for (const auto& [uid, building] : *alive_) {
    if (!building->isPlaceFinish) continue;
    building->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::GRIDSTENCILVISIBLE),
                          {visible});
  }
}

}  // namespace client
