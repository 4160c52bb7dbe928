/*
 * Checks the data behind the map: sizes from the rules, blocks and their quad trees, blocked
 * tiles, camera height bands and kinds of actors. The fixture writes a small set of assets and Lua
 * rules, Open() starts the shared config manager on them, and Tree() loads one block and builds
 * its nodes. Loading is spread over frames, so a test asks, lets frames pass and then looks. The
 * expected errors are part of the behaviour: damaged or absent data is reported while the rest
 * stays usable.
 */
#include <gmock/gmock.h>

#include "client/assets/res_manager.h"
#include "client/core/threads/loom.h"
#include "client/scene/lod/lod_change_behaviour.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/pages/vt_table.h"
#include "engine/assets/assets.h"
#include "engine/base/pool.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using engine::Rect;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// A world of 10 by 10 blocks with its common assets. Block 1 has two trees of its own and those of base
// tree 0; block 23 is a copy of base tree 11.
class MapDataTest : public ClientTest {
 protected:
  MapDataTest() {
    Write("Works/Resources/framework/Release.lua", "");
    Write("Works/Resources/main.lua", R"(
      local function vec2(x, y) return { x = x, y = y } end
      Config = {
        GetLogicSize = 4, GetWorldLogicSize = vec2(1200, 1200), GetMapTileSize = vec2(480, 480),
        GetClientMapCellCount = vec2(10, 10), GetMapLoadAllByLod = 6,
        GetSmallWorldCameraMinHeight = 9,
        GetHighTowerArea = { x = 100, y = 200, width = 40, height = 40 },
      }
      GlobalConfig = { GetExploreBuildPriorityTab = function() return { [7] = 1 } end }
      explore_buildConfig_Len = 5
      return { GetLuaValue = function(name) return Config[name:match("%w+$")] end }
    )");
    // The list is indexed by the number of the block, so the zeros hold places: with one fewer,
    // the last entry would belong to block 22 instead of 23.
    Asset("MapQuadTreeIndexConfigs", R"("MapQuadTreeIndexConfig", "IndexConfig": [0, 20, 0, 0, 0, 0,
      0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1011])");
    // The water actor carries the key of its tree, which lets a test see which base tree a block
    // was given.
    for (int key : {0, 1, 2, 6, 7, 10, 11}) {  // keys of worlds that are 10, 6 or 1 blocks wide
      Asset("BaseMapQuadTree" + std::to_string(key), R"("MapQuadTree",
        "WaterActors": [{"MapActorIdx": )" + std::to_string(key) +
                                                         R"(}],
        "MSTBodies": [{"GUIDHash": 1, "AData": {"Position": {"x": 10, "z": 20}}},
                      {"GUIDHash": 2, "AData": {"Position": {"x": 300, "z": 20}}}],
        "MapSTreeNodeLod": [{"MapSTreeNodes": [{"Bounds": {"width": 480, "height": 480}, "Bodies": [0, 1]}]}])");
    }
    Asset("MapActor", R"("MapActor")");
    Asset("MapLod", R"("MapLod", "LodResChangeHeight": [{"Id": 4, "HeightPoint": 30}])");
    Asset("MapVTConfig", R"("MapVTConfig")");
    // One bit per tile, lowest bit first: 0x01 blocks tile 0 and 0x80 in the second byte blocks
    // tile 15. The length is given so that exactly two bytes are written.
    Write("Works/Resources/Asset/MapGlobal.bytes", std::string("\x01\x80", 2));
    Asset("MapData1", R"("MapData", "BlockMeshName": "mesh")");
    // Node lists count the bodies of the base tree first. With two of those, 0 and 1 are shared, 2
    // and 3 are the block's own, and empty bodies start at 10000.
    Asset("MapQuadTree1", R"("MapQuadTree", "MapNum": 1,
      "MSTBodies": [{"GUIDHash": 8, "AData": {"Position": {"x": 5, "z": 5}}},
                    {"GUIDHash": 9, "AData": {"IsUseBounds": true,
                      "ActorBounds": {"x": 200, "y": 5, "width": 100, "height": 5}}}],
      "MSTEmptyBodies": [{"GUIDHash": 10, "AData": {"IsEmpty": true, "UserData": "1001"}}],
      "EMapSTreeNodeLod": {"MapSTreeNodes": [{"Bodies": [10000]}]},
      "MapSTreeNodeLod": [{"MapSTreeNodes": [
        {"Bounds": {"width": 480, "height": 480}},
        {"ParentIdx": -1, "Bounds": {"width": 240, "height": 240}, "Bodies": [0, 2, 3]},
        {"ParentIdx": 0, "Bounds": {"x": 240, "width": 240, "height": 240}, "Bodies": [1, 3]},
        {"ParentIdx": 0, "Bounds": {"x": 240, "y": 240, "width": 240, "height": 240}},
        {"ParentIdx": 0, "Bounds": {"y": 240, "width": 240, "height": 240}}]}])");
    Asset("MapData23", R"("MapData")");
    Asset("MapQuadTree23", R"("MapQuadTree", "MapNum": 23)");
    Asset("MapActorBlock1",
          R"("MapActorBlock", "ActorBlocks": [{"TileId": 5, "ActorTileIds": [6, 7]}])");
    // The small world 7, a block whose tree can't be read, and one whose tree is damaged.
    Asset("SMapData7", R"("MapData", "SmallWorldSize": {"x": 60, "y": 40})");
    Asset("SMapQuadTree7", R"("MapQuadTree")");
    for (const char* name : {"MapActor", "MapLod", "MapVTConfig"}) {
      Asset(std::string("S") + name, "\"" + std::string(name) + "\"");
    }
    Asset("MapData2", R"("MapData")");
    Asset("MapQuadTree2", R"("MapQuadTre")");
    Asset("MapData3", R"("MapData")");
    Asset("MapQuadTree3", R"("MapQuadTree", "MapNum": 3, "MSTBodies": [{"GUIDHash": 5}],
    "MapSTreeNodeLod": [{"MapSTreeNodes": [{"Bounds": {"width": 4, "height": 4}},
      {"Bounds": {"width": 4, "height": 4}, "Bodies": [2, 77]}, {"ParentIdx": 9}, {"ParentIdx": 3},
      {}, {}, {}, {}]}])");
    engine.finishAll = true;
    StartResourceMode();
    Loom::Initialize();
    LuaManager::Instance()->InitLuaEnv();
  }

  // Writes an asset. The content is everything behind "class".
  void Asset(const std::string& name, const std::string& content) {
    Write("Works/Resources/Asset/" + name + ".asset", "{\"class\": " + content + "}");
  }
  void frames(int count = 5) {
    for (int i = 0; i < count; ++i) engine.step(0.1);
  }
  void Open() {
    map->Init([this] { ++opened; }, WorldEnum::BigWorld, -1);
    frames();
    // A failed ASSERT leaves only this helper, and the calling test goes on.
    ASSERT_EQ(opened, 1);
  }
  Ref<MapQuadTree> Tree(int id) {
    // The block object is returned at once, but its tree is there only after some frames and stays
    // null when it can't be read. The call also takes a hold on the block that ReleaseMapConfig
    // gives back.
    Ref<MapConfigData> block = map->LoadMapConfig(id, none);
    frames();
    // The argument picks the entry of MapSTreeNodeLod whose nodes are built; bodies can be asked
    // for only after that.
    if (block->QuadTree) block->QuadTree->Deserialize(0);
    return block->QuadTree;
  }

  Ref<MapConfigManager> map = MapConfigManager::Instance();
  int opened = 0;
};

TEST_F(MapDataTest, SizesThatTheRulesLeaveOutFollowFromTheOthers) {
  // These values agree with one another: 10 cells of 480 are 4800, which is 1200 tiles of 4 and 20
  // territories of 240. The fog adds one cell on either side, 4800 + 2 * 480 = 5760, so it begins
  // at -480 and has 5760 / 4 = 1440 tiles.
  LuaManager::Instance()->LoadString(R"(
    Config.GetTerritorySize, Config.GetTerritoryMapSize = 20, { x = 240, y = 240 }
    Config.GetWorldFogSize, Config.GetWorldFogLogicSize = { x = 5760, y = 5760 }, { x = 1440, y = 1440 }
    Config.GetClientMapBeginPos = { x = -480, y = -480 })");
  auto sizes = [this] {
    map->Init(none, WorldEnum::BigWorld, -1);
    return std::tuple(map->LogicSize, map->WorldSize, map->MapSize, map->MapCellCount,
                      map->TerritorySize, map->TerritoryMapSize, map->ClientFogWorldRealSize,
                      map->ClientFogMapLogicSize, map->ClientWorldBeginPos);
  };
  auto told = sizes();
  for (std::string name : {"GetLogicSize", "GetWorldLogicSize", "GetMapTileSize",
                           "GetClientMapCellCount", "GetTerritorySize", "GetTerritoryMapSize",
                           "GetWorldFogSize", "GetWorldFogLogicSize", "GetClientMapBeginPos"}) {
    // Lua evaluates the right side first, so the old value is kept before the entry becomes nil.
    // It is put back after the check, so exactly one size is absent in each round.
    LuaManager::Instance()->LoadString("kept, Config." + name + " = Config." + name + ", nil");
    EXPECT_EQ(sizes(), told) << name;
    LuaManager::Instance()->LoadString("Config." + name + " = kept");
  }
  // Without all three entries nothing hints at a border, so the fog is as large as the world: 10 *
  // 480 = 4800 and 4800 / 4 = 1200, beginning at zero.
  LuaManager::Instance()->LoadString(
      "Config.GetWorldFogSize, Config.GetWorldFogLogicSize, Config.GetClientMapBeginPos = nil");
  sizes();
  EXPECT_EQ(map->ClientFogWorldRealSize, engine::Vec2(4800, 4800));
  EXPECT_EQ(map->ClientFogMapLogicSize, engine::Vec2(1200, 1200));
  EXPECT_EQ(map->ClientWorldBeginPos, engine::Vec2());
}

TEST_F(MapDataTest, BandsMayLeaveOutTheirNumbersAndOneEnd) {
  // The last band is open at the top and ends one above this height, at 91.
  map->MaxCameraHeight = 90;
  for (const char* stored :
       {R"([{"Max": 10}, {"Max": 30}, {}])", R"([{}, {"Min": 10}, {"Min": 30}])",
        R"([{"Id": 0, "Max": 10}, {"Id": 1, "Min": 10, "Max": 30},
                                 {"Id": 2, "Min": 30, "Max": 91}])"}) {
    auto bands = engine::fromJson<MapLod>(std::string(R"({"LodDatas": )") + stored + "}");
    // An absent number comes from the position in the list, an absent Min from the Max before it,
    // and an absent Max from the Min after it. The three spellings therefore give the same bands.
    bands->InitRunTimeData();
    std::vector<std::tuple<int, float, float>> found;
    for (const LodData& band : bands->LodDatas) found.push_back({band.Id, band.Min, band.Max});
    EXPECT_THAT(found,
                ElementsAre(std::tuple(0, 0, 10), std::tuple(1, 10, 30), std::tuple(2, 30, 91)))
        << stored;
  }
}

TEST_F(MapDataTest, ThingsMayLeaveOutTheirIdentityAndSize) {
  Open();
  auto tree = engine::fromJson<MapQuadTree>(R"({"MapNum": 4, "MSTBodies": [{}, {}],
    "MapSTreeNodeLod": [{"MapSTreeNodes": [{"Bodies": [0, 1, 2, 3]}]}]})");
  tree->Deserialize(0);
  std::vector<int> found;  // the tree with two bodies of its base
  // Two bodies come from the base tree and two are the tree's own. The result lists a body once by
  // its identity, so those two must not be taken for one another merely because neither has a
  // stored one.
  EXPECT_EQ(tree->GetBodiesAndGuids({0, 0, 4, 4}, found, false).size(), 4u);
  EXPECT_EQ(tree->GetBodyByIndex(3)->AData.Scale, engine::Vec3::one);
}

// The tree's file stays loaded for a while, and who asks for it then gets the same tree.
TEST_F(MapDataTest, ATreeThatWasGivenBackShowsNoBodies) {
  Open();
  Ref<MapQuadTree> tree = Tree(1);
  const engine::Rect all{0, 0, 480, 480};
  ASSERT_FALSE(tree->GetBodies(all).empty());
  // The test still holds the tree, so the object lives on and has to answer with nothing instead
  // of its former bodies.
  tree->Destroy();
  EXPECT_TRUE(tree->GetBodies(all).empty());
}

TEST_F(MapDataTest, AWorldOpensOnceWhenAllItsAssetsAreThere) {
  engine.expectError("_mapLod is null");
  // Before the world is open there are no height bands; the question is reported and answered with
  // -1, as for an unknown id.
  EXPECT_EQ(map->GetResLodHeightPoint(4), -1);
  Open();
  EXPECT_EQ(map->ClientMapMaxId(), 99);
  // Ids start at 0, so the highest is one less than the product: 1200 * 1200 - 1, and 10 * 10 - 1
  // for the blocks above.
  EXPECT_EQ(map->MaxTileId(), 1'439'999);
  EXPECT_EQ(map->MapCellLogicSize(), (engine::Vec2{120, 120}));
  EXPECT_EQ(map->MaxLodIdAllLoad, 6);
  EXPECT_EQ(map->PriorityLvCount, 5);
  EXPECT_EQ(map->GetEmptyActorLoadPriority(7), 1);
  // 8 isn't in the priority table, so it gets the fallback 3 where 7 gets its entry 1.
  EXPECT_EQ(map->GetEmptyActorLoadPriority(8), 3);
  EXPECT_EQ(map->GetResLodHeightPoint(4), 30);
  EXPECT_EQ(map->GetResLodHeightPoint(5), -1);
  EXPECT_EQ(map->MapTerrainPrefabName(), "MapTerrain");
}

TEST_F(MapDataTest, ASmallWorldHasTheSizeOfItsOneBlock) {
  map->Init([this] { ++opened; }, WorldEnum::SmallWorld, 7);
  frames(10);
  EXPECT_EQ(opened, 1);
  // The size comes from the block's own data, not from the rules: 60 * 40 - 1 = 2399.
  EXPECT_EQ(map->MaxTileId(), 2399);
  EXPECT_EQ(map->ClientMapMaxId(), 0);
  EXPECT_EQ(map->MinCameraHeight, 9);
  EXPECT_EQ(map->MapTerrainPrefabName(), "S7MapTerrain");
}

TEST_F(MapDataTest, BlocksAreSharedUntilTheLastHolderGivesThemBack) {
  Open();
  std::vector<std::string> calls;
  // Each call takes one hold on block 1. The callback notes its name only if the data is ready by
  // then.
  auto take = [&](const char* who) {
    return map->LoadMapConfig(1, [&calls, who](const Ref<MapConfigData>& block) {
      calls.push_back(block->IsDataReady() ? who : "too early");
    });
  };
  for (int outside : {-1, 100}) EXPECT_EQ(map->LoadMapConfig(outside, none), none);
  Ref<MapConfigData> block = take("first");
  EXPECT_EQ(take("second"), block);
  EXPECT_THAT(calls, IsEmpty());
  frames();
  // The block is already loaded, so this callback runs within the call, with no frame in between.
  take("third");
  EXPECT_THAT(calls, ElementsAre("first", "second", "third"));
  EXPECT_EQ(block->RefCount(), 3);
  EXPECT_EQ(map->GetMapData(1)->BlockMeshName, "mesh");

  for (int i = 0; i < 3; ++i) map->ReleaseMapConfig(1);
  // One release more than there were holds must change nothing.
  map->ReleaseMapConfig(1);
  EXPECT_EQ(map->GetMapData(1), none);
  // The last release empties the block even though the test still points to it, so holding the
  // pointer alone doesn't keep the data.
  EXPECT_EQ(block->Data, none);
  take("anew");
  map->ReleaseMapConfig(1);  // the map is released while it loads
  frames();
  EXPECT_EQ(calls.size(), 3u);
}

TEST_F(MapDataTest, ABlockWithoutItsAssetsIsReportedToThoseWhoWait) {
  Open();
  int calls = 0;
  engine.expectError("MapQuadTree2");
  engine.expectError("unknown class MapQuadTre");
  // Those who wait are called once even if only a part could be read, so a callback has to check
  // the tree before using it.
  map->LoadMapConfig(2, [&](const Ref<MapConfigData>& block) {
    ++calls;
    EXPECT_TRUE(block->Data);
    EXPECT_EQ(block->QuadTree, none);
  });
  frames();
  EXPECT_EQ(calls, 1);
}

TEST_F(MapDataTest, AssetsForOneCallAreGivenBackAfterIt) {
  Open();
  std::vector<int> held;
  Weak<MapQuadTree> tree;
  // The table is only lent for the call, so the list is copied out of it.
  map->GetMapActorBlock(
      1, [&](const Ref<MapActorBlock>& table) { held = table->ActorBlocksDic.at(5); });
  // A weak reference doesn't keep the tree alive, which makes it possible to see below when it is
  // let go.
  map->GetMapQuadTree(1, [&](const Ref<MapQuadTree>& lent) { tree = lent; });
  bool missing = false;
  engine.expectError("MapActorBlock4");
  // An absent table still leads to a call, with null in its place.
  map->GetMapActorBlock(4, [&](const Ref<MapActorBlock>& table) { missing = !table; });
  frames();
  engine::waitForPool();
  frames();
  EXPECT_THAT(held, ElementsAre(6, 7));
  EXPECT_TRUE(missing);
  ASSERT_TRUE(tree);
  // 80 frames of 0.1 seconds are 8 seconds, long enough for the loaders to drop the tree; only
  // then can the unused asset be unloaded.
  frames(80);  // loaders let go after some seconds
  engine::unloadUnused();
  EXPECT_FALSE(tree);
}

TEST_F(MapDataTest, NothingArrivesOnceTheWorldIsLeft) {
  Open();
  bool called = false;
  map->LoadMapConfig(1, [&](const auto&) { called = true; });
  map->GetMapActorBlock(1, [&](const auto&) { called = true; });
  map->GetMapQuadTree(1, [&](const auto&) { called = true; });
  map->OnDestroy();
  map->Destroy();
  frames();
  EXPECT_FALSE(called);
  // The test still holds the old manager, so the new one can't happen to have the same address.
  EXPECT_NE(MapConfigManager::Instance(), map);
}

TEST_F(MapDataTest, TilesAreBlockedByTheMapAndByTheHighTower) {
  Open();
  EXPECT_TRUE(map->IsBlock(0));
  EXPECT_FALSE(map->IsBlock(1));
  EXPECT_TRUE(map->IsBlock(15));
  // Tiles outside the world count as blocked: -1, and 1200 * 1200 as the first one past the end.
  EXPECT_TRUE(map->IsBlock(-1));
  EXPECT_TRUE(map->IsBlock(1'440'000));
  // Tile 16 lies inside the world but beyond the two stored bytes. It is reported and counts as
  // free.
  engine.expectError("MapGlobal.IsBlock failed logicId:16");
  EXPECT_FALSE(map->IsBlock(16));

  auto global = New<MapGlobal>();
  map->WorldSize = {10, 10};
  // The buffer is made from the world size, which therefore has to be set before: 10 * 10 tiles /
  // 8 gives 12 bytes.
  global->ClearAllBlock();
  EXPECT_EQ(global->BuffLength(), 12);
  global->SetBlock(9, true);
  // Tile 9 is bit 1 of byte 1, so that byte becomes 2.
  EXPECT_EQ(global->BlockBytes()[1], 2);
  EXPECT_TRUE(global->IsBlock(9));
  global->SetBlock(9, false);
  EXPECT_FALSE(global->IsBlock(9));
  engine.expectError("logicId:96 < block.length:12");
  // 96 / 8 = 12 is the first index past the buffer, so the call is reported instead of writing
  // there.
  global->SetBlock(96, true);
}

TEST_F(MapDataTest, TheHighTowerBlocksItsGroundWhileTheRulesSaySo) {
  // 180,000 bytes cover the 1,440,000 tiles with zeros, so whatever is blocked below comes from
  // the tower alone. The file has to be replaced before the world opens.
  Write("Works/Resources/Asset/MapGlobal.bytes", std::string(180'000, '\0'));
  Open();
  // The area of 100, 200 with 40 by 40 is divided by the tile size 4, which gives columns 25 to 35
  // and rows 50 to 60. Both ends belong to it, so column 36 is the first free one.
  EXPECT_TRUE(map->IsBlock(50 * 1200 + 25));
  EXPECT_TRUE(map->IsBlock(60 * 1200 + 35));
  EXPECT_FALSE(map->IsBlock(50 * 1200 + 36));
  map->SetHighTowerAvailable(false);
  EXPECT_FALSE(map->IsHightTowerAvaiable());
  EXPECT_EQ(map->GetHighTowerArea(), Rect());
  EXPECT_FALSE(map->IsBlock(50 * 1200 + 25));
  LuaManager::Instance()->LoadString(
      "Config.GetHighTowerArea = {x = 0, y = 0, width = 4, height = 4}");
  // Making the tower available reads its area from the rules again, so the ground moves to the new
  // place and the old one becomes free.
  map->SetHighTowerAvailable(true);
  EXPECT_TRUE(map->IsBlock(0));
  EXPECT_FALSE(map->IsBlock(50 * 1200 + 25));
}

TEST_F(MapDataTest, TheRulesMayGiveTheHighTowersGroundFreeBeforeTheWorldOpens) {
  // The choice is made before there is any map data and has to survive the opening.
  map->SetHighTowerAvailable(false);
  Open();
  EXPECT_FALSE(map->IsHightTowerAvaiable());
  map->SetHighTowerAvailable(true);
  EXPECT_TRUE(map->IsHightTowerAvaiable());
}

TEST_F(MapDataTest, ABlockJoinsItsBodiesToThoseOfABaseTree) {
  Open();
  Ref<MapQuadTree> tree = Tree(1);
  std::vector<int> found;
  // A shared body's identity gets the number of the block in its upper bits, here 1 << 24, so the
  // same base body differs from block to block. The block's own bodies keep theirs.
  EXPECT_THAT(tree->GetBodiesAndGuids({0, 0, 480, 480}, found, false),
              UnorderedElementsAre(1 | 1 << 24, 2 | 1 << 24, 8, 9, 10));
  EXPECT_THAT(found, ElementsAre(0, 2, 3, 1, 3, 10000)) << "what covers two leaves stands in both";
  // Without the exact check, all bodies of a touched leaf are returned, even those that lie
  // outside the rectangle, and the empty body comes along.
  EXPECT_THAT(tree->GetBodiesAndGuids({250, 10, 10, 10}, found, false),
              UnorderedElementsAre(2 | 1 << 24, 9, 10));
  // With the exact check only 9 is left: its bounds, x 200 to 300 and y 5 to 10, overlap the
  // rectangle, while body 2 stands at (300, 20).
  EXPECT_THAT(tree->GetBodiesAndGuids({250, 6, 10, 10}, found, true), ElementsAre(9));

  Ref<MapSTreeBody> shared = tree->GetBodyByIndex(0);
  // Positions in a base tree count from the corner of the block. Block 1 begins at x = 480, so 10
  // becomes 490, and the tile is column 490 / 4 = 122 in row 20 / 4 = 5.
  EXPECT_EQ(shared->Position, (engine::Vec2{490, 20}));
  EXPECT_EQ(shared->TileId, 5 * 1200 + 122);
  EXPECT_EQ(tree->GetBodyByIndex(2)->GUIDHash, 8u);
  EXPECT_EQ(tree->GetBodyByIndex(4), none);
  EXPECT_EQ(tree->GetBodyByIndex(10000)->AData.UserData, "1001");
  EXPECT_EQ(tree->GetBodyByIndex(10001), none);

  // An ignored body stays in its leaf and is only left out of the answers. The mark is taken away
  // by tile, not through the body.
  shared->QuadTreeIgnore(true);
  EXPECT_THAT(tree->GetBodiesAndGuids({0, 0, 20, 20}, found, false),
              UnorderedElementsAre(8, 9, 10));
  tree->ClearQuadTreeIgnore(shared->TileId);
  EXPECT_FALSE(shared->QuadTreeIgnore());
  // Tree() took the only hold, so this release gives up the bodies as well, and whoever still has
  // one can tell by the flag.
  map->ReleaseMapConfig(1);
  EXPECT_TRUE(shared->isUnUse);
}

TEST_F(MapDataTest, ABlockMayBeACopyOfABaseTree) {
  Open();
  Ref<MapQuadTree> tree = Tree(23);
  EXPECT_EQ(tree->WaterActors[0].MapActorIdx, 11);
  EXPECT_THAT(tree->GetBodies({0, 0, 480, 480}), ElementsAre(0, 1));
  Ref<MapSTreeBody> body = tree->GetBodyByIndex(0);
  EXPECT_EQ(body->GUIDHash, 1u | 23u << 24);
  // Block 23 is column 3 in row 2: 3 * 480 + 10 = 1450 and 2 * 480 + 20 = 980. The tile is 245 *
  // 1200 + 362 = 294362.
  EXPECT_EQ(body->Position, (engine::Vec2{1450, 980}));
  EXPECT_EQ(body->TileId, 294'362);
  EXPECT_EQ(map->GetBaseMapQuadTree(11)->MSTBodies[0]->TileId, 0) << "each block has its own copy";
  // The tree has nodes for the first level only, so building the second one leaves it without a
  // root.
  tree->Deserialize(1);
  EXPECT_TRUE(tree->IsMapTreeRootNull());
}

TEST_F(MapDataTest, AWorldMayHaveAnyWidth) {
  // Here 6 cells of 320 are 1920, or 384 tiles of 5. The width differs from 10, so arithmetic with
  // a fixed row length would be noticed.
  LuaManager::Instance()->LoadString(R"(
    Config.GetClientMapCellCount, Config.GetMapTileSize = { x = 6, y = 6 }, { x = 320, y = 320 }
    Config.GetWorldLogicSize, Config.GetLogicSize = { x = 384, y = 384 }, 5)");
  Open();
  Ref<MapQuadTree> tree = Tree(1);
  // With six blocks to a row, the unchanged index entry of block 1 leads to base tree 6.
  EXPECT_EQ(tree->WaterActors[0].MapActorIdx, 6);
  EXPECT_EQ(tree->GetBodyByIndex(0)->Position, (engine::Vec2{330, 20}));
  EXPECT_EQ(tree->GetBodyByIndex(0)->TileId, 4 * 384 + 66);
  std::vector<int> layers;
  // The layer follows from whether row and column are odd: row % 2 * 2 + column % 2. Block 7 is
  // row 1, column 1 and gives 3; block 12 is row 2, column 0 and gives 0 again. Neighbours thus
  // never share a layer.
  for (int block : {0, 1, 6, 7, 8, 12}) layers.push_back(VTTable::LayerOf(block));
  EXPECT_THAT(layers, ElementsAre(0, 1, 2, 3, 2, 0));
}

TEST_F(MapDataTest, AWorldMayBeASingleBlock) {
  LuaManager::Instance()->LoadString("Config.GetClientMapCellCount = { x = 1, y = 1 }");
  // The check is in Open(): the callback has to come even when a row is one block wide.
  Open();
}

TEST_F(MapDataTest, ADamagedTreeShowsWhatItHas) {
  Open();
  // Node 2 names a parent beyond the eight nodes, node 3 names itself, and node 7 would be a fifth
  // child where there is room for four.
  engine.expectError("Deserialize failed:3 (MapQuadTree3, node 2)");
  engine.expectError("Deserialize failed:3 (MapQuadTree3, node 3)");
  engine.expectError("Deserialize failed:3 (MapQuadTree3, node 7)");
  // After the two bodies of the base tree, index 2 is the tree's only own body and 77 is nothing.
  // The bad index is dropped and body 5 is still found.
  engine.expectError("MapQuadTree3 names 1 bodies that it doesn't have");
  Ref<MapQuadTree> tree = Tree(3);
  std::vector<int> found;
  EXPECT_THAT(tree->GetBodiesAndGuids({0, 0, 4, 4}, found, false), ElementsAre(5));
}

TEST(MapSTreeTest, FullLeavesSplitByThePlaceOfTheirBodies) {
  std::vector<Ref<MapSTreeBody>> bodies;
  // The tree stores only indexes and looks up the bodies through this function. A body therefore
  // has to be in the vector before its index is added.
  auto bodyOf = [&](int index) { return bodies[static_cast<size_t>(index)]; };
  auto root = New<MapSTree>(Rect{0, 0, 16, 16}, 6, 6);
  auto add = [&](float x, float z, Rect bounds = {}) {
    bodies.push_back(New<MapSTreeBody>());
    bodies.back()->AData.Position = {x, 0, z};
    bodies.back()->AData.ActorBounds = bounds;
    bodies.back()->AData.IsUseBounds = bounds != Rect();
    root->AddBody(static_cast<int>(bodies.size()) - 1, bodyOf, false, false);
  };
  // Six bodies are just what a leaf may hold, so the root isn't split yet; the seventh splits it.
  for (float x : {8, 9, 10, 1, 2, 3}) add(x, 8);
  EXPECT_EQ(root->Bodies.size(), 6u);
  add(1, 9);
  EXPECT_THAT(root->Bodies, IsEmpty());
  // The split runs through (8, 8). Body 0 lies exactly on it and goes to the lower side in both
  // directions, while 1 and 2 have a larger x and body 6 a larger z.
  EXPECT_THAT(root->ChildA->Bodies, UnorderedElementsAre(0, 3, 4, 5)) << "those on the lines, too";
  EXPECT_THAT(root->ChildB->Bodies, UnorderedElementsAre(1, 2));
  EXPECT_THAT(root->ChildD->Bodies, ElementsAre(6));
  // These bounds reach from x = 7 to 9, across the line at 8, so the body is put into both
  // children and turns up in queries on either side.
  add(7, 7, {7, 7, 2, 1});
  EXPECT_THAT(root->GetBodies({7, 7, 0.5, 0.5}), testing::Contains(7));
  EXPECT_THAT(root->GetBodies({9, 0, 1, 1}), UnorderedElementsAre(1, 2, 7));
  EXPECT_THAT(root->GetBodies({16, 0, 1, 1}), IsEmpty()) << "edges that touch don't overlap";
}

TEST(MapSTreeTest, ACircleTouchesTheCornersThatItReaches) {
  MapSTree node(Rect{0, 0, 10, 10}, 6, 6);
  // The corner (10, 10) is about 2.83 away from (12, 12), so a radius of 2.9 reaches it and 2.8
  // doesn't. The bounds of the circle alone would overlap in both cases.
  EXPECT_TRUE(node.ContainsCircle({12, 12}, 2.9f));
  EXPECT_FALSE(node.ContainsCircle({12, 12}, 2.8f));
  // Here the nearest point is on the side, exactly 2 away, and a mere touch counts.
  EXPECT_TRUE(node.ContainsCircle({12, 5}, 2));
}

TEST(MapActorTest, BehavioursKeepTheirKindsAndOrderWhenStored) {
  auto info = New<MapActorInfo>();
  info->LCBehaviour = {New<LodChangeScale>(), New<LodChangeVisible>(), New<LodChangeScale>(),
                       New<LodChangeBehaviour>()};
  for (int i = 0; i < 4; ++i) info->LCBehaviour[static_cast<size_t>(i)]->LodId = i;
  std::string stored = engine::toJson(*info);
  // The list holds pairs of kind and place among those of that kind: 1,0 is the first scale, 3,0
  // the visibility, 1,1 the second scale and 0,0 the plain behaviour. The mixed order can be
  // rebuilt from it.
  EXPECT_THAT(stored, testing::HasSubstr(R"("_IndexList":[1,0,3,0,1,1,0,0])"));
  auto read = engine::fromJson<MapActorInfo>(stored);
  ASSERT_EQ(read->LCBehaviour.size(), 4u);
  for (size_t i = 0; i < 4; ++i) {
    EXPECT_EQ(read->LCBehaviour[i]->LodId, static_cast<int>(i));
    EXPECT_EQ(read->LCBehaviour[i]->LCBEnum(), info->LCBehaviour[i]->LCBEnum());
  }
}

TEST_F(MapDataTest, OfTwoKindsWithOneIdTheFirstCounts) {
  // Oak and Rock have no Id and get their places 0 and 1. Fir asks for 1 as well, which makes the
  // clash.
  auto kinds = engine::fromJson<MapActor>(R"({"MapActorInfos": [
    {"ATypeName": "Oak", "IsNeedPreload": true,
     "LodResChangeHPDatas": [{"Id": 5}, {"Id": 5, "LodLv": 1}, {"Id": 1, "LodLv": 2}]},
    {"ATypeName": "Rock", "PrefabName": "rock"}, {"ATypeName": "Fir", "Id": 1}],
    "MapEmptyActors": [{"Name": "Camp"}]})");
  // Before the lookup tables are built, an unknown name gives null without a report; afterwards
  // the same question is an error.
  EXPECT_EQ(kinds->GetMapActorInfo("Elm"), none);
  engine.expectError("RunTimeDic already contains:1");
  kinds->InitRunTimeData();
  EXPECT_EQ(kinds->GetMapActorInfoById(1)->ATypeName, "Rock");
  // Losing the lookup by id doesn't remove the kind: Fir is still found by its name.
  EXPECT_EQ(kinds->GetMapActorInfo("Fir")->Id, 1);
  EXPECT_EQ(kinds->PreloadActorCount, 1);
  EXPECT_TRUE(kinds->IsExist(0, true));
  EXPECT_EQ(kinds->GetMapActorPrefabName(1), "rock");
  EXPECT_EQ(kinds->GetMapActorPrefabName(3), "");
  using Lv = LodResChangeLODLV;
  // The levels come back sorted by id. Of the two entries for 5 the first one counts, which names
  // no level and so has the default.
  EXPECT_THAT(
      kinds->GetMapActorLodResLv(0),
      ElementsAre(std::pair(1, Lv::LODLV1), std::pair(2, Lv::LODLV2), std::pair(5, Lv::Defualt)));
  engine.expectError("MapActor.GetMapActorInfo failed:Elm");
  EXPECT_EQ(kinds->GetMapActorInfo("Elm"), none);
}

}  // namespace
}  // namespace client
