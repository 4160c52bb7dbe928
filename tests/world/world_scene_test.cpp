// The world map's scene, over the sample's own content.
#include <gmock/gmock.h>

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/core/threads/loom.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/shell/game.h"
#include "client/shooter/level/shoot_scene_manager.h"
#include "client/ui/widgets/atlas/dynamic_atlas.h"
#include "client/ui/widgets/atlas/dynamic_atlas_mgr.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/levels/level_manager.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "client/world/scene/big_world_input_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/big_world_scene_manager.h"
#include "engine/assets/builtin.h"
#include "engine/frame/input.h"
#include "engine/graphics/shader_values.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {
namespace {

using testing::UnorderedElementsAre;

// Opens the scene but leaves the world unentered, so that each test decides how it comes and goes.
// The tests that look for leftovers share one way: visit the world, leave it, keep Present() as
// the measure, and expect equal counts after later visits. The visit before the measure matters,
// since whatever the first one leaves for good would otherwise be taken for a leftover of the
// second.
class WorldSceneTest : public ClientTest {
 protected:
  // World.Ready becomes a counter as soon as Lua runs, before a test can enter the world, so
  // Readies misses no entry. With finishAll set, models come at once and the frames a test waits
  // for don't depend on loading.
  WorldSceneTest() {
    engine::device().dataFolder = "content";
    engine::device().packageFolder = "content/package";
    engine.finishAll = true;
    StartResourceMode();
    LuaManager::Instance()->Start();
    LuaManager::Instance()->LoadString(R"(
      Readies = 0
      World.Ready = function() Readies = Readies + 1 end
    )");
    engine::PipelineAsset::setGraphics(
        engine::Builtin::load<engine::PipelineAsset>("Pipeline/Standard"));
    Loom::Initialize();
    engine::openSceneNow("scenes/world");
    frames(3);
  }

  // Each frame moves time on by 0.1, so frames(50) lets 5 units of engine time pass.
  void frames(int count) {
    for (int i = 0; i < count; ++i) engine.step(0.1);
  }
  // Enters a level of the shooting game, whose scene brings a camera.
  void EnterShooter() {
    // The camera has to exist before the change of scene and is destroyed straight after it, so
    // that it never shows up in a later Present().
    auto parent = engine::createObject("CameraParent");
    engine::createObject("Main Camera", parent)->add<engine::Camera>();
    world->ChangeSceneManager(ESceneType::Shoot);
    engine::destroyNow(parent);
  }
  void Enter() { world->ChangeSceneManager(ESceneType::BigWorld); }
  // Waits at most 100 frames for World.Ready, then 20 more to catch a second call: one entry must
  // tell of itself exactly once. A test that replaces World.Ready, or whose rules end the world
  // early, has to use Enter() instead, because the count would not rise.
  void EnterWholly() {
    int before = Readies();
    Enter();
    for (int i = 0; i < 100 && Readies() == before; ++i) frames(1);
    EXPECT_EQ(Readies(), before + 1);
    frames(20);
    EXPECT_EQ(Readies(), before + 1);
  }
  static int Readies() { return Global<int>("Readies"); }

  // All objects of the scenes but the stock of bare ones, and all assets that somebody holds.
  using Things = std::map<std::string, int>;
  // Runs 50 frames first, so that delayed destruction and unloading are over before anything is
  // counted. Objects go by name and loaders by path into the same map, and the counts reveal a
  // second copy of something that was there before. Objects parked at InvalidatePosition are
  // passed over, for their number may differ between visits. Since time passes here, a call may
  // also bring out effects that come late.
  Things Present() {
    frames(50);
    Things present;
    for (const auto& place : engine::allComponents<engine::Transform>()) {
      if (place->position() != GameDefine::InvalidatePosition) ++present[place->name()];
    }
    for (const auto& loader : Vorn::Res::AssetSystem::GetAllLoaders()) {
      ++present[loader->diskAssetInfo->LocalPath];
    }
    present.erase("Object");       // each visit makes new objects of this name
    present.erase("TaskManager");  // the first task makes this manager
    return present;
  }

  Ref<BigWorldManager> world = BigWorldManager::Instance();
};

TEST_F(WorldSceneTest, EveryEntryBuildsTheWorldAnew) {
  // The input's Tick overwrites Order while the camera's Update appends to it. Only a frame that
  // runs the input first ends with "input camera"; the other way round the last assignment would
  // leave "input " alone.
  LuaManager::Instance()->LoadString(R"(
    Order = ""
    Client.Replace(Client.BigWorldInputManager, "Tick", function() Order = "input " end)
    Client.Replace(Client.CameraManager, "Update", function() Order = Order .. "camera" end)
  )");
  Things left;
  for (int round = 0; round < 10; ++round) {
    EnterWholly();
    Enter();  // enters a world that is there already
    std::vector<int> blocks;
    for (const auto& [id, map] : MapManager::Instance()->GetAllRenderMaps()) blocks.push_back(id);
    EXPECT_THAT(blocks, UnorderedElementsAre(0, 1, 10, 11));
    EXPECT_EQ(Global("Order"), "input camera");
    EXPECT_EQ(world->CurWorldMode(), MapMode::Bigworld);
    EXPECT_TRUE(CameraManager::Instance()->GetWorldCamHelper());
    // A weak reference, because a strong one would keep the atlas alive and the check after the
    // exit could not tell whether the world had let go of it.
    Weak<DOvezu::DynamicAtlas> atlas =
        DOvezu::DynamicAtlasMgr::Instance()->GetDynamicAtlas(DOvezu::DynamicAtlasGroup::Size_256);

    world->ExitSceneManager();
    // The second exit finds the world already left, and the checks below must hold all the same.
    world->ExitSceneManager();
    EXPECT_FALSE(CameraManager::Instance()->GetWorldCamHelper());
    EXPECT_FALSE(atlas);
    EXPECT_FALSE(MapManager::InstanceIfAlive());
    EXPECT_FALSE(MapConfigManager::InstanceIfAlive());
    EXPECT_FALSE(Game::Instance()->IsRegisterModule(ClassRef::Of<MapTreeManager>()));
    // The first round sets the measure for the nine that follow. It is compared in that round as
    // well, which shows that another 50 frames change nothing.
    if (round == 0) left = Present();
    EXPECT_EQ(Present(), left);
  }
}

TEST_F(WorldSceneTest, TheWorldCanBeLeftAtEveryStage) {
  EnterWholly();
  world->ExitSceneManager();
  Things left = Present();
  // Leaves after 0 to 15 frames, so that the exit meets an entry, and a level asked for on top of
  // it, in different states of progress. The measure comes from a whole visit, not from an
  // interrupted one.
  for (int stage = 0; stage < 16; ++stage) {
    Enter();
    LevelManager::Instance()->LoadLevel(3, {}, none);
    frames(stage);
    world->ExitSceneManager();
    // Read before Present() runs its 50 frames: work still under way from the entry must not
    // report a world that has been left.
    int readies = Readies();
    EXPECT_EQ(Present(), left) << "left after " << stage << " frames";
    EXPECT_EQ(Readies(), readies);
  }
  // Sixteen broken entries must not keep a whole one from succeeding.
  EnterWholly();
}

TEST_F(WorldSceneTest, WhatLiesOnTheMapGoesWithTheWorld) {
  EnterWholly();
  world->ExitSceneManager();
  Things left = Present();
  // With 0 the world is left in the same frame in which the things were made, before any of them
  // has been updated; 1 and 10 give them time to begin their work.
  for (int stage : {0, 1, 10}) {
    EnterWholly();
    // Mark 8 is deleted before the exit and mark 7 is not, so both ways for a mark to go are
    // covered. The two paths share the id 7 but differ in kind.
    LuaManager::Instance()->LoadString(R"(
      local world, Vec2, Vec3 = Client.BigWorldManager.Instance, Client.engine.Vec2, Client.engine.Vec3
      world:SpawnMark(7, 1, Vec2(480, 480), 1, true)
      world:SpawnMark(8, 1, Vec2(490, 480), 1, false)
      world:DelMark(8)
      for _, kind in ipairs { Client.MarchLineType.PreLookLine, Client.MarchLineType.SelfMarchLine } do
        world:DrawPath(7, { Vec2(470, 470), Vec2(490, 490) }, 0, kind, Client.LineArrowType.GreenArrow,
                       1, 3, false, 0)
      end
      world:SpawnEndlessBlock(1, 1, Vec3(480, 0, 480), true)
      world:ChangeBlockSelect(1)
      world:ShowResLevelMask(true)
      world:RegisterHUDFollow(world:GetHUDFollow())
    )");
    EXPECT_TRUE(engine::findObject("RMarks/rMark_7"));
    frames(stage);
    world->ExitSceneManager();
    EXPECT_EQ(Present(), left) << "left after " << stage << " frames";
  }
}

TEST_F(WorldSceneTest, TheWorldCanBeLeftInTheMiddleOfAnything) {
  LuaManager::Instance()->LoadString(
      "World.events[Client.LuaEventKey.UpdateMapInfo] = function() end");
  EnterWholly();
  world->ExitSceneManager();
  Things left = Present();
  // The drag's lambda sets this by reference; -1 means that no finger has been pressed yet.
  int finger = -1;
  // The map is sorted by name, so the acts run as drag, flight, preview and wait, whatever their
  // order here. A new act takes its place by its name.
  const std::map<std::string, std::function<void()>> acts{
      {"a flight",
       [&] {
         world->MoveCameraToWorldPos({500, 0, 500}, none, none, false);
       }},
      {"a wait",
       [&] {
         world->MoveCameraToWorldPos({4000, 0, 4000}, none, none, true);
       }},
      {"a preview",
       [&] {
         world->PreviewWorldMap({900, 20, 900}, {64, 64});
       }},
      {"a drag", [&] {
         finger = engine::Input::press({960, 540});
         // The press gets a frame of its own, so that the move of 100 to the side is seen as a
         // later step of the same touch.
         frames(1);
         engine::Input::move(finger, {1060, 540});
       }}};
  for (const auto& [name, act] : acts) {
    EnterWholly();
    act();
    // A single frame lets the act begin without coming to its end, which is the state the exit has
    // to cope with.
    frames(1);
    world->ExitSceneManager();
    if (finger >= 0) engine::Input::lift(finger);
    EXPECT_EQ(Present(), left) << name;
  }
  EnterWholly();
}

// The rules hear of marks while one is being made, and of blocks while a finger leaves one.
TEST_F(WorldSceneTest, TheRulesLeaveWhenTheyHearOfWhatLiesOnTheMap) {
  EnterWholly();
  world->ExitSceneManager();
  Things left = Present();
  for (const char* event : {"CastleStateChange", "OnClickEndlessBlock"}) {
    EnterWholly();
    // Only one of the two events has the handler that leaves, but both calls are made each time.
    // When the mark has already ended the world, the block still gets its OnTouchEnd, so it must
    // bear being touched after its world is gone. The handler is emptied at the end, or it could
    // end the next entry too.
    LuaManager::Instance()->LoadString(std::string("Answer = Client.LuaEventKey.") + event + R"(
      World.events[Answer] = function() Client.BigWorldManager.Instance:ExitSceneManager() end
      local world, none = Client.BigWorldManager.Instance, Client.engine.Vec3(0, 0, 0)
      local block = world:SpawnEndlessBlock(1, 1, none, true)
      world:SpawnMark(7, 1, Client.engine.Vec2(480, 480), 1, true)
      block:OnTouchEnd(Client.WorldRayTarget.EndlessActor, block, none)
      World.events[Answer] = function() end
    )");
    // The test itself never leaves the world in this loop, so a missing MapManager also proves
    // that the event reached the handler.
    EXPECT_FALSE(MapManager::InstanceIfAlive()) << event;
    EXPECT_EQ(Present(), left) << event;
  }
}

// The rules may end the world when they hear what it tells on its way.
TEST_F(WorldSceneTest, TheRulesLeaveWhenTheyHearOfIt) {
  EnterWholly();
  world->ExitSceneManager();
  Things left = Present();
  for (const char* event : {"LODCHANGE", "EmptyActorSpwan", "EmptyActorSpwans", "UpdateMapInfo"}) {
    LuaManager::Instance()->LoadString(std::string("Answer = Client.LuaEventKey.") + event + R"(
      World.events[Answer] = function() Client.BigWorldManager.Instance:ExitSceneManager() end)");
    // Enter() and not EnterWholly(), since the handler may end the world before World.Ready is
    // called. The 30 frames give the later events time to come.
    Enter();
    frames(30);
    LuaManager::Instance()->LoadString("World.events[Answer] = function() end");
    EXPECT_FALSE(MapManager::InstanceIfAlive()) << event;
    EXPECT_EQ(Present(), left) << event;
  }
  // This takes the place of the function that counts Readies, so EnterWholly() can't be used from
  // here on. That is why this case comes last.
  LuaManager::Instance()->LoadString(
      "World.Ready = function() Client.BigWorldManager.Instance:ExitSceneManager() end");
  Enter();
  frames(50);
  EXPECT_EQ(Present(), left);
}

// Whatever the rules showed last, the next visit is seen as the first one was.
TEST_F(WorldSceneTest, NothingThatWasShownDarkensTheNextVisit) {
  for (const char* name : {"editCityCamera", "Camera_0001_map"}) {
    engine::createObject(name)->add<engine::Camera>();
  }
  // Gathers what decides whether the player sees a lit world into one list of numbers, so that a
  // visit can be compared with the first as a whole. A missing shadow camera counts as 0 layers,
  // and the height is taken as a whole number.
  auto seen = [&] {
    Ref<CameraManager> cameras = CameraManager::Instance();
    Ref<engine::SceneObject> shadows = engine::findObject("ShadowProxyCamera");
    return std::vector<int>{engine::findObject("camera/Main Camera") != none,
                            engine::findObject("MainLight") != none,
                            cameras->GetCurSceneMainLight() != none,
                            cameras->NonBaseCamera(),
                            shadows ? shadows->get<engine::Camera>()->layers : 0,
                            engine::toInt(cameras->GetCurCameraHeight()),
                            LodManager::Instance()->GetCurLodID()};
  };
  EnterWholly();
  const std::vector<int> first = seen();
  const std::map<std::string, std::function<void()>> acts{
      {"a preview",
       [&] {
         world->PreviewWorldMap({900, 20, 900}, {64, 64});
       }},
      {"a hidden camera", [&] { world->SetCameraActive(false, true); }},
      {"a flight by steps",
       [&] {
         world->GuideMoveCameraInBigWorld({900, 90, 900}, {60, 0, 0}, 25, 30, none);
       }},
      {"the tutorial", [&] { world->ChangeGuideCamera(true); }},
      {"a preview of the endless land", [&] {
         world->ChangeEndlessModel(true, false);
         EXPECT_TRUE(world->PreviewWorldMap({900, 20, 900}, {64, 64}));
       }}};
  // The second round lets each act meet what all the others left behind: the flight by steps,
  // first by name, then follows the tutorial, which is last.
  for (int round = 0; round < 2; ++round) {
    for (const auto& [name, act] : acts) {
      // The world is already entered here, by the call before the loops or by the one at the end
      // of the previous pass.
      act();
      frames(1);
      world->ExitSceneManager();
      frames(1);
      EXPECT_FALSE(engine::findObject("VirtualTerrain")) << name;
      EXPECT_TRUE(engine::findObject("MainLight")) << name;  // levels are lit by the world's light
      EnterWholly();
      EXPECT_EQ(seen(), first) << name;
    }
  }
  world->ExitSceneManager();
  world->ChangeGuideCamera(false);  // loads the world's camera without the world
  EnterWholly();
  EXPECT_EQ(seen(), first);
}

TEST_F(WorldSceneTest, ModulesWhoseEndFailsAreEndedByTheNextVisit) {
  EnterWholly();
  world->ExitSceneManager();
  Things left = Present();
  EnterWholly();
  // The order matters: the test expects the modules to end in exactly the reverse of this list. A
  // module that is added to the world or moves in its order has to do so here too.
  const std::vector<std::string> modules{"ThreadTaskMaster",
                                         "BigWorldInputManager",
                                         "BuildingManager",
                                         "CastleManager",
                                         "LandEffectManager",
                                         "WorkerManager",
                                         "SoldierManager",
                                         "ArmManager",
                                         "FightManager",
                                         "LinePathManager",
                                         "SkillManager",
                                         "ShadowMananger",
                                         "EffectMngr",
                                         "Vorn.Anim.AnimQueueManager",
                                         "MapTreeManager",
                                         "BigWorldEnvironmentManager",
                                         "MarkManager",
                                         "HudManager",
                                         "ArmEffectManager",
                                         "GuideManager",
                                         "ActorSelectEffectManager",
                                         "ResLevelEffectManager",
                                         "MapAreaManager",
                                         "GuideRoleManager",
                                         "EffectAudioManager",
                                         "RoleHeadAnimManager",
                                         "ActionSequenceManager",
                                         "EndlessLandManager",
                                         "LodManager",
                                         "MapManager",
                                         "LodAdapterManager",
                                         "LodShaderManager",
                                         "MapAreaLineManager"};
  for (const std::string& module : modules) {
    // Each End throws an error that carries its module's name, so the log afterwards tells which
    // modules were ended and when. Every error is announced beforehand, as an expected one.
    LuaManager::Instance()->LoadString("Client.Replace(Client." + module +
                                       ", 'End', function() error('" + module + " fails') end)");
    engine.expectError(" " + module + " fails");
  }
  world->ExitSceneManager();
  std::vector<std::string> ended;
  for (const engine::Log::Line& line : engine.log()) {
    for (const std::string& module : modules) {
      // Lua puts the place of the error and a space before the message. Searching with that space
      // matches whole names only, not the tail of a longer one.
      if (line.text.find(" " + module + " fails") != std::string::npos) ended.push_back(module);
    }
  }
  // Compares order and number: one failing End must neither stop those after it nor be called
  // twice in the same exit.
  EXPECT_THAT(ended, testing::ElementsAreArray(modules.rbegin(), modules.rend()));
  for (const std::string& module : modules) {
    // Takes the failing End away again, so that the next visit can clear up what this exit could
    // not.
    LuaManager::Instance()->LoadString("Client.Replace(Client." + module + ", 'End', nil)");
  }
  EnterWholly();
  world->ExitSceneManager();
  EXPECT_EQ(Present(), left);
}

TEST_F(WorldSceneTest, ServicesWhoseEndFailsDontKeepTheRest) {
  EnterWholly();
  // Expected twice, once for each of the two functions replaced below, as both fail with the same
  // words.
  engine.expectError("no end");
  engine.expectError("no end");
  // The exit is called from the same chunk that replaces the functions. Were an error to escape
  // from it, the chunk would stop there and the last two lines would not give the functions back.
  LuaManager::Instance()->LoadString(R"(
    local function Fail() error("no end") end
    Client.Replace(Client.WorldCameraHelper, "Destory", Fail)
    Client.Replace(Client.GameTimeManager, "Destroy", Fail)
    Client.BigWorldManager.Instance:ExitSceneManager()
    Client.Replace(Client.WorldCameraHelper, "Destory", nil)
    Client.Replace(Client.GameTimeManager, "Destroy", nil)
  )");
  EXPECT_FALSE(MapManager::InstanceIfAlive());
  EXPECT_FALSE(MapConfigManager::InstanceIfAlive());
  EnterWholly();
}

// The world's modules run on, and start a second time.
TEST_F(WorldSceneTest, TheRulesMayForgetToLeaveTheWorld) {
  // Goes from the world to the shooter without an exit, then back into the world. Only the last
  // visit is left properly, so the modules of the first must be taken over or cleared by then. The
  // first run gives the measure for the second.
  auto visit = [this] {
    EnterWholly();
    EnterShooter();
    EnterWholly();
    world->ExitSceneManager();
    return Present();
  };
  Things left = visit();
  EXPECT_EQ(visit(), left);
}

TEST_F(WorldSceneTest, TheRulesLeaveWhenTheyAreAskedForThePlayersPlace) {
  LuaManager::Instance()->LoadString(R"(
    function GetPlayerPos() Client.BigWorldManager.Instance:ExitSceneManager() end)");
  Enter();
  frames(50);
  EXPECT_FALSE(LodManager::InstanceIfAlive());
  EXPECT_FALSE(MapManager::InstanceIfAlive());
}

TEST_F(WorldSceneTest, TheWorldOpensForAPlayerWithoutAPlace) {
  // EnterWholly() holds the checks: the world must still become ready, once, with the place (-1,
  // -1).
  Run("function GetPlayerPos() return Client.engine.Vec2(-1, -1) end");
  EnterWholly();
}

// Each of these settings keeps something from the player.
TEST_F(WorldSceneTest, SlipsInTheSettingsAreToldOnceHoweverOftenTheWorldOpens) {
  // The replaced print gathers each line in Told. The values are wrong on purpose: { 60, 3 } gives
  // the greatest height first, and 50 lies outside the range from 0 to 1.
  Run(R"(
    Told = {}
    function print(line) table.insert(Told, line) end
    function CaculateArmScale() return { 0, 0 } end
    function GetHeightScale()
      return { { camera_low = 3, camera_high = 201, scale_init = 0, scale_end = 0 } }
    end
    function GetIntListGlobalOption() return { 60, 3 } end
    for name, value in pairs {
      GetFogDirtyAfterUncover = 500, GetUpdateViewCheckInterval = 100, GetPreviewViewFireScale = 50,
      GetCameraMoveArea = Client.engine.Vec2(),
    } do GlobalConfig[name] = function() return value end end
  )");
  for (int visit = 0; visit < 2; ++visit) {
    EnterWholly();
    world->ExitSceneManager();
  }
  // Each line must appear exactly once after two visits, so a complaint repeated by the second
  // visit fails the test as surely as a missing one.
  EXPECT_THAT(Global<std::vector<std::string>>("Told"),
              UnorderedElementsAre("CaculateArmScale: nobody sees armies of the scale 0",
                                   "GetHeightScale: nobody sees plates of the scale 0",
                                   "fast_select_lod must give the least height, then the greatest",
                                   "GetFogDirtyAfterUncover tells seconds",
                                   "GetUpdateViewCheckInterval tells seconds",
                                   "GetPreviewViewFireScale is a part, from 0 to 1",
                                   "GetCameraMoveArea leaves the camera no room"));
}

TEST_F(WorldSceneTest, AVisitWithoutAnyFunctionOfTheRulesLeavesNothing) {
  EnterWholly();
  world->ExitSceneManager();
  Things left = Present();
  // Only functions written in Lua are taken away; built-in ones such as pairs stay, as this chunk
  // still needs them. World.Ready lives in a table that isn't searched, so entries are still
  // counted. GiveBack is defined after the removal and thus outlasts it.
  LuaManager::Instance()->LoadString(R"(
    local all = {}
    for _, owner in ipairs { GlobalConfig, QualityConfig, _G } do
      for name, value in pairs(owner) do
        local isNeeded = name == "GetClientMapCellCount"   -- without a map nothing starts
        if type(value) == "function" and debug.getinfo(value).what == "Lua" and not isNeeded then
          table.insert(all, { owner, name, value })
        end
      end
    end
    for _, one in ipairs(all) do one[1][one[2]] = nil end
    function GiveBack()
      for _, one in ipairs(all) do one[1][one[2]] = one[3] end
    end
  )");
  EnterWholly();
  // Flight, touch and preview each ask the rules for other things, so together they reach more of
  // the absent functions than an entry alone.
  world->MoveCameraToHeight(20, none, none);
  world->MoveCameraToWorldPos({500, 0, 500}, none, none, true);
  int finger = engine::Input::press({960, 540});
  frames(2);
  engine::Input::lift(finger);
  frames(10);
  world->PreviewWorldMap({900, 20, 900}, {64, 64});
  frames(2);
  world->ExitSceneManager();
  LuaManager::Instance()->LoadString("GiveBack()");
  EXPECT_EQ(Present(), left);
  EnterWholly();
}

// The preview ends the camera's flight, of which the rules hear.
TEST_F(WorldSceneTest, TheRulesLeaveWhenAPreviewBegins) {
  EnterWholly();
  world->MoveCameraToHeight(40, none, none);
  // One frame sets the flight going, so that the preview has something to end.
  frames(1);
  LuaManager::Instance()->LoadString(R"(
    World.events[Client.LuaEventKey.SCENELODCHANGE] = function()
      Client.BigWorldManager.Instance:ExitSceneManager()
    end)");
  // The handler ends the world in the middle of this call, which must then report false, and must
  // not leave its target on the main camera.
  EXPECT_FALSE(world->PreviewWorldMap({900, 20, 900}, {64, 64}));
  EXPECT_FALSE(engine::findObject("camera/Main Camera")->get<engine::Camera>()->target);
  EXPECT_FALSE(MapManager::InstanceIfAlive());
}

TEST_F(WorldSceneTest, OnlyTheFirstMessageOfAnEntryTellsOfItsBlocks) {
  // Without MapManager's Tick the entry doesn't report its blocks by itself, so the messages sent
  // below are the only ones that can raise Readies.
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.MapManager, "Tick", function() end)
  )");
  Enter();
  frames(30);
  EXPECT_EQ(Readies(), 0);
  world->SendMsgToSceneMgr(2, {true});
  EXPECT_EQ(Readies(), 0);
  // Message 2 has left the count at 0. Of two equal messages 1 only the first counts, which makes
  // it 1.
  world->SendMsgToSceneMgr(1, {true});
  world->SendMsgToSceneMgr(1, {true});
  EXPECT_EQ(Readies(), 1);
  world->ExitSceneManager();
  Enter();
  frames(30);
  // In the new entry the first message 1 says false. It uses up the entry's one chance, so the
  // true after it changes nothing and Readies stays 1.
  world->SendMsgToSceneMgr(1, {false});
  world->SendMsgToSceneMgr(1, {true});
  EXPECT_EQ(Readies(), 1);
}

TEST_F(WorldSceneTest, AnExitedSceneStaysTheCurrentOneUntilTheNext) {
  EXPECT_EQ(world->CurWorldMode(), MapMode::None);
  EnterShooter();
  world->ExitSceneManager();
  EXPECT_TRUE(world->IsInShootModel());
  // The exit alone keeps the shooter as the current scene; only this change replaces it, and here
  // it leaves no scene manager at all.
  world->ChangeSceneManager(ESceneType::SmallWorld);
  EXPECT_FALSE(world->GetCurSceneManager());
  EXPECT_FALSE(world->IsInShootModel());
}

TEST_F(WorldSceneTest, WhatTheWorldTellsWithoutAScene) {
  // The type begins at bit 30 of the id: 2^30 gives 1, and one less gives 0. It is ten bits wide,
  // so -1, with all its bits set, gives 1023 and not a negative number.
  EXPECT_EQ(world->GetType(int64_t{1} << 30), 1);
  EXPECT_EQ(world->GetType((int64_t{1} << 30) - 1), 0);
  EXPECT_EQ(world->GetType(-1), 1023);
  world->CanShakeCam(false);
  EXPECT_TRUE(world->CanShakeCam());
  world->EnterScenceSetShader(true, "_PosWSOffset");
  EXPECT_EQ(engine::shaderGlobals().get<engine::Vec4>("_PosWSOffset").y, -1000);
  // Shader globals outlive the call, so switching off has to put the offset back to 0 explicitly.
  world->EnterScenceSetShader(false, "_PosWSOffset");
  EXPECT_EQ(engine::shaderGlobals().get<engine::Vec4>("_PosWSOffset").y, 0);
  EXPECT_FLOAT_EQ(engine::shaderGlobals().get<float>("_GroundHeight"), 0.01f);
}

}  // namespace
}  // namespace client
