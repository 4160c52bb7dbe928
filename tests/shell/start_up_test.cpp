#include "client/assets/res_manager.h"
#include "client/core/event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/pools/pool_base.h"
#include "client/core/uplayer_prefs.h"
#include "client/render/quality/game_quality.h"
#include "client/shell/fsm/fsm_cg_video.h"
#include "client/shell/game.h"
#include "client/shell/update_res_loading.h"
#include "client/ui/panels/ui_tip.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

using StartUp = ShellTest;

TEST_F(StartUp, HandsOverToTheRulesOnceForEachLogin) {
  Start();
  engine.steps(3);
  EXPECT_EQ(states, (std::vector{State::Start, State::Login}));
  EXPECT_EQ(Heard(), "language; state 1; high; ");

  ChangeState(State::Game);
  engine.steps(3);
  EXPECT_EQ(Heard(), "language; state 1; high; modules; state 2; ");

  // The rules may lead back to the opening video, and with it to the login: they start afresh
  // there.
  engine.expectError("lua旧状态机没有销毁");
  ChangeState(State::CGVideo);
  engine.steps(3);
  EXPECT_EQ(states.back(), State::Login);
  EXPECT_EQ(engine::findObject("Video(Clone)"), none);
  EXPECT_EQ(Heard(), "language; state 1; high; ");
}

TEST_F(StartUp, WhoeverLeavesTheResourceCheckAtOnceSeesNoneOfIt) {
  Write("resources/UIV2/UIPanel/UILoading.asset", R"({"class": "Template"})");
  Start();
  engine.steps(3);
  Ref<Vorn::Fsm::FsmManager> manager = Vorn::Fsm::FsmManager::Instance();
  for (State state : {State::CheckResUpdate, State::Game}) manager->ChangeState(state);
  engine.steps(5);
  EXPECT_FALSE(engine::findComponent<UpdateResLoading>());
}

TEST_F(StartUp, AMissingVideoIsOverAtOnce) {
  std::filesystem::remove(folder + "/package/resources/UI/UIGameStartVideo.asset");
  engine.expectError("UI/UIGameStartVideo");
  engine.expectError("lua旧状态机没有销毁");
  Start();
  ChangeState(State::CGVideo);
  engine.steps(2);
  EXPECT_EQ(states, (std::vector{State::Start, State::Login, State::CGVideo, State::Login}));
}

TEST_F(StartUp, ADeviceThatCannotRunTheClientGetsOneTipAndNothingElse) {
  void (*lacks[])(engine::Device&) = {
      [](engine::Device& device) { device.shaderLevel = 29; },
      [](engine::Device& device) { device.features.supportsInstancing = false; },
      [](engine::Device& device) { device.features.supportsSetConstantBuffer = false; },
      [](engine::Device& device) { device.pixelFormats = {"RGBA32"}; },
  };
  for (auto lack : lacks) {
    engine::Device before = engine::device();
    lack(engine::device());
    states.clear();
    Start();
    engine.steps(3);
    EXPECT_EQ(states, (std::vector{State::Start, State::InvalidDevice}));
    EXPECT_EQ(engine::allComponents<UITip>().size(), 1u);

    engine::destroyNow(engine::findComponent<UITip>()->object());
    engine::destroyNow(starter->object());
    engine::device() = before;
  }
}

TEST_F(StartUp, OutsideServicesWithoutSettingsCostOnlyThemselves) {
  Write("settings.json", "{}");
  Settings::Load(folder + "/package/settings.json");
  Write("gameconfig.txt", R"({"sdkType": 1})");
  for (const char* service : {"Crash reports", "Analytics", "Chat"}) {
    engine.expectError(std::string(service) + ": client::BadSetting: The setting ");
  }
  engine.expectError("BVSDK INIT FAIL");  // no phone answers here
  engine.expectError("Nothing on this device answers");
  Start();
  engine.steps(3);
  EXPECT_EQ(states, (std::vector{State::Start, State::Login}));
}

TEST_F(StartUp, SettingsOfTheSceneReachTheResources) {
  engine::Ref<engine::SceneObject> object = engine::createAsleep("Starter");
  object->add<GameStarter>()->SkipCDN = false;
  engine::wakeTree(object);
  engine.step();
  EXPECT_FALSE(ResManager::Instance()->SkipCDN);
}

TEST_F(StartUp, WithoutStoredLevelAndDeviceTableTheQualityIsNormal) {
  std::filesystem::remove(folder + "/package/resources/Devices.json");
  engine.expectError("Export json failed");
  engine.expectError("FileNotFound: Devices");
  Start();
  engine.step();
  EXPECT_EQ(GameQuality::Instance()->CurQualityLv(), QualityLevel::Normal);
  EXPECT_EQ(Heard(), "language; state 1; normal; ");
}

TEST_F(StartUp, StoredLevelsOfAnotherVersionDontStopIt) {
  UPlayerPrefs::SetString(GameQuality::CUSTOM_GAME_QUALITY, "Cinematic");
  UPlayerPrefs::SetString("DEVICE_LEVEL_KEY" + engine::device().version, "Highest");
  engine::device().memory = 1500;
  Start();
  engine.step();
  EXPECT_EQ(GameQuality::Instance()->CurQualityLv(), QualityLevel::High);  // as the device is
  EXPECT_TRUE(Vorn::Res::AssetSystem::Initialized());
  EXPECT_EQ(PoolBase::capacity_factor, 0);  // pools keep little in so small a memory
}

// What the bus and the rules hear, in order.
struct Notices : ShellTest {
  Notices() {
    for (EEventType event : {EEventType::OnOrientationChange, EEventType::OnAppQuit,
                             EEventType::OnAppPaused, EEventType::OnAppResume}) {
      EventManager::Instance()->AddListener(
          event, [this, event](const Ref<IMessage>&) { heard.push_back(engine::enumName(event)); });
    }
  }
  ~Notices() override { engine::Loop::quit(); }  // while `heard` still stands
  void StartListening() {
    Start();
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int id, const Args& values) {
      std::string value = values.empty() ? "" : values.Get<bool>(0) ? " true" : " false";
      heard.push_back(std::to_string(id) + value);
    };
  }
  std::vector<std::string> Take() { return std::exchange(heard, {}); }

  std::vector<std::string> heard;
  using Texts = std::vector<std::string>;
};

TEST_F(Notices, TellOfPauseAndResume) {
  StartListening();
  engine::Loop::pause(true);
  engine.step();
  EXPECT_EQ(Take(), (Texts{"OnAppPaused", "9156 true"}));
  engine::device().rotations.clear();
  engine::Loop::pause(false);
  engine.step();
  EXPECT_EQ(Take(), (Texts{"OnAppResume", "9156 false"}));
  EXPECT_EQ(engine::device().rotations.size(), 2u);
}

struct LastModule : ModuleManager<LastModule> {
  void End() override {
    onEnd();
    ModuleManager::End();
  }
  std::function<void()> onEnd;
};

TEST_F(Notices, TellOfTheEndBeforeAnyModuleEnds) {
  StartListening();
  LastModule::Instance()->onEnd = [this] { heard.push_back("modules end"); };
  Game::Instance()->RegisterModuleAndRun(LastModule::Instance());
  engine::Loop::quit();
  EXPECT_EQ(Take(), (Texts{"9157", "OnAppQuit", "modules end"}));
}

TEST_F(Notices, TheScreenStaysInLandscape) {
  engine::device().orientation = engine::Orientation::Portrait;
  Start();
  EXPECT_EQ(engine::device().orientation, engine::Orientation::LandscapeLeft);
  EXPECT_EQ(Take(), Texts{});
  engine.steps(3, 0.5);
  EXPECT_EQ(Take(), Texts{"OnOrientationChange"});

  engine::device().orientation = engine::Orientation::LandscapeRight;
  engine.steps(6, 0.5);
  EXPECT_EQ(Take(), Texts{"OnOrientationChange"});
}

TEST(GameStarter, KnowsChineseText) {
  EXPECT_TRUE(GameStarter::IsChineseCharacter("中文"));
  for (const char* other : {"", "  ", "中a", "a"}) {
    EXPECT_FALSE(GameStarter::IsChineseCharacter(other)) << other;
  }
  EXPECT_FALSE(GameStarter::IsMatch("  ", ".*"));
  EXPECT_TRUE(GameStarter::IsMatch("  ", ".*", false, true));
  EXPECT_FALSE(GameStarter::IsMatch("one TWO", "two"));
  EXPECT_TRUE(GameStarter::IsMatch("one TWO", "two", true));
}

}  // namespace
}  // namespace client
