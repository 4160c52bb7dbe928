#include "tests/city/city_fixture.h"

namespace client {
namespace {

class RoadsTest : public CityTest {
 protected:
  // Tiles from column 20, row 20 on, with uids from 100 on in reading order. The first line is the lowest.
  void Pave(const std::vector<std::string>& lines) {
    int64_t uid = 100;
    for (size_t row = 0; row < lines.size(); ++row) {
      for (size_t column = 0; column < lines[row].size(); ++column) {
        if (lines[row][column] != ' ') CityTest::Pave(uid++, column + 20, row + 20);
      }
    }
  }
  Building tile(int64_t uid) const { return *city->GetBuildingData()->find(uid); }
  std::vector<int> shapes() const {
    std::vector<int> all;
    for (const auto& [uid, building] : *city->GetBuildingData()) {
      EXPECT_EQ(building->modelId, 5200 + building->roadAroundType) << uid;
      all.push_back(building->roadAroundType);
    }
    return all;
  }
};

using testing::ElementsAre;

TEST_F(RoadsTest, TilesTakeTheShapeThatFitsTheirNeighbours) {
  Pave({" # ",  //
        "###",  //
        " # "});
  Build(5, 23, 21, {1, 1});  // a building that is no road
  // Up and down lie along a row of the grid, left and right along a column.
  EXPECT_EQ(tile(100)->roadAroundType, 16);
  EXPECT_EQ(tile(101)->roadAroundType, 4);
  EXPECT_EQ(tile(102)->roadAroundType, 30);
  EXPECT_EQ(tile(103)->roadAroundType, 2);
  EXPECT_EQ(tile(104)->roadAroundType, 8);
  city->DelBuilding(104);
  city->DelBuilding(5);
  EXPECT_THAT(shapes(), ElementsAre(16, 4, 14, 2));
  // A dragged road joins no settled tile, nor do settled tiles join it.
  tile(103)->buildingState(BuildingState::Placing);
  EXPECT_THAT(shapes(), ElementsAre(16, 4, 10, 0));
  tile(103)->buildingState(BuildingState::Normal);
  EXPECT_THAT(shapes(), ElementsAre(16, 4, 14, 2));
}

TEST_F(RoadsTest, LongBuildingsJoinWhereTheyTouch) {
  Building first = Build(2, 20, 20, {3, 2}), next = Build(3, 23, 20, {3, 2});
  Build(4, 20, 22, {3, 2});
  std::vector<Building> around;
  EXPECT_EQ(city->GetAroundTypeByBuildingIndex(first, false, first->buildingIndex(), around), 20);
  EXPECT_EQ(city->FindVaildArenaAutoPlaceBuilding(next), cell(26, 20));
}

TEST_F(RoadsTest, ARowEndsAtTheEdgeOfTheCity) {
  Building last = CityTest::Pave(2, 54, 27), next = CityTest::Pave(3, 0, 28);
  EXPECT_EQ(last->roadAroundType + next->roadAroundType, 0);
  EXPECT_EQ(city->GetJuxtapositionBuildingList(last, BuildingDirection::Column).size(), 1);
  int found = 0;
  EXPECT_FALSE(city->CheckDirectionVaild(cell(54, 27), 4, {1, 1}, found));
  next->buildingSize = {0, 0};  // a line of roads also ends at a tile without a size
  EXPECT_EQ(city->GetJuxtapositionBuildingList(next, BuildingDirection::Row).size(), 1);
}

TEST_F(RoadsTest, TheNextTileGoesOnWithTheRoad) {
  struct {
    std::vector<std::string> lines;
    int64_t from;
    int column, row;
  } cases[] = {
      {{"#"}, 100, 21, 20},                  // a single tile goes on down, that is, along its row
      {{"##"}, 100, 19, 20},                 // a line of tiles goes on in its direction
      {{"#", "#"}, 100, 20, 19},             //
      {{"###"}, 101, 21, 19},                // a row of tiles goes on from its middle to the side
      {{"###", "#  ", "#  "}, 100, 19, 20},  // a corner of equal lines: along the row first
      {{"## ", "#  ", "#  "}, 100, 20, 19},  // a corner goes on along its longer side
      {{"###", " # "}, 101, 21, 19},         // a branch goes on at the one free side
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(testing::PrintToString(one.lines));
    Pave(one.lines);
    EXPECT_EQ(city->FindVaildArenaAutoPlaceBuilding(tile(one.from)), cell(one.column, one.row));
    city->ClearAllBuilding();
  }
  // There are tiles all round this one, so any free place will do.
  Pave({" # ", "###", " # "});
  GameUtility::ScreenCenterToTerrainPos({2, 0, 1});
  int index = city->FindVaildArenaAutoPlaceBuilding(tile(102));
  EXPECT_EQ(index, city->FindVaildArenaPlaceBuilding(1, 1));
  EXPECT_EQ(city->FindVaildArenaAutoPlaceBuilding(none), CityBuildingBuilder::MiddleCell);
}

}  // namespace
}  // namespace client
