// The land view, which shows the colours of the city's land.
#include <algorithm>
#include <utility>

#include "client/castles/castle_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"

namespace client {

using engine::Box;
using engine::Vec2i;
using engine::Vec3;

namespace {

// Guards the painting calls against a missing cell, such as index -1, and against empty sizes.
bool IsFootprint(int index, const Vec2i& size) {
  return IsCell(index) && size.x >= 1 && size.y >= 1;
}

bool ShowsLand(const LCityBuilding& building) {
  return BuildingManager::Instance()->CheckCanShowLoadEffect(building.buildType);
}

}  // namespace

// Mask of the land's colours

void CityBuildingBuilder::InitLandTexture() {
  LUA_METHOD(InitLandTexture);
  land_.Begin(citySpace_);
}

void CityBuildingBuilder::UpdateMaskData() {
  LUA_METHOD(UpdateMaskData);
  if (!land_.mask) return;
  land_.mask->ApplyLandTexture();
  if (!cityWall_) return;
  // Set only once there is a wall to receive the texture; without one the mask is still applied,
  // but goes no further.
  land_.isShared = true;
  bool inView = CameraManager::Instance()->GetCurCameraEnum() == CamEnum::EDITORCITYBUILDING ||
                CastleManager::Instance()->IsCastleInViewPort(castleId_);
  cityWall_->SetLandTexture(land_.mask->LandTexture, inView);
}

void CityBuildingBuilder::ResetAllBuildingsInTexture() {
  LUA_METHOD(ResetAllBuildingsInTexture);
  // The mask has to exist before CheckCanChangeColor is asked, since that returns false without
  // one.
  if (!land_.mask) InitLandTexture();
  // Without a visible wall, the land is painted later.
  land_.isWhole = wallVisible_ && CheckCanChangeColor();
  if (!land_.isWhole) return;
  land_.ClearAll();
  // One set of cells serves the whole loop. Without it, CheckBuildingCornerColor would build its
  // own from all buildings for each building painted.
  landCells_.emplace(*alive_);
  for (const auto& [uid, building] : *alive_) {
    if (!HasLand(*building) || !ShowsLand(*building)) continue;
    // Neighbours needn't be repainted here, as the loop reaches every building that has land to
    // show, and the texture is handed on once at the end.
    AddBuildingColor(building->buildingIndex(), building->buildingSize, false);
  }
  // Must go before buildings change again, or later corner checks would use outdated cells.
  landCells_.reset();
  UpdateMaskData();
}

// Opening and closing of the land view

// Whether the land can be coloured, even while nobody sees it.
bool CityBuildingBuilder::CheckCanChangeColor() const {
  LUA_METHOD(CheckCanChangeColor);
  return land_.mask && cityWall_ && !cityDeleted_;
}

void CityBuildingBuilder::SetLandVisible(bool visible, bool forceUpdate) {
  LUA_METHOD(SetLandVisible, visible, forceUpdate);
  // Shadows of another city may cover the land.
  auto shadows = ShadowMananger::InstanceIfAlive();
  // The new state is stored even if the method returns below, so land opened before the wall shows
  // is remembered. The shadows switch only on a real change, not when the same value is set twice.
  if (std::exchange(land_.isOpen, visible) != visible && shadows) shadows->SwitchFocusMode(visible);
  if (!wallVisible_ || !CheckCanChangeColor()) return;
  // Painting is put off until the land is opened, and skipped if nothing has changed since the
  // last complete painting.
  if (visible && !land_.isWhole) ResetAllBuildingsInTexture();
  bool inView = forceUpdate || CastleManager::Instance()->IsCastleInViewPort(castleId_);
  cityWall_->EnableLandMaskTexture(visible, inView);
}

bool CityBuildingBuilder::openChangeLand() const { LUA_GET(openChangeLand, land_.isOpen); }
void CityBuildingBuilder::openChangeLand(bool open) {
  LUA_SET(openChangeLand, open);
  // Sets the flag alone: shadows, mask and wall stay as they are, unlike in SetLandVisible.
  land_.isOpen = open;
}

// Colours the land anew, as buildings have moved. If nobody sees it, this waits until it
// shows again.
void CityBuildingBuilder::MoveLand() {
  LUA_METHOD(MoveLand);
  // Cleared first, so that a closed view, or a painting that can't be done now, leaves the land
  // marked for a later one.
  land_.isWhole = false;
  if (land_.isOpen) ResetAllBuildingsInTexture();
}

void CityBuildingBuilder::OnChangeBuildingState(bool add, const Building& building) {
  LUA_METHOD(OnChangeBuildingState, add, building);
  if (!CheckCanChangeColor() || !ShowsLand(*building)) return;
  // With the view closed, MoveLand only marks the land as outdated, which is cheaper than patching
  // a picture nobody sees.
  if (!land_.isOpen) return MoveLand();
  if (add) {
    AddBuildingColor(building->buildingIndex(), building->buildingSize, true);
  } else {
    DeleteBuildingColor(building->buildingIndex(), building->buildingSize);
  }
  UpdateMaskData();
}

// Patches of land around buildings

void CityBuildingBuilder::AddBuildingColor(int buildingIndex, Vec2i buildingSize,
                                           bool changeAround) {
  LUA_METHOD(AddBuildingColor, buildingIndex, buildingSize, changeAround);
  if (!CheckCanChangeColor() || !IsFootprint(buildingIndex, buildingSize)) return;
  land_.Paint(buildingIndex, buildingSize, CheckBuildingCornerColor(buildingIndex, buildingSize));
  // The new patch can close corners of the buildings around it, so these are worked out again.
  // They are painted without this flag, which keeps the repainting from spreading through the
  // city.
  if (changeAround) RepaintNeighbours(buildingIndex, buildingSize);
}

void CityBuildingBuilder::DeleteBuildingColor(int buildingIndex, Vec2i buildingSize) {
  LUA_METHOD(DeleteBuildingColor, buildingIndex, buildingSize);
  if (!CheckCanChangeColor() || !IsFootprint(buildingIndex, buildingSize)) return;
  // The order matters: the neighbours are painted after the clearing, so that what it takes from
  // their patches comes back. Their corners follow from what alive_ holds at this moment.
  land_.Clear(buildingIndex, buildingSize);
  RepaintNeighbours(buildingIndex, buildingSize);
}

void CityBuildingBuilder::RepaintNeighbours(int buildingIndex, Vec2i buildingSize) {
  LUA_METHOD(RepaintNeighbours, buildingIndex, buildingSize);
  for (const Building& building : LandNeighbours(buildingIndex, buildingSize)) {
    if (!ShowsLand(*building)) continue;
    AddBuildingColor(building->buildingIndex(), building->buildingSize, false);
  }
}

CityBuildingBuilder::Buildings CityBuildingBuilder::LandNeighbours(int buildingIndex,
                                                                   Vec2i buildingSize) const {
  LUA_METHOD(LandNeighbours, buildingIndex, buildingSize);
  // The corner check looks up to 2 cells beyond a footprint, so the margin of 3 takes in the
  // buildings that can influence it.
  const Box around = FootprintBox(buildingIndex, buildingSize, 3);
  Buildings near;
  for (const auto& [uid, building] : *alive_) {
    // The building itself is recognised by its cell, not its id, as callers only pass a footprint.
    bool isOther = building->buildingIndex() != buildingIndex;
    if (!isOther || !HasLand(*building)) continue;
    if (GameUtility::IsBoundsIntersect(building->BuildingBounds, around)) near.push_back(building);
  }
  return near;
}

std::array<bool, 4> CityBuildingBuilder::CheckBuildingCornerColor(int buildingIndex,
                                                                  Vec2i buildingSize) const {
  LUA_METHOD(CheckBuildingCornerColor, buildingIndex, buildingSize);
  auto [width, depth] = buildingSize;
  // The two cells beyond each corner, counted from the building's first cell. A neighbour's land
  // closes the corner if it covers both.
  const Vec2i beyond[4][2] = {{{-2, -1}, {-1, -2}},
                              {{width + 1, 0}, {width, -2}},
                              {{-2, depth}, {0, depth + 1}},
                              {{width + 1, depth}, {width, depth + 1}}};
  std::optional<LandCells> own;
  // Uses the shared cells during a full painting and otherwise builds its own, which live until
  // the method returns.
  const LandCells& land = landCells_ ? *landCells_ : own.emplace(*alive_);
  const Vec2i first = GameUtility::ConverBuildIndexToBuildPos(buildingIndex);
  std::array<bool, 4> cut{};
  for (size_t i = 0; i < cut.size(); ++i) {
    // True means the corner is cut, which happens as soon as one of the two cells is free. For a
    // building whose first cell is (10, 10), the first corner looks at (8, 9) and (9, 8). The
    // order is low x and y, high x, high y, then both high.
    cut[i] = !land.Contains(first + beyond[i][0]) || !land.Contains(first + beyond[i][1]);
  }
  return cut;
}

// Whether a box meets the land of any of these buildings. Only the rules ask this.
bool CityBuildingBuilder::CheckCorenrCross(const Buildings& list, Box bounds) const {
  LUA_METHOD(CheckCorenrCross, list, bounds);
  return std::ranges::any_of(list, [&](const Building& building) {
    // Takes each footprint with a margin of 1, so a box can meet the land without touching the
    // building.
    Box itsLand = FootprintBox(building->buildingIndex(), building->buildingSize, 1);
    return GameUtility::IsBoundsIntersect(itsLand, bounds);
  });
}

}  // namespace client
