/*
 * Keeps a grid of banned cells for one city and leads people over it. InitPathsData sets how much
 * of the grid the city covers, and UpdateUsedNodeArena then draws the bans anew from the shared
 * building table. FindingPath lifts one building for the time of a search, lets Walk chain nodes
 * by their parents from start to end, and turns that chain into points. Where Walk finds nothing,
 * FindingPathFallback draws the way instead. Initialized must come before the bans are drawn or a
 * way is sought, since both read the table.
 */
#include "client/castles/city_find_path.h"

#include "client/city/buildings/building_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "engine/math/random.h"

namespace client {

using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

namespace {

// Takes a chain of cells apart one by one: a long one would end all in one deep call.
void Unlink(Ref<CityPathNode> node) {
  while (node) node = std::exchange(node->parent, none);
}

}  // namespace

CityPathNode::CityPathNode(int x, int y) : x(x), y(y) { LUA_CONSTRUCTOR(CityPathNode, x, y); }

Vec3 CityPathNode::ToBuildPosition() const {
  LUA_METHOD(ToBuildPosition);
  constexpr float half = GameDefine::CITY_PER_GRIDE_HALF_LENGTH;
  Vec2 corner =
      GameUtility::ConvertBuildPosToCityPosition({static_cast<float>(x), static_cast<float>(y)});
  return {corner.x + half, 0, corner.y + half};
}
int CityPathNode::fCost() const { LUA_GET(fCost, gCost + hCost); }

// Shares the table instead of copying it, so buildings that come or go later count at the next
// UpdateUsedNodeArena.
void CityFindPath::Initialized(const Ref<Table>& buildings) {
  LUA_METHOD(Initialized, buildings);
  cityBuildings_ = buildings;
}
Ref<CityFindPath::Table> CityFindPath::CityBuildings() const {
  LUA_GET(CityBuildings);
  return cityBuildings_;
}

// What is in people's way

void CityFindPath::InitPathsData(int cityLength) {
  LUA_METHOD(InitPathsData, cityLength);
  // The clamp keeps the offset, and with it the first cell, from going below 0. In a grid of side
  // 10 a length of 6 gives an offset of 2, which leaves cells 2 to 7.
  cityLength_ = std::clamp(cityLength, 0, side);
  wallOffsetSide_ = (side - cityLength_) / 2;
}

// Scales the cut of a full-size city down to this one: half the length gives about half the cut,
// rounded to a whole cell.
int CityFindPath::CITY_BUILD_INGORE() const {
  LUA_GET(CITY_BUILD_INGORE);
  float cut = cityLength_ * GameDefine::_CITY_BUILD_INGORE / static_cast<float>(side);
  return engine::toInt(engine::roundEven(cut));
}

void CityFindPath::UpdateUsedNodeArena() {
  LUA_METHOD(UpdateUsedNodeArena);
  // Starts from an empty grid, so that cells of buildings that have left or moved become free.
  cityBanNodes_ = {};
  constexpr int last = side - 1;
  // Bounds i + j, so that each corner loses a triangle. With side 10, length 6 and a cut of 2, the
  // offset is 2 and this is 5: cells (2,2), (2,3) and (3,2) are banned, and the loop mirrors them
  // into the other three corners.
  int corner = CITY_BUILD_INGORE() - cityLength_ + last;
  for (int i = wallOffsetSide_; i <= corner; ++i) {
    for (int j = wallOffsetSide_; i + j <= corner; ++j) {
      cityBanNodes_[i][j] = cityBanNodes_[i][last - j] = true;
      cityBanNodes_[last - i][j] = cityBanNodes_[last - i][last - j] = true;
    }
  }
  for (const auto& [uid, building] : *cityBuildings_) {
    if (BuildingManager::Instance()->CheckIsCityRoad(building->buildType)) continue;
    Mark(building, true);
  }
}

int CityFindPath::BuildingWalkOffset(int buildingType) const {
  LUA_METHOD(BuildingWalkOffset, buildingType);
  return buildingType == GameDefine::NOWALK_BUILDING_TYPE ? 0 : 1;
}

void CityFindPath::Mark(const Ref<LCityBuilding>& building, bool used) {
  LUA_METHOD(Mark, building, used);
  Vec2 size{static_cast<float>(building->buildingSize.x),
            static_cast<float>(building->buildingSize.y)};
  SetBuildingUsedState(building->buildingIndex(), size, used,
                       BuildingWalkOffset(building->buildType));
}

// Sets or clears a footprint, less the offset in rows and columns: a 3 by 3 building with offset 1
// touches 2 by 2 cells, a 1 by 1 building none. What lies beyond the far sides of the grid is cut
// off, and a corner with a negative coordinate leaves the grid as it was.
void CityFindPath::SetBuildingUsedState(int buildingIndex, Vec2 buildingsSize, bool used,
                                        int offset) {
  LUA_METHOD(SetBuildingUsedState, buildingIndex, buildingsSize, used, offset);
  Vec2i corner = GameUtility::ConverBuildIndexToBuildPos(buildingIndex);
  if (corner.x < 0 || corner.y < 0) return;
  for (int row = 0; row < buildingsSize.y - offset && corner.y + row < side; ++row) {
    for (int column = 0; column < buildingsSize.x - offset && corner.x + column < side; ++column) {
      cityBanNodes_[corner.y + row][corner.x + column] = used;
    }
  }
}

bool CityFindPath::GetCityBanNodeState(int x, int y) const {
  LUA_METHOD(GetCityBanNodeState, x, y);
  int first = wallOffsetSide_, last = side - 1 - wallOffsetSide_;
  // The bounds are tested first because they keep the lookup inside the grid.
  return x < first || x > last || y < first || y > last || cityBanNodes_[y][x];
}

bool CityFindPath::IsFree(int index) const {
  LUA_METHOD(IsFree, index);
  // An index of -1 gives column -1 and so counts as not free.
  return !GetCityBanNodeState(index % side, index / side);
}

// Ways through the city

int CityFindPath::GetRandomWalkIndex() const {
  LUA_METHOD(GetRandomWalkIndex);
  constexpr int tries = 10;
  const int low = std::max(10, wallOffsetSide_ + 1);  // the row and column before it count, too
  // At least low + 1, so that the range isn't turned round in a small city, where the offset
  // pushes low past the upper limit.
  const int high = std::max(low + 1, std::min(45, side - wallOffsetSide_));
  // Each try draws a point where four cells meet and takes the first free one of them.
  for (int i = 0; i < tries; ++i) {
    int x = engine::Random::range(low, high), y = engine::Random::range(low, high);
    for (Vec2i cell : {Vec2i{x - 1, y - 1}, {x, y - 1}, {x - 1, y}, {x, y}}) {
      if (!GetCityBanNodeState(cell.x, cell.y)) return cell.y * side + cell.x;
    }
  }
  int count = static_cast<int>(cityBuildings_->size());
  int chosen = count > 1 ? engine::Random::range(0, count - 1) : 0;
  for (const auto& [uid, building] : *cityBuildings_) {
    // Two columns past the building's last one, in its first row: a building 3 wide that begins at
    // column 12 gives column 16.
    if (chosen-- == 0) return building->buildingIndex() + building->buildingSize.x + 1;
  }
  Logger::LogError("no find");
  return -1;
}

std::vector<Vec3> CityFindPath::FindingPath(int fromIndex, int endIndex, int64_t ingoreBuildingId) {
  LUA_METHOD(FindingPath, fromIndex, endIndex, ingoreBuildingId);
  auto cellOf = [](int index) {  // a cell, or a place beside the grid
    return GameUtility::ConverBuildIndexToBuildPos(std::clamp(index, -1, side * side));
  };
  Vec2i from = cellOf(fromIndex), to = cellOf(endIndex);
  Ref<CityPathNode> start = GenCityNode(from.x, from.y), end = GenCityNode(to.x, to.y);
  // Kept whole, because marking the ignored building again afterwards could ban cells that were
  // free before, such as those of a road.
  const Ground ground = cityBanNodes_;
  if (const auto* ignored = cityBuildings_->find(ingoreBuildingId)) Mark(*ignored, false);
  Ref<CityPathNode> last = Walk(start, end);
  cityBanNodes_ = ground;
  // A lone node means that start and end are the same cell. That case goes to the fallback, which
  // answers the point twice, so the way still has two points.
  bool isWay = last && last->parent;
  std::vector<Vec3> way = isWay ? GeneratePath(start, last) : FindingPathFallback(from, to);
  // Comes after GeneratePath, which still needs the parents.
  Unlink(last);
  return way;
}

Ref<CityPathNode> CityFindPath::GenCityNode(int x, int y) const {
  LUA_METHOD(GenCityNode, x, y);
  return New<CityPathNode>(x, y);
}

// Answers the last cell with the way to it, or none. Each step takes the neighbour from which the
// way seems shortest.
Ref<CityPathNode> CityFindPath::Walk(const Ref<CityPathNode>& start,
                                     const Ref<CityPathNode>& end) const {
  LUA_METHOD(Walk, start, end);
  // The start's cell indexes the grid of seen cells, so a start beside the grid ends here. A
  // banned end could not be reached either, as only free cells are entered.
  if (start->x < 0 || start->y >= side || GetCityBanNodeState(end->x, end->y)) return none;
  Ref<CityPathNode> place = GetCityBanNodeState(start->x, start->y) ? rescueSolider(start) : start;
  Ground seen;
  // Holds only the cell reached and no list of others to come back to. Each turn marks one more
  // cell as seen, so the loop ends at the goal or in a dead end.
  while (place && (place->x != end->x || place->y != end->y)) {
    seen[place->y][place->x] = true;
    Ref<CityPathNode> best;
    // Among equally good neighbours the first of the list wins, except its very first entry, which
    // yields to all others.
    std::vector<Vec2i> open = GetNeibourhood(place);
    std::erase_if(open, [&](Vec2i cell) {
      bool isInside = cell.x >= 0 && cell.x < side && cell.y >= 0 && cell.y < side;
      return !isInside || seen[cell.y][cell.x];
    });
    for (size_t i = 0; i < open.size(); ++i) {
      // Four cells are visited in the order 0, 3, 2, 1, and the <= below lets a later one replace
      // an equal one.
      Vec2i cell = open[(open.size() - i) % open.size()];
      Ref<CityPathNode> next = GenCityNode(cell.x, cell.y);
      next->parent = place;
      next->gCost = place->gCost + GetDistanceNodes(place, cell);
      next->hCost = GetDistanceNodes(end, cell);
      // On open ground from (0,0) to (3,1), the step to (1,0) costs 10 + 24 and that to (1,1) 14 +
      // 20, both 34. The cell (1,0) stands earlier in the list and is taken.
      if (!best || next->fCost() <= best->fCost()) best = next;
    }
    if (!best) Unlink(place);
    place = best;
  }
  return place;
}

// Links each cell passed to the one before, so the way also shows how the person leaves the
// building. From column 12, with bans up to column 14, the chain is 12, 13, 14, 15, and 15 is
// answered.
Ref<CityPathNode> CityFindPath::rescueSolider(const Ref<CityPathNode>& lockedNode) const {
  LUA_METHOD(rescueSolider, lockedNode);
  constexpr int middle = 31;
  int step = lockedNode->x < middle ? 1 : -1;
  Ref<CityPathNode> place = lockedNode;
  for (int i = 1; i < side; ++i) {
    Ref<CityPathNode> next = GenCityNode(place->x + step, place->y);
    next->parent = place;
    place = next;
    if (!GetCityBanNodeState(place->x, place->y)) return place;
  }
  return none;
}

// Goes row by row, and Walk's choice among equal cells depends on this order. A diagonal neighbour
// is judged by its own cell alone.
std::vector<Vec2i> CityFindPath::GetNeibourhood(const Ref<CityPathNode>& pathNode) const {
  LUA_METHOD(GetNeibourhood, pathNode);
  std::vector<Vec2i> free;
  for (int y = pathNode->y - 1; y <= pathNode->y + 1; ++y) {
    for (int x = pathNode->x - 1; x <= pathNode->x + 1; ++x) {
      bool isItself = x == pathNode->x && y == pathNode->y;
      if (!isItself && !GetCityBanNodeState(x, y)) free.push_back({x, y});
    }
  }
  return free;
}

int CityFindPath::GetDistanceNodes(const Ref<CityPathNode>& a, Vec2i b) const {
  LUA_METHOD(GetDistanceNodes, a, b);
  int x = std::abs(a->x - b.x), y = std::abs(a->y - b.y);
  // Each diagonal saves 6 on two straight steps: 3 columns and 2 rows give 50 - 12 = 38, which is
  // two diagonals at 14 and one straight step at 10.
  return (x + y) * 10 - std::min(x, y) * 6;
}

// Follows the parents back from the end, so the points come out last first and have to be
// reversed. Both ends are part of the way.
std::vector<Vec3> CityFindPath::GeneratePath(const Ref<CityPathNode>& startPathNode,
                                             const Ref<CityPathNode>& endPathNode) const {
  LUA_METHOD(GeneratePath, startPathNode, endPathNode);
  std::vector<Vec3> points;
  for (Ref<CityPathNode> node = endPathNode; node; node = node->parent) {
    points.push_back(node->ToBuildPosition());
    if (node->x == startPathNode->x && node->y == startPathNode->y) break;
  }
  std::ranges::reverse(points);
  return points;
}

// A way straight through everything: along the row, then along the column. Its corner comes twice.
std::vector<Vec3> CityFindPath::FindingPathFallback(Vec2i startPos, Vec2i endPos) const {
  LUA_METHOD(FindingPathFallback, startPos, endPos);
  std::vector<Vec3> way;
  auto add = [&](int x, int y) { way.push_back(GenCityNode(x, y)->ToBuildPosition()); };
  // From (2,5) to (4,6) the points are (2,5), (3,5), (4,5), (4,5), (4,6). When start and end are
  // equal, both loops are skipped and the two single calls still leave two points.
  int right = endPos.x > startPos.x ? 1 : -1, up = endPos.y > startPos.y ? 1 : -1;
  for (int x = startPos.x; x != endPos.x; x += right) add(x, startPos.y);
  add(endPos.x, startPos.y);
  for (int y = startPos.y; y != endPos.y; y += up) add(endPos.x, y);
  add(endPos.x, endPos.y);
  return way;
}

}  // namespace client
