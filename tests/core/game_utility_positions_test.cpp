/*
 * Tests the conversions between server, world and city positions. A city cell has the index column
 * + row * 55, and -1 stands for a place outside the square that may be built on.
 */
#include <gtest/gtest.h>

#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/world/map/data/map_config_manager.h"

using namespace client;
using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;

TEST(GameUtility, PutsServerPositionsOnTheGround) {
  EXPECT_EQ(GameUtility::ConvertServerToTerrianPos({12.5f, 7}), (Vec3{12.5f, 0, 7}));
  EXPECT_EQ(GameUtility::ConverWorldToServerPos({12.5f, 3, 7}), (Vec2{12.5f, 7}));

  Ref<MapConfigManager> map = MapConfigManager::Instance();
  map->LogicSize = 2;
  map->ClientWorldBeginPos = {100, 200};
  // The middle of the tile: 100 + 3 * 2 + 1 = 107 and 200 + 4 * 2 + 1 = 209.
  EXPECT_EQ(GameUtility::ConvertLogicPosToWorldPosCenter({3, 4}), (Vec3{107, 0, 209}));
  Singletons::ForgetAll();
}

TEST(GameUtility, RoundsRowsOfTheCityEarlierThanColumns) {
  // A half keeps the lower column but moves on to the next row: (2.5, 2.5) gives 2 + 3 * 55 = 167.
  const std::pair<Vec2, int> cases[] = {
      {{0, 0}, 0},        {{3, 2}, 113},    {{3, 2.5f}, 168}, {{2.5f, 2.5f}, 167},
      {{0.5f, 0}, 0},     {{0, 0.5f}, 55},  {{0, 0.49f}, 0},  // up to 27/55 rounds down
      {{0, 0.4915f}, 55},                                     // a larger share rounds up
      {{54, 54}, 3024},   {{54.5f, 0}, 54}, {{0, 54.5f}, -1}, {{-0.6f, 0}, -1},
      {{-0.4f, 0}, 0},    {{0, -0.4f}, 0},  {{0, 55}, -1},
  };
  for (const auto& [pos, index] : cases) {
    EXPECT_EQ(GameUtility::ConvertBuildPosToBuildIndex(pos), index) << pos.x << ", " << pos.y;
  }
}

TEST(GameUtility, ConvertsCellsOfTheCityAndBack) {
  EXPECT_EQ(GameUtility::ConverBuildIndexToBuildPos(113), (Vec2i{3, 2}));
  EXPECT_EQ(GameUtility::ConvertBuildIndexToCityPos(113), (Vec2{7, 6}));
  EXPECT_EQ(GameUtility::ConvertBuildIndexToCityPosition(0), (Vec2{0.254f, 0.254f}));
  // The last cell is 54 steps of 0.0635 from the first: 0.254 + 3.429 = 3.683.
  EXPECT_EQ(GameUtility::ConvertBuildIndexToCityPosition(3024), (Vec2{3.683f, 3.683f}));
  for (int index = 0; index < 55 * 55; ++index) {
    Vec2 position = GameUtility::ConvertBuildIndexToCityPosition(index);
    ASSERT_EQ(GameUtility::ConvertCityPositionToBuildIndex(position), index);
  }
  // 0.1 / 0.0635 is about 1.57 and goes to step 2, which is 0.127; half a step goes to 0.
  EXPECT_EQ(GameUtility::FormatGridCityPosition({0.1f, 0.03175f}), (Vec2{0.127f, 0}));
}

TEST(GameUtility, KeepsToTheSquareThatMayBeBuiltOn) {
  // This limit is shared by the whole program. 51 of 55 leaves (55 - 51) / 2 = 2 cells free at
  // each side, so 2 to 52 may be used.
  GameDefine::CITY_BUILD_SET_LENGTH = 51;
  const std::pair<Vec2, bool> cases[] = {
      {{2, 2}, true},  {{52, 52}, true}, {{1, 2}, false},
      {{2, 1}, false}, {{53, 9}, false}, {{9, 53}, false},
  };
  for (const auto& [pos, inside] : cases) {
    EXPECT_EQ(GameUtility::ConvertBuildPosToBuildIndex(pos) != -1, inside)
        << pos.x << ", " << pos.y;
  }
  // The round trip over all 55 * 55 cells needs the full square, so the limit is put back; a
  // failed check above does not stop the test before this.
  GameDefine::CITY_BUILD_SET_LENGTH = 55;
}

TEST(GameUtility, DrawsGridsAsDiamonds) {
  struct {
    int x, y;
    bool shown;
  } cases[] = {
      {32, 32, true}, {64, 32, false}, {32, 64, false},  // the middle, and places outside
      {32, 5, true},  {5, 32, true},   {32, 4, false},   // up to 27 cells from the middle
      {6, 6, true},   {5, 6, false},  // up to 52 cells in both directions together
  };
  for (const auto& [x, y, shown] : cases) {
    // (6, 6) is 26 + 26 = 52 cells from the middle at 32 and shows; (5, 6) makes 53 and does not.
    EXPECT_EQ(GameUtility::checkShowQuad(63, 10, 55, x, y), shown) << x << ", " << y;
  }
  EXPECT_FALSE(GameUtility::checkShowQuad(0, -9, 55, 0, 0));
}
