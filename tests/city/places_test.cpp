#include "client/castles/guide_manager.h"
#include "client/city/layout/city_cells.h"
#include "tests/city/city_fixture.h"

namespace client {
namespace {

using PlacesTest = CityTest;

TEST_F(PlacesTest, ABuildingStandsInsideTheCityAndBesideTheOthers) {
  Found();
  Build(2, 30, 30, {2, 3});
  Build(3, 40, 30)->buildingState(BuildingState::Selected);
  Build(4, 46, 30)->buildingState(BuildingState::Placing);
  struct {
    int column, row;
    Vec2i size;
    bool valid, free;  // whether a building of the city may stand there, and whether a new one may
  } cases[] = {
      {32, 30, {2, 2}, true, true},     // shares an edge with a building
      {31, 32, {2, 2}, false, false},   // has one cell in common with a building
      {30, 33, {2, 2}, true, true},     // ends where a building of depth 3 begins
      {40, 30, {2, 2}, false, false},   // the building there is selected
      {46, 30, {2, 2}, true, true},     // the building there is lifted
      {0, 27, {1, 1}, true, true},      // the middle of the city's edge
      {54, 27, {1, 1}, true, true},     //
      {54, 27, {2, 1}, false, false},   // reaches beyond the city's edge
      {6, 6, {1, 1}, false, false},     // lies in the city's cut corner
      {7, 7, {1, 1}, true, true},       //
      {20, 20, {0, 1}, false, false},   // has no footprint
      {20, 20, {1, -3}, false, false},  //
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(testing::Message() << one.column << ',' << one.row);
    int index = cell(one.column, one.row);
    engine::Box box = CellBox(CellCorner(index), one.size);
    EXPECT_EQ(city->CheckBuildingValid(77, one.size, index, box), one.valid);
    EXPECT_EQ(city->CheckIndexVaildPlaceArena(index, one.size), one.free);
  }
  // A building is never in its own way.
  EXPECT_TRUE(
      city->CheckBuildingValid(2, {2, 3}, cell(30, 31), CellBox(CellCorner(cell(30, 31)), {2, 3})));
  EXPECT_TRUE(city->CheckOutShowArena(-1, {1, 1}));
  EXPECT_TRUE(city->CheckOutShowArena(55 * 55, {1, 1}));
  city->ChangeCitySize(45);
  EXPECT_TRUE(city->CheckOutShowArena(cell(4, 27), {1, 1}));
  EXPECT_FALSE(city->CheckOutShowArena(cell(5, 27), {1, 1}));
}

TEST_F(PlacesTest, TheTutorialKeepsAnAreaFree) {
  GuideManager::Instance()->SetShowBuilderOutArea(true);
  EXPECT_TRUE(city->CheckOutShowArena(cell(12, 12), {1, 1}));
  EXPECT_FALSE(city->CheckOutShowArena(cell(9, 9), {8, 8}));  // its corners lie around the area
  GuideManager::Instance()->SetShowBuilderOutArea(false);
  EXPECT_FALSE(city->CheckOutShowArena(cell(12, 12), {1, 1}));
}

TEST_F(PlacesTest, TheRulesMayKeepGroundFree) {
  GameUtility::ScreenCenterToTerrainPos(
      root->toWorld(CellCorner(cell(20, 20)) + HalfCells({2, 2})));
  Build(2, 20, 20);
  EXPECT_EQ(city->FindVaildArenaPlaceBuilding(2, 2), cell(18, 20));
  LuaManager::Instance()->LoadString(R"(
    local own
    own = Client.Replace(Client.CityBuildingBuilder, "CheckIsVaildPlaceArena", function(city, box, place, size)
      return place.x > 1.5 and own(city, box, place, size)
    end)
  )");
  EXPECT_EQ(city->FindVaildArenaPlaceBuilding(2, 2), cell(20, 18));
}

TEST_F(PlacesTest, ANewBuildingTakesTheNearestRoomToTheMiddleOfTheScreen) {
  auto lookAt = [&](int column, int row) {
    GameUtility::ScreenCenterToTerrainPos(
        root->toWorld(CellCorner(cell(column, row)) + HalfCells({2, 2})));
  };
  root->setEulerAngles({0, 45, 0});  // the rules may turn all cities like this
  lookAt(20, 20);
  EXPECT_EQ(city->FindVaildArenaPlaceBuilding(2, 2), cell(20, 20));
  root->setEulerAngles({});
  lookAt(20, 20);
  EXPECT_EQ(city->FindVaildArenaPlaceBuilding(2, 2), cell(20, 20));
  Build(2, 20, 20);
  EXPECT_EQ(city->FindVaildArenaPlaceBuilding(2, 2), cell(18, 20));
  // Places are tried around the first building, in a fixed order.
  std::vector<int> taken;
  for (int64_t uid = 3; uid < 16; ++uid) {
    int index = city->FindVaildArenaPlaceBuilding(2, 2);
    taken.push_back(index);
    Build(uid, index % 55, index / 55);
  }
  EXPECT_THAT(std::vector(taken.begin(), taken.begin() + 8),
              testing::ElementsAre(cell(18, 20), cell(18, 18), cell(20, 18), cell(22, 18),
                                   cell(22, 20), cell(18, 22), cell(20, 22), cell(22, 22)));
  for (int index : taken) EXPECT_FALSE(city->CheckIndexVaildPlaceArena(index, {2, 2}));

  GameUtility::ScreenCenterToTerrainPos({-5, 0, 1});
  city->ClearAllBuilding();
  EXPECT_EQ(city->FindVaildArenaPlaceBuilding(2, 2), CityBuildingBuilder::MiddleCell);
  engine::destroy(root->parent()->object());
  engine.step();
  EXPECT_EQ(city->FindVaildArenaPlaceBuilding(2, 2), -1);
}

}  // namespace
}  // namespace client
