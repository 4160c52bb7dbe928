/*
 * Checks the fog's data, its mask for the shaders, its queries and its changes, mostly against the
 * 16 x 16 world of the fixture. A usual test fills the world with fog, lifts or lays points, lets
 * frames pass, and compares the clear points with a text. Two layers have to be told apart: what
 * the server's data holds, read with CheckOccFogAtFogDataPos, and what the player sees, read with
 * isFog, which also takes in temporary changes and points that scouts or an alliance hold open.
 * The rules answer from Lua and may change the fog again from inside an event.
 */
#include "client/scene/lod/lod_manager.h"
#include "client/world/environment/big_world_environment_manager.h"
#include "client/world/fog/fog_anim_container.h"
#include "client/world/fog/fog_sel_container.h"
#include "client/world/fog/offline_fog_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "engine/graphics/byte_texture.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/shader_values.h"
#include "engine/pipeline/pipeline_asset.h"
#include "tests/world/fog_fixture.h"

namespace client {
namespace {

// The server's bytes

TEST_F(FogTest, TheServersBytesBecomeFog) {
  // One of the four blocks is clear, and one is mixed.
  fog->RunWithFogBytes({0xD9, 0x01, 0, 0, 0, 0, 0, 0, 0x80}, 0, {});
  // Two bits tell of a block, lowest first: 0xD9 is 01, 10, 01, 11 for fog, clear, fog and mixed.
  // The mixed block's eight bytes follow, one for a row; 0x01 leaves fog at (8, 8) and 0x80 at
  // (15, 15). That makes 64 + 62 = 126 clear points.
  EXPECT_FLOAT_EQ(fog->GetUnCoverFogProcess(), 126 / 256.0f);
  std::vector<bool> found;
  for (Vec2i p : {Vec2i{0, 0}, {8, 0}, {0, 8}, {8, 8}, {9, 8}, {15, 15}, {14, 15}}) {
    found.push_back(fog->CheckOccFogAtFogDataPos(p));
    EXPECT_EQ(isFog(p.x, p.y), found.back());
  }
  EXPECT_EQ(found, (std::vector<bool>{true, false, true, true, false, true, false}));
}

TEST_F(FogTest, CutAndOverlongBytesCostOnlyThemselves) {
  struct Case {
    Bytes bytes;
    int clear;  // number of clear points
    bool isTold;
  };
  // A mixed block takes eight bytes, a bit for a point. When the bytes of just one block come, the
  // other three read as clear, 3 x 64 = 192, and nothing is reported. Three stray bytes make no
  // whole block, so the 256 points are clear and an error is told. Bytes beyond the fourth block
  // are left out, also with an error.
  Bytes word(8, 0xFF), twoWords(16, 0xFF);
  auto mixed = [](Bytes words) {
    words.insert(words.begin(), 0xFF);  // marks all four blocks as mixed
    return words;
  };
  for (const Case& one : {Case{{}, 256, false}, Case{{0x55}, 0, false}, Case{{0xFF}, 256, false},
                          Case{mixed(word), 192, false}, Case{mixed({1, 2, 3}), 256, true},
                          Case{mixed(Bytes(100, 0xFF)), 0, true}}) {
    if (one.isTold) engine.expectError("BigWorldFogManager.RunWithFogBytes byteArray.length: ");
    fog->RunWithFogBytes(one.bytes, 0, {});
    frame();
    EXPECT_FLOAT_EQ(fog->GetUnCoverFogProcess(), static_cast<float>(one.clear) / 256)
        << one.bytes.size() << " bytes";
  }
}

TEST_F(FogTest, TheExploredPartIsCountedAfreshWhenBytesComeAgain) {
  fog->RunWithAllFog();
  EXPECT_EQ(fog->GetUnCoverFogProcess(), 0);
  fog->RunWithAllFog();
  EXPECT_EQ(fog->GetUnCoverFogProcess(), 0);
  frame();
  fog->SetFogs(square(0, 0, 4), false, true);
  EXPECT_FLOAT_EQ(fog->GetUnCoverFogProcess(), 16 / 256.0f);
  fog->TestServerData();
  EXPECT_FLOAT_EQ(fog->GetUnCoverFogProcess(), 16 / 256.0f);
}

TEST_F(FogTest, AWrongNumberOfWordsHidesTheFog) {
  StartFogged();
  engine.expectError("BigworldFogManager.UpdateFogData data lenght is errro");
  // The 16 x 16 points fill four words of 64 bits, so three words are refused: the fog's objects
  // go, while the points keep their state until TestServerData shows them again.
  fog->UpdateFogData({1, 2, 3});
  EXPECT_FALSE(engine::findObject("FogRoot"));
  EXPECT_TRUE(isFog(0, 0));
  fog->TestServerData();
  EXPECT_TRUE(engine::findObject("FogRoot"));
}

TEST_F(FogTest, TheDataKeepsPointsOutsideItsGridOut) {
  StartFogged();
  auto data = New<WorldFogData>();
  EXPECT_FALSE(data->GetPoint(0, 0));
  data->loadSyncData({0x55}, {});
  for (Vec2i p : {Vec2i{-1, 0}, {0, -1}, {16, 0}, {0, 16}}) {
    EXPECT_FALSE(data->GetPoint(p.x, p.y));
    EXPECT_FALSE(data->SetPoint(p.x, p.y, true));
  }
  EXPECT_FALSE(data->SetPoint(3, 3, true));
  // Here x runs from -5 up to but not including 2, and y from 14 to 99. Cut to the grid this
  // leaves x 0 to 1 and y 14 to 15, four points. They are the two lowest bits in the last two rows
  // of the third block, hence 0xFCFC at the top of its word.
  data->FillRect(-5, 2, 14, 99, false);
  EXPECT_EQ(data->GetClientUnCoverFogCount(), 4);
  EXPECT_THAT(data->Fogbitmap(),
              testing::ElementsAre(~0ull, ~0ull, ~0ull >> 16 | 0xFCFCull << 48, ~0ull));
}

// The mask

TEST_F(FogTest, ChangesCountInTheFrameOfAFill) {
  fog->RunWithAllFog();
  fog->SetFogs({{3, 3}}, false, true);
  EXPECT_FALSE(isFog(3, 3));
  EXPECT_NE(heard(), "");
  frame();
  EXPECT_EQ(clear(), "3,3");
}

TEST_F(FogTest, ShadersSeeAllChangesOfAWhileAtOnce) {
  StartFogged();
  frames(2);
  auto shown = [&](int x, int y) { return fog->GetColors(x + 2, y + 2, 1)[0].r == 255; };
  EXPECT_TRUE(shown(1, 1));
  int told = 0;
  // The mask is brought up to date when more than 0.5 seconds, FogUpdateTexLength, have gone by.
  // The first change waits 0.25 + 0.25, which is not yet more; 0.125 later both points show
  // together and the callback runs once. Quarters and eighths add up exactly in floats, so the
  // border is met without rounding.
  fog->SetFogs({{1, 1}}, false, true);
  frame(0.25f);
  fog->SetFogs({{2, 2}}, false, true);
  fog->SetColorBufferDirty([&] { ++told; }, false, false);
  frame(0.25f);
  EXPECT_TRUE(shown(1, 1));
  frame(0.125f);
  EXPECT_FALSE(shown(1, 1));
  EXPECT_FALSE(shown(2, 2));
  EXPECT_EQ(told, 1);
  frames(10);
  EXPECT_EQ(told, 1);
}

// The kept picture of the ground shows the fog of its moment.
TEST_F(FogTest, TheGroundIsDrawnAnewUnderOtherFog) {
  using LandBake = Vorn::Rendering::KBigWorldLandBakeRenderFeature;
  const std::map<std::string, std::function<void()>> changes{
      {"told anew", [&] { fog->TestServerData(); }},
      {"cleared", [&] { fog->ClearFogData(); }},
      {"switched off", [&] { fog->DisableFog(); }}};
  StartFogged();
  frames(10);
  LandBake::Enable(true);
  for (const auto& [name, change] : changes) {
    // A flag left over from the last change would hide a missing one, so it is reset and seen to
    // stay off before the next change.
    LandBake::m_Params()->beginBake = false;
    frames(10);
    EXPECT_FALSE(LandBake::m_Params()->beginBake);
    change();
    frames(10);
    EXPECT_TRUE(LandBake::m_Params()->beginBake) << name;
  }
}

TEST_F(FogTest, ItStartsAndStopsAsOftenAsTheWorldOpens) {
  auto asset = New<engine::PipelineAsset>();
  engine::PipelineAsset::setGraphics(asset);  // which nobody but the fog looks for here
  for (int i = 0; i < 2; ++i) {
    StartFogged();
    fog->Run();
    EXPECT_TRUE(asset->depthTexture);
    EXPECT_TRUE(engine::shaderGlobals().keyword("_MASK_ON"));
    EXPECT_TRUE(engine::shaderGlobals().get<Ref<engine::Texture>>("_FogMaskTex"));
    fog->Stop();
    fog->Stop();
    EXPECT_FALSE(asset->depthTexture);
    EXPECT_FALSE(engine::shaderGlobals().keyword("_MASK_ON"));
    EXPECT_FALSE(engine::findObject("FogRoot"));
    EXPECT_FALSE(isFog(0, 0));
    EXPECT_FALSE(isFog(-1, 5));
  }
  fog->Destroy();
  StartFogged();
  EXPECT_TRUE(isFog(0, 0));
}

TEST_F(FogTest, FromHighUpTheMaskTakesThePlaceOfTheFog) {
  StartFogged();
  auto isMasked = [] {
    bool on = engine::shaderGlobals().keyword("_MASK_ON");
    EXPECT_EQ(on, static_cast<bool>(engine::findObject("FogMaskRoot")));
    return on;
  };
  auto masked = [&](int band) {
    Run("Client.Replace(Client.LodManager, 'GetCurLod', function() return { Id = " +
        std::to_string(band) + " } end)");
    frame();
    return isMasked();
  };
  // The mask shows above MaskVisibleLod, so 6 is still fog and 7 is mask. Band -1, met after 7,
  // leaves the mask on.
  EXPECT_FALSE(masked(6));
  EXPECT_TRUE(masked(7));
  EXPECT_TRUE(masked(-1));
  EXPECT_FALSE(masked(0));

  fog->DisableFog();
  EXPECT_FALSE(masked(7));
  EXPECT_FALSE(masked(0));
  // The last band was 0, so RecoveryFog alone brings no mask; it comes with the next frame at band
  // 7.
  fog->RecoveryFog();
  EXPECT_FALSE(isMasked());
  EXPECT_TRUE(masked(7));
  fog->Stop();
  Run("Client.Replace(Client.LodManager, 'GetCurLod', function() return { Id = 6 } end)");
  StartFogged();
  EXPECT_FALSE(isMasked()) << "it starts near the ground";
}

// Who listened before the world opened hears of its fog, too.
TEST_F(FogTest, FogThatIsToldWithoutAWorldBeginsWithTheNextOne) {
  StartFogged();
  int changes = 0;
  fog->OnFogChange.add([&](Rect, bool) { ++changes; });
  fog->Destroy();
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  // An empty WorldSize stands for no world here: the fill and the lifted point have to be kept
  // until Init finds a size.
  map->WorldSize = {};
  fog->RunWithAllFog();
  fog->SetFogs({{3, 4}}, false, true);
  frames(3);
  EXPECT_FALSE(isFog(3, 3));
  EXPECT_EQ(changes, 0);
  map->WorldSize = {48, 48};
  fog->Init();
  frames(3);
  EXPECT_TRUE(isFog(3, 3));
  EXPECT_FALSE(isFog(3, 4)) << "it was lifted meanwhile";
  EXPECT_GT(changes, 0);
}
TEST_F(FogTest, TheFirstFogMayBeToldAfterAWorldWithoutAny) {
  fog->Init();
  fog->Destroy();
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  map->WorldSize = {};
  fog->RunWithAllFog();
  map->WorldSize = {48, 48};
  fog->Init();
  frames(3);
  EXPECT_TRUE(isFog(3, 3));
}

TEST_F(FogTest, WhatTheRulesDoToFogWithoutAWorldComesWithIt) {
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  struct Case {
    const char* name;
    std::function<void()> change;
  };
  for (const Case& one : {
           Case{"dug",
                [&] {
                  // (90, 54) lies in point (7, 4), and 48 / 2 / 12 = 2 points each way make a
                  // square of 5 x 5.
                  fog->DigFogRect({90, 54}, "", 48, true);
                }},
           Case{"dug slowly",
                [&] {
                  fog->DigFogRect({90, 54}, "", 48, false);
                }},
           Case{"a square",
                [&] {
                  fog->DigFogByRect({36, 36, 24, 24});
                }},
           Case{"a ring",
                [&] {
                  fog->DigHollowFogRect({90, 54}, 48, 0, false, true, false);
                }},
           Case{"reached",
                [&] {
                  fog->UnCoverNotReachableFog({7, 4}, 3, 0);
                }},
           Case{"cleared", [&] { fog->ClearFogData(); }},
           Case{"stopped", [&] { fog->Stop(); }},
       }) {
    // Each change runs first in an open world for reference, then between a fill without a size
    // and Init. Both runs must leave the same clear points, and the ten frames give a slow dig
    // time to finish in either.
    StartFogged();
    one.change();
    frames(10);
    std::string seen = clear();
    EXPECT_NE(seen, "") << one.name;
    fog->Destroy();
    map->WorldSize = {};
    fog->RunWithAllFog();
    one.change();
    map->WorldSize = {48, 48};
    fog->Init();
    frames(10);
    EXPECT_EQ(clear(), seen) << one.name;
    fog->Destroy();
  }
}

// Queries

TEST_F(FogTest, PlacesConvertToFogPoints) {
  StartFogged();
  fog->SetFogs({{0, 0}, {1, 2}}, false, true);
  struct Case {
    Vec2 place;
    Vec2i point;
    bool fog;
  };
  // The place is divided by 12 and cut toward zero, so -11.9 still belongs to point 0 and -12 is
  // point -1. Asked by place, the outside of the world is fog; asked by point, as with (-1, 5)
  // below, it is not.
  for (const Case& one : {Case{{0, 0}, {0, 0}, false}, Case{{-11.9f, 3}, {0, 0}, false},
                          Case{{-12, 3}, {-1, 0}, true}, Case{{23.9f, 24}, {1, 2}, false},
                          Case{{24, 24}, {2, 2}, true}, Case{{192, 5}, {16, 0}, true}}) {
    EXPECT_EQ(fog->ConverWorldPosToServerFogPos(one.place), one.point);
    EXPECT_EQ(fog->CheckOccFogAtWorldPos(one.place), one.fog) << one.place.x;
    EXPECT_EQ(fog->CheckOccOquareFogAtWorldPos(one.place), one.fog) << one.place.x;
  }
  EXPECT_FALSE(fog->CheckOccFogAtFogDataPos({-1, 5}));
  EXPECT_TRUE(fog->CheckFogBlockExit({90, 54}, 3));  // whether fog is left around the point (7, 4)
  fog->SetFogs(square(6, 3, 3), false, true);
  EXPECT_FALSE(fog->CheckFogBlockExit({90, 54}, 3));
  EXPECT_FALSE(fog->CheckFogBlockExit({90, 54}, 0));
  EXPECT_EQ(fog->ConvertFogLogicToWorldAllLogicIndex({1, 0}).back(), (Vec2i{5, 2}));
}

TEST_F(FogTest, APointIsAsLargeAsTheRulesSay) {
  Run("GlobalConfig.FogBaseLogicScale = 5");
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  map->WorldSize = {80, 80};  // this smaller world has 16 x 16 points, too
  map->ClientFogMapLogicSize = {100, 100};
  StartFogged();
  fog->SetFogs({{1, 2}}, false, true);
  EXPECT_EQ(clear(), "1,2");
  EXPECT_FALSE(fog->CheckOccFogAtWorldPos({39, 59}));
  // A point has 5 x 4 = 20 units now, so (90, 90) is point (4, 4), and 40 / 2 / 20 = 1 point each
  // way gives nine. The alliance's square round (9, 9) adds nine more, so 1 + 9 + 9 = 19 are
  // clear.
  fog->DigFogRect({90, 90}, "", 40, true);
  EXPECT_EQ(clear(), "1,2 3,3 4,3 5,3 3,4 4,4 5,4 3,5 4,5 5,5");
  fog->CommitPosArenaFogChange(40, {{190, 190}}, false);
  EXPECT_EQ(fog->GetUnCoverFogProcess() * 256, 19);
  EXPECT_EQ(fog->ConvertFogLogicToWorldLogicCenterIndex({1, 0}), (Vec2i{7, 2}));
}

TEST_F(FogTest, TheRulesNeedNotTellItsSizes) {
  Run("GlobalConfig = {}");
  StartFogged();
  EXPECT_EQ(clear(), "");
  EXPECT_TRUE(isFog(15, 15));
}

TEST_F(FogTest, PointsLargerThanTheWorldShowNoFogAndNoCrash) {
  // At 1000 tiles a point, a world of 48 tiles has no whole point. Divisions and lookups have to
  // cope with an empty grid: places give the zero point, questions answer no, and changes tell the
  // rules nothing.
  Run("GlobalConfig = { FogBaseLogicScale = 1000 } "
      "QualityConfig.GetFogMaskParams = function() return { 1 } end");
  fog->RunWithAllFog();
  frame();
  EXPECT_EQ(fog->ConverWorldPosToServerFogPos({50, 50}), Vec2i{});
  EXPECT_EQ(fog->ConvertWorldLogicToFogLogicIndex({5, 5}), Vec2i{});
  EXPECT_FALSE(fog->CheckOccFogAtWorldPos({50, 50}));
  EXPECT_FALSE(fog->CheckFogReachable({1, 1}, {50, 50}, 0));
  EXPECT_EQ(fog->FindNearFogPos({1, 1}, {}), Vec2i{});
  fog->DigFogRect({50, 50}, "", 30, true);
  fog->DigFogByRect({0, 0, 50, 50});
  fog->CreateScoutTask(1, {{50, 50}}, 1, 20, 0, 0, true);
  frames(5);
  EXPECT_EQ(heard(), "");
}

TEST_F(FogTest, AClearWayLeadsToTheEdgeOfABlock) {
  StartFogged();
  Vec2 home{6, 6};
  // With a block side of 4, the home's point (0, 0) is in the block 0 to 3 and the target in 12 to
  // 15. The way may go over corners and is complete when it touches the goal's block, so the
  // points up to (11, 11) have to be clear first.
  Vec2i target{13, 13};
  auto reachable = [&] { return fog->CheckFogReachable(target, home, 4); };
  EXPECT_FALSE(reachable());
  // The goal lies in the same block as the home.
  EXPECT_TRUE(fog->CheckFogReachable({3, 3}, home, 4));
  for (int i = 0; i <= 11; ++i) {
    EXPECT_FALSE(reachable()) << i;
    fog->SetFogs({{i, i}}, false, true);  // clears the points from corner to corner
  }
  EXPECT_TRUE(reachable());
  fog->SetFogs({{6, 6}}, true, false);  // this fog is only to be seen
  EXPECT_FALSE(reachable());
}

TEST_F(FogTest, TheNearestFogIsInTheFirstRingOfBlocksThatHasSome) {
  StartFogged();
  fog->SetFogs(square(0, 0, 8), false, true);
  // Blocks have 8 x 8 points here, and the starting block is clear, so the ring round it is
  // searched. Shutting out the block to the right moves the answer to (7, 8); shutting out the
  // whole world gives the zero point.
  EXPECT_EQ(fog->FindNearFogPos({7, 3}, {}), (Vec2i{8, 3}));
  EXPECT_EQ(fog->FindNearFogPos({7, 3}, {{8, 0, 8, 8}}), (Vec2i{7, 8}));
  EXPECT_EQ(fog->FindNearFogPos({7, 3}, {{0, 0, 16, 16}}), Vec2i{});
  // Fog in the starting block wins over nearer fog outside it: (0, 0) is taken though (8, 3) is
  // right beside the start.
  fog->SetFogs({{0, 0}}, true, true);
  EXPECT_EQ(fog->FindNearFogPos({7, 3}, {}), Vec2i{});  // the nearest fog lies at 0, 0
  // An alliance holds the rest of the row open.
  fog->CommitPosArenaFogChange(24 * 3, {{150, 42}}, false);
  // 72 / 2 / 12 = 3 points each way round (12, 3) are open, so this block's fog is left in column
  // 8 and row 7. (8, 3) and (12, 7) are both 4 away, and the first is expected.
  EXPECT_EQ(fog->FindNearFogPos({12, 3}, {}), (Vec2i{8, 3}));
  Run("Client.Replace(Client.MapManager, 'IsPosInBlock', function(_, p) return p.x > 90 end)");
  // Places beyond x = 90 now count as blocked, which takes away columns 8 and up, so the search
  // has to go on to the neighbouring blocks.
  EXPECT_EQ(fog->FindNearFogPos({12, 3}, {}), (Vec2i{7, 8}));
}

TEST_F(FogTest, TheNearestFogIsNotAtTheOtherEndOfTheWorld) {
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  map->WorldSize = {96, 96};  // four blocks in a row
  map->ClientFogMapLogicSize = {96, 96};
  StartFogged();
  fog->SetFogs(square(0, 0, 32), false, true);
  // In a flat list with four blocks in a row, the last block of row 0 is followed by the first of
  // row 1, which holds (0, 12). A search that ran over the edge would take that for a neighbour.
  // (12, 3) is 19 points away, the other more than 30.
  fog->SetFogs({{0, 12}, {12, 3}}, true, true);
  EXPECT_EQ(fog->FindNearFogPos({31, 3}, {}), (Vec2i{12, 3}));
}

TEST_F(FogTest, ATapOnFogTellsTheRules) {
  Ref<engine::Camera> camera = engine::createObject("camera")->add<engine::Camera>();
  camera->transform()->setPosition({50, 100, 50});
  camera->transform()->setRotation(engine::fromEuler(90, 0, 0));
  Rect screen = camera->pixelRect();
  EXPECT_FALSE(fog->CheckRayOccFog(camera, screen.center(), true));
  StartFogged();
  EXPECT_TRUE(fog->CheckRayOccFog(camera, screen.center(), false));
  EXPECT_EQ(heard(), "");
  // Whoever hears that the fog has changed may lift it at once.
  Run(R"(onEvent = function(id, values)
    if id == 9043 then Client.BigworldFogManager.Instance:SetFogs({ values[2] }, false, true) end
  end)");
  // The last argument asks for the rules to be told. Their handler lifts the point during the
  // call, yet the tap still returns true for the fog it met; the second tap finds none.
  EXPECT_TRUE(fog->CheckRayOccFog(camera, screen.center(), true));
  EXPECT_EQ(heard(), "tap 4,5;48,60 12x12 true;");
  EXPECT_FALSE(fog->CheckRayOccFog(camera, screen.center(), true));
}

TEST_F(FogTest, FogThatLiesOnTheGroundHearsTapsToo) {
  Ref<engine::Camera> camera = engine::createObject("camera")->add<engine::Camera>();
  camera->transform()->setPosition({50, 100, 50});
  camera->transform()->setRotation(engine::fromEuler(90, 0, 0));
  Run("GlobalConfig.FogHeight = nil "
      "local camera = Client.engine.SceneObject.find('camera'):component('Camera') "
      "Client.Replace(Client.CameraManager, 'GetBigWorldCamera', function() return camera end)");
  StartFogged();
  EXPECT_TRUE(fog->CheckRayOccFog(camera, camera->pixelRect().center(), false));
}

// Changes

TEST_F(FogTest, ChangesAreToldWithTheirArea) {
  StartFogged();
  std::vector<Rect> areas;
  fog->OnFogChange.add([&](Rect area, bool) { areas.push_back(area); });
  // The area runs from the lower corner of (2, 1) to the upper corner of (4, 3), from 24,12 to
  // 60,48, so it measures 36 x 36 units.
  fog->SetFogs({{2, 1}, {4, 3}}, false, true);
  EXPECT_EQ(heard(), "24,12 36x36 true;");
  fog->SetFogs({{2, 1}}, false, true);  // this point is clear already, so there is no news
  // The rectangle follows the points that were asked for, even when they are clear already; points
  // outside the world leave it empty.
  EXPECT_EQ(fog->LastUnCoverFogRect, (Rect{24, 12, 12, 12}));
  fog->SetFogs({{-1, 5}, {16, 5}}, false, true);  // points outside the world stay in the fog
  // Render positions are two ahead of the server's, so 1 and 18 are the columns just outside the
  // world's 0 to 15.
  EXPECT_FALSE(fog->SetRenderMaskColor(1, 7, true) || fog->SetRenderMaskColor(18, 7, true));
  EXPECT_EQ(fog->LastUnCoverFogRect, Rect());
  fog->SetFogs({}, false, true);
  EXPECT_EQ(fog->LastUnCoverFogRect, Rect());
  fog->SetFogs({{2, 1}}, true, false);
  EXPECT_EQ(heard(), "24,12 12x12 false;");
  EXPECT_FALSE(fog->CheckOccFogAtFogDataPos({2, 1}));  // the server knows nothing of this change
  EXPECT_EQ(areas.size(), 2);
}

TEST_F(FogTest, TheRulesHearLastOfTheLatestChange) {
  StartFogged();
  // The listener covers the point again while the first change is still being told. The rules have
  // to hear the two in the order they happened, or their last word would be clear for a point in
  // fog.
  fog->OnFogChange.add([&](Rect, bool isClear) {
    if (isClear) fog->SetFogs({{2, 1}}, true, false);
  });
  engine::guarded("a turn", [&] { fog->SetFogs({{2, 1}}, false, false); });
  EXPECT_EQ(heard(), "24,12 12x12 true;24,12 12x12 false;");
}

// Objects in the fog hear of a change also when no points are told.
TEST_F(FogTest, EachChangeIsToldOnceWhateverMakesIt) {
  StartFogged();
  frames(2);
  int told = 0;
  fog->OnFogChange.add([&](Rect, bool) { ++told; });
  struct Case {
    const char* what;
    std::function<void()> change;
  };
  for (const Case& one :
       std::initializer_list<Case>{{"points are lifted",
                                    [&] {
                                      fog->SetFogs({{1, 1}}, false, true);
                                    }},
                                   {"all is cleared", [&] { fog->ClearFogData(); }},
                                   {"a point is covered out of view",
                                    [&] {
                                      fog->CoverFog({5, 5});
                                    }},
                                   {"the server's fog shows again", [&] { fog->TestServerData(); }},
                                   {"the fog ends", [&] { fog->Stop(); }}}) {
    one.change();
    frames(3);
    EXPECT_EQ(std::exchange(told, 0), 1) << one.what;
  }
}

TEST_F(FogTest, WhoeverHearsOfAChangeMayMakeAnother) {
  StartFogged();
  Run(R"(onEvent = function(id, values)
    local fog, x = Client.BigworldFogManager.Instance, values[1].x / 12
    if x < 5 then fog:SetFogs({ { x = x + 1, y = 0 } }, false, true) else fog:Stop() end
  end)");
  // The handler lifts the next point for x = 0 to 4 and stops the fog at x = 5, which makes six
  // events, the later ones raised while an earlier one is handled. What goes on after the inner
  // Stop must not bring the fog back.
  fog->SetFogs({{0, 0}}, false, true);
  EXPECT_EQ(heard(),
            "0,0 12x12 true;12,0 12x12 true;24,0 12x12 true;36,0 12x12 true;"
            "48,0 12x12 true;60,0 12x12 true;");
  frames(10);
  EXPECT_FALSE(isFog(9, 9));
}

TEST_F(FogTest, ItGoesOnWhenRulesFail) {
  Run(R"(
    QualityConfig.GetFogMaskParams = function() error("no answer") end
    Client.BigworldFogManager.Instance.OnFogChange:Add(function() error("no ears") end)
  )");
  engine.expectError("no answer");
  engine.expectError("no ears");
  // Without mask parameters the fill still has to complete, and the failing listener must not keep
  // the dig from reaching its 25 points.
  fog->RunWithAllFog();
  fog->RunWithAllFog();
  frame();
  fog->DigFogRect({102, 102}, "", 48, false);
  frames(8);
  EXPECT_FLOAT_EQ(fog->GetUnCoverFogProcess(), 25 / 256.0f);
}

TEST_F(FogTest, DigsSquares) {
  StartFogged();
  // The width of 36 gives three points and is used for both directions. The height of 5 has no
  // part in it, as rows 2 to 4 are cleared.
  fog->DigFogByRect({12, 24, 36, 5});
  EXPECT_EQ(clear(), "1,2 2,2 3,2 1,3 2,3 3,3 1,4 2,4 3,4");
  StartFogged();
  // Half of 23 units is less than a point, so just the middle is dug; half of 24 reaches one point
  // further each way.
  fog->DigFogRect({102, 102}, "", 23, true);
  EXPECT_EQ(clear(), "8,8");
  fog->DigHollowFogRect({102, 102}, 24, 0, false, true, true);
  EXPECT_EQ(clear().size(), std::string("7,7 8,7 9,7 7,8 8,8 9,8 7,9 8,9 9,9").size());
  EXPECT_TRUE(fog->CheckOccFogAtFogDataPos({7, 7}));  // this point is only clear for a while
  // The block lies on a grid of its own side and is not centred: 13 falls in 10 to 14, so column
  // 15 keeps its fog. The second call returns false, as nothing is left to lift.
  EXPECT_TRUE(fog->UnCoverNotReachableFog({13, 7}, 5, 0));
  EXPECT_FALSE(fog->UnCoverNotReachableFog({13, 7}, 5, 0));
  EXPECT_FALSE(fog->CheckOccFogAtFogDataPos({14, 9}));
  EXPECT_TRUE(fog->CheckOccFogAtFogDataPos({15, 9}));
}

TEST_F(FogTest, SquaresEndWithTheWorld) {
  StartFogged();
  EXPECT_TRUE(fog->CheckFogBlockExit({90, 54}, INT_MAX));
  // A side of INT_MAX has to be cut to the world before it is added to a place, or the sum would
  // overflow.
  fog->CommitPosArenaFogChange(INT_MAX, {{90, 54}}, false);
  EXPECT_EQ(fog->GetUnCoverFogProcess(), 1);
  fog->DigFogByRect({12, 0, 1e9f, 0});
  // The alliance's square shows the whole world clear, but the server's data is still fog. The dig
  // begins at x = 12 and so spares column 0, until the larger dig below takes that too.
  EXPECT_TRUE(fog->CheckOccFogAtFogDataPos({0, 15}));
  EXPECT_FALSE(fog->CheckOccFogAtFogDataPos({1, 15}));
  fog->DigFogRect({90, 54}, "", INT_MAX, true);
  EXPECT_FALSE(fog->CheckOccFogAtFogDataPos({0, 15}));
}

TEST_F(FogTest, ADigWithAnEffectSpreadsRingByRing) {
  StartFogged();
  fog->DigFogRect({102, 102}, "dust", 48, false);
  EXPECT_TRUE(waitFor("dust"));
  // The middle opens between 0.5 and 1.1 seconds after the effect shows, and the rings follow one
  // after another. (102, 102) is point (8, 8), and 48 units reach two rings, 25 points in the end.
  frames(5);
  EXPECT_EQ(clear(), "");
  frames(6);
  EXPECT_EQ(clear(), "8,8");
  frames(2);
  EXPECT_EQ(clear(), "7,7 8,7 9,7 7,8 8,8 9,8 7,9 8,9 9,9");
  frames(5);
  EXPECT_FALSE(engine::findObject("dust(Clone)"));
  EXPECT_FLOAT_EQ(fog->GetUnCoverFogProcess(), 25 / 256.0f);

  // The world that opens next has nothing to do with this change.
  fog->DigFogRect({30, 30}, "", 48, false);
  fog->Stop();
  StartFogged();
  frames(20);
  EXPECT_EQ(clear(), "");
}

TEST_F(FogTest, FogIsLaidWhenItsAnimationEndsOrAtOnceOutOfView) {
  fog->RunWithFogBytes({0xAA}, 0, {});
  frame();
  Run(R"(Client.Replace(Client.CameraManager, "GetCurViewPort", function()
    local vec2 = Client.engine.Vec2
    return { Center = vec2(30, 30), Size = vec2(40, 40) }
  end))");
  // CoverFog takes places on the larger area, so the world's point gets the offset added. The view
  // spans 10 to 50 units: points 2 to 4 touch it and wait for their animation, while point 12, at
  // 144, is covered at once.
  for (int x : {2, 3, 4, 12}) fog->CoverFog(Vec2i{x, 2} + fog->ServerFogOffset());
  EXPECT_TRUE(isFog(12, 2));
  EXPECT_FALSE(isFog(2, 2));
  EXPECT_FALSE(isFog(3, 2));
  frames(5);
  EXPECT_FALSE(isFog(2, 2));
  fog->SetFogs({{4, 2}}, false, true);  // lifted before it has come
  auto mask = refCast<engine::ByteTexture>(
      engine::shaderGlobals().get<Ref<engine::Texture>>("_FogMaskTex"));
  const Vec2i point = Vec2i{2, 2} + fog->ServerFogOffset();
  for (int i = 0; i < 10; ++i) {
    frame();
    // The mask shows the change in the same picture.
    EXPECT_EQ(mask->at(point.x, point.y) > 0, isFog(2, 2));
  }
  EXPECT_TRUE(isFog(2, 2));
  EXPECT_TRUE(isFog(3, 2));
  EXPECT_FALSE(isFog(4, 2));
}

TEST_F(FogTest, FogIsLaidWithoutAModelForIt) {
  Run(R"(GlobalConfig.GetFogCoverPrefabPath = nil
    Client.Replace(Client.CameraManager, "GetCurViewPort", function()
      return { Center = { x = 30, y = 30 }, Size = { x = 40, y = 40 } }
    end))");
  fog->RunWithFogBytes({0xAA}, 0, {});
  frame();
  for (int i = 0; i < 2; ++i) {
    // Without a model there is no animation to wait for, so the cover has to count within two
    // frames. The second round shows that the point can be covered again after the first.
    fog->CoverFog(Vec2i{2, 2} + fog->ServerFogOffset());
    frames(2);
    EXPECT_TRUE(isFog(2, 2));
    fog->SetFogs({{2, 2}}, false, false);
  }
}

TEST_F(FogTest, MarksStayWhereTheyWereSet) {
  StartFogged();
  fog->ExploreFog(7, {4, 4}, {2, 2});
  Ref<engine::SceneObject> mark = waitFor("select");
  ASSERT_TRUE(mark);
  EXPECT_EQ(mark->transform()->position(), (engine::Vec3{48, 6, 48}));
  EXPECT_EQ(mark->transform()->localScale(), (engine::Vec3{24, 1, 24}));
  // A second call with the same id leaves the mark where it is. The mark has to be cancelled, or
  // dropped by ClearFogData, before id 7 can stand elsewhere.
  fog->ExploreFog(7, {9, 9}, {1, 1});
  EXPECT_EQ(mark->transform()->position(), (engine::Vec3{48, 6, 48}));
  fog->CancelExploreFog(7);
  frame();
  EXPECT_FALSE(mark);
  fog->ExploreFog(7, {4, 4}, {2, 2});
  fog->ClearFogData();
  fog->ExploreFog(7, {5, 5}, {2, 2});
  frame();
  EXPECT_EQ(waitFor("select")->transform()->position(), (engine::Vec3{60, 6, 60}));
  fog->CancelExploreFog(7);
  frame();
  fog->SelectFog({2, 3});
  mark = waitFor("select");
  // A selected point is marked at its middle tile: 2 x 3 + 1 = 7 and 3 x 3 + 1 = 10, times 4
  // units.
  EXPECT_EQ(mark->transform()->position(), (engine::Vec3{28, 6, 40}));
  // The selection changes one object in place, so selecting a single point has to set back the
  // scale that an area left.
  fog->SelectFogArea({4, 4}, {2, 3});
  EXPECT_EQ(mark->transform()->localScale(), (engine::Vec3{24, 1, 36}));
  fog->SelectFog({2, 3});
  EXPECT_EQ(mark->transform()->localScale(), engine::Vec3::one);
  fog->CancelSelectFog();
}

TEST_F(FogTest, OtherModelsDontWaitForItsAnimations) {
  Run(R"(Client.Replace(Client.CameraManager, "GetCurViewPort", function()
    return { Center = { x = 96, y = 96 }, Size = { x = 200, y = 200 } }
  end))");
  StartFogged();
  fog->SetFogs(square(0, 0, 16), false, true);  // the area has more than 2000 tiles
  frames(2);
  bool hasCome = false;
  auto model = ResManager::Instance()->AsyncLoad("dust", [&](const auto&) { hasCome = true; });
  for (int i = 0; i < 100 && !hasCome; ++i) frame(0.01f);
  EXPECT_TRUE(hasCome);
  EXPECT_TRUE(engine::findObject("uncover(Clone)"));
  model->Release();
}

TEST_F(FogTest, AnimationsArePooled) {
  StartFogged();
  auto tiles = New<FogAnimContainer>("tiles");
  tiles->PrefabPath = "uncover";
  tiles->Delay = 1;
  int done = 0;
  tiles->OnAnimDone = [&] { ++done; };
  auto pass = [&](int count) {
    for (int i = 0; i < count; ++i) {
      frame(0.25f);
      tiles->Tick(0.25f);
    }
  };
  tiles->Show({1, 1});
  // The wait lets the world's frames pass but does not tick the container, so the effect's time
  // starts with the first pass.
  EXPECT_TRUE(waitFor("uncover"));
  pass(2);
  tiles->Show({1, 1});  // an effect that runs already goes on
  tiles->Show({2, 1});
  pass(2);
  EXPECT_TRUE(tiles->IsShowing({2, 1}));
  // After two passes of 0.5 seconds the first effect has had its full second and the one at (2, 1)
  // just half; showing (1, 1) again did not start it over.
  EXPECT_EQ(done, 1);
  tiles->HideAll();
  EXPECT_EQ(done, 1);
  int models = 0;
  auto count = [&] {
    models = 0;
    for (const auto& one : engine::allComponents<engine::Transform>()) {
      models += one->object()->name() == "uncover(Clone)";
    }
    return models;
  };
  EXPECT_EQ(count(), 2);
  tiles->Show({3, 1});
  pass(1);
  // The new tile takes one of the two models that were kept after HideAll, so none is added.
  EXPECT_EQ(count(), 2);
  tiles->Hide(Vec2i{3, 1});
  pass(90);  // long enough to drop the unused effects
  EXPECT_EQ(count(), 0);
  tiles->Destroy();
}

// Fog that is held open

class ScoutTest : public FogTest {
 protected:
  ScoutTest() {
    // The flag is static and outlives the test, so the destructor has to set it back for the tests
    // that follow.
    engine::TestEngine::finishAll = true;
    StartFogged();
  }
  ~ScoutTest() override { engine::TestEngine::finishAll = false; }

  // An army that stands at the centre of a point sees that and its neighbours.
  void Stand(int64_t army, Vec2i p, bool forAWhile = true) {
    fog->CreateScoutTask(army, {center(p)}, 1, 18, 0, 0, forAWhile);
    frames(3);
  }
  static Vec2 center(Vec2i p) { return Vec2{p.x + 0.5f, p.y + 0.5f} * 12; }
};

TEST_F(ScoutTest, AScoutLiftsTheFogForGoodOrForAWhile) {
  Stand(1, {4, 4}, false);
  EXPECT_EQ(clear(), "3,3 4,3 5,3 3,4 4,4 5,4 3,5 4,5 5,5");
  fog->DelScoutTask(1);
  EXPECT_FALSE(fog->CheckOccFogAtFogDataPos({4, 4}));

  Stand(2, {10, 10});
  EXPECT_FALSE(isFog(10, 10));
  EXPECT_TRUE(fog->CheckOccFogAtFogDataPos({10, 10}));
  fog->TestServerData();  // the server's bytes don't close what an army holds open
  frame();
  EXPECT_FALSE(isFog(10, 10));
  // Covering the point doesn't show while the army stands there. It closes with DelScoutTask,
  // which uncovers the fog that the server's data held meanwhile.
  fog->SetFogs({{10, 10}}, true, false);
  EXPECT_FALSE(isFog(10, 10));
  fog->DelScoutTask(2);
  EXPECT_TRUE(isFog(10, 10));
}

TEST_F(ScoutTest, ItClosesTheFogBehindItself) {
  // The scout rides twelve units a second, to the right.
  fog->CreateScoutTask(1, {center({2, 2}), center({9, 2})}, 12, 6, 7000, 0, true);
  std::string way;
  for (int i = 0; i < 90; ++i) {
    frame();
    std::string now = clear();
    // A state is noted when it differs from the last one. The text is therefore the order in which
    // points were open: one at a time, with none left behind.
    if (now != "" && !way.ends_with(now + ";")) way += now + ";";
  }
  EXPECT_EQ(way, "2,2;3,2;4,2;5,2;6,2;7,2;8,2;9,2;");
  fog->DelScoutTask(1);
  EXPECT_EQ(clear(), "");
}

// The scout rides past the whole way while the phone doesn't look.
TEST_F(ScoutTest, ItExploresItsWholeWay) {
  // 84 units at 1200 a second take 70 milliseconds, less than one frame of 100. The points between
  // have to be worked out along the way, not taken from where the scout stands in a frame.
  fog->CreateScoutTask(1, {center({2, 2}), center({9, 2})}, 1200, 6, 70, 0, false);
  frames(3);
  EXPECT_EQ(clear(), "2,2 3,2 4,2 5,2 6,2 7,2 8,2 9,2");
}

TEST_F(ScoutTest, AWayWithoutEndDoesNotStopTheGame) {
  fog->CreateScoutTask(1, {center({2, 2}), Vec2{1e12f, 30}}, 12, 6, 70, 0, false);
  frames(3);
  EXPECT_FALSE(isFog(2, 2));
}

// By the speed that the server tells it is there before its time is over.
TEST_F(ScoutTest, ItExploresItsGoalWhenItComesEarly) {
  for (bool forAWhile : {true, false}) {
    // 84 units at 590 a second take about 0.14 seconds, while the told time is 2000 milliseconds.
    // Half a second later the goal has to be open.
    fog->CreateScoutTask(1, {center({2, 2}), center({9, 2})}, 590, 6, 2000, 0, forAWhile);
    frames(5);
    EXPECT_FALSE(isFog(9, 2));
    fog->DelScoutTask(1);
  }
}

TEST_F(ScoutTest, ScoutsMarchWhileTheWorldChanges) {
  for (int world = 0; world < 8; ++world) {
    // Worlds alternate between half fog, 0x5A, and full fog, 0x55. Odd ones are stopped while
    // scouts may still be on their way, and even ones are replaced while they run.
    fog->RunWithFogBytes({static_cast<uint8_t>(world % 2 ? 0x55 : 0x5A)}, 0, {});
    for (int i = 0; i < 40; ++i) {
      int army = i % 5;
      Vec2 from{6.0f + static_cast<float>(army) * 30, 6}, to{from.x, 180};
      if (i % 10 < 5) fog->CreateScoutTask(army, {from, to}, 60, 30, 4000, 0, army % 2);
      if (i % 7 == 3) fog->DelScoutTask(army);
      frame(0.05f);
      fog->SetFogs({{i % 16, 15}}, i % 2, true);
      if (i == 20) fog->TestServerData();
    }
    if (world % 2) fog->Stop();
  }
  fog->RunWithAllFog();
  frames(5);
  EXPECT_EQ(clear(), "");
}

TEST_F(ScoutTest, APointClosesWhenTheLastScoutLeavesIt) {
  Stand(1, {4, 4});
  Stand(2, {5, 4});
  // The two squares share columns 4 and 5, which army 2 keeps open; column 3 was held by army 1
  // alone.
  fog->DelScoutTask(1);
  EXPECT_EQ(clear(), "4,3 5,3 6,3 4,4 5,4 6,4 4,5 5,5 6,5");
  Stand(2, {5, 5});  // another army goes on with the places that the first one holds open
  EXPECT_EQ(clear(), "4,4 5,4 6,4 4,5 5,5 6,5 4,6 5,6 6,6");
  fog->SetFogs({{5, 5}}, false, true);
  fog->DelScoutTask(2);
  EXPECT_EQ(clear(), "5,5");
}

TEST_F(ScoutTest, AScoutThatIsGoneHoldsNothingOpen) {
  Stand(1, {4, 4});
  fog->SetFogs({{4, 4}}, false, true);  // the point is cleared for good meanwhile
  fog->DelScoutTask(1);
  EXPECT_EQ(clear(), "4,4");
  fog->RunWithAllFog();
  EXPECT_EQ(clear(), "");
}

TEST_F(ScoutTest, AnArmyThatScoutsForGoodFromNowOnClosesWhatItHeldOpen) {
  Stand(1, {10, 10});
  // The same army gets a lasting task. The points round (10, 10) were held by its former one and
  // must close, though nobody deleted that.
  Stand(1, {4, 4}, false);
  EXPECT_EQ(clear(), "3,3 4,3 5,3 3,4 4,4 5,4 3,5 4,5 5,5");
}

TEST_F(ScoutTest, NoFogClosesWhileATemporaryScoutBecomesALastingOne) {
  Stand(1, {4, 4});
  fog->CreateScoutTask(1, {center({4, 4})}, 1, 18, 0, 0, false);
  // This looks before a frame passes: the old task's hold must not end before the new one has
  // lifted the points.
  EXPECT_FALSE(isFog(4, 4));
  frames(3);
  fog->DelScoutTask(1);
  EXPECT_EQ(clear(), "3,3 4,3 5,3 3,4 4,4 5,4 3,5 4,5 5,5");
}

TEST_F(ScoutTest, AnArmyLiftsTheFogAgainThatTheServerTellsAnew) {
  fog->CreateScoutTask(1, {center({4, 4}), center({5, 4})}, 12, 6, 1000, 0, false);
  frames(15);
  EXPECT_EQ(clear(), "4,4 5,4");
  fog->RunWithAllFog();
  // The army stands at (5, 4) by now, so the new fog is lifted there and not on the way behind it.
  frames(3);
  EXPECT_EQ(clear(), "5,4");
  Stand(2, {10, 10}, false);
  fog->RunWithAllFog();
  frames(4);
  EXPECT_FALSE(isFog(10, 10));
  Stand(3, {13, 13});
  Stand(2, {13, 13}, false);  // lifts for good what the other army holds open
  fog->DelScoutTask(2);
  fog->RunWithAllFog();
  frames(4);
  EXPECT_FALSE(isFog(13, 13));
}

TEST_F(ScoutTest, AScoutSentWithoutAWorldOutlivesTheNextFog) {
  fog->Destroy();
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  map->WorldSize = {};
  fog->RunWithAllFog();
  fog->CreateScoutTask(1, {center({4, 4})}, 1, 18, 0, 0, true);
  fog->RunWithAllFog();
  map->WorldSize = {48, 48};
  fog->Init();
  frames(4);
  EXPECT_FALSE(isFog(4, 4));
}

TEST_F(ScoutTest, WhatADeletedScoutFindsIsDropped) {
  // The scout looks around, and still works that out.
  fog->CreateScoutTask(1, {center({4, 4})}, 1, 18, 0, 0, true);
  fog->DelScoutTask(1);
  frames(5);
  EXPECT_EQ(clear(), "");
  // The rules hear of the scout's first step, and delete him at once.
  Run("onEvent = function() Client.BigworldFogManager.Instance:DelScoutTask(2) end");
  Stand(2, {4, 4});
  EXPECT_EQ(clear(), "");
}

TEST_F(ScoutTest, AnAllianceHoldsSquaresOpen) {
  // 24 units make three points a side, so the squares round (4, 4) and (5, 4) join to columns 3 to
  // 6. Moving away closes column 3 apart from (3, 3), which was lifted for good.
  fog->CommitPosArenaFogChange(24, {center({4, 4}), center({5, 4})}, false);
  EXPECT_EQ(clear(), "3,3 4,3 5,3 6,3 3,4 4,4 5,4 6,4 3,5 4,5 5,5 6,5");
  heard();
  fog->SetFogs({{3, 3}}, false, true);
  fog->CommitPosArenaFogChange(24, {center({5, 4})}, false);
  EXPECT_EQ(clear(), "3,3 4,3 5,3 6,3 4,4 5,4 6,4 4,5 5,5 6,5");
  fog->CommitPosArenaFogChange(24, {}, true);
  EXPECT_EQ(clear(), "3,3");
  // Places that come with the server's bytes replace the former ones.
  fog->RunWithFogBytes({0x55}, 0, {center({9, 9})});
  EXPECT_EQ(clear(), "9,9");
}

TEST_F(ScoutTest, AnAllianceMayMoveAgainWhileTheRulesHearOfItsMove) {
  fog->CommitPosArenaFogChange(24, {center({4, 4})}, false);
  Run(R"(onEvent = function(id, values)
    if values[2] then return end
    onEvent = function() end
    Client.BigworldFogManager.Instance:CommitPosArenaFogChange(0, { { x = 150, y = 150 } }, false)
  end)");
  // The handler passes over the news of clear points and acts once, on the first that tells of
  // fog. Its own move to (12, 12) is the later one, so the outer call must not open the square
  // round (9, 4) again when it goes on.
  fog->CommitPosArenaFogChange(24, {center({9, 4})}, false);
  EXPECT_EQ(clear(), "12,12");
}

TEST_F(ScoutTest, TheFogMayStartAnewWhileTheRulesHearOfAnAlliancesMove) {
  fog->CommitPosArenaFogChange(24, {center({4, 4})}, false);
  Run(R"(onEvent = function()
    onEvent = function() end
    Client.BigworldFogManager.Instance:Stop()
    Client.BigworldFogManager.Instance:RunWithAllFog()
  end)");
  // The outer move goes on after the handler has stopped and refilled the fog. What is left of it
  // belongs to the old fog and must not open points in the new one.
  fog->CommitPosArenaFogChange(24, {center({9, 4})}, false);
  EXPECT_EQ(clear(), "");
}

TEST_F(ScoutTest, ScoutsGoOnWhileTheWorldDoesntShow) {
  Ref<OfflineFogManager> offline = fog->CreateOfflineFogManager();
  fog->Stop();
  // What the offline manager lifts has to end up in the data that Run and TestServerData bring
  // back: one point by the scout and a block of 25, so 26 in the end.
  offline->CreateScoutTask(1, {center({4, 4})}, 1, 6, 0, 0, false);
  frames(3);
  EXPECT_FALSE(offline->UnCoverNotReachableFog({13, 7}, 5, 0));
  // (4, 4) itself is no answer any more, so the scout's lifting is known before the world returns.
  EXPECT_EQ(offline->FindNearFogPos({4, 4}, {}), (Vec2i{4, 3}));
  offline->Destroy();
  fog->Run();
  fog->TestServerData();
  EXPECT_FALSE(isFog(4, 4));
  EXPECT_FALSE(isFog(14, 9));
  EXPECT_FLOAT_EQ(fog->GetUnCoverFogProcess(), 26 / 256.0f);

  // The rules may also ask who leads the scouts once the world has gone.
  fog->Stop();
  offline = fog->CreateOfflineFogManager();
  offline->CreateScoutTask(2, {center({8, 8})}, 1, 6, 0, 0, false);
  frames(3);
  EXPECT_NE(offline->FindNearFogPos({8, 8}, {}), (Vec2i{8, 8}));
}

TEST_F(FogTest, TheEnvironmentGivesItItsFrames) {
  Run("function GlobalConfig.GetCloudParam() return {} end");
  Ref<BigWorldEnvironmentManager> environment = BigWorldEnvironmentManager::Instance();
  environment->Init();
  fog->RunWithAllFog();
  // Here the environment ticks the fog, so the fixture's frame, which would tick it as well, is
  // left out.
  engine.step();
  environment->Tick(0.1f);
  EXPECT_EQ(fog->GetColors(0, 0, 2), std::vector(4, engine::Color32{255, 255, 255, 255}));
  environment->End();
  EXPECT_FALSE(isFog(0, 0));
}

}  // namespace
}  // namespace client
