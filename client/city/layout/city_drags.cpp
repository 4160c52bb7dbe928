// The player drags a building, or selects a line of equal ones, turns it and drags it as one.
#include <algorithm>
#include <array>
#include <utility>

#include "client/city/ground/bake_city_road_render.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "engine/frame/time.h"

using engine::Box;
using engine::Vec2i;
using engine::Vec3;

namespace client {
namespace {

// Of the ruler around that many equal buildings.
Vec2i RulerSize(const Vec2i& building, size_t count, BuildingDirection direction) {
  int length = static_cast<int>(count);
  if (direction == BuildingDirection::Column) return {building.x * length, building.y};
  return {building.x, building.y * length};
}

// From one cell to another, after quarter turns around the latter.
Vec2i Turned(Vec2i way, int quarters) {
  for (int i = 0; i < quarters; ++i) way = {way.y, -way.x};
  return way;
}

Vorn::Rendering::KMixDirectionShadowParams& shadows() {
  return Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params();
}

void ReportVaild(const Ref<LCityBuilding>& building, bool valid) {
  building->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::OVERLARP), {valid});
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::CITYBUILDINGOVERLARP,
                                                     {building->uniqueId, valid});
}

}  // namespace

void CityBuildingBuilder::OnBuildingBeginDraging(int64_t uid) {
  LUA_METHOD(OnBuildingBeginDraging, uid);
  lastDragIndex_ = 0;
  lastDragTime_ = 0;
}

void CityBuildingBuilder::OnBuildingDraging(int64_t uid, int curIndex, Box curBounds) {
  LUA_METHOD(OnBuildingDraging, uid, curIndex, curBounds);
  if (lastDragTime_ == 0) {  // baked shadows would stay behind
    BakeCityRoadRender::Instance()->UpdateShadow(true);
    shadows().ConfigDynamicPassIsOff = true;
    shadows().immediately = true;
  }
  lastDragTime_ = engine::Time::levelNow();
  const Building* known = alive_->find(uid);
  if (!known) return;
  Building building = dragged_ = *known;
  bool valid = CheckBuildingValid(uid, building->buildingSize, curIndex, curBounds);
  bool changed = valid != building->PlaceVaild();
  building->PlaceVaild(valid);
  if (changed) ReportVaild(building, valid);
  if (curIndex == lastDragIndex_) return;
  lastDragIndex_ = curIndex;
  AudioManager::Instance()->PlayUISound(valid ? "audio/mobile_building" : "audio/mobile_failure");
}

void CityBuildingBuilder::OnBuildingEndDrag(int64_t uid) {
  LUA_METHOD(OnBuildingEndDrag, uid);
  if (lastDragTime_ != 0) {
    BakeCityRoadRender::Instance()->UpdateShadow(false);
    shadows().ConfigDynamicPassIsOff = false;
  }
  dragged_ = none;
  lastDragIndex_ = 0;
}

void CityBuildingBuilder::OnBuildingSelectState(const Building& building) {
  LUA_METHOD(OnBuildingSelectState, building);
  BuildingState state = building->buildingState();
  if (std::exchange(lastSelectedState_, state) == state || state == BuildingState::Selected) return;
  if (!dragged_) lastDragTime_ = 0;
  shadows().immediately = true;
}

void CityBuildingBuilder::SelectBuildingsLine(const Building& building) {
  LUA_METHOD(SelectBuildingsLine, building);
  if (!selectList_.empty()) ClearMultiSelectState();
  if (Find(building->uniqueId) != building) return;  // the end of the last one has taken it down
  Buildings row = GetJuxtapositionBuildingList(building, BuildingDirection::Row);
  Buildings column = GetJuxtapositionBuildingList(building, BuildingDirection::Column);
  rotateNum_ = 0;
  selectDirection_ =
      row.size() < column.size() ? BuildingDirection::Column : BuildingDirection::Row;
  selectList_ = selectDirection_ == BuildingDirection::Column ? column : row;
  std::ranges::stable_sort(selectList_, {},
                           [](const Building& one) { return one->buildingIndex(); });

  ForSelected([](const Building& member) {
    member->multiSelected = true;
    member->buildingState(BuildingState::Selected);
  });
  if (selectList_.empty()) return;
  Building first = selectList_.front();
  first->SetOrResetMultiCommonRuler(
      true, RulerSize(first->buildingSize, selectList_.size(), selectDirection_));
  ShapeRoad(building, true);
  ForSelected([this](const Building& member) {
    Buildings around;
    GetAroundTypeByBuildingIndex(member, false, member->buildingIndex(), around);
    for (const Building& neighbour : around) ShapeRoad(neighbour, true);
  });
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::SelectMultiBuildings,
                                                     {selectRotate_, selectList_});
}

void CityBuildingBuilder::RotateBuildingsLine(const Building& building) {
  LUA_METHOD(RotateBuildingsLine, building);
  if (selectList_.empty()) return;
  selectRotate_ = true;
  ++rotateNum_;
  bool valid = TurnSelection(building->buildingIndex());

  bool isColumn = selectDirection_ == BuildingDirection::Row;
  selectDirection_ = isColumn ? BuildingDirection::Column : BuildingDirection::Row;
  selectList_.front()->SetOrResetMultiCommonRuler(false, {});
  std::ranges::stable_sort(selectList_, {}, [&](const Building& member) {
    return isColumn ? member->buildingLocalPos.x : member->buildingLocalPos.z;
  });
  Building first = selectList_.front();
  first->PlaceVaild(valid);
  first->SetRotateMultiCommonRuler(
      true, RulerSize(building->buildingSize, selectList_.size(), selectDirection_));

  using enum BuildingAroundType;
  const auto [begin, middle, end] =
      isColumn ? std::array{Down, UpDown, Up} : std::array{Right, LeftRight, Left};
  ForSelected([&](const Building& member) {
    auto type = member == selectList_.back() ? end : member == first ? begin : middle;
    member->ChangeRoadModelPlace(static_cast<int>(type));
  });
  for (const Building& member : selectList_) member->SetMultiRotate();
  if (valid != selectVaild_) ChangeSelectVaild(valid);
}

// Moves all to their places after that many turns around a cell; true when these are free.
bool CityBuildingBuilder::TurnSelection(int pivot) {
  LUA_METHOD(TurnSelection, pivot);
  constexpr float cell = GameDefine::CITY_PER_GRIDE_LENGTH;
  const Vec2i center = GameUtility::ConverBuildIndexToBuildPos(pivot);
  bool valid = true;
  for (const Building& member : selectList_) {
    Vec2i place = GameUtility::ConverBuildIndexToBuildPos(member->buildingIndex());
    Vec2i way{place.x - center.x, place.y - center.y};
    Vec3 corner;  // outside, for one that doesn't stand in the line
    if (way.x == 0 || way.y == 0) {
      Vec2i turned = Turned(way, rotateNum_ % 4);
      corner = CellCorner(member->buildingIndex()) +
               Vec3{static_cast<float>(turned.x - way.x), 0, static_cast<float>(turned.y - way.y)} *
                   cell;
    }
    member->ChangeRotateBuildingIndex(corner);
    valid = CheckMember(member, corner) && valid;
  }
  return valid;
}

// Whether one of the selection could stand there.
bool CityBuildingBuilder::CheckMember(const Building& member, Vec3 corner) {
  LUA_METHOD(CheckMember, member, corner);
  member->PlaceVaild(CheckBuildingValid(member->uniqueId, member->buildingSize, CellAt(corner),
                                        BoundsAt(*member, corner)));
  return member->PlaceVaild();
}

// The first one shows it for all.
void CityBuildingBuilder::ChangeSelectVaild(bool valid) {
  LUA_METHOD(ChangeSelectVaild, valid);
  selectVaild_ = valid;
  if (!selectList_.empty()) ReportVaild(selectList_.front(), valid);
}

// What hears of it may take buildings down, or end the selection.
template <class Act>
void CityBuildingBuilder::ForSelected(Act act) {
  for (const Building& member : Buildings(selectList_)) {
    if (std::ranges::count(selectList_, member) > 0) act(member);
  }
}

void CityBuildingBuilder::OnMultiBuildingDragStart() {
  LUA_METHOD(OnMultiBuildingDragStart);
  for (const Building& member : selectList_) member->OnMultiDragStart();
}

void CityBuildingBuilder::OnMultiBuildingDraging(Vec3 moveDelta) {
  LUA_METHOD(OnMultiBuildingDraging, moveDelta);
  if (selectList_.empty()) return;
  Building first = selectList_.front();
  selectMove_ = true;
  bool shown = first->PlaceVaild(), valid = true;
  ForSelected([&](const Building& member) {
    valid = CheckMember(member, member->OnMultiDraging(moveDelta)) && valid;
  });
  if (selectList_.empty() || selectList_.front() != first) return;
  first->PlaceVaild(valid);
  if (valid != selectVaild_ || valid != shown) ChangeSelectVaild(valid);
  first->SetRotateMultiCommonRuler(
      true, RulerSize(first->buildingSize, selectList_.size(), selectDirection_));
}

void CityBuildingBuilder::OnMultiBuildingDragEnd(const Building& selectbuilding) {
  LUA_METHOD(OnMultiBuildingDragEnd, selectbuilding);
  ForSelected([this](const Building& member) {
    member->OnMultiDragEnd();
    if (selectVaild_) member->UpdateOrResetPos(true);
  });
  if (!selectVaild_) return;
  ForSelected(
      [this](const Building& member) { ChangeAroundBuildings(member, true, true, true, false); });
  if (selectList_.empty()) return;
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::DragMultiBuildingsToNewPos,
                                                     {selectList_, selectbuilding});
  if (curProcess_ <= 0) OnBuildingRePlaceHandler();
}

void CityBuildingBuilder::ClearMultiSelectState() {
  LUA_METHOD(ClearMultiSelectState);
  // After a drag everything stands where it was put already.
  bool keepsTurn = selectRotate_ && !selectMove_ && selectVaild_;
  ForSelected([=](const Building& member) {
    if (!keepsTurn) {
      member->buildingState(BuildingState::Normal);
      member->multiSelected = false;
    }
    // One that the rules had ended before may show the ruler of all.
    if (member->buildingState() == BuildingState::Normal) {
      member->SetOrResetMultiCommonRuler(false, {});
    }
    member->UpdateOrResetPos(keepsTurn);
  });
  ForSelected(
      [this](const Building& member) { ChangeAroundBuildings(member, true, true, false, false); });
  const Buildings selection = selectList_;
  EndSelection();
  if (!keepsTurn) return;
  LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::DragMultiBuildingsToNewPos,
                                                     {selection});
  if (curProcess_ <= 0) OnBuildingRePlaceHandler();
}

void CityBuildingBuilder::EndSelection() {
  LUA_METHOD(EndSelection);
  selectList_.clear();
  selectVaild_ = true;
  selectRotate_ = selectMove_ = false;
}

}  // namespace client
