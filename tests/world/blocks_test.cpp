/*
 * Runs the map's streaming against small worlds written by each test, and checks which blocks are
 * loaded, which scenery stands there and what the rules are told. A test lays out blocks first,
 * then turns the camera and lets frames pass, and only then compares, because much of the work is
 * spread over frames or worker threads. Expected errors are announced to the engine by a part of
 * their text. The managers are singletons: after End a test fetches the instance again before it
 * starts the next world. Later tests leave worlds half loaded, or call back into the map from its
 * own messages, to check that nothing is lost or told twice.
 */
#include "client/assets/asset_system.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/pages/map_vt_terrain_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/base/pool.h"
#include "tests/world/blocks_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;
using testing::UnorderedElementsAre;

// Streaming

TEST_F(BlocksTest, BlocksFollowTheCamera) {
  Block(99);
  struct {
    Vec2 center;
    // A width of 10 around x = 400 would end at 405. Half a block is 240, so the view spans 280 to
    // 520 and crosses into block 1, which begins at 480.
    float size;
    // Ten blocks make a row, so block 11 lies diagonally next to block 0. Around (480, 480) all
    // four centres are equally far away, and the tie goes to the higher number.
    std::vector<int> blocks;  // numbers of the blocks, the nearest first
  } views[] = {
      {{240, 240}, 100, {0}},
      {{400, 240}, 10, {0, 1}},  // a view is at least half a block wide
      {{480, 480}, 100, {11, 10, 1, 0}},
      {{4790, 4790}, 100, {99}},
  };
  for (const auto& view : views) {
    lookFor(view.center, view.size);
    auto loaded = maps->GetAllRenderMaps();
    EXPECT_EQ(loaded.size(), view.blocks.size());
    for (size_t i = 0; i < view.blocks.size(); ++i) {
      Ref<RBigWorldMap>* map = loaded.find(view.blocks[i]);
      ASSERT_TRUE(map) << view.blocks[i];
      // The priority is the rank divided by the number of blocks: with four blocks 0, 0.25, 0.5
      // and 0.75, so the nearest has the lowest value.
      EXPECT_FLOAT_EQ((*map)->LoadPriority, static_cast<float>(i) / view.blocks.size());
      EXPECT_EQ((*map)->Target()->position(), GameUtility::GetMapCenter(view.blocks[i]));
    }
    EXPECT_EQ(Count("MapTerrain"), view.blocks.size());
  }
  // A block that is loaded already is handed out again whatever the flag says; a second object
  // would put two grounds in one place.
  EXPECT_EQ(maps->LoadMap(1, false), maps->LoadMap(1, true));
  engine.expectError("MapManager.LoadMap failed mapId:-1");
  EXPECT_FALSE(maps->LoadMap(-1, false));
}

TEST_F(BlocksTest, ASmallWorldIsOneBlock) {
  Block(3);
  maps->SetSmallWorld(-1);
  look({3000, 3000});
  EXPECT_THAT(Loaded(), IsEmpty());
  // In the big world (3000, 3000) would belong to block 66. A small world loads its own block
  // wherever the camera looks, and none at all while its number is -1.
  maps->SetSmallWorld(3);
  look({3000, 3000});
  EXPECT_THAT(Loaded(), ElementsAre(3));
}

TEST_F(BlocksTest, TheSceneHearsOnceOfEachViewThatHasItsGround) {
  CountReady();
  run(5);
  EXPECT_EQ(Global<int>("Ready"), 0);
  lookFor({240, 240});
  EXPECT_EQ(Global<int>("Ready"), 1);
  // The view moves by 10 within the same block, so nothing new loads, yet the scene must still
  // hear of it.
  lookFor({250, 240});
  EXPECT_EQ(Global<int>("Ready"), 2);
}

TEST_F(BlocksTest, WhoWillMoveIsCalledOnceTheGroundIsThere) {
  lookFor({240, 240});
  // x = 960 is the border of blocks 1 and 2, so both load for the move, while block 0 stays
  // because the camera still sees it.
  maps->WillMoveTo({960, 240}, note("arrived"));
  EXPECT_THAT(Loaded(), UnorderedElementsAre(0, 1, 2));
  EXPECT_THAT(heard, Not(testing::Contains("arrived")));
  look({241, 240});  // the world is looked at again, as when a panel closes
  // The new view alone would need only block 0. The blocks of the pending move must survive it, or
  // the callback would wait for ground that has gone.
  EXPECT_THAT(Loaded(), UnorderedElementsAre(0, 1, 2));
  run(10);
  EXPECT_EQ(std::ranges::count(heard, "arrived"), 1);
  // The ground is there by now, so the callback runs inside the call, with no frame in between.
  maps->WillMoveTo({960, 240}, note("at once"));
  EXPECT_EQ(heard.back(), "at once");
  // No block lies there, so there is nothing to wait for and the callback isn't called.
  maps->WillMoveTo({-5000, -5000}, note("nowhere"));
  EXPECT_EQ(heard.back(), "at once");
}

TEST_F(BlocksTest, TheGroundIsNotPinnedByAMoveThatLoadsNothing) {
  Ref<MapVTTerrainManager> pages = MapVTTerrainManager::Instance();
  pages->SetVTTerrainValidate(true);
  // The move finds no block to load. If it kept the terrain pages in use all the same, switching
  // them off below would leave them active.
  maps->WillMoveTo({-5000, -5000}, none);
  pages->SetVTTerrainValidate(false);
  EXPECT_FALSE(pages->IsActive());
}

TEST_F(BlocksTest, BandsOfADiveCountOnceItIsOver) {
  // With the real source of bands ended, the messages posted below are the only ones that count.
  lods->End();
  LuaManager::Instance()->LoadString(R"(
    Bands = ""
    Client.Replace(Client.MapVTTerrainManager, "UpdateLodVTTables",
                   function(_, band) Bands = Bands .. band end)
  )");
  auto band = [](int id) {
    auto message = New<LodIdChange>();
    message->lodId = id;
    EventManager::Instance()->PostMessage(EEventType::LodChange, message);
  };
  auto dive = [](bool begins) {
    auto message = New<LodDiveMsg>();
    message->IsDive = begins;
    EventManager::Instance()->PostMessage(EEventType::CamDiveEvent, message);
  };
  band(1);
  dive(true);
  band(3);
  band(2);
  // Bands 3 and 2 came during the dive and are held back; only the 1 from before it has reached
  // the tables.
  EXPECT_EQ(Global("Bands"), "1");
  dive(false);
  // The first end of the dive applies the latest band, 2, and skips 3. A second end has nothing
  // left to apply, so the record reads "12" and not "122".
  dive(false);
  EXPECT_EQ(Global("Bands"), "12");
}

// What stands there

TEST_F(BlocksTest, WhatIsInViewStandsThere) {
  Block(0, {{"oak", 240, 240}, {"far oak", 100, 240}, {"deer", 250, 240, R"("MapActorIdx": 7)"}});
  // Positions are relative to the block: x = 20 in block 1 is 480 + 20 = 500 in the world.
  Block(1, {{"next oak", 20, 240}});
  lookFor({240, 240});
  EXPECT_THAT(Shown(), ElementsAre("oak", "deer"));
  lookFor({100, 240});
  EXPECT_THAT(Shown(), ElementsAre("far oak"));
  // This view reaches half its size further, towards a block that the first one doesn't touch.
  lookFor({420, 240});
  EXPECT_THAT(Shown(), ElementsAre("next oak"));
  look(elsewhere);
  EXPECT_THAT(Shown(), IsEmpty());
  lookFor({240, 240});
  EXPECT_THAT(Shown(), ElementsAre("oak", "deer"));
}

TEST_F(BlocksTest, EachBandHasItsTreeAndHighUpTheWholeBlockIsShown) {
  // The number after the @ is the band whose tree holds the thing; a name without it shows in
  // every band. The heights 15, 25 and 35 used below lie in bands 1, 2 and 3.
  Block(0, {{"always", 240, 240}, {"oak@0", 240, 240}, {"oak@1", 240, 240}, {"oak@3", 10, 10}});
  lookFor({240, 240});
  EXPECT_THAT(Shown(), ElementsAre("always", "oak@0"));
  climb(15);
  EXPECT_THAT(Shown(), ElementsAre("always", "oak@1"));
  climb(35);
  // The view hasn't moved from (240, 240), yet the oak at (10, 10) shows: in this band a block
  // comes whole, not only its part in view.
  EXPECT_THAT(Shown(), ElementsAre("always", "oak@3"));
  climb(25);
  EXPECT_THAT(Shown(), ElementsAre("always"));
}

TEST_F(BlocksTest, ACameraThatComesDownPreparesOnlyWhatItSeesThere) {
  Block(0, {{"oak@0", 240, 240}, {"far oak@0", 100, 100}});
  climb(25);
  // A view 400 wide spans 40 to 440 and so takes in both oaks. It is the view still in force when
  // the camera begins to come down.
  lookFor({240, 240}, 400);
  // The local is declared before it is assigned because a Lua function can't see a local that its
  // own declaration is still initialising. Replace returns the former method, which the counter
  // passes on to.
  LuaManager::Instance()->LoadString(R"(
    Prepared = 0
    local own
    own = Client.Replace(Client.MapTreeManager, "EnqueueSpawnMapActorList", function(...)
      Prepared = Prepared + 1
      return own(...)
    end)
  )");
  // The camera tells its band of heights before what it sees.
  EventManager::Instance()->AddListener(EEventType::LodChange,
                                        {world, [this](const Ref<IMessage>&) {
                                           look({240, 240});
                                         }});
  climb(5);
  EXPECT_THAT(Shown(), ElementsAre("oak@0"));
  // One call means that only the narrow view was queued. Had the new band been prepared for the
  // old wide view first, the far oak would have been queued as well.
  EXPECT_EQ(Global("Prepared"), "1");
}

TEST_F(BlocksTest, WhereTheCameraJumpsNothingShowsOfItsFormerHeight) {
  Block(0, {{"oak@0", 240, 240}, {"always", 240, 240}});
  lookFor({240, 240});
  ASSERT_THAT(Shown(), ElementsAre("oak@0", "always"));
  EventManager::Instance()->AddListener(EEventType::LodChange,
                                        {world, [this](const Ref<IMessage>&) {
                                           look({241, 240});
                                         }});
  // The camera goes straight to the height of band 1, and the listener changes the view in the
  // midst of the band change. An oak of band 0 that this view still asked for would be left
  // standing.
  camera->transform()->setPosition({500, 15, 450});
  run(1);
  EXPECT_THAT(Shown(), ElementsAre("always"));
}

TEST_F(BlocksTest, HighUpEachBandShowsItsOwnTreeWhateverCameBefore) {
  Block(0, {{"oak@2", 240, 240}, {"oak@3", 10, 10}});
  // With this value band 2 also counts as high up, so the climb leads from one band of whole
  // blocks to the next, and the trees must be exchanged though the blocks stay the same.
  MapConfigManager::Instance()->MaxLodIdAllLoad = 2;
  climb(25);
  lookFor({240, 240});
  EXPECT_THAT(Shown(), ElementsAre("oak@2"));
  climb(35);
  EXPECT_THAT(Shown(), ElementsAre("oak@3"));
}

TEST_F(BlocksTest, ABlockThatCameBeforeTheFirstBandGetsItsScenery) {
  Block(0, {{"oak", 240, 240}});
  // After End, Instance gives a manager that has no band until it is started. The block therefore
  // arrives at a time when no tree can be chosen for it.
  lods->End();
  lods = LodManager::Instance();
  engine.expectError("cur LodData is null");
  lookFor({240, 240});
  lods->Start();
  run(2);
  // Moving the view by 1 is enough: the block must still count as lacking its scenery, although
  // its ground came long ago.
  lookFor({241, 240});
  EXPECT_THAT(Shown(), ElementsAre("oak"));
}

TEST_F(BlocksTest, FogHidesWhatItCoversUntilItLifts) {
  Block(0, {{"hut", 240, 240, R"("MapActorIdx": 8)"}, {"oak", 240, 240}});
  LuaManager::Instance()->LoadString(R"(
    isFog = true
    Client.Replace(Client.BigworldFogManager, "CheckOccFogAtWorldPos", function() return isFog end)
  )");
  lookFor({240, 240});
  // Fog applies to the hut but not to the oak, so only some kinds of things ask whether their
  // place is covered.
  EXPECT_THAT(Shown(), ElementsAre("oak"));
  Ref<BigworldFogManager> fog = BigworldFogManager::Instance();
  LuaManager::Instance()->LoadString("isFog = false");
  // The area reaches to the hut, but its upper corner doesn't belong to it.
  fog->OnFogChange({200, 200, 40, 40}, true);
  EXPECT_THAT(Shown(), ElementsAre("oak"));
  // The lower corner of an area belongs to it and the upper one doesn't. The area from 200 to 240
  // misses the hut at 240, the one from 240 to 280 contains it.
  fog->OnFogChange({240, 240, 40, 40}, true);
  EXPECT_THAT(Shown(), ElementsAre("hut", "oak"));
  LuaManager::Instance()->LoadString("isFog = true");
  // The flag of the call doesn't decide what shows. Each place in the area is asked again, and
  // since the check now answers with fog, the hut goes although the flag says the fog has lifted.
  fog->OnFogChange({0, 0, 480, 480}, true);  // the rules say that the fog has lifted elsewhere
  EXPECT_THAT(Shown(), ElementsAre("oak"));
}

TEST_F(BlocksTest, WhatBlocksTheGroundCanBeHiddenAndMarked) {
  Block(0, {{"rock", 240, 240, R"("MapActorIdx": 6)"},
            {"rock 2", 280, 240, R"("MapActorIdx": 6)"},
            {"oak", 240, 240}});
  lookFor({240, 240});
  // The area spans 230 to 250 and contains only the first rock. The second, at 280, goes with it
  // because both lie in the same leaf of the tree.
  maps->SetMapRectVisble({}, {230, 230, 20, 20}, false);
  EXPECT_THAT(Shown(), ElementsAre("oak"));  // the leaf counts as a whole
  maps->SetMapBlockVisible(true);
  EXPECT_THAT(Shown(), ElementsAre("rock", "rock 2", "oak"));
  // The setting has to outlast the view: the rocks that come when the camera returns must be
  // hidden too, not just those that stand now.
  maps->SetMapBlockVisible(false);
  lookFor(elsewhere);
  lookFor({240, 240});
  EXPECT_THAT(Shown(), ElementsAre("oak"));

  MapConfigManager::Instance()->HighTowerBlockPath = "models/prefabs/tower";
  maps->SetBlockMeshVisible(true);
  run(5);
  EXPECT_EQ(Count("BlockMesh"), 1);
  maps->SetBlockMeshVisible(false);
  run(1);
  EXPECT_EQ(Count("BlockMesh"), 0);
  engine::Layers::setName(14, "");  // in content without this layer the rocks look as always
  maps->SetBlockMeshVisible(true);
  run(5);
  EXPECT_EQ(Count("BlockMesh"), 1);
}

TEST_F(BlocksTest, TheMarkOfTheHighTowerFollowsItsGround) {
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  map->HighTowerBlockPath = "models/prefabs/tower";
  // The area is read from the configuration when the tower is made available, so each call has to
  // take up the new area and move the mark.
  auto stand = [&](const std::string& area) {
    LuaManager::Instance()->LoadString("Config.GetHighTowerArea = " + area);
    map->SetHighTowerAvailable(true);
    run(5);
  };
  auto place = [] {
    Ref<engine::SceneObject> mark = engine::SceneObject::find("tower(Clone)");
    // The origin stands for "no mark". No area used here has its middle there, so the last check
    // can tell that the mark is gone.
    return mark ? mark->transform()->position() : Vec3();
  };
  maps->SetBlockMeshVisible(true);
  stand("{x = 100, y = 200, width = 40, height = 80}");
  // The mark stands in the middle of the area: 100 + 40 / 2 = 120 and 200 + 80 / 2 = 240.
  EXPECT_EQ(place(), Vec3(120, 0.01f, 240));
  stand("{x = 300, y = 200, width = 40, height = 80}");
  EXPECT_EQ(place(), Vec3(320, 0.01f, 240));
  map->SetHighTowerAvailable(false);
  run(1);
  EXPECT_EQ(place(), Vec3());
}

TEST_F(BlocksTest, BlockedGroundIsFoundInASquareOfTiles) {
  EXPECT_TRUE(maps->IsPosInBlock({4, 3}));
  EXPECT_FALSE(maps->IsPosInBlock({8, 3}));
  // The number is the reach to each side. From 10 a reach of 7 goes down to 3 and touches the
  // blocked tile; from 20 it stops at 13, beyond the tile.
  EXPECT_TRUE(maps->IsInBlock({10, 10}, 7));
  EXPECT_FALSE(maps->IsInBlock({20, 10}, 7));
  // Only the width counts. A view 20 wide reaches down from 10 to the blocked tile; the next one,
  // 2 wide, doesn't, although its rectangle is 20 high.
  EXPECT_TRUE(maps->IsOverLayBlock({0, 10, 20, 2}));  // a view as high as it is wide
  EXPECT_FALSE(maps->IsOverLayBlock({0, 10, 2, 20}));
  // Ground outside the world counts as blocked: 5 - 12 = -7 and 4795 + 12 = 4807 lie beyond 0 and
  // 4800, while a reach of 3 stays inside. At y = 20 neither reach gets to the blocked tile.
  for (float edge : {5, 4795}) {  // edges of the world
    EXPECT_FALSE(maps->IsInBlock({edge, 20}, 3)) << edge;
    EXPECT_TRUE(maps->IsInBlock({edge, 20}, 12)) << edge;
  }
}

// Held tiles

class HeldTilesTest : public BlocksTest {
 protected:
  HeldTilesTest() {
    Block(0, {{"oak", 240, 240}, {"other", 260, 240}});
    // A row names a held tile and the tiles whose scenery gives way to it. Here 72060 is the oak's
    // tile; the tile of "other" isn't listed, so that one must stay.
    Table(R"({"TileId": 72061, "ActorTileIds": [72060]})");
  }
  // Writes the whole table of block 0 anew, so a test that needs other rows must call it before
  // the map first reads the table.
  void Table(const std::string& rows) {
    Asset("MapActorBlock0", R"("MapActorBlock", "ActorBlocks": [)" + rows + "]");
  }
  // Frames and waits for the pool alternate because a frame may hand work to the pool, and its
  // result is taken up only in a later frame, which may start more work.
  void settle() {
    for (int i = 0; i < 5; ++i) {
      run(2);
      engine::waitForPool();
    }
  }
  // Tiles are 4 wide and 1200 make a row: 60 * 1200 + 61, with 240 / 4 = 60 and 244 / 4 = 61.
  static constexpr int held = 72061;  // the tile at (244, 240)
  static constexpr float castle = 3;  // the castle's radius, less than a tile
};

TEST_F(HeldTilesTest, SceneryGivesWayToACastleAndComesBack) {
  lookFor({240, 240});
  maps->SetActorBlockFlag(held, castle, true);
  settle();
  // The tile that counts as occupied is the one listed in the table, not only the one where the
  // castle stands.
  EXPECT_TRUE(maps->IsTileOccupied(72060));
  EXPECT_THAT(Shown(), ElementsAre("other"));
  // Scenery that is spawned after the tile was taken must respect it as well, so the block is left
  // and entered again.
  lookFor(elsewhere);
  lookFor({240, 240});
  EXPECT_THAT(Shown(), ElementsAre("other"));
  maps->SetActorBlockFlag(held, castle, false);
  settle();
  EXPECT_FALSE(maps->IsTileOccupied(72060));
  EXPECT_THAT(Shown(), ElementsAre("oak", "other"));
}

TEST_F(HeldTilesTest, SceneryComesBackWhereWholeBlocksAreShown) {
  lookFor({240, 240});
  climb(35);
  for (bool isHeld : {true, false}) {
    maps->SetActorBlockFlag(held, castle, isHeld);
    settle();
    EXPECT_EQ(Shown().size(), isHeld ? 1 : 2);
  }
}

TEST_F(HeldTilesTest, ATileThatIsFreedAtOnceKeepsItsScenery) {
  lookFor({240, 240});
  // Both calls fall between two ticks, so they must cancel out before any work begins.
  maps->SetActorBlockFlag(held, castle, true);
  maps->SetActorBlockFlag(held, castle, false);
  settle();
  EXPECT_THAT(Shown(), ElementsAre("oak", "other"));
  // Now the tile is freed while the block's table loads.
  maps->SetActorBlockFlag(held, castle, true);
  // The tick takes up the hold and starts loading the table, without any time passing. If the
  // release didn't reach that pending work, the table would arrive later and clear scenery for a
  // castle that has left.
  maps->Tick(0);
  maps->SetActorBlockFlag(held, castle, false);
  maps->Tick(0);
  settle();
  EXPECT_FALSE(maps->IsTileOccupied(72060));
  EXPECT_THAT(Shown(), ElementsAre("oak", "other"));
}

TEST_F(HeldTilesTest, SceneryGivesWayUntilTheLastOfItsNeighboursHasGone) {
  Table(
      R"({"TileId": 72061, "ActorTileIds": [72060]}, {"TileId": 72062, "ActorTileIds": [72060]})");
  lookFor({240, 240});
  for (int tile : {held, held + 1}) maps->SetActorBlockFlag(tile, castle, true);
  settle();
  maps->SetActorBlockFlag(held, castle, false);
  settle();
  // Both held tiles list 72060. One has been freed, but the other still claims it, so claims on a
  // scenery tile are counted and only the last release frees it.
  EXPECT_TRUE(maps->IsTileOccupied(72060));
  EXPECT_THAT(Shown(), ElementsAre("other"));
  maps->SetActorBlockFlag(held + 1, castle, true);  // a tile that is held already is held once more
  // Holds of one tile don't add up: a single release ends both, and 72060 is free.
  maps->SetActorBlockFlag(held + 1, castle, false);
  settle();
  EXPECT_FALSE(maps->IsTileOccupied(72060));
}

TEST_F(HeldTilesTest, AllSceneryComesBackWhoeverLeavesLast) {
  // 72119 is 60 * 1200 + 119, so x = 476, one tile before block 1 begins at 480. The tile 72121 in
  // its row lies at x = 484, inside block 1.
  constexpr int atTheEdge = 72119;  // a tile beside the next block
  Asset("MapActorBlock1",
        R"("MapActorBlock", "ActorBlocks": [{"TileId": 72119, "ActorTileIds": [72121]}])");
  // From 476 a radius of 8 reaches into block 1, so the table of that block is applied too.
  maps->SetActorBlockFlag(atTheEdge, 8, true);
  settle();
  EXPECT_TRUE(maps->IsTileOccupied(72121));
  // The release comes with a radius that doesn't reach block 1. It must still undo all that the
  // hold did, so it can't work out the affected blocks from its own radius.
  maps->SetActorBlockFlag(atTheEdge, castle, false);
  settle();
  EXPECT_FALSE(maps->IsTileOccupied(72121));
}

// Empty places

class EmptyPlacesTest : public BlocksTest {
 protected:
  // Puts the event straight into the queue, as if the map had found a place. No block has to
  // contain it.
  void spawn(const std::string& name) {
    maps->AppendEmptyEvent(LuaEventKey::EmptyActorSpwans, name, {});
  }
  void leave(const std::string& name) {
    maps->AppendEmptyEvent(LuaEventKey::EmptyActorDeletes, name, {});
  }
};

TEST_F(EmptyPlacesTest, TheRulesHearOfPlacesInView) {
  Block(0, {}, {{"7", 240, 240}, {"8", 400, 240}, {"no number", 240, 240}});
  lookFor({240, 240});
  // Place 8 is out of view, and a name that isn't a number can't be told as an id, so only 7 is
  // heard of.
  EXPECT_THAT(told, ElementsAre("+7"));
  ASSERT_TRUE(maps->FindEmptyActorData("7"));
  EXPECT_EQ(maps->FindEmptyActorData("7")->Position, Vec3(240, 0, 240));
  EXPECT_FALSE(maps->FindEmptyActorData("8"));
  lookFor({400, 240});
  lookFor(elsewhere);
  EXPECT_THAT(told, UnorderedElementsAre("+7", "+8", "-7", "-8"));
}

TEST_F(EmptyPlacesTest, PlacesInViewDontWaitForTreesOutOfView) {
  // Band 3 shows whole blocks, so all forty oaks are due though none is in view. If places queued
  // behind them, 7 wouldn't be told within the eight frames.
  Block(0, std::vector<Thing>(40, {"oak", 10, 10}), {{"7", 240, 240}});
  climb(35);
  look({240, 240});
  run(8);
  EXPECT_THAT(told, ElementsAre("+7"));
  lookFor(elsewhere);  // the trees that still wait go
}

TEST_F(EmptyPlacesTest, TheRulesHearOfPlacesThatGoWithTheWorld) {
  Block(0, {}, {{"7", 240, 240}, {"8", 400, 240}});
  lookFor({240, 240});
  maps->SetManualEmptyActor("9", {240, 240});
  told.clear();
  maps->End();
  // All that was told as present is taken back in one message, in either order. Place 8 was never
  // told, so it mustn't appear.
  EXPECT_THAT(told, ElementsAre(testing::AnyOf("-7-9", "-9-7")));
}

TEST_F(EmptyPlacesTest, TheRulesMayMoveAPlaceAsTheyHearThatItGoesWithTheWorld) {
  lookFor({240, 240});
  maps->SetManualEmptyActor("9", {240, 240});
  maps->DelManualEmptyActor("9");
  // The former handler is kept and called from the new one, so that the messages are still
  // recorded.
  auto note = LuaManager::Instance()->FunHandleSpecialEvent;
  LuaManager::Instance()->FunHandleSpecialEvent = [note](int id, const Args& values) {
    if (id == LuaEventKey::EmptyActorDeletes) {
      // This runs while End is telling of the deletion, so the map's list of added places changes
      // under it. The new place must outlive the world that ends and be told in the next.
      MapManager::Instance()->SetManualEmptyActor("9", {245, 240});
    }
    note(id, values);
  };
  maps->End();
  told.clear();
  MapManager::Instance()->Start();
  lookFor({240, 240});
  EXPECT_THAT(told, ElementsAre("+9"));
}

// Events are summed up by name until the next frame. Coming and going in either order gives
// nothing, and coming twice and going once leaves one arrival, as for 3.
TEST_F(EmptyPlacesTest, WhatComesAndGoesMeanwhileIsNeverTold) {
  spawn("1");
  leave("1");
  leave("2");
  spawn("2");
  spawn("x");
  run(1);
  EXPECT_THAT(told, IsEmpty());
  spawn("3");
  spawn("3");
  leave("3");
  leave("4");
  run(1);
  EXPECT_THAT(told, ElementsAre("+3", "-4"));
}

TEST_F(EmptyPlacesTest, UrgentPlacesAreToldFirst) {
  Block(0, {}, {{"1", 240, 240}, {"2", 240, 240}});
  // Lua counts from 1, so this gives place 1 the priority 2 and leaves place 2 without one. Urgent
  // messages carry a "!" in the record and go out before the common one.
  LuaManager::Instance()->LoadString("Priorities = { 2 }");
  lookFor({240, 240});
  lookFor(elsewhere);
  EXPECT_THAT(told, ElementsAre("!+1", "+2", "!-1", "-2"));
  told.clear();
  LuaManager::Instance()->LoadString(R"(
    for id = 100, 199 do Priorities[id] = id < 150 and 0 or 4 end
  )");
  for (int id = 100; id < 200; ++id) spawn(std::to_string(id));
  std::vector<size_t> counts;
  for (int i = 0; i < 5; ++i) {
    run(1);
    // One message carries several places, so its plus signs are counted, not the messages.
    counts.push_back(static_cast<size_t>(std::ranges::count(told.back(), '+')));
  }
  // Each frame has a limit, and it is lower for less urgent places. The fifty of priority 0 are
  // used up in the third frame, after 24 + 24 = 48. In all 70 of the 100 are told in these frames;
  // the others still wait.
  EXPECT_THAT(counts, ElementsAre(24, 24, 14, 4, 4));
}

TEST_F(EmptyPlacesTest, AreaOfAnyBlockIsSearchedWithoutATouchOnWhatIsShown) {
  Block(11, {{"oak@1", 100, 100}}, {{"7", 100, 100}, {"8", 300, 300}});
  Block(12, {}, {{"9", 5, 100}, {"10", 100, 100}});
  climb(15);
  lookFor({580, 580});
  std::vector<std::string> found;
  // The area spans x from 570 to 970 and y from 570 to 590. Place 7 stands at (580, 580) and 9 at
  // (965, 580); 8 at (780, 780) and 10 at (1060, 580) lie outside.
  maps->GetMapRectEmptyMapActor({570, 570, 400, 20}, [&](auto places) { found = places; });
  run(10);
  EXPECT_THAT(found, ElementsAre("7", "9"));
  lookFor({581, 580});
  EXPECT_THAT(Shown(), ElementsAre("oak@1"));
}

TEST_F(EmptyPlacesTest, PlacesThatTheRulesAdd) {
  lookFor({240, 240});
  maps->SetManualEmptyActor("7", {240, 240});
  // Adding the same place again changes nothing, so it is told once.
  maps->SetManualEmptyActor("7", {240, 240});
  maps->SetManualEmptyActor("8", {400, 240});
  EXPECT_THAT(told, ElementsAre("+7"));
  lookFor({400, 240});
  EXPECT_THAT(told, ElementsAre("+7", "+8", "-7"));
  lookFor(elsewhere);
  EXPECT_EQ(told.back(), "-8");
  maps->DelManualEmptyActor("7");
  // Deleting is told even for a place that is out of view and was taken back before, but a second
  // deletion finds nothing to delete.
  maps->DelManualEmptyActor("7");
  run(2);
  EXPECT_THAT(told, ElementsAre("+7", "+8", "-7", "-8", "-7"));

  told.clear();  // the rules move one of their places
  lookFor({240, 240});
  maps->SetManualEmptyActor("7", {240, 240});
  maps->DelManualEmptyActor("7");
  // The place comes back at another position. Unlike a plain coming and going within a frame this
  // mustn't cancel out, or the rules would keep the old position.
  maps->SetManualEmptyActor("7", {250, 240});
  run(2);
  EXPECT_THAT(told, ElementsAre("+7", "-7", "+7"));
}

TEST_F(EmptyPlacesTest, PlacesThatTheRulesAddFromHighUpOrWithoutAWorld) {
  climb(35);
  lookFor({240, 240});
  maps->SetManualEmptyActor("7", {400, 240});
  EXPECT_THAT(told, IsEmpty());
  lookFor({241, 240});  // now the whole block shows
  EXPECT_THAT(told, ElementsAre("+7"));

  Ref<MapConfigManager> map = MapConfigManager::Instance();
  // Without a size there is no world, yet places added now are kept until one starts. Place 9 is
  // deleted before that and is never told.
  map->MapSize = {};
  maps->SetManualEmptyActor("8", {240, 240});
  maps->SetManualEmptyActor("9", {240, 240});
  maps->DelManualEmptyActor("9");
  map->MapSize = {480, 480};
  maps->Start();
  lookFor({240, 240});
  EXPECT_THAT(told, ElementsAre("+7", "+8"));
}

TEST_F(EmptyPlacesTest, UnexploredIds) {
  maps->FillAllUnExploreActorIds({1, 2});
  // A new list replaces the former one, so 1 is no longer unexplored.
  maps->FillAllUnExploreActorIds({3, 4});
  maps->RemoveFindExploreActor(3);
  EXPECT_FALSE(maps->IsUnExploreActor(1));
  EXPECT_TRUE(maps->IsUnExploreActor(4));
  maps->RemoveFindExploreActor(4);
  EXPECT_FALSE(maps->IsExistExploreActor());
}

// Previews

TEST_F(BlocksTest, APreviewShowsWhatTheCameraWillFind) {
  Block(5, {{"oak@0", 240, 240}});
  lookFor({240, 240});
  // Block 5 begins at 2400, so this is its middle. The preview adds the block to the camera's own.
  maps->LoadPreviewMap({{2640, 240}, {100, 100}});
  run(20);
  EXPECT_THAT(Loaded(), ElementsAre(0, 5));
  EXPECT_THAT(Shown(), ElementsAre("oak@0"));
  // The ground of the preview isn't checked until the next view, which then needs only block 0.
  maps->CancelPreviewMap();
  lookFor({241, 240});
  EXPECT_THAT(Loaded(), ElementsAre(0));
  EXPECT_EQ(Count("oak"), 0);
}

TEST_F(BlocksTest, APreviewThatIsCalledOffTakesItsSceneryAway) {
  Block(0, {{"oak@0", 240, 240}, {"oak@3", 240, 240}, {"far oak@0", 20, 20}});
  climb(35);
  lookFor({240, 240});
  maps->LoadPreviewMap({{100, 100}, {300, 300}});
  run(20);
  // The preview is 300 wide around (100, 100), from -50 to 250, and covers both things of band 0.
  // They join the tree of band 3 that the camera shows from up here.
  EXPECT_THAT(Shown(), ElementsAre("oak@0", "oak@3", "far oak@0"));
  maps->CancelPreviewMap();
  run(20);
  EXPECT_THAT(Shown(), ElementsAre("oak@3"));
}

TEST_F(BlocksTest, APreviewThatIsOverBeforeItsGroundComesShowsNothing) {
  Block(5, {{"oak@0", 240, 240}});
  climb(15);
  maps->LoadPreviewMap({{2640, 240}, {100, 100}});
  maps->CancelPreviewMap();
  run(20);
  EXPECT_THAT(Shown(), IsEmpty());
}

// Faults

TEST_F(BlocksTest, WhatIsMissingStaysBareAndHoldsNobodyUp) {
  Block(0, {{"oak", 240, 240}, {"unknown", 240, 240, R"("MapActorIdx": 99)"}});
  // Block 1 loses its data and block 2 its tree, so each fails at another stage of loading.
  for (const char* file : {"MapData1", "MapQuadTree2"}) {
    std::filesystem::remove(folder + "/package/Works/Resources/Asset/" + file + ".asset");
  }
  lookFor({240, 240});
  for (const char* line : {"99", "MapData1", "mapId:1 ", "mapData == null", "MapQuadTree2",
                           "mapId:2 ", "2not find QuadTree"}) {
    engine.expectError(line);
  }
  maps->WillMoveTo({960, 240}, note("arrived"));
  run(20);
  // A block that failed must count as finished; otherwise whoever will move would wait for ever.
  EXPECT_EQ(heard.back(), "arrived");
  EXPECT_EQ(Count("MapTerrain"), 3);
  EXPECT_THAT(Shown(), ElementsAre("oak"));
}

TEST_F(BlocksTest, ACameraThatJumpsFindsItsGround) {
  lookFor({240, 240});
  look({2640, 240});
  Ref<engine::SceneObject> there = engine::SceneObject::find("MapTerrain(Clone)");
  ASSERT_TRUE(there);
  EXPECT_EQ(there->transform()->position(), Vec3(2640, 0, 240));
}

TEST_F(BlocksTest, WhatComesAfterItsGroundIsShownThoughTheCameraRests) {
  Block(0, {{"oak", 240, 240}});
  Ref<MapConfigData> block = MapConfigManager::Instance()->LoadMapConfig(0, none);
  run(5);
  // The tree is taken out of the loaded data, so the view finds ground without scenery, as if the
  // tree were late.
  Ref<MapQuadTree> tree = std::exchange(block->QuadTree, none);
  engine.expectError("mapId:0 ");
  engine.expectError("0not find QuadTree");
  lookFor({240, 240});
  EXPECT_THAT(Shown(), IsEmpty());
  block->QuadTree = tree;
  // Goes through a copy, because a callback may change the list while it is being walked.
  for (const auto& holder : std::vector(block->CallBack)) holder(block);
  run(5);
  EXPECT_THAT(Shown(), ElementsAre("oak"));
}

TEST_F(BlocksTest, BlocksWithoutAGroundDontHoldTheSceneUp) {
  std::filesystem::remove(folder + "/package/Works/Resources/models/prefabs/MapTerrain.asset");
  engine.expectError("MapTerrain");
  CountReady();
  maps->WillMoveTo({240, 240}, note("arrived"));
  run(10);
  EXPECT_EQ(heard.back(), "arrived");
  // The scene hears once even though no ground can be made: a failed ground ends the waiting just
  // as a finished one does.
  EXPECT_EQ(Global<int>("Ready"), 1);
}

// Checks all that a world could leave over.
class LeftoversTest : public BlocksTest {
 protected:
  // Renderers must be gone at once; the loaders are checked only after further steps, since assets
  // may be released later than the objects that used them.
  void ExpectNothingLeft() {
    EXPECT_THAT(engine::allComponents<engine::MeshRenderer>(), IsEmpty());
    for (int i = 0; i < 3; ++i) engine.step(4);
    for (const auto& loader : Vorn::Res::AssetSystem::GetAllLoaders()) {
      std::string path = loader->diskAssetInfo->LocalPath;
      EXPECT_THAT(path, Not(StartsWith("models/")));
      EXPECT_THAT(path, Not(testing::HasSubstr("MapData")));
    }
  }
};

TEST_F(LeftoversTest, AWorldThatIsLeftWhileItLoadsLeavesNothing) {
  for (int id : {0, 1, 2, 3}) Block(id, {{"oak", 240, 240}}, {{"7", 240, 240}});
  // Each round leaves the world one frame later, so End meets another stage of loading every time.
  for (int steps = 0; steps < 12; ++steps) {
    maps->Start();
    look({960, 240}, 800);
    maps->WillMoveTo({240, 240}, note("late"));
    maps->LoadPreviewMap({{1700, 240}, {100, 100}});
    maps->SetBlockMeshVisible(true);
    run(steps);
    maps->End();
    MapTreeManager::Instance()->End();
    maps = MapManager::Instance();
    MapTreeManager::Instance()->Start();
    run(3);
    // In longer rounds the callback may rightly come before End, so the list is emptied each time,
    // and the last check sees only calls that come after the final round.
    heard.clear();
  }
  run(10);
  EXPECT_THAT(heard, IsEmpty());
  ExpectNothingLeft();
}

TEST_F(LeftoversTest, TheManagersOfAWorldMayEndInAnyOrder) {
  for (int id : {0, 1}) {
    Block(id, {{"oak", 240, 240}, {"deer", 250, 240, R"("MapActorIdx": 7)"}}, {{"7", 240, 240}});
  }
  for (int steps : {1, 3, 20}) {
    look({480, 240}, 800);
    run(steps);
    // The trees go first while the map still runs and may ask for them. They end once more after
    // the map, with no Start in between.
    MapTreeManager::Instance()->End();
    run(2);
    maps->End();
    MapTreeManager::Instance()->End();
    maps = MapManager::Instance();
    MapTreeManager::Instance()->Start();
    maps->Start();
    run(3);
  }
  ExpectNothingLeft();
  lookFor({240, 240});
  EXPECT_THAT(Shown(), ElementsAre("oak", "deer"));
}

TEST_F(LeftoversTest, AFlungCameraLeavesNothingBehind) {
  for (int id = 0; id < 10; ++id) {
    Block(id, {{"oak", 240, 240}, {"deer", 250, 240, R"("MapActorIdx": 7)"}}, {{"7", 240, 240}});
  }
  for (int i = 0; i < 60; ++i) {
    // Steps of 7 modulo 10 visit blocks 0, 7, 4, 1, 8, 5, 2, 9, 6, 3 before any repeats, so
    // neighbouring views share no ground. With 0 to 3 frames each, many are left before they are
    // complete.
    look({static_cast<float>(i * 7 % 10) * side + 240, 240}, 200);
    run(i % 4);
  }
  lookFor({240, 240});
  EXPECT_THAT(Loaded(), ElementsAre(0));
  EXPECT_THAT(Shown(), ElementsAre("oak", "deer"));
  std::string all;
  for (const std::string& text : told) all += text;
  // Each place told as present must be taken back, apart from the one in block 0 that is in view
  // at the end.
  EXPECT_EQ(std::ranges::count(all, '+'), std::ranges::count(all, '-') + 1);
}

// Rules that answer

// Each message of the map may lead back into it: here to another view, or out of the world's part.
TEST_F(BlocksTest, RulesCallBackIntoTheMap) {
  std::vector<Thing> places;
  for (int i = 1; i <= 6; ++i) places.push_back({std::to_string(i), 200.f + 10 * i, 240});
  // Places 1 to 3 get priorities and 4 to 6 none, so the answers are called from both kinds of
  // message.
  LuaManager::Instance()->LoadString("Priorities = { 0, 1, 2 }");
  std::vector<Thing> things{{"oak", 240, 240}, {"deer", 250, 240, R"("MapActorIdx": 7)"}};
  for (int id : {0, 1}) Block(id, things, places);
  std::function<void()> answers[] = {
      [&] { maps->UnLoadMap(0); },
      [&] {
        look({720, 240});
      },
      [&] {
        look({240, 240}, 1000);
      },
      [&] {
        maps->LoadPreviewMap({{720, 240}, {100, 100}});
      },
      [&] {
        maps->WillMoveTo({720, 240}, none);
      },
      [&] { maps->SetActorBlockFlag(72060, 12, true); },
      [&] {
        maps->SetManualEmptyActor("9", {240, 240}), maps->DelManualEmptyActor("9");
      },
  };
  for (const auto& answer : answers) {
    int depth = 0;
    onTold = [&](const std::string&) {
      // An answer may itself lead to messages. Only the outermost is answered, or the map and the
      // rule would call each other without end.
      if (depth == 0) ++depth, answer(), --depth;
    };
    for (int i = 0; i < 3; ++i) {
      lookFor({240, 240});
      lookFor(elsewhere);
    }
    onTold = nullptr;
    lookFor({240, 240});
    EXPECT_THAT(Loaded(), ElementsAre(0));
    EXPECT_THAT(Shown(), ElementsAre("oak", "deer"));
    lookFor(elsewhere);
    EXPECT_THAT(Shown(), IsEmpty());
  }
}

// While the old view goes, the rules turn the camera. The latest view counts.
TEST_F(BlocksTest, ABlockThatTheRulesAskForMeanwhileStays) {
  LuaManager::Instance()->LoadString("Priorities = { 0 }");
  Block(0, {}, {{"1", 240, 240}});
  lookFor({480, 240}, 600);
  ASSERT_THAT(told, ElementsAre("!+1"));
  onTold = [&](const std::string&) {
    onTold = nullptr;
    look({720, 240});
  };
  // Leaving tells of place 1, and the rule turns the camera to block 1 while the old view is still
  // being cleared. The rest of that clearing mustn't drop the block that has just been asked for.
  look(elsewhere);
  EXPECT_THAT(Loaded(), testing::Contains(1));
}

TEST_F(BlocksTest, WhatComesBackWhileItGoesStays) {
  LuaManager::Instance()->LoadString("Priorities = { 0 }");
  Block(0, {{"oak", 240, 240}}, {{"1", 240, 240}, {"2", 240, 240}});
  lookFor({240, 240});
  told.clear();
  onTold = [&](const std::string&) {
    onTold = nullptr;
    maps->LoadPreviewMap({{240, 240}, {100, 100}});
  };
  lookFor({100, 100});
  // The urgent departure is told at once and the preview brings the place back. Place 2 was
  // waiting in the common message, where its going and coming cancel out, so it isn't mentioned.
  EXPECT_THAT(told, ElementsAre("!-1", "!+1"));
  EXPECT_THAT(Shown(), ElementsAre("oak"));
}

TEST_F(BlocksTest, AWorldThatIsLeftWhileItTellsOfAPlaceTellsTheNextOneNothing) {
  LuaManager::Instance()->LoadString("Priorities = { 0 }");
  Block(0, {}, {{"1", 240, 240}, {"2", 240, 240}});
  // The first view stays in the block and the second leaves it, so the world ends during two
  // different ways of removing places.
  for (Vec2 next : {Vec2{100, 100}, elsewhere}) {
    lookFor({240, 240});
    told.clear();
    onTold = [&](const std::string&) {
      onTold = nullptr;
      maps->End();
    };
    lookFor(next);
    // End comes from within the message about place 1. It still has to take back 2, and mustn't
    // take back 1 again.
    EXPECT_THAT(told, ElementsAre("!-1", "-2"));
    maps = MapManager::Instance();
    maps->Start();
    run(2);
    // The interrupted work resumes after End, so anything it still queued would surface in the
    // next world's first frames.
    EXPECT_THAT(told, ElementsAre("!-1", "-2"));
  }
}

TEST_F(BlocksTest, ARuleThatFailsCostsNothing) {
  Block(0, {{"oak", 240, 240}, {"oak 2", 250, 240}, {"oak 3", 260, 240}},
        {{"7", 240, 240}, {"8", 240, 240}});
  // Looking up the priority fails for place 7 and the question about the tile fails at 72062,
  // which is 60 * 1200 + 62 and belongs to "oak 2". For other tiles the function returns nothing,
  // which counts as free.
  LuaManager::Instance()->LoadString(R"(
    Unlucky = setmetatable({}, { __index = function(_, id) if id == 7 then error("not 7") end end })
    Priorities = Unlucky
    Client.Replace(Client.MapManager, "IsTileOccupied", function(_, tile)
      if tile == 72062 then error("not here") end
    end)
  )");
  engine.expectError("not 7");
  engine.expectError("not here");
  lookFor({240, 240});
  EXPECT_THAT(Shown(), ElementsAre("oak", "oak 2", "oak 3"));
  // A priority that can't be read counts as none: 7 shares the common message with 8 and doesn't
  // hold it up.
  EXPECT_THAT(told, ElementsAre("+7+8"));

  // The places arrive without a failure this time, so that the error is met only as they leave.
  LuaManager::Instance()->LoadString("Priorities = {}");
  lookFor(elsewhere);
  lookFor({240, 240});
  LuaManager::Instance()->LoadString("Priorities = Unlucky");
  told.clear();
  lookFor(elsewhere);
  EXPECT_THAT(told, ElementsAre("-7-8"));
}

TEST_F(BlocksTest, WhereTheRulesGiveNoActorNothingStands) {
  Block(0, {{"oak", 240, 240}, {"deer", 240, 240, R"("MapActorIdx": 7)"}});
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.MapTreeManager, 'SpwanTree', function() end)");
  lookFor({240, 240});
  // A spawn that yields nothing is accepted for trees and animals alike; the map must cope with an
  // entry that has no actor.
  EXPECT_THAT(Shown(), IsEmpty());
  // Replacing with nil brings the original method back. The view then has to leave and return, so
  // that the things are spawned anew.
  LuaManager::Instance()->LoadString("Client.Replace(Client.MapTreeManager, 'SpwanTree', nil)");
  lookFor(elsewhere);
  lookFor({240, 240});
  EXPECT_THAT(Shown(), ElementsAre("oak", "deer"));
}

}  // namespace
}  // namespace client
