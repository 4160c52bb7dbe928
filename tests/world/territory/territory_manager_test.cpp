#include "client/assets/res_manager.h"
#include "engine/graphics/renderer.h"
#include "engine/scene/scene.h"
#include "tests/world/territory/territory_fixture.h"

namespace client {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Who holds which cell

TEST_F(TerritoryTest, LowerVersionsClaimTheirCellsFirst) {
  land->InitBlocks({block(2, 4, 2, 3, 20, true), block(1, 2, 2, 3, 10, true)}, {});
  settle();
  EXPECT_THAT(map(), ElementsAre("............", "............", ".AAABB......", ".AAABB......",
                                 ".AAABB......", "............"));
  // A later block takes what is free, whatever its version. This one doesn't get its centre.
  create(block(3, 5, 3, 4, 5, true));
  settle();
  EXPECT_THAT(map(), ElementsAre("....cccc....", "....cccc....", ".AAABBcc....", ".AAABBcc....",
                                 ".AAABB......", "............"));
  // Only a block's first version takes precedence. Here it costs another block its centre.
  create(block(3, 2, 1, 2, 1, true));
  settle();
  EXPECT_THAT(map(), ElementsAre("....cccc....", "....cccc....", ".aaaBBcc....", ".aCCBBcc....",
                                 ".aCCBB......", "............"));
}

TEST_F(TerritoryTest, LandIsActiveWhileItReachesAStarterBlock) {
  land->InitBlocks({block(1, 1, 1, 3, 10, true), block(1, 7, 1, 3, 11), block(2, 10, 1, 3, 12)},
                   {});
  settle();
  EXPECT_EQ(map()[4], "AAA...aaabbb");
  EXPECT_EQ(shown(), "0 solid 9, 3 broken solid 9, 3 broken solid 9");
  create(block(1, 4, 1, 3, 13));  // links both blocks
  settle();
  EXPECT_EQ(map()[4], "AAAAAAAAAbbb");
  EXPECT_EQ(shown(), "0 solid 27, 3 broken solid 9");
  land->DelBlock(1, 1);
  settle();
  EXPECT_EQ(map()[4], "...aaaaaabbb");
  EXPECT_EQ(shown(), "3 broken solid 18, 3 broken solid 9");
  EXPECT_THAT(inactive, ElementsAre(1, 0, 2));
  land->SetPlayerData(2, 0);  // the player joins another alliance
  settle();
  EXPECT_THAT(inactive, ElementsAre(1, 0, 2, 1));
}

TEST_F(TerritoryTest, ADeletionRemovesTheBlockWhoseCentreLiesThere) {
  // The second block's centre and the whole third one lie on land of the first.
  land->InitBlocks(
      {block(1, 2, 2, 5, 10, true), block(2, 4, 2, 5, 11), block(3, 1, 2, 1, 12, true)}, {});
  settle();
  EXPECT_EQ(map()[3], "AAAAAbb.....");
  land->DelBlock(4, 2);
  land->DelBlock(3, 3);  // a deleted cell that was no block's centre
  settle();
  EXPECT_EQ(map()[3], "AAAAA.......");
  create(block(2, 4, 2, 5, 13, true));
  land->DelBlock(2, 2);
  settle();
  EXPECT_EQ(map()[3], ".CBBBBB.....");
}

TEST_F(TerritoryTest, BlocksComeAndGoInAnyOrder) {
  land->InitBlocks({}, {});
  create(block(1, 2, 2, 3, 10, true));
  land->DelBlock(2, 2);  // the block goes before a worker has heard of it
  land->DelBlock(2, 2);
  settle();
  EXPECT_EQ(map()[3], "............");
  land->DelBlock(2, 2);
  create(block(2, 2, 2, 3, 11, true));  // the deleted block comes back with another owner
  create(block(2, 2, 2, 3, 11, true));
  settle();
  EXPECT_EQ(map()[3], ".BBB........");
  create(block(1, 2, 2, 5, 12, true));  // a new record takes the place of the old one
  settle();
  EXPECT_EQ(map()[3], "AAAAA.......");
  EXPECT_EQ(shown(), "0 solid 25");
  // The block is handed over while no worker runs, and deleted before one does.
  land->ClearData();
  create(block(1, 2, 2, 3, 10, true));
  land->Update();
  land->DelBlock(2, 2);
  land->InitBlocks({}, {});
  settle();
  EXPECT_EQ(map()[3], "............");
}

TEST_F(TerritoryTest, NewColoursHoldForLinesThatAreThere) {
  land->InitBlocks({block(1, 2, 2, 3, 10, true)}, {});
  look(0, 0, 90, 50);
  settle();
  EXPECT_EQ(shown(), "0 solid 9");
  land->InitData({{7, 0, 0, 1}, {1, 0, 0, 1}, {3, 0, 0, 1}, {4, 0, 0, 1}, {5, 0, 0, 1}});
  settle();
  EXPECT_EQ(shown(), "7 solid 9");
  EXPECT_EQ(Global<int>("spawned"), 1);
}

TEST_F(TerritoryTest, OddBlocksDoNoHarm) {
  // One block reaches over the edge of the land.
  land->InitBlocks({block(1, 0, 0, 3, 10, true), block(2, 11, 5, 4, 11, true),
                    block(1, 60000, 3, 3, 12), block(3, 5, 2, 0, 13), block(3, 13, 1, 5, 14)},
                   {block(3, 5, 3, 0, 0), block(3, 40000, 50000, 255, 0)});
  land->CreateBlock(3, -1, 65536, 3, 0, 15, true);
  land->CreateBlockByWorldPos(3, -5, 1e30f, 3, 0, 15, true);
  land->DelBlock(-1, -1);
  settle();
  EXPECT_THAT(map(), ElementsAre("..........BB", "..........BB", "...........c", "...........c",
                                 "AA.........c", "AA.........c"));
  EXPECT_EQ(land->GetBlockUnionUid(-5, 5), 0);
  EXPECT_EQ(land->GetBlockUnionUid(655365, 5), 0);
  Block strange = block(3, 100, 3, 255, 9);
  strange.colorIndex = 77;  // an unknown colour reads as that of inactive land
  strange.isStarter = true;
  create(strange);
  create(block(3, 5, 3, 1, 16, true));
  settle();
  EXPECT_EQ(map()[2], "cccccccccccc");
  land->ChangeUnionFlagColor(3, 78);
  settle();
  EXPECT_EQ(shown(), "0 solid 4, 1 solid 4, 3 broken solid 64");
}

TEST_F(TerritoryTest, WithoutAGroupIdLandStaysFree) {
  engine.expectError("TerritoryManager 新生成的组id 10 已经在列表里面！！！");
  std::vector<Block> builds;
  for (int i = 0; i < 65526; ++i) builds.push_back(block(2, 100 + i % 300, 100 + i / 300, 1, 0));
  land->InitBlocks({}, builds);
  settle();
  create(block(1, 2, 2, 1, 10, true));
  settle();
  EXPECT_EQ(map()[3], "............");
  land->DelBlock(100, 100);
  create(block(1, 4, 2, 1, 11, true));
  settle();
  EXPECT_EQ(map()[3], "....A.......");
}

// Look-ups

TEST_F(TerritoryTest, TellsWhoseActiveLandTouchesABlock) {
  land->InitBlocks(
      {block(1, 1, 1, 3, 10, true), block(2, 4, 1, 3, 11, true), block(3, 4, 4, 3, 12)},
      {block(2, 8, 1, 3, 0)});
  settle();
  auto around = [&](float x, float z) { return land->GetConnectUnion(x, z, 9); };
  // The land at this place belongs to 1, and 2 touches it; the third neighbour is inactive.
  EXPECT_THAT(around(15, 15), ElementsAre(1, 2));
  EXPECT_THAT(around(45, 45), ElementsAre(2));
  EXPECT_THAT(around(75, 15), IsEmpty());  // the land is under construction, and lies a cell away
  create(block(1, 6, 1, 1, 13));
  create(block(1, 6, 2, 1, 14, true));
  settle();
  EXPECT_THAT(around(75, 15), ElementsAre(1));
  EXPECT_THAT(around(105, 45), IsEmpty());
  EXPECT_THAT(around(-105, 45), IsEmpty());
}

TEST_F(TerritoryTest, NothingHappensBeforeThereIsAGrid) {
  engine.expectError("Territory scale is 0");
  Ref<TerritoryManager> early = New<TerritoryManager>();
  MapConfigManager::Instance()->TerritorySize = 0;
  early->OnMapLoad();
  early->CreateBlock(1, 2, 2, 3, 0, 5, true);
  early->DelBlockByWorldPos(5, 5);
  early->DelTempBlock(true);
  early->ClearData();
  EXPECT_EQ(early->GetBlockUnionUid(25, 25), 0);
  EXPECT_THAT(early->GetConnectUnion(25, 25, 1), IsEmpty());
  EXPECT_TRUE(early->IsWorldPosValid(false, {25, 0, 25}, 2, true));
  // Blocks that the rules hand over early wait for the map.
  early->InitBlocks({block(1, 2, 2, 3, 10)}, {});
  early->Update();
  MapConfigManager::Instance()->TerritorySize = 10;
  early->OnMapLoad();
  early->Update();
  engine::waitForPool();
  EXPECT_EQ(early->GetBlockUnionUid(25, 25), 1);
}

// Borders

TEST_F(TerritoryTest, BlocksUnderConstructionOutlineFreeLand) {
  land->InitBlocks({block(1, 1, 1, 3, 10, true)}, {block(2, 3, 1, 3, 0)});
  settle();
  EXPECT_EQ(shown(), "0 solid 9, 1 broken 6");
  create(block(2, 3, 1, 5, 0));  // the block comes again, larger
  settle();
  EXPECT_EQ(shown(), "0 solid 9, 1 broken 14");
  EXPECT_EQ(inactive.size(), 2u);
  create(block(2, 3, 1, 3, 11, true));  // the block's construction is done
  settle();
  EXPECT_EQ(shown(), "0 solid 9, 1 solid 6");
  create(block(3, 7, 4, 1, 0));
  settle();
  land->DelBlock(7, 4);
  settle();
  EXPECT_EQ(shown(), "0 solid 9, 1 solid 6");
}

TEST_F(TerritoryTest, ABlockThatIsFinishedAsItBeginsGoesAsAWhole) {
  land->InitBlocks({}, {});
  for (bool isTaken : {false, true}) {  // the news may have left for the worker
    create(block(1, 1, 1, 3, 0));
    if (isTaken) {
      Loom::maxThreads(0);
      land->Update();
    }
    create(block(1, 1, 1, 3, 11, true));
    settle();
    EXPECT_EQ(shown(), "0 solid 9");
    land->DelBlock(1, 1);
    settle();
    EXPECT_EQ(shown(), "");
    EXPECT_EQ(map()[4], "............");
    Loom::maxThreads(8);
  }
}

// Without workers, lines are built on the main thread, after the camera's look was worked out.
TEST_F(TerritoryTest, ABorderShowsAlsoWhenTheWorkersAreLate) {
  land->InitBlocks({}, {});
  settle();
  Loom::maxThreads(0);
  create(block(1, 1, 1, 3, 10, true));
  land->Update();
  look(-50, -50, 100, 100);
  Loom::maxThreads(8);
  land->Update();
  settle();
  EXPECT_EQ(shown(), "0 solid 9");
}

TEST_F(TerritoryTest, OnlyWhatTheCameraSeesHasALine) {
  land->InitBlocks({block(1, 1, 1, 3, 10, true), block(2, 10, 4, 3, 11, true)}, {});
  settle();
  EXPECT_EQ(shown(), "0 solid 9, 1 solid 9");
  look(-50, -50, 70, 70);
  settle();
  EXPECT_EQ(shown(), "0 solid 9");
  land->ChangeUnionFlagColor(2, 2);
  create(block(2, 7, 4, 3, 12));
  settle();
  EXPECT_EQ(shown(), "0 solid 9");
  look(80, 20, 500, 500);
  settle();
  EXPECT_EQ(shown(), "1 solid 18");  // the colour of the block that came last
  land->ChangeUnionFlagColor(2, 2);
  settle();
  EXPECT_EQ(shown(), "2 solid 18");
  look(500, 20, 500, 500);
  settle();
  EXPECT_EQ(shown(), "");
  EXPECT_EQ(Global<int>("spawned"), 3);
}

TEST_F(TerritoryTest, WhoStandsAtTheEdgeOfLandSeesItsBorder) {
  land->InitBlocks({block(1, 1, 1, 3, 10, true)}, {block(2, 6, 1, 3, 0)});
  settle();
  EXPECT_EQ(shown(), "0 solid 9, 1 broken 9");
  look(25, 0, 30, 58);  // the middle of both blocks lies outside the view
  settle();
  EXPECT_EQ(shown(), "0 solid 9, 1 broken 9");
}

// Their middle may belong to others, and what is free may have two parts.
TEST_F(TerritoryTest, BlocksUnderConstructionShowWhateverOfThemIsFree) {
  land->InitBlocks({block(1, 1, 1, 1, 10, true), block(1, 1, 2, 1, 11), block(1, 1, 3, 1, 12)},
                   {block(2, 1, 2, 3, 0), block(2, 1, 1, 1, 0)});
  settle();
  EXPECT_EQ(shown(), "0 solid 3, 1 broken 6");
}

TEST_F(TerritoryTest, NewColoursShowWithTheLandThatIsToldWithThem) {
  land->InitBlocks({block(1, 1, 1, 3, 10, true), block(2, 10, 4, 3, 11, true)}, {});
  settle();
  land->InitData({{6, 0, 0, 1}, {7, 0, 0, 1}, {8, 0, 0, 1}, {}, {}, {}});
  Block other = block(1, 1, 1, 3, 10, true);
  other.colorIndex = 2;
  create(other);
  land->Update();
  EXPECT_EQ(shown(), "0 solid 9, 1 solid 9");
  settle();
  EXPECT_EQ(shown(), "7 solid 9, 8 solid 9");
}

TEST_F(TerritoryTest, ALineOnItsWayGetsTheNewColour) {
  land->InitBlocks({block(1, 1, 1, 3, 10, true)}, {});
  land->Update();
  engine::waitForPool();
  land->ChangeUnionFlagColor(1, 2);
  settle();
  EXPECT_EQ(shown(), "2 solid 9");
}

TEST_F(TerritoryTest, APlaceWhereABlockIsBuiltTakesTheNewColourToo) {
  land->InitBlocks({}, {block(1, 1, 1, 3, 0)});
  settle();
  land->ChangeUnionFlagColor(1, 2);
  EXPECT_EQ(shown(), "2 broken 9");
}

TEST_F(TerritoryTest, NothingOfAWorldThatWasLeftArrives) {
  auto calculate = [&] {  // works the land out, but hands nothing over
    land->Update();
    engine::waitForPool();
  };
  land->InitBlocks({block(1, 1, 1, 3, 10), block(1, 5, 1, 3, 11)}, {});
  calculate();
  land->ClearData();
  settle();
  EXPECT_EQ(shown(), "");
  EXPECT_THAT(inactive, IsEmpty());
  EXPECT_EQ(map()[4], "............");

  land->SetPlayerData(1, 0);
  land->InitBlocks({block(1, 1, 1, 3, 10)}, {});
  settle();
  EXPECT_EQ(shown(), "3 broken solid 9");
  EXPECT_THAT(inactive, ElementsAre(1));

  create(block(1, 5, 1, 3, 11));
  calculate();
  land->OnMapUnload();
  settle();
  EXPECT_EQ(shown(), "");
  EXPECT_THAT(inactive, ElementsAre(1, 2));  // both blocks stay, but are inactive
  EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
  settle();
  EXPECT_EQ(shown(), "3 broken solid 9, 3 broken solid 9");
}

TEST_F(TerritoryTest, LinesThatLeaveTheViewGoAlsoWhenTheWorldIsLeftAtOnce) {
  land->InitBlocks({block(1, 1, 1, 3, 10, true)}, {});
  settle();
  ASSERT_EQ(shown(), "0 solid 9");
  look(80, 30, 20, 20);
  land->Update();
  engine::waitForPool();
  land->OnMapUnload();
  settle();
  EXPECT_EQ(shown(), "");
}

// Placing a castle

TEST_F(TerritoryTest, ACastleStandsWhereItsRuleAllows) {
  land->InitBlocks(
      {block(1, 1, 1, 3, 10, true), block(1, 10, 1, 1, 11), block(2, 4, 4, 3, 12, true)},
      {block(2, 8, 4, 3, 0)});
  land->UnionJoinLeague({2});
  settle();
  struct {
    Area rule;
    float x, z;
    bool isStarter, isValid;
  } cases[] = {
      {Area::InUnion, 15, 15, false, true},
      {Area::InUnion, 105, 15, false, false},  // the land is inactive
      {Area::InUnion, 45, 45, false, false},
      {Area::InUnion, 55, 5, false, false},
      {Area::OutAndLeague, 55, 5, false, true},
      {Area::OutAndLeague, 45, 45, false, true},
      {Area::OutAndLeague, 15, 15, false, false},  // land of its own league doesn't count
      {Area::OutAndLink, 35, 15, false, true},
      // The free land beside this place touches the alliance's.
      {Area::OutAndLink, 45, 15, false, true},
      {Area::OutAndLink, 55, 15, false, false},
      {Area::OutAndLink, 55, 15, true, true},
      {Area::OutAndLink, 31, 15, true, false},  // a corner on taken land
      // A corner lies on the land of a block under construction.
      {Area::OutAndLink, 75, 45, true, false},
      {Area::OutAndLink, 115, 15, false, false},  // there is only inactive land beside this place
      {Area(7), 15, 15, false, true},
  };
  for (const auto& one : cases) {
    land->AreaValidType = one.rule;
    bool isValid = land->IsWorldPosValid(one.isStarter, {one.x, 0, one.z}, 4, true);
    EXPECT_EQ(isValid, one.isValid) << int(one.rule) << " at " << one.x << ", " << one.z;
    EXPECT_EQ(land->IsPosValid(), one.isValid);
    EXPECT_FALSE(land->IsWorldPosValid(one.isStarter, {one.x, 0, one.z}, 4, false));
  }
  // The rules hear only of changed answers, and after a return as if they came for the first time.
  EXPECT_THAT(verdicts, ElementsAre(true, false, true, false, true, false, true, false, true));
  land->ClearData();
  land->IsWorldPosValid(false, {15, 0, 15}, 4, true);
  EXPECT_EQ(verdicts.size(), 10u);
}

TEST_F(TerritoryTest, HandlersMayAskTheManager) {
  land->InitBlocks({block(1, 1, 1, 3, 10, true)}, {});
  std::vector<int64_t> owners;
  onEvent = [&] {
    owners.push_back(land->GetBlockUnionUid(15, 15));
    land->DelTempBlock(false);
    if (owners.size() > 1) land->ClearData();
  };
  settle();
  EXPECT_TRUE(land->IsWorldPosValid(false, {15, 0, 15}, 2, true));
  EXPECT_THAT(owners, ElementsAre(1, 1));
  EXPECT_EQ(land->GetBlockUnionUid(15, 15), 0);
}

TEST_F(TerritoryTest, TheAnswerIsThatOfTheLastPlaceAlsoWhenTheRulesPutTheCastleBack) {
  land->InitBlocks({block(1, 1, 1, 3, 10, true)}, {});
  settle();
  EXPECT_TRUE(land->IsWorldPosValid(false, {15, 0, 15}, 2, true));
  onEvent = [&] {
    if (!land->IsPosValid()) land->IsWorldPosValid(false, {15, 0, 15}, 2, true);
  };
  EXPECT_TRUE(land->IsWorldPosValid(false, {95, 0, 15}, 2, true));
}

TEST_F(TerritoryTest, RulesThatStandInForTheClientMayAskTheManager) {
  land->AreaValidType = Area::OutAndLink;
  land->InitBlocks({block(1, 1, 1, 3, 10, true)}, {});
  settle();
  LuaManager::Instance()->LoadString(R"(
    asked = ""
    local function Ask() asked = asked .. Client.TerritoryManager.Instance:GetBlockUnionUid(15, 15) end
    Client.Replace(Client.TerritoryManager, "UptTempBlock", Ask)
    Client.Replace(Client.MapAreaLineManager, "DeleteAreaLine", Ask)
  )");
  land->IsWorldPosValid(false, {45, 0, 15}, 2, true);
  land->OnMapUnload();
  look(0, 0, 90, 50);
  settle();
  land->ClearData();
  EXPECT_EQ(Global("asked"), "110");
}

class TempBlockTest : public TerritoryTest {
 protected:
  TempBlockTest() {
    land->AreaValidType = Area::OutAndLink;
    land->InitBlocks({block(1, 1, 1, 3, 10, true), block(1, 7, 1, 3, 11)}, {});
    settle();
  }

  void frames() {
    for (int i = 0; i < 3; ++i) settle();
  }
  // Place, size and colour of the square; nothing while it is hidden.
  static std::string square() {
    Ref<engine::SceneObject> object = engine::findObject("UnionTempTerritory");
    if (!object) return "";
    engine::ShaderValues values;
    object->get<engine::MeshRenderer>()->getBlock(values);
    engine::Vec3 place = object->transform()->position();
    char text[100];
    snprintf(text, sizeof text, "%g, %g x %g, colour %g", place.x, place.z,
             object->transform()->localScale().x, values.get<engine::Color>("_Color").r);
    return text;
  }
};

TEST_F(TempBlockTest, ShowsTheBorderThatTheLandWouldGet) {
  land->CreateTempBlock(42, 18, false, 3, 30, true, 0);
  land->CreateTempBlock(44, 19, false, 3, 3, true, 0);
  frames();
  EXPECT_EQ(square(), "45, 15 x 3, colour 5");
  EXPECT_EQ(shown(), "0 solid 27 preview");  // the previewed border replaces the blocks' own
  EXPECT_TRUE(land->IsTempActive());
  land->tempBlockCanBuild(true);
  EXPECT_EQ(square(), "45, 15 x 3, colour 4");

  land->IsWorldPosValid(false, {49, 0, 11}, 2, true);  // still the same cell
  int before = Global<int>("spawned");
  settle();
  EXPECT_EQ(Global<int>("spawned"), before);
  land->IsWorldPosValid(false, {105, 0, 11}, 2, true);
  settle();
  EXPECT_EQ(square(), "105, 15 x 3, colour 4");
  EXPECT_EQ(shown(), "0 solid 9, 3 broken solid 18 preview");
  EXPECT_FALSE(land->IsTempActive());

  land->IsWorldPosValid(false, {49, 0, 11}, 2, true);
  settle();
  land->ChangeUnionFlagColor(1, 2);
  EXPECT_EQ(shown(), "2 solid 27 preview");

  land->DelTempBlock(true);
  land->IsWorldPosValid(false, {49, 0, 11}, 2, true);  // the castle waits there for the server
  settle();
  EXPECT_EQ(square(), "");
  EXPECT_EQ(shown(), "2 solid 9, 3 broken solid 9");
}

TEST_F(TempBlockTest, AnotherOneMayStandWhereTheLastOneDid) {
  land->CreateTempBlock(42, 18, false, 1, 1, true, 0);
  frames();
  EXPECT_EQ(shown(), "0 solid 9, 3 broken solid 9");
  land->CreateTempBlock(75, 35, false, 1, 1, false, 2);
  land->CreateTempBlock(42, 18, false, 3, 3, true, 0);
  settle();
  EXPECT_EQ(square(), "45, 15 x 3, colour 5");
  EXPECT_EQ(shown(), "0 solid 27 preview");
  land->CreateTempBlock(105, 11, true, 3, 3, true, 0);
  EXPECT_TRUE(land->IsTempActive());  // active, as a starter block is
}

TEST_F(TempBlockTest, ABlockThatIsBeingPlacedGoesWithTheWorld) {
  land->CreateTempBlock(42, 18, false, 3, 30, true, 0);
  land->OnMapUnload();
  EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
  settle();
  EXPECT_EQ(shown(), "0 solid 9, 3 broken solid 9");
}

TEST_F(TempBlockTest, ASquareThatWasDeletedWhileItLoadedStaysHidden) {
  land->CreateTempBlock(42, 18, false, 3, 3, false, 2);
  land->DelTempBlock(false);
  frames();
  EXPECT_EQ(square(), "");
  land->CreateTempBlock(75, 35, false, 3, 2, false, 2);
  frames();
  land->ChangeUnionFlagColor(3, 1);
  EXPECT_EQ(square(), "75, 35 x 2, colour 2");
  // A preview in another colour doesn't join the map's border.
  EXPECT_EQ(shown(), "0 solid 9, 3 broken solid 9");
  land->OnMapUnload();
  engine.step();
  EXPECT_EQ(square(), "");
  land->CreateTempBlock(75, 35, false, 3, 2, false, 2);
  frames();
  EXPECT_EQ(square(), "75, 35 x 2, colour 2");
}

}  // namespace
}  // namespace client
