/*
 * Checks what the game does with its frame rate: baking of the land waits for a still camera, and
 * a rate that stays low is reported as an overload. Time passes only through engine steps of a
 * chosen length, so a test picks the rate it wants. The overload tests define the limits in Lua
 * and collect both kinds of report in one list, which shows their number and order.
 */
#include "client/core/event_manager.h"
#include "client/scene/uinput.h"
#include "client/shell/device/game_battery.h"
#include "client/shell/game_fps.h"
#include "client/shell/game_settings.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

TEST(LandBake, WaitsUntilTheCameraHasStoodStillForASecond) {
  CheckedEngine engine;
  // Runs half-second frames with the idle check after each, and returns whether baking is on after
  // the last.
  auto baking = [&engine](int frames) {
    for (; frames > 0; --frames) {
      engine.step(0.5);
      GameSettings::CheckDragIdle();
    }
    return Vorn::Rendering::KBigWorldLandBakeRenderFeature::m_Params()->Enable;
  };
  GameSettings::OnCameraIdle();
  EXPECT_TRUE(baking(1));
  GameSettings::BigWorldHighFrameRate(false, false);
  EXPECT_FALSE(baking(1));
  UInput::Instance()->_isDrag = true;
  EXPECT_FALSE(baking(4));
  UInput::Instance()->_isDrag = false;
  // After the drag two frames still leave baking off, and the third turns it on.
  EXPECT_FALSE(baking(2));
  EXPECT_TRUE(baking(1));
  Singletons::ForgetAll();
}

// A game whose rules call 20 frames a second slow, and 5 slow seconds an overload.
struct Overload : ShellTest {
  // The rules must be running before their functions can be defined. `state` is a Lua global that
  // GetCurStateName reads at each call, so Tell() can change it later.
  Overload() {
    Start();
    LuaManager::Instance()->LoadString(R"(
      state = "FsmGame"
      QualityConfig.GetGameFpsOverloadValue = function(level) return level * 20 end
      GlobalConfig = { GetAnalysisAverageFPSDelay = function() return 5 end }
      FsmSystem = { GetCurStateName = function() return state end }
    )");
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args&) {
      told.push_back(id);
    };
    // Notes 27 in the same list as the ids that go to the rules, so {27, 10104} also proves that
    // the event comes first.
    EventManager::Instance()->AddListener(EEventType::GameOverLoadEvent,
                                          [this](const Ref<IMessage>&) { told.push_back(27); });
  }
  ~Overload() override { engine::Loop::quit(); }  // quits while `told` still stands
  // Run(5, 10) makes 50 frames of 0.1 seconds.
  void Run(int seconds, int rate) { engine.steps(seconds * rate, 1.0 / rate); }
  void Tell(const std::string& state) {
    LuaManager::Instance()->LoadString("state = '" + state + "'");
  }

  std::vector<int> told;
  using Ids = std::vector<int>;
};

TEST_F(Overload, TakesTenSecondsWhereTheRulesNameNoTime) {
  // Takes the function for the delay away, so the built-in ten seconds apply: nothing after 9, a
  // report by 11.
  LuaManager::Instance()->LoadString("GlobalConfig = {}");
  GameFPS::Instance->EnterAnalysis();
  Run(9, 10);
  EXPECT_EQ(told, Ids{});
  Run(2, 10);
  EXPECT_EQ(told, (Ids{27, 10104}));
}

TEST_F(Overload, AReplacedStepHasTheFieldsThatItWorksWith) {
  // The replacement runs in place of the C++ step and must reach the object's fields by name.
  // _isAnalysis is false since nobody has entered the analysis.
  auto results = LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.GameFPS, "CalFPS", function(self) self._frames = self._frames + 10 end)
    local watch = Client.GameFPS.Instance
    watch._frames = 0
    watch:CalFPS()
    return watch._frames, watch._isAnalysis
  )");
  EXPECT_EQ(results, (Args{int64_t{10}, false}));
}

TEST_F(Overload, IsToldOnceAfterEnoughSlowSecondsInARow) {
  // Slow seconds before EnterAnalysis don't count.
  Run(5, 10);
  GameFPS::Instance->EnterAnalysis();
  Run(4, 10);
  // Two seconds at 25 frames lie above the limit of 20 and break the row, so 4 and 3 slow seconds
  // don't add up to 5.
  Run(2, 25);
  Run(3, 10);
  Tell("FsmLoading");
  Run(5, 10);
  EXPECT_EQ(told, Ids{});
  EXPECT_EQ(GameFPS::Instance->CurFPSSate(), GameFPS::FPSState::Normal);
  Tell("FsmGame");
  // Four seconds are too few from a fresh start, as the end of this test shows. So slow time from
  // before still counts here: leaving the game state holds the report back but doesn't clear the
  // row.
  Run(4, 10);
  EXPECT_EQ(told, (Ids{27, 10104}));
  EXPECT_EQ(GameFPS::Instance->CurFPSSate(), GameFPS::FPSState::Overload);
  EXPECT_NEAR(GameFPS::Instance->FPS(), 10, 0.1);
  // The overload goes on, but it has been told already.
  Run(10, 10);
  EXPECT_EQ(told.size(), 2u);

  // Nobody hears of the end of the frame-rate watch, and the next one begins afresh.
  GameFPS::Instance->ExistAnalysis();
  GameFPS::Instance->EnterAnalysis();
  Run(4, 10);
  EXPECT_EQ(told.size(), 2u);
  Run(2, 10);
  EXPECT_EQ(told.size(), 4u);
}

TEST_F(Overload, ARateAtTheLimitIsNone) {
  // The limit equals the rate, and only a lower rate is slow. A frame of 1/16 second has an exact
  // binary value, so rounding can't push the measured rate below 16.
  LuaManager::Instance()->LoadString(
      "QualityConfig.GetGameFpsOverloadValue = function() return 16 end");
  GameFPS::Instance->EnterAnalysis();
  Run(10, 16);  // frames that add up to whole seconds
  EXPECT_EQ(told, Ids{});
}

TEST_F(Overload, IsNoneOutsideTheGame) {
  ChangeState(State::Game);
  engine.steps(2);
  GameFPS::Instance->EnterAnalysis();
  ChangeState(State::InvalidDevice);
  Run(10, 10);
  EXPECT_EQ(told, Ids{});
}

TEST_F(Overload, IsNoneWhileTheGameSavesPower) {
  GameFPS::Instance->EnterAnalysis();
  GameBattery::Instance()->EnterUserSetLowBatteryMode();
  Run(10, 10);
  EXPECT_EQ(told, Ids{});
  // The ten slow seconds of power saving are forgotten: four more aren't enough, six are.
  GameBattery::Instance()->ExitLowBatteryMode();
  Run(4, 10);
  EXPECT_EQ(told, Ids{});
  Run(2, 10);
  EXPECT_EQ(told, (Ids{27, 10104}));
}

TEST_F(Overload, IsNoneWhileTheRulesHoldTheGameAtALowerRate) {
  GameFPS::Instance->EnterAnalysis();
  // The rate is low on purpose here, so it is no sign of an overload until the lock is gone.
  GameSettings::LockFrameRate(10);
  Run(10, 10);
  EXPECT_EQ(told, Ids{});
  GameSettings::CancelLock();
  Run(6, 10);
  EXPECT_EQ(told, (Ids{27, 10104}));
}

}  // namespace
}  // namespace client
