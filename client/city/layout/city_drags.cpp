// The player drags a building, or selects a line of equal ones, turns it and drags it as one.
#include <utility>

#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/render/shadows/kmix_direction_shadow_feature_render.h"
#include "engine/base/turn.h"

using engine::Box;
using engine::Vec3;

namespace client {
namespace {

void ReportVaild(const Ref<LCityBuilding>& building, bool valid) {
  building->SendMessage(static_cast<int>(GameDefine::CityBuildingMsg::OVERLARP), {valid});
  TellRules(LuaEventKey::CITYBUILDINGOVERLARP, {building->uniqueId, valid});
}

}  // namespace

void CityBuildingBuilder::OnBuildingBeginDraging(int64_t uid) {
  LUA_METHOD(OnBuildingBeginDraging, uid);
  drag_.Begin();
}

void CityBuildingBuilder::OnBuildingDraging(int64_t uid, int curIndex, Box curBounds) {
  LUA_METHOD(OnBuildingDraging, uid, curIndex, curBounds);
  Building building = Find(uid);
  if (!building) return;
  bool isNewCell = drag_.Move(building, InCity(curIndex));
  bool valid = CheckPlace(building, curIndex, curBounds);
  if (!isNewCell) return;
  AudioManager::Instance()->PlayUISound(valid ? "audio/mobile_building" : "audio/mobile_failure");
}

bool CityBuildingBuilder::CheckPlace(const Building& building, int cell, Box bounds) {
  LUA_METHOD(CheckPlace, building, cell, bounds);
  bool valid = CheckBuildingValid(building->uniqueId, building->buildingSize, cell, bounds);
  bool changed = valid != building->PlaceVaild();
  building->PlaceVaild(valid);
  if (changed) ReportVaild(building, valid);
  return valid;
}

// Checks the buildings for which the player still looks for a place: others may have taken
// it, or left it.
void CityBuildingBuilder::CheckPlacing() {
  LUA_METHOD(CheckPlacing);
  for (const auto& [uid, building] : *alive_) {
    bool isMoved = building->buildingState() == BuildingState::Placing || !building->isPlaceFinish;
    if (!isMoved || building->multiSelected) continue;
    Vec3 corner = building->DragedTo();
    CheckPlace(building, CellAt(corner), BoundsAt(*building, corner));
  }
  if (line_.isTurned || line_.isMoved) CheckLine();
}

void CityBuildingBuilder::OnBuildingEndDrag(int64_t uid) {
  LUA_METHOD(OnBuildingEndDrag, uid);
  drag_.End();
}

void CityBuildingBuilder::OnBuildingSelectState(const Building& building) {
  LUA_METHOD(OnBuildingSelectState, building);
  BuildingState state = building->buildingState();
  growth_.stays.clear();  // what is being placed is in nobody's way
  TreatLikeOthers(building);
  if (std::exchange(lastSelectedState_, state) == state || state == BuildingState::Selected) return;
  Vorn::Rendering::KMixDirectionShadowFeatureRender::K_Params()->immediately = true;
}

// A selected line of buildings

void CityBuildingBuilder::SelectBuildingsLine(const Building& building) {
  LUA_METHOD(SelectBuildingsLine, building);
  if (!line_.all().empty()) ClearMultiSelectState();
  // The end of the last selection has taken the building down.
  if (Find(building->uniqueId) != building) return;
  line_.Select(GetJuxtapositionBuildingList(building, BuildingDirection::Row),
               GetJuxtapositionBuildingList(building, BuildingDirection::Column));
  line_.ForEach([](const Building& member) {
    member->multiSelected = true;
    member->buildingState(BuildingState::Selected);
  });
  if (line_.all().empty()) return;
  line_.all().front()->SetOrResetMultiCommonRuler(true, line_.RulerSize());
  ShapeRoad(building, true);
  line_.ForEach([this](const Building& member) {
    Buildings around;
    GetAroundTypeByBuildingIndex(member, false, member->buildingIndex(), around);
    for (const Building& neighbour : around) ShapeRoad(neighbour, true);
  });
  TellRules(LuaEventKey::SelectMultiBuildings, {line_.isTurned, line_.all()});
}

void CityBuildingBuilder::RotateBuildingsLine(const Building& building) {
  LUA_METHOD(RotateBuildingsLine, building);
  if (line_.all().empty()) return;
  line_.Turn();
  line_.ForEach([&, pivot = building->buildingIndex()](const Building& member) {
    member->ChangeRotateBuildingIndex(line_.PlaceOf(*member, pivot));
  });
  if (line_.all().empty()) return;
  line_.all().front()->SetOrResetMultiCommonRuler(false, {});
  line_.Sort();
  CheckLine();
  line_.ForEach([this](const Building& member) {
    member->ChangeRoadModelPlace(static_cast<int>(line_.ShapeOf(member)));
  });
  line_.ForEach([](const Building& member) { member->SetMultiRotate(); });
  if (line_.all().empty()) return;
  line_.all().front()->SetRotateMultiCommonRuler(true, line_.RulerSize());
}

// Checks whether the whole selected line could stand where it is now. The rules may decide that
// themselves, or give the line up meanwhile.
void CityBuildingBuilder::CheckLine() {
  LUA_METHOD(CheckLine);
  if (line_.all().empty()) return;
  Building first = line_.all().front();
  bool shown = first->PlaceVaild(), valid = true;
  line_.ForEach([&](const Building& member) {
    Vec3 corner = member->DragedTo();
    member->PlaceVaild(CheckBuildingValid(member->uniqueId, member->buildingSize, CellAt(corner),
                                          BoundsAt(*member, corner)));
    valid = valid && member->PlaceVaild();
  });
  if (line_.all().empty() || line_.all().front() != first) return;
  first->PlaceVaild(valid);  // the first building shows whether the whole line fits
  bool isNew = std::exchange(line_.isValid, valid) != valid || valid != shown;
  if (isNew) ReportVaild(first, valid);
}

void CityBuildingBuilder::OnMultiBuildingDragStart() {
  LUA_METHOD(OnMultiBuildingDragStart);
  for (const Building& member : line_.all()) member->OnMultiDragStart();
}

void CityBuildingBuilder::OnMultiBuildingDraging(Vec3 moveDelta) {
  LUA_METHOD(OnMultiBuildingDraging, moveDelta);
  if (line_.all().empty()) return;
  line_.isMoved = true;
  line_.ForEach([&](const Building& member) {
    engine::OwnTurn turn;  // the rules may take the next one away
    member->OnMultiDraging(moveDelta);
  });
  CheckLine();
  if (line_.all().empty()) return;
  line_.all().front()->SetRotateMultiCommonRuler(true, line_.RulerSize());
}

void CityBuildingBuilder::OnMultiBuildingDragEnd(const Building& selectbuilding) {
  LUA_METHOD(OnMultiBuildingDragEnd, selectbuilding);
  bool stays = line_.isValid && selectbuilding->PlaceVaild();  // false when the drag was given up
  line_.ForEach([=](const Building& member) {
    member->OnMultiDragEnd();
    if (stays) member->UpdateOrResetPos(true);
  });
  if (!stays) return;
  line_.Settle();
  line_.ForEach(
      [this](const Building& member) { ChangeAroundBuildings(member, true, true, true, false); });
  if (line_.all().empty()) return;
  MoveLand();
  if (growth_.process <= 0) ForceUpdateFindPath();
  TellRules(LuaEventKey::DragMultiBuildingsToNewPos, {line_.all(), selectbuilding});
}

void CityBuildingBuilder::ClearMultiSelectState() {
  LUA_METHOD(ClearMultiSelectState);
  // After a drag all buildings stand where they were put already.
  bool keepsTurn = line_.isTurned && !line_.isMoved && line_.isValid;
  line_.ForEach([=](const Building& member) {
    if (!keepsTurn) {
      member->buildingState(BuildingState::Normal);
      member->multiSelected = false;
    }
    // A building that the rules had unselected before may float since the line has turned, or still
    // show its ruler.
    if (member->buildingState() == BuildingState::Normal) member->OnPlaceStateHandler();
    member->UpdateOrResetPos(keepsTurn);
  });
  line_.ForEach(
      [this](const Building& member) { ChangeAroundBuildings(member, true, true, false, false); });
  const Buildings selection = line_.all();
  line_.Clear();
  if (!keepsTurn) return;
  // Each building moves for itself again.
  for (const Building& member : selection) member->multiSelected = false;
  MoveLand();
  if (growth_.process <= 0) ForceUpdateFindPath();
  TellRules(LuaEventKey::DragMultiBuildingsToNewPos, {selection});
}

}  // namespace client
