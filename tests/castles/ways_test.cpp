/*
 * Checks which cells of a city people may walk on and which ways they take. Each test puts
 * buildings into the fixture's city, has a CityFindPath mark the cells they use, and then asks for
 * single cells, ways or random places. A cell's number is row * 55 + column, whatever length the
 * city has, so a shorter city lies within the same grid. Ways are compared as lists of such
 * numbers.
 */
#include "client/castles/city_find_path.h"
#include "tests/city/city_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;

// Ways through the city of the fixture.
class WaysTest : public CityTest {
 protected:
  WaysTest() {
    ways->Initialized(city->GetBuildingData());
    Update(55);
  }

  void Update(int cityLength) {
    ways->InitPathsData(cityLength);
    ways->UpdateUsedNodeArena();
  }
  void Build(int64_t uid, int column, int row, Vec2i size, int type = house) {
    city->SpawnBuilding(uid, 1, 2, size, cell(column, row), type, false, true, false);
    ways->UpdateUsedNodeArena();
  }
  bool IsFree(int column, int row) const { return !ways->GetCityBanNodeState(column, row); }
  // The cells under the points of a way.
  std::vector<int> Way(int from, int to, int64_t ignored = -1) {
    std::vector<int> cells;
    for (Vec3 point : ways->FindingPath(from, to, ignored)) {
      constexpr float half = GameDefine::CITY_PER_GRIDE_HALF_LENGTH;
      // The points lie in the middle of cells; half a cell less gives the corner, from which the
      // number is taken.
      engine::Vec2 corner{point.x - half, point.z - half};
      cells.push_back(GameUtility::ConvertCityPositionToBuildIndex(corner));
    }
    return cells;
  }

  Ref<CityFindPath> ways = New<CityFindPath>();
};

TEST_F(WaysTest, PeopleWalkWithinTheOctagonOfTheCity) {
  struct Case {
    int cityLength;
    Vec2i cell;
    bool isFree;
  };
  // A shorter city is centred in the 55 cells: length 35 goes from column (55 - 35) / 2 = 10 to
  // 44. The corners are cut off slantwise. In the full city a cell is free from column + row = 13
  // on, so {6, 6} is banned and {7, 6} is not; for 35 that sum, counted from the city's own
  // corner, has to reach 8.
  const Case cases[] = {
      {55, {0, 12}, false}, {55, {0, 13}, true},   {55, {54, 41}, true},  {55, {54, 42}, false},
      {55, {6, 6}, false},  {55, {7, 6}, true},    {55, {55, 27}, false}, {55, {27, -1}, false},
      {35, {9, 27}, false}, {35, {10, 27}, true},  {35, {10, 17}, false}, {35, {10, 18}, true},
      {35, {44, 36}, true}, {35, {44, 37}, false}, {0, {27, 27}, false},  {900, {27, 27}, true},
  };
  for (const Case& one : cases) {
    Update(one.cityLength);
    EXPECT_EQ(IsFree(one.cell.x, one.cell.y), one.isFree)
        << one.cityLength << ": " << one.cell.x << ", " << one.cell.y;
  }
}

TEST_F(WaysTest, BuildingsLeaveTheirLastCellsFreeAndRoadsAllOfThem) {
  Build(2, 10, 12, {3, 2});
  Build(3, 20, 12, {3, 2}, GameDefine::NOWALK_BUILDING_TYPE);
  Build(4, 30, 12, {2, 2}, road);
  std::string ground;
  // Printed from row 14 down to 11. The first building covers columns 10 to 12 of rows 12 and 13,
  // but bans just columns 10 and 11 of row 12.
  for (int row = 14; row >= 11; --row) {
    for (int left : {10, 20, 30}) {
      for (int column = left; column < left + 3; ++column)
        ground += IsFree(column, row) ? '.' : '#';
      ground += ' ';
    }
    ground += '\n';
  }
  EXPECT_EQ(ground,
            "... ... ... \n"
            "... ### ... \n"
            "##. ### ... \n"
            "... ... ... \n");
}

TEST_F(WaysTest, AWayLeadsRoundBuildings) {
  Build(2, 22, 18, {4, 6});
  std::vector<int> way = Way(cell(19, 20), cell(28, 20));
  EXPECT_EQ(way.front(), cell(19, 20));
  EXPECT_EQ(way.back(), cell(28, 20));
  EXPECT_GT(way.size(), 10u);
  for (int place : way) EXPECT_TRUE(IsFree(place % 55, place / 55)) << place;
  EXPECT_THAT(Way(cell(19, 30), cell(22, 31)),
              ElementsAre(cell(19, 30), cell(20, 30), cell(21, 30), cell(22, 31)));
}

TEST_F(WaysTest, WhoStandsInABuildingLeavesItAlongItsRow) {
  Build(2, 20, 20, {4, 4});
  Build(3, 40, 20, {4, 4});
  // Columns 20 to 22 are banned. The nearer edge is in the west, at 19, but the way leaves
  // eastwards, where the goal is.
  EXPECT_THAT(Way(cell(20, 21), cell(24, 21)),
              ElementsAre(cell(20, 21), cell(21, 21), cell(22, 21), cell(23, 21), cell(24, 21)));
  EXPECT_THAT(Way(cell(41, 21), cell(38, 21)),
              ElementsAre(cell(41, 21), cell(40, 21), cell(39, 21), cell(38, 21)));
}

TEST_F(WaysTest, AnIgnoredBuildingIsInTheWayAgainAfterwards) {
  Build(2, 20, 20, {4, 4});
  EXPECT_THAT(Way(cell(18, 21), cell(21, 21), 2),
              ElementsAre(cell(18, 21), cell(19, 21), cell(20, 21), cell(21, 21)));
  Way(cell(18, 21), cell(0, 0), 2);  // no way leads to that cell
  EXPECT_FALSE(IsFree(21, 21));
  // A road bans nothing, so ignoring it for one search must not leave its cells banned.
  Build(3, 30, 30, {2, 2}, road);
  Way(cell(28, 30), cell(30, 30), 3);
  EXPECT_TRUE(IsFree(30, 30));
}

TEST_F(WaysTest, WithoutAWayPeopleGoStraightThroughEverything) {
  Build(2, 20, 20, {4, 4});
  // The goal is banned and not ignored, so the people go along the row and then along the column;
  // the corner between the two stretches comes twice.
  EXPECT_THAT(Way(cell(18, 22), cell(20, 21)),
              ElementsAre(cell(18, 22), cell(19, 22), cell(20, 22), cell(20, 22), cell(20, 21)));
  EXPECT_THAT(Way(cell(30, 30), cell(30, 30)), ElementsAre(cell(30, 30), cell(30, 30)));
  EXPECT_THAT(Way(-1, cell(1, 0)), ElementsAre(-1, cell(0, 0), cell(1, 0), cell(1, 0)));
  // The way leads to a goal beside the city.
  EXPECT_GT(ways->FindingPath(cell(30, 30), 1 << 30, -1).size(), 2u);
}

TEST_F(WaysTest, PeopleStrollOverFreeGround) {
  Build(2, 20, 20, {6, 6});
  for (int length : {55, 9}) {
    // Length 9 covers columns and rows 23 to 31 and the building bans 20 to 24, so a part of the
    // small city is taken.
    Update(length);
    for (int i = 0; i < 50; ++i) {
      int place = ways->GetRandomWalkIndex();
      EXPECT_TRUE(IsFree(place % 55, place / 55)) << length << ": " << place;
    }
  }
  Update(0);
  // The place found lies beside a building.
  EXPECT_EQ(ways->GetRandomWalkIndex(), cell(20, 20) + 7);
  city->ClearAllBuilding();
  engine.expectError("no find");
  EXPECT_EQ(ways->GetRandomWalkIndex(), -1);
}

}  // namespace
}  // namespace client
