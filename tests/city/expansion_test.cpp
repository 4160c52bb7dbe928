/*
 * Checks how a city gathers into its main building and spreads again as ExpandCity gets a process
 * between 0 and 100. At 0 the buildings stand in their own places; at 100 the main building shows
 * alone, scaled to the width of its city. In between positions and scales change together, and
 * where two buildings would overlap the less important one hides. The tests compare the shown
 * uids, positions and scales, also after buildings are added, changed or deleted on the way.
 */
#include "client/city/buildings/rcity_building.h"
#include "tests/city/city_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;

class ExpansionTest : public CityTest {
 protected:
  // Keeps the order of the building data. The tests rely on it being ascending: ElementsAre
  // compares in order, and std::ranges::includes needs sorted ranges.
  std::vector<int64_t> shown() const {
    std::vector<int64_t> uids;
    for (const auto& [uid, building] : *city->GetBuildingData()) {
      if (building->isShowing) uids.push_back(uid);
    }
    return uids;
  }
};

TEST_F(ExpansionTest, ACityGrowsOutOfItsMainBuilding) {
  Building main =
      city->SpawnMainBuilding(45, mainUid, 1, 1, {4, 4}, cell(25, 25), true, true, false);
  Building house = Build(2, 30, 30), tree = Build(3, 35, 30, {1, 1}, 99);
  city->MakeSortBuildingList();
  city->ExpandCity(99.5f);
  EXPECT_THAT(shown(), ElementsAre(mainUid));
  city->ExpandCity(100);
  // The city's corner, and its width as far as the drawn grid goes.
  EXPECT_EQ(main->GetMoveCurPosition(), (Vec3{12 * 0.03175f, 0, 12 * 0.03175f}));
  // 45 / 55 * 63 / 4 is about 12.89: the city has 45 of 55 cells, the drawn grid counts 63, and
  // the main building itself is 4 cells wide.
  EXPECT_NEAR(main->GetCurScale(), 45 / 55.f * 63 / 4, 1e-4f);

  Vec3 treePlace = tree->GetMoveCurPosition();
  city->ExpandCity(50);
  EXPECT_FALSE(tree->isShowing);
  // At 50 the main building has gone half of the way from its own place to the corner of the city.
  Vec3 way = main->buildingLocalPos - main->GetMoveCurPosition();
  EXPECT_EQ(way, (main->buildingLocalPos - Vec3{12 * 0.03175f, 0, 12 * 0.03175f}) * 0.5f);
  city->ExpandCity(0);
  EXPECT_THAT(shown(), ElementsAre(mainUid, 2, 3));
  EXPECT_EQ(house->GetMoveCurPosition(), house->buildingLocalPos);
  EXPECT_EQ(tree->GetMoveCurPosition(), treePlace);
}

// A new city starts gathered, so no ExpandCity call is needed. The position is a corner, and
// adding the scaled extents gives the middle. The sides of 6 and 3 cells differ, yet x and z of
// the middle must agree.
TEST_F(ExpansionTest, ALongMainBuildingGathersInTheMiddleOfItsCity) {
  Building main =
      city->SpawnMainBuilding(55, mainUid, 1, 1, {6, 3}, cell(25, 25), true, true, false);
  Vec3 middle = main->GetMoveCurPosition() + main->BuildingBounds.extents * main->GetCurScale();
  EXPECT_NEAR(middle.x, middle.z, 1e-3f);
}

TEST_F(ExpansionTest, OnTheWayNoTwoBuildingsShowInOnePlace) {
  Found();
  // The houses stand in columns 10 to 37, three apart, and in rows 12, 14, 16, 24, 26 and 28,
  // close enough to meet early.
  for (int i = 0; i < 60; ++i) Build(10 + i, 10 + i % 10 * 3, 12 + i / 10 * 2 + i / 30 * 6);
  Building placing = Build(100, 20, 40);
  placing->buildingState(BuildingState::Placing);
  size_t before = 2;
  for (float process : {90, 60, 30, 5}) {
    city->ExpandCity(process);
    std::vector<engine::Box> boxes;
    for (const auto& [uid, building] : *city->GetBuildingData()) {
      // The building that is being placed does not take part in the rule, so it may overlap
      // others.
      if (!building->isShowing || building == placing) continue;
      Vec3 size = building->BuildingBounds.extents * 2 * building->GetCurScale();
      Vec3 corner = building->GetMoveCurPosition();
      boxes.push_back(engine::Box::between(corner, corner + size));
    }
    for (size_t i = 0; i < boxes.size(); ++i) {
      for (size_t j = 0; j < i; ++j) {
        EXPECT_FALSE(GameUtility::IsBoundsIntersectXZ(boxes[i].min(), boxes[i].max(),
                                                      boxes[j].min(), boxes[j].max()))
            << process;
      }
    }
    // The process falls, so more buildings should show. The + 1 tolerates one fewer than in the
    // step before, and the starting 2 asks for at least one box at 90.
    EXPECT_GE(boxes.size() + 1, before);
    before = boxes.size();
  }
}

// The nearer house makes room for the farther one, which soon makes room for the tower.
TEST_F(ExpansionTest, EachBuildingGoesOnceAndComesOnce) {
  Found();
  Build(2, 25, 40, {2, 2}, 9), Build(3, 31, 40), Build(4, 29, 43);
  // Steps of 0.5 record 100 sets and steps of 7 record 8, so small and large jumps are both
  // covered. These sums are exact in float, so step * i meets the same processes on the way back.
  for (float step : {0.5f, 7.f}) {
    std::vector<std::vector<int64_t>> way = {shown()};
    for (float process = step; process < 50; process += step) {
      city->ExpandCity(process);
      way.push_back(shown());
      EXPECT_TRUE(std::ranges::includes(way[way.size() - 2], way.back())) << process;
    }
    EXPECT_THAT(way.back(), ElementsAre(mainUid));
    // way[i] was recorded at step * i. What shows must depend on the process, not on whether the
    // city is gathering or spreading.
    for (auto i = static_cast<int>(way.size()) - 1; i >= 0; --i) {
      city->ExpandCity(step * static_cast<float>(i));
      EXPECT_EQ(shown(), way[i]) << step * static_cast<float>(i);
    }
  }
}

// Lower numbers are more important; of equals the farther one shows.
TEST_F(ExpansionTest, TheMoreImportantOfTwoShows) {
  Found();
  Building near = Build(2, 30, 26), far = Build(3, 32, 26);
  // True means that the first building gives way to the second.
  EXPECT_TRUE(city->CompareBuildingPriority(near, city->mainBuilding()));
  EXPECT_FALSE(city->CompareBuildingPriority(city->mainBuilding(), near));
  EXPECT_FALSE(city->CompareBuildingPriority(far, near));
  city->ExpandCity(50);
  EXPECT_THAT(shown(), ElementsAre(mainUid));
}

TEST_F(ExpansionTest, TheRulesMayDecideWhichOfTwoShows) {
  Found();
  Build(2, 40, 40);
  Build(3, 42, 42);
  city->ExpandCity(20);
  EXPECT_THAT(shown(), ElementsAre(mainUid, 3));
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.CityBuildingBuilder, 'CompareBuildingPriority', "
      "function() return true end)");
  // Spreads the two houses apart, so that they meet again under the replaced rule, which now lets
  // 2 show instead of 3.
  city->ExpandCity(0);
  city->ExpandCity(20);
  EXPECT_THAT(shown(), ElementsAre(mainUid, 2));
}

TEST_F(ExpansionTest, TheMainBuildingGivesWayToNobody) {
  Found();
  // Has to be announced before the building with 777 is built. Neither equal importance nor an
  // unknown kind may displace the main building.
  engine.expectError("knows no 777");
  Build(2, 30, 26, {2, 2}, 1);  // as important as the first building
  Build(3, 23, 26, {2, 2}, 777);
  for (float process : {50, 100}) {
    city->ExpandCity(process);
    EXPECT_THAT(shown(), ElementsAre(mainUid));
  }
}

// The city starts gathered, so house 2 is hidden at first. At 3 a new house shows at once, while
// the tree waits until the city is back at 0.
TEST_F(ExpansionTest, ABuildingThatComesLaterGrowsWithTheOthers) {
  city->SpawnMainBuilding(55, mainUid, 1, 1, {4, 4}, cell(25, 25), true, true, false);
  Build(2, 40, 20);
  EXPECT_THAT(shown(), ElementsAre(mainUid));
  city->ExpandCity(3);
  Building late = Build(3, 40, 35);
  Build(4, 20, 20, {1, 1}, 99);  // trees show once the city has spread
  EXPECT_THAT(shown(), ElementsAre(mainUid, 2, 3));
  city->ExpandCity(5);
  EXPECT_NE(late->GetMoveCurPosition(), late->buildingLocalPos);

  city->ExpandCity(0);
  EXPECT_THAT(shown(), ElementsAre(mainUid, 2, 3, 4));
  Building placed = city->SpawnBuilding(5, 1, 2, {2, 2}, cell(20, 35), house, true, true, false);
  city->ExpandCity(5);
  EXPECT_NE(placed->GetMoveCurPosition(), placed->buildingLocalPos);
}

// A tree has the same position at 100 as at 0, but the house has already been moved when it turns
// into a 99. It must be put back with scale 1, or it would stay where it had gathered.
TEST_F(ExpansionTest, AHouseThatBecomesAnOrnamentOutOfViewStandsInItsPlace) {
  Found();
  Building house = Build(2, 30, 30);
  city->ExpandCity(100);
  city->UpdateBuildingLevel(2, 2, 99);
  Build(3, 35, 30);
  city->ExpandCity(0);
  EXPECT_EQ(house->GetMoveCurPosition(), house->buildingLocalPos);
  EXPECT_EQ(house->GetCurScale(), 1);
}

// Changes by the rules during an expansion show in the same picture.
TEST_F(ExpansionTest, WhatChangesOnTheWayShowsAsFarAsTheCityHasGathered) {
  Building main = Found(), house = Build(2, 30, 30);
  city->ExpandCity(50);
  float size = house->GetCurScale();
  struct Case {
    const char* what;
    std::function<void()> change;
  };
  for (const Case& one : std::initializer_list<Case>{
           {"moved", [&] { house->ChangeBuildingIndex(cell(20, 20), true); }},
           {"larger",
            [&] {
              house->SetBuildSpace({3, 3});
            }},
           {"a new one", [&] { house = Build(3, 35, 35); }},
           {"another main building's place",
            [&] { city->ChangeMainBuildingIndex(mainUid, cell(26, 26)); }}}) {
    // No ExpandCity call or frame comes between the change and the checks, so the change itself
    // must apply the process of 50. The third case replaces house, and the checks then follow the
    // new building.
    one.change();
    Ref<engine::Transform> shown =
        BuildingManager::Instance()->GetRBuilding(house->uniqueId)->Target();
    EXPECT_EQ(shown->localScale().x, size) << one.what;
    EXPECT_NE(shown->localPosition(), house->buildingLocalPos) << one.what;
  }
}

// Hundreds of houses may come at once.
TEST_F(ExpansionTest, HousesThatComeWhileTheMainBuildingStandsAloneGatherInTheNextFrame) {
  Found();
  city->ExpandCity(100);
  Building house = Build(2, 30, 30);
  EXPECT_THAT(shown(), ElementsAre(mainUid));
  // One frame is enough to move the hidden house to its gathered place.
  frames(1);
  EXPECT_THAT(shown(), ElementsAre(mainUid));
  EXPECT_NE(house->GetMoveCurPosition(), house->buildingLocalPos);
  city->ExpandCity(0);
  EXPECT_THAT(shown(), ElementsAre(mainUid, 2));
  EXPECT_EQ(house->GetMoveCurPosition(), house->buildingLocalPos);
}

TEST_F(ExpansionTest, AMainBuildingThatIsUpgradedOutOfViewHasItsFullSizeFromAfar) {
  Found();
  city->ExpandCity(100);
  // The buildings of other cities have spread a little.
  CastleManager::Instance()->cityExpandProcess = 50;
  // The new model arrives while the process shared by the cities is 50. That value must not remain
  // in its scale once this city is at 100.
  city->UpdateBuildingLevel(mainUid, 2, 1);
  frames();
  city->ExpandCity(100);
  auto model = BuildingManager::Instance()->GetRBuilding(mainUid)->GetCurrBuild()->GetRoot();
  ASSERT_TRUE(model);
  // 4 / 63 is the inverse of 63 / 4 = 15.75, the scale of a main building of 4 cells in a city of
  // full width.
  EXPECT_NEAR(model->transform()->localScale().x, 4 / 63.f, 1e-5f);
}

TEST_F(ExpansionTest, TheMainBuildingShowsAsItIsNow) {
  Found();
  city->ExpandCity(100);
  city->DelBuilding(mainUid);
  Building main = Found();  // the new main building has grown with its city
  EXPECT_EQ(main->GetMoveCurPosition(), main->buildingLocalPos);
  EXPECT_NEAR(main->GetCurScale(), 1, 0.01f);
  city->ChangeMainBuildingIndex(mainUid, cell(28, 28));
  EXPECT_EQ(main->GetMoveCurPosition(), main->buildingLocalPos);
  city->ExpandCity(100);
  main->SetBuildSpace({6, 6});
  frames(1);
  // With 6 cells instead of 4 the scale drops from 15.75 to 63 / 6 = 10.5, so it is worked out
  // again from the new space without another ExpandCity call.
  EXPECT_NEAR(main->GetCurScale(), 63 / 6.f, 1e-4f);
}

}  // namespace
}  // namespace client
