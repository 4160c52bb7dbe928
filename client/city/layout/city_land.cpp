#include "client/castles/castle_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/ground/land_effect_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/render/shadows/shadow_mananger.h"
#include "client/scene/camera_manager.h"

// The land view: each building stands on a patch of coloured land, which is one cell wider than the
// building on each side. Patches that meet grow together; free corners are cut.

namespace client {

using engine::Box;
using engine::Color32;
using engine::Vec2i;
using engine::Vec3;

namespace {

constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
constexpr Color32 land = GameDefine::Color32White, rim = GameDefine::Color32Gray,
                  noLand = GameDefine::Color32Black;

bool isFootprint(int index, const Vec2i& size) {
  return index >= 0 && index < side * side && size.x >= 1 && size.y >= 1;
}

// The footprint with more cells on each side.
Box boxAround(int index, const Vec2i& size, int more) {
  Box box = CellBox(CellCorner(index), size);
  Vec3 larger = HalfCells({2 * more, 2 * more});
  return {box.center, box.extents + larger};
}

// The mask lies transposed, and so does the patch in it: its lines run along the city's z.
struct Patch {
  explicit Patch(const Vec2i& size) : lines(size.x + 2), length(size.y + 2) {}

  bool isRim(int i, int j) const { return i == 0 || j == 0 || i == lines - 1 || j == length - 1; }
  bool isCut(int i, int j, const std::array<bool, 4>& cut) const {
    int fromEnd = lines - 1 - i;
    if (i <= 1 && ((cut[0] && j < 2 - i) || (cut[1] && j >= length - 2 + i))) return true;
    return fromEnd <= 1 && ((cut[2] && j < 2 - fromEnd) || (cut[3] && j >= length - 2 + fromEnd));
  }

  // Calls with line, place in it and pixel, for what lies in the mask.
  template <class Paint>
  void each(int index, int citySpace, int pixels, Paint paint) const {
    int margin = (side - citySpace) / 2;
    int column = index % side - 1 - margin, row = index / side - 1 - margin;
    for (int i = 0; i < lines; ++i) {
      for (int j = 0; j < length; ++j) {
        int x = citySpace - 1 - (row + i), y = column + j;
        if (x < 0 || y < 0 || x >= citySpace || y >= citySpace) continue;
        if (int pixel = x + citySpace * y; pixel < pixels) paint(i, j, pixel);
      }
    }
  }

  int lines, length;
};

// Each building is compared with each when all are painted: a row of boxes is walked quickly. The state of
// one that settles or leaves its place doesn't say so yet.
template <class Table>
std::vector<Standing> allStanding(const Table& buildings, const Ref<LCityBuilding>& changing = none,
                                  bool settles = false) {
  std::vector<Standing> all;
  all.reserve(buildings.size());
  for (const auto& [uid, building] : buildings) {
    bool stands = building->buildingState() == BuildingState::Normal;
    if (building == changing ? !settles : !stands) continue;
    all.push_back({building->BuildingBounds, building->buildingIndex(), building});
  }
  return all;
}
struct Emptied {
  std::vector<Standing>& list;
  ~Emptied() { list.clear(); }
};

bool showsLand(const LCityBuilding& building) {
  return BuildingManager::Instance()->CheckCanShowLoadEffect(building.buildType);
}

}  // namespace

// The mask

void CityBuildingBuilder::InitLandTexture() {
  LUA_METHOD(InitLandTexture);
  Ref<LandEffectManager> masks = LandEffectManager::Instance();
  if (landMask_) masks->DeleteCityTexture(castleId_);
  landMask_ = masks->SpwanCityLandTexture(castleId_, citySpace_);
  initAllLand_ = false;
}

void CityBuildingBuilder::UpdateMaskData() {
  LUA_METHOD(UpdateMaskData);
  if (!landMask_) return;
  landMask_->ApplyLandTexture();
  if (!cityWall_) return;
  uploadMaskData_ = true;
  bool inView = CameraManager::Instance()->GetCurCameraEnum() == CamEnum::EDITORCITYBUILDING ||
                CastleManager::Instance()->IsCastleInViewPort(castleId_);
  cityWall_->SetLandTexture(landMask_->LandTexture, inView);
}

void CityBuildingBuilder::ResetAllBuildingsInTexture() {
  LUA_METHOD(ResetAllBuildingsInTexture);
  if (!landMask_) InitLandTexture();
  initAllLand_ = wallVisible_ && CheckCanChangeColor();  // else with the wall
  if (!initAllLand_) return;
  landMask_->SetPixelsAllColor(noLand);
  Emptied later{standing_};
  standing_ = allStanding(*alive_);
  for (const auto& [uid, building] : *alive_) {
    if (!showsLand(*building)) continue;
    AddBuildingColor(building->buildingIndex(), building->buildingSize, false);
  }
  UpdateMaskData();
}

// The view

bool CityBuildingBuilder::CheckCanChangeColor() const {
  LUA_METHOD(CheckCanChangeColor);
  return landMask_ && cityWall_ && !cityDeleted_;
}

void CityBuildingBuilder::SetLandVisible(bool visible, bool forceUpdate) {
  LUA_METHOD(SetLandVisible, visible, forceUpdate);
  openChangeLand_ = visible;
  if (!wallVisible_ || !CheckCanChangeColor()) return;
  bool inView = forceUpdate || CastleManager::Instance()->IsCastleInViewPort(castleId_);
  cityWall_->EnableLandMaskTexture(visible, inView);
  ShadowMananger::Instance()->SwitchFocusMode(visible);
}

bool CityBuildingBuilder::openChangeLand() const {
  LUA_GET(openChangeLand);
  return openChangeLand_;
}
void CityBuildingBuilder::openChangeLand(bool open) {
  LUA_SET(openChangeLand, open);
  openChangeLand_ = open;
}

void CityBuildingBuilder::OnChangeBuildingState(bool add, const Building& building) {
  LUA_METHOD(OnChangeBuildingState, add, building);
  if (!CheckCanChangeColor() || !openChangeLand_ || !showsLand(*building)) return;
  Emptied later{standing_};
  standing_ = allStanding(*alive_, building, add);
  if (add) {
    AddBuildingColor(building->buildingIndex(), building->buildingSize, true);
  } else {
    DeleteBuildingColor(building->buildingIndex(), building->buildingSize);
  }
  UpdateMaskData();
}

// Patches. Land under a building is never painted over by a neighbour.

void CityBuildingBuilder::AddBuildingColor(int buildingIndex, Vec2i buildingSize,
                                           bool changeAround) {
  LUA_METHOD(AddBuildingColor, buildingIndex, buildingSize, changeAround);
  if (!CheckCanChangeColor() || !isFootprint(buildingIndex, buildingSize)) return;
  std::array<bool, 4> cut = CheckBuildingCornerColor(buildingIndex, buildingSize);
  Patch patch(buildingSize);
  LandMask& mask = *landMask_;
  patch.each(buildingIndex, citySpace_, mask.MaxColorsLength(), [&](int i, int j, int pixel) {
    bool isRim = patch.isRim(i, j);
    if (isRim && mask.CheckColorSame(pixel, land)) return;
    mask.SetPixelColor(pixel, !isRim ? land : patch.isCut(i, j, cut) ? noLand : rim);
  });
  if (changeAround) RepaintNeighbours(buildingIndex, buildingSize);
}

void CityBuildingBuilder::DeleteBuildingColor(int buildingIndex, Vec2i buildingSize) {
  LUA_METHOD(DeleteBuildingColor, buildingIndex, buildingSize);
  if (!CheckCanChangeColor() || !isFootprint(buildingIndex, buildingSize)) return;
  Patch patch(buildingSize);
  LandMask& mask = *landMask_;
  patch.each(buildingIndex, citySpace_, mask.MaxColorsLength(), [&](int i, int j, int pixel) {
    bool isNeighbours = patch.isRim(i, j) && mask.CheckColorSame(pixel, land);
    if (!isNeighbours) mask.SetPixelColor(pixel, noLand);
  });
  RepaintNeighbours(buildingIndex, buildingSize);
}

void CityBuildingBuilder::RepaintNeighbours(int buildingIndex, Vec2i buildingSize) {
  LUA_METHOD(RepaintNeighbours, buildingIndex, buildingSize);
  for (const Building& building : LandNeighbours(buildingIndex, buildingSize)) {
    if (!showsLand(*building)) continue;
    AddBuildingColor(building->buildingIndex(), building->buildingSize, false);
  }
}

// Those that stand within three cells.
CityBuildingBuilder::Buildings CityBuildingBuilder::LandNeighbours(int buildingIndex,
                                                                   Vec2i buildingSize) const {
  LUA_METHOD(LandNeighbours, buildingIndex, buildingSize);
  const Box around = boxAround(buildingIndex, buildingSize, 3);
  Buildings neighbours;
  std::vector<Standing> now;
  if (standing_.empty()) now = allStanding(*alive_);
  for (const Standing& one : standing_.empty() ? now : standing_) {
    if (one.index == buildingIndex || !GameUtility::IsBoundsIntersect(one.bounds, around)) continue;
    neighbours.push_back(one.building);
  }
  return neighbours;
}

std::array<bool, 4> CityBuildingBuilder::CheckBuildingCornerColor(int buildingIndex,
                                                                  Vec2i buildingSize) const {
  LUA_METHOD(CheckBuildingCornerColor, buildingIndex, buildingSize);
  auto [width, depth] = buildingSize;
  // Two cells beyond each corner, from the building's first one. Both must lie on a neighbour's land.
  const Vec2i beyond[4][2] = {{{-2, -1}, {-1, -2}},
                              {{depth + 1, 0}, {depth, -2}},
                              {{-2, width}, {0, width + 1}},
                              {{depth + 1, width}, {depth, width + 1}}};
  Buildings neighbours = LandNeighbours(buildingIndex, buildingSize);
  Vec3 corner = CellCorner(buildingIndex);
  auto isLand = [&](const Vec2i& cell) {
    return CheckCorenrCross(neighbours, CellBox(corner + HalfCells(cell * 2), {1, 1}));
  };
  std::array<bool, 4> cut{};
  for (size_t i = 0; i < cut.size(); ++i) cut[i] = !isLand(beyond[i][0]) || !isLand(beyond[i][1]);
  return cut;
}

bool CityBuildingBuilder::CheckCorenrCross(const Buildings& list, Box bounds) const {
  LUA_METHOD(CheckCorenrCross, list, bounds);
  return std::ranges::any_of(list, [&](const Building& building) {
    Box itsLand = boxAround(building->buildingIndex(), building->buildingSize, 1);
    return GameUtility::IsBoundsIntersect(itsLand, bounds);
  });
}

}  // namespace client
