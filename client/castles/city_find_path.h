#pragma once
#include <array>
#include <bitset>

#include "client/city/layout/city_building_builder.h"

namespace client {

// A cell on a way, with the one before it.
class CityPathNode : public Object {
 public:
  CityPathNode(int x, int y);

  engine::Vec3 ToBuildPosition() const;  // middle of the cell, in the city
  int fCost() const;

  int x, y;
  Ref<CityPathNode> parent;
  int gCost = 0, hCost = 0;  // cost of the way to the cell, and of the way from there at best
  BOOST_DESCRIBE_CLASS(CityPathNode, (Object), (x, y, parent, gCost, hCost), (), ())
};

// Finds the ways of people through a city, from cell to cell of the building grid. They walk on as
// straight as they can and never turn back; who gets stuck that way goes straight through
// everything. A way's points are the middles of its cells, in the city.
class CityFindPath : public Object {
 public:
  using Table = CityBuildingBuilder::Table;

  // Takes the table of buildings that the city's builder keeps.
  void Initialized(const Ref<Table>& buildings);
  Ref<Table> CityBuildings() const;

  // What is in the way: the ground beyond the city's octagon, and all buildings but roads. Most
  // leave their last row and column free.
  void InitPathsData(int cityLength);  // cells of the city along a side; the next update heeds it
  void UpdateUsedNodeArena();
  void SetBuildingUsedState(int buildingIndex, engine::Vec2 buildingsSize, bool used, int offset);
  int BuildingWalkOffset(int buildingType) const;
  bool GetCityBanNodeState(int x, int y) const;
  bool IsFree(int index) const;

  int GetRandomWalkIndex() const;  // a cell to stroll to; -1 in an empty city
  // Answers a way of at least two points. One building, or -1, doesn't block it.
  std::vector<engine::Vec3> FindingPath(int fromIndex, int endIndex, int64_t ingoreBuildingId);
  std::vector<engine::Vec3> FindingPathFallback(engine::Vec2i startPos, engine::Vec2i endPos) const;

  // Steps of the search for a way
  Ref<CityPathNode> GenCityNode(int x, int y) const;
  // The way out of a building, along the row to the first free cell. None when there is none.
  Ref<CityPathNode> rescueSolider(const Ref<CityPathNode>& lockedNode) const;
  // The free cells around a cell.
  std::vector<engine::Vec2i> GetNeibourhood(const Ref<CityPathNode>& pathNode) const;
  // The cost of a way between two cells: 10 for each straight step, 14 for one across.
  int GetDistanceNodes(const Ref<CityPathNode>& a, engine::Vec2i b) const;
  std::vector<engine::Vec3> GeneratePath(const Ref<CityPathNode>& startPathNode,
                                         const Ref<CityPathNode>& endPathNode) const;
  int CITY_BUILD_INGORE() const;  // cells along each side that the city's corners lack
  BOOST_DESCRIBE_CLASS(CityFindPath, (Object), (), (), ())

 private:
  void Mark(const Ref<LCityBuilding>& building, bool used);

  static constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
  using Ground = std::array<std::bitset<side>, side>;  // a bit for each cell, by row and column

  Ref<CityPathNode> Walk(const Ref<CityPathNode>& start, const Ref<CityPathNode>& end) const;

  Ref<Table> cityBuildings_;
  int cityLength_ = 0;
  int wallOffsetSide_ = side / 2;  // cells between the city and the side of the grid
  Ground cityBanNodes_;            // set for cells where nobody walks
};

}  // namespace client
