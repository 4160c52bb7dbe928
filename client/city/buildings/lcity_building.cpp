/*
 * Keeps a building's cell index, its local position and its state in step, and tells the city of
 * changes. A drag works on touchCurPos_ while the index stays. The return to Normal runs Settle,
 * which lets UpdateOrResetPos either take the cell under buildingLocalPos or go back to the old
 * one. Enable and Disable bracket each use of the object, so Disable must clear whatever the next
 * use could inherit.
 */
#include "client/city/buildings/lcity_building.h"

#include <algorithm>

#include "client/city/buildings/building_manager.h"
#include "client/city/layout/city_cells.h"
#include "client/world/scene/big_world_input_manager.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Transform;
using engine::Vec3;

LUA_EXPOSE(BuildingAroundType);

BuildingState LCityBuilding::buildingState() const { LUA_GET(buildingState, state_); }

void LCityBuilding::buildingState(BuildingState state) {
  LUA_SET(buildingState, state);
  if (state == state_) return;
  // Settling comes before the state changes, so the listeners below already find the final index
  // and position. A building of a multiple selection doesn't settle here.
  if (state == BuildingState::Normal && isPlaceFinish && !multiSelected) Settle();
  Ref<CityBuildingDelegate> city = cityBuilderDelegate;
  BuildingState before = std::exchange(state_, state);
  bool begins = state == BuildingState::Placing;
  bool ends = before == BuildingState::Placing && state == BuildingState::Normal;
  if (city && !multiSelected && !isCityDeleted && (begins || ends)) {
    // The flag is false when placing begins and true when it ends in Normal. A change from Placing
    // to Selected isn't reported here.
    city->OnChangeBuildingState(!begins, Ref(this));
  }
  OnPlaceStateHandler();
  if (!city) return;
  if (!multiSelected && autoPlace) city->OnChangeBuildingModel(Ref(this));
  city->OnBuildingSelectState(Ref(this));
}

void LCityBuilding::Settle() {
  LUA_METHOD(Settle);
  // Both flags must be read now, because UpdateOrResetPos resets them.
  bool stays = placeVaild_ && !draging_, isNew = std::exchange(isNew_, false);
  int before = index_;
  UpdateOrResetPos(stays);
  // A touch position of zero means that no drag place was recorded; then the building counts as
  // settled even in its old cell. A new building is reported in either case.
  bool settles = stays && (index_ != before || touchCurPos_ == Vec3());
  if (!settles && !isNew) return;
  if (Ref<CityBuildingDelegate> city = cityBuilderDelegate) city->OnPlaceReChangeHandler(uniqueId);
}

int LCityBuilding::buildingIndex() const { LUA_GET(buildingIndex, index_); }
void LCityBuilding::buildingIndex(int index) {
  LUA_SET(buildingIndex, index);
  index_ = index;
}

bool LCityBuilding::PlaceVaild() const { LUA_GET(PlaceVaild, placeVaild_); }
void LCityBuilding::PlaceVaild(bool valid) {
  LUA_SET(PlaceVaild, valid);
  placeVaild_ = valid;
}

Vec3 LCityBuilding::GetCurPosition() const {
  LUA_METHOD(GetCurPosition);
  Ref<Transform> city = worldCityTrans;
  return city ? city->toWorld(buildingLocalPos) : Vec3();
}

Vec3 LCityBuilding::GetCenterWorldPosition() const {
  LUA_METHOD(GetCenterWorldPosition);
  Ref<Transform> city = worldCityTrans;
  return city ? city->toWorld(buildingLocalPos + HalfCells(buildingSize)) : Vec3();
}

Vec3 LCityBuilding::GetCurDragPosition() const {
  LUA_METHOD(GetCurDragPosition);
  Ref<Transform> city = worldCityTrans;
  return city ? city->toWorld(DragedTo()) : Vec3();
}

Vec3 LCityBuilding::GetDragCenterWorldPosition() const {
  LUA_METHOD(GetDragCenterWorldPosition);
  Ref<Transform> city = worldCityTrans;
  return city ? city->toWorld(DragedTo() + HalfCells(buildingSize)) : Vec3();
}

Vec3 LCityBuilding::DragedTo() const {
  LUA_METHOD(DragedTo);
  // Until the drag has a position of its own, the building's settled corner is used.
  return draging_ && touchCurPos_ != Vec3() ? touchCurPos_ : buildingLocalPos;
}

Vec3 LCityBuilding::GetMoveCurPosition() const {
  LUA_METHOD(GetMoveCurPosition);
  return LActor::GetCurPosition();
}

int LCityBuilding::GetCurPlaceIndexByPos() const {
  LUA_METHOD(GetCurPlaceIndexByPos);
  return CellAt(buildingLocalPos);
}

bool LCityBuilding::IsStaticBuilding() const {
  LUA_METHOD(IsStaticBuilding);
  return false;
}

void LCityBuilding::ChangeBuildingIndex(int index, bool changePos) {
  LUA_METHOD(ChangeBuildingIndex, index, changePos);
  lastBuildIndex = index_;
  index_ = index;
  Ref<CityBuildingDelegate> city = cityBuilderDelegate;
  if (city) {
    if (lastBuildIndex != index || changePos) city->OnBuildingIndexChange(Ref(this));
    if (autoPlace) city->OnChangeBuildingModel(Ref(this));
  }
  // UpdateOrResetPos passes false, since Settle tells the city itself; with true the move is sent
  // and reported from here.
  if (!changePos) return;
  Send(GameDefine::CityBuildingMsg::BUILDCHANGEPOS);
  if (city) city->OnPlaceReChangeHandler(uniqueId);
}

void LCityBuilding::UpdateOrResetPos(bool change) {
  LUA_METHOD(UpdateOrResetPos, change);
  // -1 asks for the return to the old cell. A negative cell from the position does the same, so a
  // building dropped off the grid goes back.
  int place = change ? GetCurPlaceIndexByPos() : -1;
  if (place < 0) {
    buildingLocalPos = CellCorner(index_);
    SetCurPosition(buildingLocalPos, false);
    placeVaild_ = true;
  }
  // Must follow the reset above, as the box is derived from the final corner.
  BuildingBounds.center = buildingLocalPos + HalfCells(buildingSize);
  if (place >= 0) ChangeBuildingIndex(place, false);
  draging_ = false;
}

// Derives corner and box from the index, but doesn't move the actor.
void LCityBuilding::UpdateBounds() {
  LUA_METHOD(UpdateBounds);
  buildingLocalPos = CellCorner(index_);
  BuildingBounds.center = buildingLocalPos + HalfCells(buildingSize);
}

// Moves corner and actor, but leaves index and box as they are.
void LCityBuilding::ChangeRotateBuildingIndex(Vec3 pos) {
  LUA_METHOD(ChangeRotateBuildingIndex, pos);
  buildingLocalPos = pos;
  SetCurPosition(pos, false);
}

int16_t LCityBuilding::CompareTo(const Ref<LCityBuilding>& other) const {
  LUA_METHOD(CompareTo, other);
  Ref<BuildingManager> models = BuildingManager::Instance();
  auto priority = [&](int model) { return int64_t{models->GetModelConf(model).priority}; };
  // The difference is taken in 64 bits so that it can't overflow, then clamped: 40000 against 0
  // gives 32767, where a plain cast would turn negative. A model that isn't cached has priority 0.
  int64_t difference = priority(modelId) - priority(other->modelId);
  return static_cast<int16_t>(std::clamp<int64_t>(difference, INT16_MIN, INT16_MAX));
}

std::string LCityBuilding::ToString() const {
  LUA_METHOD(ToString);
  return lua::nameInLua(engine::typeName(typeid(*this))) + std::to_string(uniqueId);
}

void LCityBuilding::Enable() {
  LUA_METHOD(Enable);
  LBuilding::Enable();
  lastBuildIndex = 0;
  isShowing = true;
  // isPlaceFinish must therefore be set before Enable, or a building that already stands counts as
  // new.
  isNew_ = !isPlaceFinish;
  isCityDeleted = multiSelected = false;
}

// Ends the building's use. Its render actor hears of that from the manager, not from here.
void LCityBuilding::Disable() {
  LUA_METHOD(Disable);
  BigWorldInputManager::ForgetActor(Ref(this));
  formatGrid = isPlaceFinish = placeVaild_ = isMySelf = isShowing = false;
  isCityDeleted = true;
  draging_ = false;
  touchCurPos_ = {};
  BuildingBounds = {};
  lastBuildIndex = index_ = roadAroundType = 0;
  multiSelected = autoPlace = false;
  // Comes after the flags are cleared: without isPlaceFinish nothing settles, and isCityDeleted
  // keeps the end of placing from the city. If the state does change, the render actor's handler
  // and the city's selection handler are still called.
  buildingState(BuildingState::Normal);
  OnModelLoadResult = none;
  lodLoaded_ = hdLoaded_ = false;
}

}  // namespace client
