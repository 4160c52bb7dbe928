// Where a building may stand, and where it finds room.
#include <algorithm>
#include <array>
#include <cmath>

#include "client/castles/guide_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"

using engine::Box;
using engine::Transform;
using engine::Vec2i;
using engine::Vec3;

namespace client {
namespace {

// Whether a cell of the drawn grid belongs to a city of that many cells along a side. The drawn
// grid counts from 1, and has a border of 4 cells around that of the buildings.
bool IsShown(int x, int y, int citySpace) {
  constexpr int grid = GameDefine::CITY_GRIDE_LENGTH;
  int ignored = GameDefine::CITY_BUILD_INGORE() - citySpace + grid;
  return GameUtility::checkShowQuad(grid, ignored, citySpace, x, y) &&
         GuideManager::Instance()->CheckShowQuad(x, y);
}

// Whether the player still looks for a new building's first place.
bool IsNew(const LCityBuilding& building) {
  // Such a building is selected but has not been put down yet, so it doesn't block others in
  // CheckOverDrawCityBuilding.
  return building.buildingState() == BuildingState::Selected && !building.isPlaceFinish;
}

}  // namespace

bool CityBuildingBuilder::CheckBuildingValid(int64_t uid, Vec2i size, int curIndex,
                                             Box curBounds) const {
  LUA_METHOD(CheckBuildingValid, uid, size, curIndex, curBounds);
  // The cell decides whether the place belongs to the city, the bounds whether somebody else
  // stands there; the caller must pass both for the same place.
  return !CheckOutShowArena(curIndex, size) && !CheckOverDrawCityBuilding(uid, curBounds);
}

// Only the corners of a footprint are checked; they stand for the whole.
bool CityBuildingBuilder::CheckOutShowArena(int buildingIndex, Vec2i buildingSize) const {
  LUA_METHOD(CheckOutShowArena, buildingIndex, buildingSize);
  // Building cells count from 0, the drawn grid from 1 behind its 4 border cells, so the shift is
  // 4 + 1 = 5. A building 3 wide at x = 10 covers 15 to 17 there.
  constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH, border = 5;
  auto fits = [](int length) { return length >= 1 && length <= side; };
  // Returns true for anything unusable, as true means outside. Limiting the size first also keeps
  // the sums below small.
  if (buildingIndex < 0 || !fits(buildingSize.x) || !fits(buildingSize.y)) return true;
  Vec2i cell = GameUtility::ConverBuildIndexToBuildPos(buildingIndex);
  int left = cell.x + border, right = left + buildingSize.x - 1;
  int bottom = cell.y + border, top = bottom + buildingSize.y - 1;
  return !IsShown(left, bottom, citySpace_) || !IsShown(right, bottom, citySpace_) ||
         !IsShown(right, top, citySpace_) || !IsShown(left, top, citySpace_);
}

bool CityBuildingBuilder::CheckOverDrawCityBuilding(int64_t uid, Box placingBuildBounds) const {
  LUA_METHOD(CheckOverDrawCityBuilding, uid, placingBuildBounds);
  Building placed = Find(uid);
  for (const auto& [other, building] : *alive_) {
    bool isMoved = building->buildingState() == BuildingState::Placing || IsNew(*building);
    // Buildings selected together move together, so they don't block one another. An unknown uid
    // finds no building, and then this exception doesn't apply.
    bool isSameLine = placed && placed->multiSelected && building->multiSelected;
    if (other == uid || isMoved || isSameLine) continue;
    if (GameUtility::IsBoundsIntersect(building->BuildingBounds, placingBuildBounds)) return true;
  }
  return false;
}

bool CityBuildingBuilder::CheckOverDrawBounds(Box checkBound) const {
  LUA_METHOD(CheckOverDrawBounds, checkBound);
  for (const auto& [uid, building] : *alive_) {
    // Stricter than CheckOverDrawCityBuilding: no uid is left out, so a standing building blocks
    // its own place, and so does a selected one that has not been put down.
    if (building->buildingState() == BuildingState::Placing) continue;
    if (GameUtility::IsBoundsIntersect(building->BuildingBounds, checkBound)) return true;
  }
  return false;
}

bool CityBuildingBuilder::CheckIsVaildPlaceArena(Box checkBound, Vec3 localPos, Vec2i size) const {
  LUA_METHOD(CheckIsVaildPlaceArena, checkBound, localPos, size);
  // The zero vector stands for "no place" in these searches, so a corner exactly at the origin is
  // refused. CheckIndexVaildPlaceArena has no such exception.
  return localPos != Vec3{} && !CheckOutShowArena(CellAt(localPos), size) &&
         !CheckOverDrawBounds(checkBound);
}

bool CityBuildingBuilder::CheckIndexVaildPlaceArena(int index, Vec2i size) const {
  LUA_METHOD(CheckIndexVaildPlaceArena, index, size);
  return !CheckOutShowArena(index, size) && !CheckOverDrawBounds(CellBox(CellCorner(index), size));
}

bool CityBuildingBuilder::isPlaceBuilding() const {
  LUA_METHOD(isPlaceBuilding);
  for (const auto& [uid, building] : *alive_) {
    if (building->buildingState() == BuildingState::Placing) return true;
  }
  return false;
}

Vec3 CityBuildingBuilder::FindVaildCityPosPlaceBuilding(const Ref<Transform>& worldCityTrans,
                                                        int width, int heigth) const {
  LUA_METHOD(FindVaildCityPosPlaceBuilding, worldCityTrans, width, heigth);
  Vec2i size{width, heigth};
  // Half the size is taken off because places are corners: the building's middle, not its corner,
  // should be at the screen's centre.
  Vec3 middle = worldCityTrans->toLocal(GameUtility::ScreenCenterToTerrainPos()) - HalfCells(size);
  engine::Vec2 corner = GameUtility::FormatGridCityPosition({middle.x, middle.z});
  Vec3 place{corner.x, 0, corner.y};
  Box box = CellBox(place, size);
  if (CheckIsVaildPlaceArena(box, place, size)) return place;
  Buildings nearest;
  for (const auto& [uid, building] : *alive_) nearest.push_back(building);
  // Sorted by distance from the wanted place, so the first building with room beside it gives a
  // result close to what the player looks at.
  SortByDistance(nearest, place);
  for (const Building& building : nearest) {
    Vec3 beside = FindNoOverLapArenaWithBuilding(building, box, size);
    if (beside != Vec3{}) return beside;
  }
  // Nothing was free, so the wanted place is returned although it is taken or outside. Callers
  // can't conclude from the result that the building fits.
  return place;
}

Vec3 CityBuildingBuilder::FindNoOverLapArenaWithBuilding(const Building& curBuilding,
                                                         Box targetBound, Vec2i size) const {
  LUA_METHOD(FindNoOverLapArenaWithBuilding, curBuilding, targetBound, size);
  const Vec3 half = targetBound.extents, place = curBuilding->buildingLocalPos;
  const Box& bounds = curBuilding->BuildingBounds;
  const Vec3 low = bounds.min(), high = bounds.max();
  const Vec3 right{high.x, 0, low.z}, top{low.x, 0, high.z};
  struct Spot {
    Vec3 corner;  // a corner of the building that stands there
    float x, z;   // on which side of the corner the new building is tried
  };
  // Each of the 4 corners could be tried on 4 sides; the 4 spots that would lie inside the
  // building itself are left out, which leaves 12. The first free one wins, so their order is a
  // preference. With the low corner at (10, 10) and half sizes of 1, the first spot has its centre
  // at (9, 11) and covers x from 8 to 10.
  const std::array<Spot, 12> spots{{{place, -1, 1},
                                    {place, -1, -1},
                                    {place, 1, -1},
                                    {right, -1, -1},
                                    {right, 1, -1},
                                    {right, 1, 1},
                                    {top, -1, -1},
                                    {top, -1, 1},
                                    {top, 1, 1},
                                    {high, 1, -1},
                                    {high, -1, 1},
                                    {high, 1, 1}}};

  // Only buildings that stand around this one can be in the way.
  Box around = bounds;
  // The first three spots start from the building's position, which need not lie within its
  // bounds.
  around.grow(place);
  // A new building reaches at most its full size, twice its half size, beyond a corner. Extents
  // count to each side, so this sum covers it with a little to spare.
  around.extents += 2 * half + Vec3::one * GameDefine::CITY_PER_GRIDE_LENGTH;
  std::vector<Box> near;
  for (const auto& [uid, building] : *alive_) {
    const Box& other = building->BuildingBounds;
    Vec3 way = other.center - around.center, reach = other.extents + around.extents;
    // Height is ignored, as only the ground plan matters.
    bool isNear = std::abs(way.x) < reach.x && std::abs(way.z) < reach.z;
    if (isNear && building->buildingState() != BuildingState::Placing) near.push_back(other);
  }

  for (const Spot& spot : spots) {
    // Only the centre moves; the extents stay those of the new building, so min() yields its
    // corner.
    targetBound.center = spot.corner + Vec3{spot.x * half.x, 0, spot.z * half.z};
    bool isTaken = std::ranges::any_of(
        near, [&](const Box& other) { return GameUtility::IsBoundsIntersect(other, targetBound); });
    Vec3 corner = targetBound.min();
    // The short list only rejects taken spots cheaply. A spot that passes still goes through the
    // full check, which also covers the city's border.
    if (!isTaken && CheckIsVaildPlaceArena(targetBound, corner, size)) return corner;
  }
  return {};
}

int CityBuildingBuilder::FindVaildArenaPlaceBuilding(int width, int heigth) const {
  LUA_METHOD(FindVaildArenaPlaceBuilding, width, heigth);
  Ref<Transform> root = cityRoot_;
  if (!root) return -1;
  Vec3 place = FindVaildCityPosPlaceBuilding(root, width, heigth);
  // Both a zero place and a cell outside the city turn into -1 here, and then into the middle
  // cell. Callers therefore see -1 only if the city has no root, and the cell they get may be
  // taken.
  int index = place == Vec3{} ? -1 : InCity(CellAt(place));
  return index == -1 ? MiddleCell : index;
}

int CityBuildingBuilder::InCity(int cell) const {
  LUA_METHOD(InCity, cell);
  constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
  // The city lies in the middle of the full grid. With a side of 40 and a city of 30, the margin
  // is 5 and cells 5 to 34 are inside.
  int margin = (side - citySpace_) / 2, end = side - margin;
  Vec2i place = GameUtility::ConverBuildIndexToBuildPos(cell);
  bool isInside = place.x >= margin && place.y >= margin && place.x < end && place.y < end;
  return cell >= 0 && isInside ? cell : -1;
}

}  // namespace client
