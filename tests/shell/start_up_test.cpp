#include "client/assets/game_scene_manager.h"
#include "client/assets/res_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/guide_manager.h"
#include "client/core/event_manager.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/manager_bodies.h"
#include "client/core/pools/pool_base.h"
#include "client/core/uplayer_prefs.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/render/quality/game_quality.h"
#include "client/scene/uinput.h"
#include "client/shell/fsm/fsm_cg_video.h"
#include "client/shell/game.h"
#include "client/shell/game_settings.h"
#include "client/shell/update_res_loading.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "client/ui/panels/ui_game_start_video.h"
#include "client/ui/panels/ui_logo.h"
#include "client/ui/panels/ui_tip.h"
#include "client/world/environment/enviroment_time_manager.h"
#include "client/world/environment/weather_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/map/levels/level_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "client/world/scene/marks/mark_manager.h"
#include "client/world/territory/map_area_line_manager.h"
#include "client/world/territory/territory_manager.h"
#include "engine/assets/assets.h"
#include "engine/assets/builtin.h"
#include "engine/assets/template.h"
#include "engine/frame/time.h"
#include "engine/ui/ui.h"
#include "tests/screens.h"
#include "tests/shell/shell_test.h"
#include "tests/video_file.h"

namespace client {
namespace {

struct StartUp : ShellTest {
  // Copies a resource from the sample's application.
  void TakeFromSample(const std::string& resource) {
    const std::string path = "package/resources/" + resource, own = folder + "/" + path;
    std::filesystem::create_directories(std::filesystem::path(own).parent_path());
    std::filesystem::copy("content/" + path, own,
                          std::filesystem::copy_options::overwrite_existing |
                              std::filesystem::copy_options::recursive);
  }
  static Ref<engine::Transform> Place(const std::string& path) {
    return engine::findObject(path, engine::Finding::AlsoHidden)->transform();
  }
};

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

TEST_F(StartUp, TheFirstThingThatThePlayerSeesStandsOnHisScreen) {
  for (const char* part :
       {"layers.json", "scenes/start.asset", "Meshes", "Materials", "Shaders", "UI/UITip.asset"}) {
    TakeFromSample(part);
  }
  for (const Screen& screen : screens) {
    SCOPED_TRACE(screen.name);
    take(screen);
    auto scene = engine::Builtin::load<engine::SceneFile>("scenes/start")->build();
    Ref<engine::SceneObject> logo = Place("GameStarter/Logo")->object();
    logo->transform()->setParent(none);
    // The other objects of the scene would start the client.
    for (const auto& root : scene) engine::destroyNow(root);
    engine::wakeTree(logo);
    const engine::Vec2 middle{screen.pixels.x / 2.0f, screen.pixels.y / 2.0f};
    EXPECT_EQ(middleOf(Place("Logo/Background/Name")), middle);
    engine::destroyNow(logo);

    auto tip = engine::copy(engine::Builtin::load<engine::Template>("UI/UITip"));
    engine.step();
    Ref<engine::Button> quit = tip->get<UITip>()->btn;
    bool isPressed = false;
    quit->onClick.clear();  // the button's own listener would end the application
    quit->onClick.add([&] { isPressed = true; });
    for (const char* part : {"UITip(Clone)/Message", "UITip(Clone)/Quit"}) {
      EXPECT_TRUE(isOnScreen(Place(part))) << part;
    }
    tap(engine, middleOf(quit->transform()));
    EXPECT_TRUE(isPressed);
    engine::destroyNow(tip);
  }
}

TEST_F(StartUp, OutsideServicesWithoutSettingsCostOnlyThemselves) {
  Write("settings.json", "{}");
  Settings::Load(folder + "/package/settings.json");
  Write("gameconfig.txt", R"({"sdkType": 1})");
  for (const char* service : {"Crash reports", "Analytics", "Chat"}) {
    engine.expectError(std::string(service) + ": client::BadSetting: The setting ");
  }
  engine.expectError("BVSDK INIT FAIL");  // the start of the SDK fails, since no phone answers here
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
  // The quality that suits the device.
  EXPECT_EQ(GameQuality::Instance()->CurQualityLv(), QualityLevel::High);
  EXPECT_TRUE(Vorn::Res::AssetSystem::Initialized());
  EXPECT_EQ(PoolBase::capacity_factor, 0);  // pools keep little in so small a memory
}

TEST_F(StartUp, NothingStaysLockedByFormerRules) {
  Start();
  const std::function<void()> logins[] = {
      [&] {
        engine::destroyNow(starter->object());
        Start();
      },
      [&] {
        engine.expectError("lua旧状态机没有销毁");
        Vorn::Fsm::FsmManager::Instance()->ChangeState(State::Login);
        engine.steps(2);
      },
  };
  for (const auto& login : logins) {
    Ref<GameQuality> quality = GameQuality::Instance();
    quality->LockSetBloom(false);
    quality->LockSceneCameraResolution(0.3f, true);
    GameSettings::SetFrameRate(30);
    GameSettings::LockFrameRate(20);
    engine::Time::setScale(0);
    Ref<BigWorldManager> world = BigWorldManager::Instance();
    world->ControlInputSystemTap(false);
    world->ControlInputSystemDrag(false);
    world->ControlInputSystemScale(false);
    UInput::Instance()->multiTouchEnabled(false);
    EnviromentTimeManager::Instance()->UpdateEnviroment(static_cast<int>(TimeEnum::Night));
    WeatherManager::Instance()->Init();
    WeatherManager::Instance()->ChangeWeather(static_cast<int>(WeatherEnum::Rain));
    GuideManager::Instance()->NewGuideFinish(true);
    Ref<TerritoryManager> land = TerritoryManager::Instance();
    MapConfigManager::Instance()->TerritorySize = 20;
    MapConfigManager::Instance()->TerritoryMapSize = {4, 4};
    land->OnMapLoad();
    land->SetVersion(7);
    land->AreaValidType = TerritoryManager::EAreaValidType::OutAndLeague;
    land->SetFilterState(false);
    quality->SetRainEffectEnable(false);
    quality->SetGlobalBaseMipmapLevel(2);
    GameUtility::SetScreenBrightness(0.2f);
    GameSettings::SetDefualtFrameRate(20, 40);
    UInput::Instance()->SetScreenIgnorePer(0.4f);
    UInput::Instance()->ignoreTouchLengthMin = 300;
    AudioManager::Instance()->SetVolume(EAudioLayer::Music, 0.2f);
    AudioManager::Instance()->Mute(EAudioLayer::Voice, true);
    Vorn::ShootingGame::ShootEffectManager::effectSwitch = false;
    ArmManager::Instance();  // knows what the former player's server has told without a world
    CastleManager::Instance();
    MarkManager::Instance();
    LevelManager::Instance();
    login();
    EXPECT_EQ(land->GetVersion(), 0);  // the next player's server tells all of its land
    EXPECT_EQ(land->AreaValidType, TerritoryManager::EAreaValidType::InUnion);
    EXPECT_FALSE(ArmManager::InstanceIfAlive() || CastleManager::InstanceIfAlive());
    EXPECT_FALSE(MarkManager::InstanceIfAlive() || LevelManager::InstanceIfAlive());
    land->OnMapLoad();
    Ref<MapAreaLineManager> borders = MapAreaLineManager::Instance();
    borders->SpawnAreaLine(1, {0}, engine::Color::white, MapAreaLineEnum::Solid, false);
    EXPECT_EQ(borders->GetAllLines(false).size(), 1u);
    // The rules answer now that the tutorial isn't finished.
    EXPECT_FALSE(GuideManager::Instance()->NewGuideFinish());
    EXPECT_EQ(engine::device().targetFrameRate, 30);
    EXPECT_EQ(engine::Time::scale(), 1);
    EXPECT_FALSE(quality->IsLockBloomDisable());
    EXPECT_EQ(quality->GetCurGlobalCameraResolution(), 1);
    Ref<UInput> fingers = UInput::Instance();
    EXPECT_FALSE(fingers->banTapScreen || fingers->banDragScreen || fingers->banScaleScreen);
    EXPECT_TRUE(fingers->multiTouchEnabled());
    EXPECT_EQ(fingers->ignoreTouchLengthMin, 20);
    EXPECT_TRUE(quality->IsRainEffectEnable());
    EXPECT_EQ(quality->GetGlobalBaseMipmapLevel(), 0);
    EXPECT_EQ(engine::device().brightness, -1);  // -1 leaves the brightness to the phone's settings
    EXPECT_EQ(GameSettings::highFrameRate, 60);
    EXPECT_EQ(AudioManager::Instance()->GetVolume(EAudioLayer::Music), 1);
    EXPECT_FALSE(AudioManager::Instance()->IsMute(EAudioLayer::Voice));
    EXPECT_TRUE(Vorn::ShootingGame::ShootEffectManager::effectSwitch);
    EXPECT_EQ(EnviromentTimeManager::Instance()->GetCurTime(), static_cast<int>(TimeEnum::DayTime));
    EXPECT_NE(WeatherManager::Instance()->GetCurWeather(), static_cast<int>(WeatherEnum::Rain));
  }
}

TEST_F(StartUp, ScenesOfFormerRulesAreClosed) {
  engine.finishAll = true;
  Write("resources/scenes/Yard.asset", R"({"class": "SceneFile", "objects": [{"name": "Fence"}]})");
  Start();
  engine.steps(3);
  GameSceneManager::Instance()->LoadAdditionScene("Yard", true, none);
  engine.steps(6);
  EXPECT_TRUE(engine::findObject("Fence"));
  Vorn::Fsm::FsmManager::Instance()->ChangeState(State::Login);
  LuaManager::Instance()->DestoryLua(false);
  engine.steps(3);
  EXPECT_FALSE(engine::findObject("Fence"));
  EXPECT_EQ(Heard(), "language; state 1; high; ");
}

// The first scene with a logo, and a video that lasts a second.
struct Opening : StartUp {
  Opening() {
    engine.finishAll = true;
    WriteVideo("video01");
    WriteVideo("video01_low");
    TakeFromSample("UI/UIGameStartVideo.asset");
    Ref<engine::SceneObject> scene = engine::createAsleep("Start");
    starter = scene->add<GameStarter>();
    starter->setEnabled(false);
    logo = scene->add<UILogo>();
    logo->gameStarter = starter;
    logo->logoCamera = scene->add<engine::Camera>();
    logo->imageBg = scene->add<engine::CanvasGroup>();
    logo->IsShowLogo = true;
    engine::wakeTree(scene);
  }
  void WriteVideo(const std::string& name) {
    Write("CG/CGVideo/" + name + ".mp4", beginOfVideo);
    Write("CG/CGVideo/" + name + ".mp4.json", R"({"length": 1, "frameRate": 10})");
  }
  // Plays the first login, and answers after how many frames it comes back there.
  int FramesUntilLogin() {
    engine.steps(3);
    Vorn::Fsm::FsmManager::Instance()->ChangeState(State::CGVideo);
    LuaManager::Instance()->DestoryLua(false);
    int frames = 0;
    while (states.back() == State::CGVideo && frames < 100) {
      engine.step();
      ++frames;
      if (eachFrame) eachFrame(frames);
    }
    return frames;
  }
  Weak<UILogo> logo;
  std::function<void(int)> eachFrame;
};

TEST_F(Opening, TheLogoGoesWhenTheStartHasComeFurther) {
  engine.steps(9);
  EXPECT_FALSE(UILogo::LogoIsEnd);
  EXPECT_EQ(logo->logoCamera->depth, 20);
  EXPECT_EQ(states.back(), State::Login);  // the login begins behind the video
  engine.steps(4);
  EXPECT_TRUE(UILogo::LogoIsEnd);
  EXPECT_EQ(logo->logoCamera->depth, 1);
  EXPECT_EQ(logo->imageBg->alpha, 0);
}

TEST_F(Opening, TheLogoEndsAfterFiveSecondsAlsoWhenTheStartIsStuck) {
  logo->gameStarter = none;
  engine.steps(49);
  EXPECT_FALSE(UILogo::LogoIsEnd);
  engine.steps(6);
  EXPECT_TRUE(UILogo::LogoIsEnd);
}

TEST_F(Opening, TheVideoWaitsForTheLogoAndLeadsToTheLogin) {
  eachFrame = [this](int) {
    if (states.back() != State::CGVideo) return;
    auto camera = engine::findObject("UIGameStartVideo(Clone)/Camera");
    if (!camera) return;
    EXPECT_EQ(camera->get<engine::Camera>()->depth, UILogo::LogoIsEnd ? 100 : -100);
  };
  int frames = FramesUntilLogin();
  EXPECT_GT(frames, 15);
  EXPECT_LT(frames, 25);
}

TEST_F(Opening, TheVideoHasTheSubtitlesThatItsEntryNames) {
  Write("resources/CGSubtitles/English.asset",
        R"({"class": "SubtitleConfig", "subtitles": [{"duration": 9, "text": "Once"}]})");
  Write("resources/CGSubtitles/All.asset",
        R"({"class": "SubtitlesI18NConfig", "subtitles": [
            {"subtitleLanguage": "en", "subtitleConfig": "CGSubtitles/English"}]})");
  engine.steps(15);  // the video begins behind the logo
  auto video = engine::copy(engine::Builtin::load<engine::Template>("UI/UIGameStartVideo"));
  auto entries = video->get<UIGameStartVideo>()->VideoDataList();
  for (const auto& entry : entries) entry->subtitlePath = "CGSubtitles/All";
  engine.steps(6);
  Ref<engine::Transform> line = Place("UIGameStartVideo(Clone)/Player/SubtitleText");
  EXPECT_EQ(line->object()->get<engine::TextView>()->text(), "Once");
  EXPECT_TRUE(isOnScreen(line));
}

TEST_F(Opening, ATapAnywhereAndOneOnTheButtonSkipTheVideo) {
  for (const Screen& screen : screens) {
    SCOPED_TRACE(screen.name);
    take(screen);
    eachFrame = [&, finger = 0](int frame) mutable {
      auto skip = [] { return Place("UIGameStartVideo(Clone)/Skip"); };
      if (frame == 2) finger = engine::Input::press({screen.pixels.x / 3.0f, 200});
      if (frame == 5) {
        EXPECT_TRUE(skip()->object()->active() && isOnScreen(skip()));
        finger = engine::Input::press(middleOf(skip()));
      }
      if (frame == 3 || frame == 6) engine::Input::lift(finger);
    };
    EXPECT_LT(FramesUntilLogin(), 10);
  }
}

// The start goes on, whatever is wrong with the video.
TEST_F(Opening, NoFaultOfTheVideoKeepsThePlayerFromTheLogin) {
  const std::pair<const char*, std::function<void()>> faults[] = {
      {"destroyed",
       [this] {
         eachFrame = [](int frame) {
           if (frame == 2) engine::destroy(engine::findObject("UIGameStartVideo(Clone)"));
         };
       }},
      {"broken", [this] { Write("CG/CGVideo/video01.mp4", "nothing"); }},
      {"missing", [this] { std::filesystem::remove_all(folder + "/package/CG"); }},
  };
  for (const auto& [name, play] : faults) {
    SCOPED_TRACE(name);
    play();
    if (name == std::string("missing")) engine.expectError("no such file");
    if (name == std::string("broken")) engine.expectError("no MP4 video");
    EXPECT_LT(FramesUntilLogin(), 10);
    eachFrame = nullptr;
  }
}

TEST_F(Opening, ALogoThatIsTakenAwayKeepsNobodyWaiting) {
  engine.steps(3);
  engine::destroy(logo.lock());
  engine.step();
  EXPECT_TRUE(UILogo::LogoIsEnd);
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
  ~Notices() override { engine::Loop::quit(); }  // quits while `heard` still stands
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

  engine::Time::setScale(0);               // notices come also while the game is paused
  engine::device().screen = {2000, 1800};  // a phone that is unfolded
  engine.steps(2, 0.5);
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
