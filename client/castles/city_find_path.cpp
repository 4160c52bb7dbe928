#include "client/castles/city_find_path.h"

#include "client/city/buildings/building_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/logger.h"
#include "engine/math/random.h"

namespace client {

using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

void CityFindPath::Initialized(const Ref<Table>& buildings) {
  LUA_METHOD(Initialized, buildings);
  cityBuildings_ = buildings;
}
Ref<CityFindPath::Table> CityFindPath::CityBuildings() const {
  LUA_GET(CityBuildings);
  return cityBuildings_;
}

// What is in the way

void CityFindPath::InitPathsData(int cityLength) {
  LUA_METHOD(InitPathsData, cityLength);
  cityLength_ = std::clamp(cityLength, 0, side);
  wallOffsetSide_ = (side - cityLength_) / 2;
}

void CityFindPath::UpdateUsedNodeArena() {
  LUA_METHOD(UpdateUsedNodeArena);
  cityBanNodes_ = {};
  constexpr int last = side - 1;
  float cut = cityLength_ * GameDefine::_CITY_BUILD_INGORE / static_cast<float>(side);
  int corner = engine::toInt(engine::roundEven(cut)) - cityLength_ + last;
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

// A size counts rows first.
void CityFindPath::SetBuildingUsedState(int buildingIndex, Vec2 buildingsSize, bool used,
                                        int offset) {
  LUA_METHOD(SetBuildingUsedState, buildingIndex, buildingsSize, used, offset);
  Vec2i corner = GameUtility::ConverBuildIndexToBuildPos(buildingIndex);
  if (corner.x < 0 || corner.y < 0) return;
  for (int i = 0; i < buildingsSize.x - offset && corner.y + i < side; ++i) {
    for (int j = 0; j < buildingsSize.y - offset && corner.x + j < side; ++j) {
      cityBanNodes_[corner.y + i][corner.x + j] = used;
    }
  }
}

bool CityFindPath::GetCityBanNodeState(int x, int y) const {
  LUA_METHOD(GetCityBanNodeState, x, y);
  int first = wallOffsetSide_, last = side - 1 - wallOffsetSide_;
  return x < first || x > last || y < first || y > last || cityBanNodes_[y][x];
}

// Ways

int CityFindPath::GetRandomWalkIndex() const {
  LUA_METHOD(GetRandomWalkIndex);
  constexpr int tries = 10, low = 10, high = 45;
  for (int i = 0; i < tries; ++i) {
    int x = engine::Random::range(low, high), y = engine::Random::range(low, high);
    for (Vec2i cell : {Vec2i{x - 1, y - 1}, {x, y - 1}, {x - 1, y}, {x, y}}) {
      if (!GetCityBanNodeState(cell.x, cell.y)) return cell.y * side + cell.x;
    }
  }
  int count = static_cast<int>(cityBuildings_->size());
  int chosen = count > 1 ? engine::Random::range(0, count - 1) : 0;
  for (const auto& [uid, building] : *cityBuildings_) {
    if (chosen-- == 0) return building->buildingIndex() + building->buildingSize.x + 1;
  }
  Logger::LogError("no find");
  return -1;
}

std::vector<Vec3> CityFindPath::FindingPath(int fromIndex, int endIndex, int64_t ingoreBuildingId) {
  LUA_METHOD(FindingPath, fromIndex, endIndex, ingoreBuildingId);
  auto cellOf = [](int index) {  // or one beside the grid
    return GameUtility::ConverBuildIndexToBuildPos(std::clamp(index, -1, side * side));
  };
  Vec2i start = cellOf(fromIndex), end = cellOf(endIndex);
  const Ground ground = cityBanNodes_;
  if (const auto* ignored = cityBuildings_->find(ingoreBuildingId)) Mark(*ignored, false);
  std::vector<Vec2i> way = Walk(start, end);
  cityBanNodes_ = ground;
  return way.size() > 1 ? GeneratePath(way) : FindingPathFallback(start, end);
}

// Empty when it doesn't get there. Each step takes the neighbour from which the way seems shortest.
std::vector<Vec2i> CityFindPath::Walk(Vec2i start, Vec2i end) const {
  LUA_METHOD(Walk, start, end);
  if (start.x < 0 || start.y >= side || GetCityBanNodeState(end.x, end.y)) return {};
  std::vector<Vec2i> way = rescueSolider(start);
  if (way.empty()) return {};
  Ground seen;
  while (way.back() != end) {
    Vec2i place = way.back();
    seen[place.y][place.x] = true;
    std::vector<Vec2i> open = GetNeibourhood(place);
    std::erase_if(open, [&](Vec2i cell) { return seen[cell.y][cell.x]; });
    if (open.empty()) return {};
    auto costs = [&](Vec2i cell) {
      return GetDistanceNodes(place, cell) + GetDistanceNodes(end, cell);
    };
    // Of equal ones the first wins, but the very first of all yields to any other.
    Vec2i best = open[0];
    for (size_t i = open.size(); --i > 0;) {
      if (costs(open[i]) <= costs(best)) best = open[i];
    }
    way.push_back(best);
  }
  return way;
}

std::vector<Vec2i> CityFindPath::rescueSolider(Vec2i lockedNode) const {
  LUA_METHOD(rescueSolider, lockedNode);
  constexpr int middle = 31;
  int step = lockedNode.x < middle ? 1 : -1;
  std::vector<Vec2i> way{lockedNode};
  while (GetCityBanNodeState(way.back().x, lockedNode.y)) {
    if (way.size() == side) return {};
    way.push_back({way.back().x + step, lockedNode.y});
  }
  return way;
}

std::vector<Vec2i> CityFindPath::GetNeibourhood(Vec2i pathNode) const {
  LUA_METHOD(GetNeibourhood, pathNode);
  std::vector<Vec2i> free;
  for (int y = pathNode.y - 1; y <= pathNode.y + 1; ++y) {
    for (int x = pathNode.x - 1; x <= pathNode.x + 1; ++x) {
      if (Vec2i{x, y} != pathNode && !GetCityBanNodeState(x, y)) free.push_back({x, y});
    }
  }
  return free;
}

int CityFindPath::GetDistanceNodes(Vec2i a, Vec2i b) const {
  LUA_METHOD(GetDistanceNodes, a, b);
  int x = std::abs(a.x - b.x), y = std::abs(a.y - b.y);
  return (x + y) * 10 - std::min(x, y) * 6;
}

std::vector<Vec3> CityFindPath::GeneratePath(const std::vector<Vec2i>& way) const {
  LUA_METHOD(GeneratePath, way);
  constexpr float half = GameDefine::CITY_PER_GRIDE_HALF_LENGTH;
  std::vector<Vec3> points;
  for (Vec2i cell : way) {
    Vec2 corner = GameUtility::ConvertBuildPosToCityPosition(
        {static_cast<float>(cell.x), static_cast<float>(cell.y)});
    points.push_back({corner.x + half, 0, corner.y + half});
  }
  return points;
}

// Along the row, then along the column. The corner comes twice.
std::vector<Vec3> CityFindPath::FindingPathFallback(Vec2i startPos, Vec2i endPos) const {
  LUA_METHOD(FindingPathFallback, startPos, endPos);
  std::vector<Vec2i> way{startPos};
  while (way.back().x != endPos.x) {
    way.push_back({way.back().x + (endPos.x > startPos.x ? 1 : -1), startPos.y});
  }
  way.push_back(way.back());
  while (way.back().y != endPos.y) {
    way.push_back({endPos.x, way.back().y + (endPos.y > startPos.y ? 1 : -1)});
  }
  return GeneratePath(way);
}

}  // namespace client
