/*
 * Checks how a city colours the ground around its buildings, first on a bare mask and then through
 * the city that paints it. The LandTest tests build, move, lift and delete buildings, let the city
 * repaint or a frame pass, and read the mask's texture back as rows of characters. Painting and
 * showing are separate steps: a colour set in the mask reaches the texture when the mask is
 * applied.
 */
#include "client/city/ground/land_effect_manager.h"
#include "client/core/game_define.h"
#include "tests/city/city_fixture.h"

namespace client {
namespace {

using engine::Color32;
using testing::ElementsAre;

constexpr Color32 red{200, 1, 2, 255};

// The second request for city 1 returns the same mask though it names another size. Of the painted
// indices, 1 to 3 reach the texture: -1 and 4 lie outside its four texels, and texel 0 stays 0 as
// well. A texel takes the colour's first component, 200.
TEST(LandMask, NothingShowsBeforeItIsApplied) {
  CheckedEngine engine;
  Ref<LandEffectManager> masks = LandEffectManager::Instance();
  Ref<LandMask> mask = masks->SpwanCityLandTexture(1, 2);
  EXPECT_EQ(masks->SpwanCityLandTexture(1, 9), mask);
  for (int i = -1; i <= 4; ++i) mask->SetPixelColor(i, red);
  EXPECT_THAT(mask->LandTexture->texels(), ElementsAre(0, 0, 0, 0));
  mask->ApplyLandTexture();
  EXPECT_THAT(mask->LandTexture->texels(), ElementsAre(0, 200, 200, 200));

  // City 2 receives the mask of the deleted city 1. Its colours are black again, but the texture
  // keeps the old picture until the next apply.
  masks->DeleteCityTexture(1);
  EXPECT_EQ(masks->SpwanCityLandTexture(2, 2), mask);
  EXPECT_TRUE(mask->CheckColorSame(3, {0, 0, 0, 255}));
  EXPECT_THAT(mask->LandTexture->texels(), ElementsAre(0, 200, 200, 200));
  mask->cityDeleted = true;  // changes that come after the city has gone
  mask->SetPixelsAllColor(red);
  mask->ApplyLandTexture();
  EXPECT_TRUE(mask->CheckColorSame(3, {0, 0, 0, 255}));

  masks->Destroy();  // a city may still have the mask
  mask->cityDeleted = false;
  mask->SetPixelColor(1, red);
  mask->ApplyLandTexture();
}

// A city within its wall, whose land shows its colours.
class LandTest : public CityTest {
 protected:
  LandTest() {
    Found();
    city->CreateCityWall(true, 9, 500, 51, 600, 61, none);
    frames();
    city->SetLandVisible(true, true);
  }

  // The land from a cell on, with the rows downward: # below buildings, + at their rims.
  std::vector<std::string> Land(int column, int row, int width, int height) const {
    std::vector<std::string> picture;
    Ref<LandMask> mask = LandEffectManager::Instance()->SpwanCityLandTexture(castle, 55);
    for (int y = row; y < row + height; ++y) {
      picture.emplace_back();
      for (int x = column; x < column + width; ++x) {
        // Texture rows run against the grid's rows: row 0 is read at 54, row 54 at 0.
        int value = mask->LandTexture->at(54 - y, x);
        picture.back() += value == 255 ? '#' : value == 128 ? '+' : '.';
      }
    }
    return picture;
  }
};

// A side of n cells has n - 2 rim cells at its middle: one for 3, two for 4, none for 1 or 2. At
// the edge of the grid the patch is simply cut off.
TEST_F(LandTest, PatchesHaveARimWithoutCorners) {
  Build(2, 10, 10, {1, 1});
  Build(3, 20, 10, {3, 3});
  Build(4, 0, 0, {2, 2});
  Build(5, 30, 10, {4, 2});
  city->ResetAllBuildingsInTexture();
  EXPECT_THAT(Land(9, 9, 3, 3), ElementsAre("...", ".#.", "..."));
  EXPECT_THAT(Land(19, 9, 5, 5), ElementsAre("..+..", ".###.", "+###+", ".###.", "..+.."));
  EXPECT_THAT(Land(29, 9, 6, 4), ElementsAre("..++..", ".####.", ".####.", "..++.."));
  EXPECT_THAT(Land(0, 0, 3, 3), ElementsAre("##.", "##.", "..."));
  EXPECT_THAT(Land(52, 52, 3, 3), ElementsAre("...", "...", "..."));
}

// Where the two patches meet, the rim cell depends on the order of painting. A full repaint leaves
// it at column 12, row 11; adding building 3 afterwards leaves it at column 11, row 9.
TEST_F(LandTest, PatchesGrowTogether) {
  Build(2, 10, 10);
  Building other = Build(3, 12, 9);
  city->ResetAllBuildingsInTexture();
  std::vector<std::string> both = Land(9, 8, 6, 5);
  EXPECT_THAT(both, ElementsAre("......", "...##.", ".####.", ".##+..", "......"));
  other->buildingState(BuildingState::Selected);
  city->ResetAllBuildingsInTexture();
  EXPECT_EQ(Land(9, 8, 6, 5), both);
  // Lifting a building takes its colours away without a full repaint, including the rim cell it
  // shared with its neighbour.
  other->buildingState(BuildingState::Placing);
  EXPECT_THAT(Land(9, 8, 6, 5), ElementsAre("......", "......", ".##...", ".##...", "......"));
  other->buildingState(BuildingState::Normal);
  EXPECT_THAT(Land(9, 8, 6, 5), ElementsAre("......", "..+##.", ".####.", ".##...", "......"));
  other->buildingState(BuildingState::Placing);
  EXPECT_THAT(Land(9, 8, 6, 5), ElementsAre("......", "......", ".##...", ".##...", "......"));
}

TEST_F(LandTest, ColoursFollowWhatTheRulesBuildMoveAndTakeDown) {
  auto land = [&](int column) {
    frames(1);
    return Land(column, 10, 1, 1).front();
  };
  Building house = Build(2, 10, 10);
  EXPECT_EQ(land(10), "#");
  house->ChangeBuildingIndex(cell(20, 10), true);
  EXPECT_EQ(land(10) + land(20), ".#");
  // Changes made while the land is hidden must be there once it shows again.
  city->SetLandVisible(false, true);
  city->DelBuilding(2);
  Build(3, 30, 10);
  city->SetLandVisible(true, true);
  EXPECT_EQ(land(20) + land(30), ".#");
}

// Cell 55 * 55 = 3025 is one past the last, 3024. The picture stops at row 23 because the main
// building has a patch of its own beyond.
TEST_F(LandTest, FootprintsThatCannotBeAreIgnored) {
  city->ResetAllBuildingsInTexture();
  for (int index : {-1, 55 * 55}) city->AddBuildingColor(index, {3, 3}, true);
  for (engine::Vec2i size : {engine::Vec2i{0, 3}, {3, -2}}) {
    city->AddBuildingColor(cell(10, 10), size, true);
    city->DeleteBuildingColor(cell(10, 10), size);
  }
  city->UpdateMaskData();
  for (const std::string& line : Land(0, 0, 55, 24)) EXPECT_EQ(line, std::string(55, '.'));
}

TEST_F(LandTest, ADeletedCityIsPaintedNoMore) {
  Build(2, 10, 10);
  city->SetCityDeletedFlag();
  city->ResetAllBuildingsInTexture();
  EXPECT_THAT(Land(10, 10, 1, 1), ElementsAre("."));
}

// The view into the player's city stays open until he leaves it for the world.
TEST_F(LandTest, TheViewStaysOpenWhileThePlayerLooksElsewhere) {
  // Both passes use the same city, so the second starts with the view open and must find it closed
  // after leaving, even when the castle is visible again.
  for (bool leaves : {false, true}) {
    if (leaves) city->ChangeCityInOutWorld(true);
    city->ChangeCityInOutWorld(false);
    city->NotifyCastleVisible(true);
    EXPECT_EQ(city->openChangeLand(), !leaves);
  }
}

TEST_F(LandTest, WhatChangesWhileTheWallIsHiddenShowsWithIt) {
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.WallActor, "SetLandTexture",
                   function(wall) heard[#heard + 1] = "mask for " .. wall.wallModelId end)
    Client.Replace(Client.WallActor, "EnableLandMaskTexture",
                   function(wall, shows) heard[#heard + 1] = shows and "colours" or "no colours" end)
  )");
  // The new wall has to be told of the colours and the mask without another call to
  // SetLandVisible.
  city->CreateCityWall(true, 2, 500, 51, 600, 61, none);  // a new wall replaces the first one
  frames();
  EXPECT_THAT(heard(), ElementsAre("colours", "mask for 2"));

  Build(2, 10, 10);
  city->ResetAllBuildingsInTexture();
  city->ExpandCity(100);
  city->DelBuilding(2);
  city->DeleteBuildingColor(cell(10, 10), {2, 2});
  Build(3, 20, 10);
  city->AddBuildingColor(cell(20, 10), {2, 2}, true);
  city->UpdateMaskData();
  city->ExpandCity(0);
  EXPECT_THAT(Land(10, 10, 12, 2), ElementsAre("..........##", "..........##"));

  // The new size and the hidden colours are held back until the wall shows, and then reach it as
  // one pair of calls.
  city->DelBuilding(3);
  city->ExpandCity(100);
  city->ChangeCitySize(45);
  city->SetLandVisible(false, true);
  heard();
  city->ExpandCity(0);
  EXPECT_THAT(heard(), ElementsAre("no colours", "mask for 2"));
  Ref<LandMask> mask = LandEffectManager::Instance()->SpwanCityLandTexture(castle, 45);
  EXPECT_EQ(mask->Size, 45);
  // The cells of the main building.
  EXPECT_EQ(std::ranges::count(mask->LandTexture->texels(), 255), 16);
  // Nothing has changed since the last showing, so the wall is told nothing.
  city->ExpandCity(50);
  city->ExpandCity(0);
  EXPECT_THAT(heard(), testing::IsEmpty());
}

}  // namespace
}  // namespace client
