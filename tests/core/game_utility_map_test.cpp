/*
 * Tests how tiles, blocks and positions of the world map are converted into each other. A tile or
 * block number is its column plus its row times the length of a row. The sizes come from the one
 * MapConfigManager, which the fixture fills before a test and forgets afterwards; a size changed
 * within a test takes effect with the next call.
 */
#include <gmock/gmock.h>

#include "client/core/game_utility/game_utility.h"
#include "client/scene/view_port.h"
#include "client/world/map/data/map_config_manager.h"

using namespace client;
using engine::Vec2;
using engine::Vec2i;
using engine::Vec3;
using testing::ElementsAre;

namespace {

// 14 x 14 blocks of 120 x 120 tiles, a tile 2 units wide.
class WorldMapTest : public testing::Test {
 protected:
  WorldMapTest() {
    map->LogicSize = 2;
    // Counted in tiles, while MapSize is in world units: a block is 240 / 2 = 120 tiles wide, and
    // 14 of them make 1680.
    map->WorldSize = {1680, 1680};
    map->MapSize = {240, 240};
    map->MapCellCount = {14, 14};
  }
  ~WorldMapTest() override { Singletons::ForgetAll(); }

  std::vector<int> TilesAround(int column, int row, float radius) const {
    std::vector<int> tiles;
    GameUtility::GetTileIds(GameUtility::GetTileId(column, row), radius, tiles);
    return tiles;
  }

  Ref<MapConfigManager> map = MapConfigManager::Instance();
};

}  // namespace

TEST_F(WorldMapTest, NumbersTilesRowByRow) {
  EXPECT_EQ(GameUtility::GetTileId(5, 2), 3365);
  EXPECT_EQ(GameUtility::GetLocalDataTileId(5, 2), 3365);
  EXPECT_EQ(GameUtility::GetTileWorldPos(3365), (Vec2{10, 4}));
  // 8 * 420 + 5 = 3365, so the same number means another place when cells are 4 wide.
  EXPECT_EQ(GameUtility::GetTileWorldPos(3365, 4), (Vec2{4 * 5, 4 * 8}));  // a row has 420 cells
}

TEST_F(WorldMapTest, FindsTheTileBelowAPosition) {
  // Positions are rounded down and not clamped: 5.9 / 2 gives row 2, and -0.5 gives column or row
  // -1, so a place off the map is not always -1.
  const std::pair<Vec2, int> cases[] = {
      {{0, 0}, 0},
      {{1.9999999f, 0}, 0},
      {{2, 0}, 1},
      {{10.5f, 5.9f}, 3365},
      {{-0.5f, 0}, -1},
      {{0, -0.5f}, -1680},
      {{3359.9f, 3359.9f}, 1680 * 1680 - 1},
  };
  for (const auto& [pos, tile] : cases) {
    EXPECT_EQ(GameUtility::GetTileId(pos), tile) << pos.x << ", " << pos.y;
    EXPECT_EQ(GameUtility::GetTileId(Vec3{pos.x, 50, pos.y}), tile);
  }
}

TEST_F(WorldMapTest, MultipliesByTheReciprocalOfACell) {
  // 41 times the float next to 1/41 stays just below 1.
  EXPECT_EQ(GameUtility::GetTileId(Vec2{41, 0}, 41), 0);
  EXPECT_EQ(GameUtility::GetTileId(Vec2{42, 0}, 41), 1);
  EXPECT_EQ(GameUtility::GetTileId(Vec2{9, 8}, 4), 2 + 2 * 420);
  // A cell size taken from LogicSize goes through the same rounding as one passed in.
  map->LogicSize = 41;
  EXPECT_EQ(GameUtility::GetTileId(Vec2{41, 0}), 0);
}

TEST_F(WorldMapTest, ListsTheSquareAroundATile) {
  auto id = [](int column, int row) { return GameUtility::GetTileId(column, row); };
  // The radius is in world units and counts whole tiles: 2 is one tile, 1.9 none. Columns leave
  // out the far end, 6 to 7, and rows include it, 8 to 10.
  EXPECT_THAT(TilesAround(7, 9, 2),
              ElementsAre(id(6, 8), id(7, 8), id(6, 9), id(7, 9), id(6, 10), id(7, 10)));
  EXPECT_EQ(TilesAround(7, 9, 4.9f).size(), 5u * 4);
  EXPECT_THAT(TilesAround(7, 9, 1.9f), ElementsAre());

  EXPECT_THAT(TilesAround(0, 0, 4),  // at an edge only tiles on the map count
              ElementsAre(id(0, 0), id(1, 0), id(0, 1), id(1, 1), id(0, 2), id(1, 2)));
  std::vector<int> corner = TilesAround(1679, 1679, 4);
  // Two tiles to each side would be columns 1677 to 1680 and rows 1677 to 1681, but the map ends
  // at 1679.
  EXPECT_EQ(corner.size(), 3u * 3);
  EXPECT_EQ(corner.front(), id(1677, 1677));
  EXPECT_EQ(corner.back(), id(1679, 1679));

  // There are 8400 * 8400 = 70560000 tiles, but a float holds whole numbers without gaps just up
  // to 16777216.
  map->WorldSize = {8400, 8400};  // a map of more tiles than a float can count
  EXPECT_THAT(TilesAround(5001, 8001, 2),
              ElementsAre(id(5000, 8000), id(5001, 8000), id(5000, 8001), id(5001, 8001),
                          id(5000, 8002), id(5001, 8002)));
}

TEST_F(WorldMapTest, FindsTheBlockBelowAPosition) {
  // Past the far edge a position is clamped, 13 + 13 * 14 = 195, but before the near edge it is
  // not: row -1 gives -14.
  const std::pair<Vec2, int> cases[] = {
      {{0, 0}, 0},         {{239.9f, 239.9f}, 0}, {{240, 0}, 1},
      {{0, 240}, 14},      {{3360, 0}, 13},  // the far edge belongs to the last block
      {{9999, 9999}, 195}, {{-1, 0}, -1},         {{0, -1}, -14},
  };
  for (const auto& [pos, block] : cases) {
    EXPECT_EQ(GameUtility::CalMapId(pos), block) << pos.x << ", " << pos.y;
    EXPECT_EQ(GameUtility::ConvertWorldPosToMapId(pos), block);
  }
  map->MapSize = {240, 120};  // the width serves both axes
  // Divided by the height of 120, 239 would fall into row 1 and give block 14.
  EXPECT_EQ(GameUtility::CalMapId(0, 239), 0);
}

TEST_F(WorldMapTest, ConvertsBetweenTilesOfTheWorldAndOfABlock) {
  struct {
    int block;
    Vec2i local, world;
  } cases[] = {
      {0, {0, 0}, {0, 0}},
      {1, {0, 0}, {120, 0}},
      {15, {5, 119}, {125, 239}},
      {195, {119, 119}, {1679, 1679}},
  };
  // Block 15 is column 1 of row 1, so its tile (5, 119) is (120 + 5, 120 + 119) in the world.
  for (const auto& [block, local, world] : cases) {
    int tile = GameUtility::GetTileId(world.x, world.y);
    EXPECT_EQ(GameUtility::GetMapWorldTileId(block, local.x, local.y), tile);
    EXPECT_EQ(GameUtility::WorldTileIdToLocalTile(block, tile), local);
    EXPECT_EQ(GameUtility::CalTileIdToMapId(tile), block);
  }
  // A square over the corner where four blocks meet.
  EXPECT_THAT(GameUtility::CalTileIdToMapIds(GameUtility::GetTileId(120, 120), 2),
              ElementsAre(0, 1, 14, 15));
  EXPECT_THAT(GameUtility::CalTileIdToMapIds(GameUtility::GetTileId(0, 120), 2),
              ElementsAre(0, 14));
  EXPECT_THAT(GameUtility::CalTileIdToMapIds(5, 0), ElementsAre());
  // A castle may reach over the whole world, and asks for the blocks around each of its tiles.
  for (int tile = 0; tile < 1000; ++tile) {
    ASSERT_EQ(GameUtility::CalTileIdToMapIds(tile, 5000).size(), 14u * 14);
  }
}

TEST_F(WorldMapTest, PlacesBlocks) {
  EXPECT_EQ(GameUtility::GetMapOrigin2D(15), (Vec2{240, 240}));
  EXPECT_EQ(GameUtility::GetMapOrigin(14), (Vec3{0, 0, 240}));
  EXPECT_EQ(GameUtility::GetMapCenter2D(1), (Vec2{360, 120}));
  EXPECT_EQ(GameUtility::GetMapCenter(1), (Vec3{360, 0, 120}));
  EXPECT_EQ(GameUtility::GetMapRect(1), (engine::Rect{240, 0, 240, 240}));
  EXPECT_EQ(GameUtility::ConvertMapLocalPosToWorldPos(1, {1, 2, 3}), (Vec3{241, 2, 3}));

  // These places repeat in squares of two by two: column and row count modulo 2, so 28, which is
  // column 0 of row 2, gives 0.
  const std::pair<int, int> places[] = {{0, 0}, {1, 1}, {2, 0}, {14, 14}, {15, 15}, {28, 0}};
  for (auto [block, place] : places) EXPECT_EQ(GameUtility::GetMapRelativeMap(block), place);

  map->CurWorldMode = WorldEnum::SmallWorld;
  // In the small world block 15 lies where block 0 does.
  EXPECT_EQ(GameUtility::GetMapOrigin2D(15), (Vec2{0, 0}));
  EXPECT_EQ(GameUtility::GetMapCenter2D(15), (Vec2{120, 120}));
}

TEST_F(WorldMapTest, ListsTheBlocksBelowARectangle) {
  const std::pair<engine::Rect, std::vector<int>> cases[] = {
      {{10, 10, 50, 50}, {0}},          {{230, 230, 300, 20}, {0, 1, 2, 14, 15, 16}},
      {{-100, -100, 150, 150}, {0}},    {{3300, 3300, 500, 500}, {195}},
      {{3000, 100, 900, 10}, {12, 13}},
  };
  for (const auto& [rect, blocks] : cases) {
    EXPECT_EQ(GameUtility::CalRectOverLapMapIds(rect), blocks) << rect.x << ", " << rect.y;
  }

  // The rectangle covers x 190 to 290 and y -120 to 360. Here the near side is clamped as well, so
  // the corners lie in columns 0 and 1 and rows 0 and 1.
  int lowerLeft, upperRight, upperLeft, lowerRight;
  GameUtility::CalRectOverLapMapIds({.Center = {240, 120}, .Size = {100, 480}}, lowerLeft,
                                    upperRight, upperLeft, lowerRight);
  EXPECT_THAT((std::vector{lowerLeft, upperRight, upperLeft, lowerRight}),
              ElementsAre(0, 15, 14, 1));
}

TEST(GameUtility, PacksTerritoryCells) {
  // x takes the upper 16 bits: 1 * 65536 + 2 = 65538. With 40000 the key passes the range of a
  // signed 32-bit number, and x must still come back positive.
  EXPECT_EQ(GameUtility::TerritoryPosToKey(1, 2), 65538);
  for (auto [x, z] : {std::pair{1, 2}, {40000, 7}, {65535, 65535}}) {
    EXPECT_EQ(GameUtility::TerritoryKeyToPos(GameUtility::TerritoryPosToKey(x, z)),
              std::tuple(x, z));
  }
}

// Before a world is open all its sizes are 0.
TEST(GameUtility, AnswersWithoutAWorld) {
  // With sizes of 0 a row has no length, so the helpers have to answer without dividing by it.
  EXPECT_EQ(GameUtility::GetTileWorldPos(5), (Vec2{0, 0}));
  EXPECT_EQ(GameUtility::GetMapOrigin2D(5), (Vec2{0, 0}));
  std::vector<int> tiles;
  GameUtility::GetTileIds(5, 10, tiles);
  EXPECT_TRUE(tiles.empty());
  Singletons::ForgetAll();
}
