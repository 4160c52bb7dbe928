/*
 * Checks how the client deals with the device it runs on, in two groups. InGame brings the player
 * into the game with Lua rules that append a note whenever they are called; its tests let time
 * pass, touch the screen or change the state, then compare the notes and their order. Probes
 * answers the calls to Java with made-up values and checks the figures and reports on memory,
 * battery and device that are built from them.
 */
#include "client/core/event_manager.h"
#include "client/core/uplayer_prefs.h"
#include "client/render/quality/game_quality.h"
#include "client/shell/device/device_verify.h"
#include "client/shell/device/game_battery.h"
#include "client/shell/device/game_system_info.h"
#include "client/shell/device/power.h"
#include "client/shell/device/power_utils.h"
#include "engine/device/bridge.h"
#include "engine/frame/input.h"
#include "engine/graphics/graphics.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

// The player is in the game, and the rules note what they are to do.
struct InGame : ShellTest {
  InGame() {
    for (EEventType event : {EEventType::LowBatteryEvent, EEventType::NormalBateryEvent}) {
      // Notes the event's number. In the tests below 29 follows when power saving begins or
      // changes, and 30 when it ends.
      EventManager::Instance()->AddListener(
          event, [event](const Ref<IMessage>&) { Note(std::to_string(static_cast<int>(event))); });
    }
    Start();
    // The rules are replaced before the state changes to Game, because entering the game is what
    // makes them start the battery's watch.
    LuaManager::Instance()->LoadString(R"(
      note = function(text) heard = heard .. text .. "; " end
      QualityConfig.EnterIdleLowBatteryMode = function() note("idle") end
      QualityConfig.EnterUserLowBatteryMode = function() note("user") end
      QualityConfig.ExistLowBatteryMode = function() note("back") end
      Game.ChangeFsmState = function() Client.GameBattery.Instance:Start() end
    )");
    ChangeState(State::Game);
    engine.steps(2);
    // Drops what was noted on the way into the game, so each test begins with an empty record.
    Take();
  }
  static void Note(const std::string& text) {
    // The text becomes part of Lua source between single quotes, so it must not contain one.
    LuaManager::Instance()->LoadString("note('" + text + "')");
  }
  // Returns the notes since the last call and empties the record, so a test that calls it twice
  // sees just the new ones.
  std::string Take() {
    std::string heard = Heard();
    LuaManager::Instance()->LoadString("heard = ''");
    return heard;
  }
  void Touch() {
    engine::Input::lift(engine::Input::press({10, 10}));
    engine.steps(2);
  }

  // Fetched before the constructor's body runs, so the instance exists before Start.
  Ref<GameBattery> battery = GameBattery::Instance();
};

TEST_F(InGame, PowerIsSavedAfterFiveMinutesWithoutATouch) {
  // One second short of the five minutes; the next ten steps cross the limit.
  engine.steps(299, 1);
  EXPECT_EQ(Take(), "");
  engine.steps(10, 1);
  // Entering first calls the rules' exit function, hence "back" before "idle".
  EXPECT_EQ(Take(), "back; idle; 29; ");
  Touch();
  EXPECT_EQ(Take(), "back; 30; ");
  EXPECT_FALSE(battery->IsInLowBatteryMode());

  battery->Stop();
  // Longer than five minutes, but a stopped battery doesn't count idleness.
  engine.steps(400, 1);
  EXPECT_EQ(Take(), "");
}

TEST_F(InGame, ThePlayersOwnPowerSavingOutlastsATouch) {
  battery->EnterUserSetLowBatteryMode();
  // Asking again for a mode that is already on notes nothing.
  battery->EnterUserSetLowBatteryMode();
  EXPECT_EQ(Take(), "back; user; 29; ");
  engine.steps(310, 1);
  // Idleness comes on top of the player's choice: the rules take back what they did and then apply
  // both reasons afresh.
  EXPECT_EQ(Take(), "back; user; idle; 29; ");
  Touch();
  // The touch removes idleness alone. Saving goes on for the player's reason, so the event is 29
  // and not 30.
  EXPECT_EQ(Take(), "back; user; 29; ");
  EXPECT_TRUE(battery->IsInUserSetLowBatteryMode());
  EXPECT_FALSE(battery->IsInLongTimeIdleLowBatteryMode());
  battery->ExitLowBatteryMode();
  battery->ExitLowBatteryMode();
  EXPECT_EQ(Take(), "back; 30; ");
}

TEST_F(InGame, TheRulesMayBeginTheGameWithPowerSaving) {
  LuaManager::Instance()->LoadString(
      "Game.ChangeFsmState = function() Client.GameBattery.Instance:EnterUserSetLowBatteryMode() "
      "end");
  // Enters the game once more, now with rules that turn power saving on instead of just starting
  // the watch.
  ChangeState(State::Game);
  engine.steps(2);
  EXPECT_TRUE(GameBattery::Instance()->IsInUserSetLowBatteryMode());
  EXPECT_NE(Take().find("user; "), std::string::npos);
}

// Power saving ends when the player chooses another level, not when the rules do so to save power.
TEST_F(InGame, TheRulesMaySavePowerByALowerQuality) {
  LuaManager::Instance()->LoadString(R"(
    local quality = Client.GameQuality.Instance
    quality:SwitchLevelInt(2)
    QualityConfig.EnterUserLowBatteryMode = function() quality:SwitchLevelInt(1) end
    QualityConfig.ExistLowBatteryMode = function() quality:SwitchLevelInt(2) end
  )");
  // The functions in QualityConfig have been replaced, so Init runs again before the battery is
  // used. Two tests below do the same.
  battery->Init();
  Take();
  battery->EnterUserSetLowBatteryMode();
  // The exit function runs first and switches to level 2, which is noted as high; then the rules
  // for saving switch to level 1, noted as normal.
  EXPECT_EQ(Take(), "high; normal; 29; ");
  EXPECT_TRUE(battery->IsInLowBatteryMode());
  EXPECT_EQ(GameQuality::Instance()->CurQualityLv(), QualityLevel::Normal);
  battery->ExitLowBatteryMode();
  EXPECT_EQ(Take(), "high; 30; ");
  EXPECT_EQ(GameQuality::Instance()->CurQualityLv(), QualityLevel::High);
}

TEST_F(InGame, ATouchEndsOnlyWhatIdlenessHasBegun) {
  battery->EnterLowBatteryMode(LowBatteryReason::LowBattery);  // the rules begin to save power
  // Adds idleness to the reason that is already there; the touch may take back no more than that.
  engine.steps(310, 1);
  Touch();
  EXPECT_TRUE(battery->IsInLowBatteryMode());
  EXPECT_FALSE(battery->IsInLongTimeIdleLowBatteryMode());
  battery->ExitLowBatteryMode();

  engine.steps(310, 1);
  // The watch stops while idleness is saving power. After the touch nothing of it may remain.
  battery->Stop();
  Touch();
  EXPECT_FALSE(battery->IsInLowBatteryMode());
}

TEST_F(InGame, WhoeverComesBackToTheGameIsntIdle) {
  engine::Loop::pause(true);
  // One single step of 400 seconds passes while the game is paused. It exceeds the five minutes,
  // but time spent away isn't idleness.
  engine.steps(1, 400);
  engine::Loop::pause(false);
  engine.steps(2);
  EXPECT_FALSE(battery->IsInLowBatteryMode());
}

TEST_F(InGame, LeavingTheGameEndsPowerSaving) {
  battery->EnterUserSetLowBatteryMode();
  Take();
  ChangeState(State::InvalidDevice);
  engine.steps(2);
  EXPECT_EQ(Take(), "back; 30; ");
  // Outside the game idleness isn't counted, however long it lasts.
  engine.steps(400, 1);
  EXPECT_EQ(Take(), "");
}

TEST_F(InGame, FaultyRulesKeepNobodyInTheGame) {
  battery->EnterUserSetLowBatteryMode();
  LuaManager::Instance()->LoadString(
      "QualityConfig.ExistLowBatteryMode = function() error('a fault in the rules') end");
  battery->Init();
  battery->EnterUserSetLowBatteryMode();
  ChangeState(State::InvalidDevice);
  // Leaving the game calls the faulty exit function. Its error is logged, and the state must
  // change all the same.
  engine.expectError("a fault in the rules");
  engine.steps(2);
  EXPECT_EQ(states.back(), State::InvalidDevice);
}

TEST_F(InGame, TheRulesTakeBackWhatSavesPowerBeforeTheyEnd) {
  // The rules write a preference here instead of a note, since the preference can still be read
  // when the starter is gone.
  LuaManager::Instance()->LoadString(R"(
    QualityConfig.ExistLowBatteryMode = function() Client.UPlayerPrefs.SetInt("rate", 30) end)");
  battery->Init();
  battery->EnterUserSetLowBatteryMode();
  // Entering has called the exit function already, so the value is set to 10 to make a later call
  // visible.
  UPlayerPrefs::SetInt("rate", 10);
  engine::destroyNow(starter->object());  // the way back to the login destroys the starter
  EXPECT_EQ(UPlayerPrefs::GetInt("rate", 0), 30);
}

TEST_F(InGame, MakesRoomWhenMemoryRunsShort) {
  // The keys of waste are weak, and nothing else holds its one key. The entry disappears when Lua
  // collects its garbage, so an empty table at the end shows that a collection has run.
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.BigworldFogManager, "CloseAllUnused", function() note("fog") end)
    Client.Replace(Client.MapTreeManager, "CloseAllUnused", function() note("trees") end)
    Client.Replace(Client.EffectMngr, "CloseAllUnusedEffects", function() note("effects") end)
    Client.Replace(Client.SoldierManager, "ClearAllUnused", function() note("soldiers") end)
    waste = setmetatable({}, {__mode = "k"})
    waste[{}] = true
  )");
  engine::Loop::pause(true);
  // A pause alone frees nothing; it takes the notice of low memory.
  EXPECT_EQ(Take(), "");
  engine::Loop::lowMemory();
  EXPECT_EQ(Take(), "fog; trees; effects; soldiers; ");
  EXPECT_EQ(LuaManager::Instance()->LoadString("return next(waste)"), Args{none});

  ChangeState(State::InvalidDevice);
  engine.steps(2);
  // Once the game is left, the same notice no longer calls the managers.
  engine::Loop::lowMemory();
  EXPECT_EQ(Take(), "");
}

struct Probes : ClientTest {
  using Call = engine::Bridge::Call;
  using Value = engine::JavaValue;

  // Gives the same answer whatever the arguments are.
  static void Answer(const std::string& javaClass, const std::string& member, const Value& answer) {
    engine::Bridge::answer(javaClass, member, [answer](const Call&) { return answer; });
  }
  // The battery's facts by the number of the property, or by the name in its last notice.
  static void PutInBattery(std::map<int, int> properties, std::map<std::string, int> notice) {
    engine::Bridge::setActivity(New<engine::JavaObject>("Activity"));
    Answer("Activity", "getSystemService", New<engine::JavaObject>("Battery"));
    Answer("android.content.IntentFilter", "new", New<engine::JavaObject>("Filter"));
    Answer("Activity", "registerReceiver", New<engine::JavaObject>("Notice"));
    engine::Bridge::answer("Battery", "getIntProperty", [properties](const Call& call) -> Value {
      // Throws for a property that isn't listed, so a test has to name each one that is asked for.
      return properties.at(std::get<int>(call.arguments.at(0)));
    });
    engine::Bridge::answer("Notice", "getIntExtra", [notice](const Call& call) -> Value {
      auto found = notice.find(std::get<std::string>(call.arguments.at(0)));
      // A name that is missing from the notice yields the caller's own default, its second
      // argument, as on Android.
      return found == notice.end() ? call.arguments.at(1) : found->second;
    });
  }
};

TEST_F(Probes, AnswerNothingWhereTheDeviceHasNoSuchClass) {
  // No answers are registered in this test, so numbers fall back to 0 and texts to nothing.
  EXPECT_EQ(MemoryUtils::UsedTotalSize(), 0);
  EXPECT_EQ(MemoryUtils::GraphicsUsedSize(), 0);
  EXPECT_EQ(MemoryUtils::cpuModel() + MemoryUtils::socBoard(), "");
  EXPECT_EQ(Power::electricity(), 0);
  EXPECT_EQ(Power::capacity(), 0);
  EXPECT_EQ(Power::temperature(), 0);
}

TEST_F(Probes, KnowTheBattery) {
  PutInBattery({{1, 2'000'000}, {2, -250'000}, {4, 50}}, {{"voltage", 3900}});
  // 2,000,000 is 2000 in thousandths, and as this is 50 percent of the charge, the full battery
  // holds 4000.
  EXPECT_EQ(Power::capacity(), 4000);
  EXPECT_EQ(Power::electricity(), -250);
  // The notice has no temperature, so the default comes back.
  EXPECT_EQ(Power::temperature(), -1);
  // The power is -250 times 3.9, which is -975, and 4000 divided by 250 gives the 16 hours.
  EXPECT_EQ(PowerUtils::CurPowerState(),
            "<size=40>电池总容量4000毫安,电压3.9伏</size>"
            "<size=40>实时电流-250毫安,实时功率-975,满电量能玩16.00小时</size>");
  // A small figure is taken to be in milliamperes already, a large one is divided by 1000.
  EXPECT_EQ(Power::ToMA(9999), 9999);
  EXPECT_EQ(Power::ToMA(250'000), 250);
}

TEST_F(Probes, AnEmptyBatteryHasNoCapacity) {
  // Charge, current and percentage are all 0, so neither the capacity nor the hours can be had by
  // division; both are reported as 0.
  PutInBattery({{1, 0}, {2, 0}, {4, 0}}, {{"temperature", 315}});
  EXPECT_EQ(Power::capacity(), 0);
  EXPECT_EQ(Power::temperature(), 315);
  EXPECT_NE(PowerUtils::CurPowerState().find("满电量能玩0.00小时"), std::string::npos);
}

TEST_F(Probes, ReportWhatAssetsTake) {
  // 5 shifted by 30 is 5 GB, reported as 5120 MB. It wouldn't fit into an int, hence the 64 bits.
  Answer("com.game.libutility.MemInfo", "getCurProcessUsedMemoryByte", int64_t{5} << 30);
  std::vector<Ref<engine::Texture>> textures{New<engine::Texture>(), New<engine::Texture>()};
  textures[0]->readable = true;
  // 1024 by 1024 pixels of 4 bytes make the 4096 KB; the render texture's 512 by 512 make 1024 KB.
  textures[1]->width = textures[1]->height = 1024;
  auto screen = New<engine::RenderTexture>(engine::RenderTexture::Description{.size = {512, 512}});
  std::string report = MemoryUtils::GetMemoryInfo();
  EXPECT_EQ(
      report.find("Memory Used 5120MB\nGraphics Used 0MB\nTexture 2/4096KB\nReadable Texture 1\n"
                  "RenderTexture 1/1024KB\nMesh 0/0KB\n"),
      0u)
      << report;
  EXPECT_EQ(GameSystemInfo::GetSystemMemoryInfo().find("<size=40>\nTextureTotalMemory:5.0"), 0u);
  // Held until the end, so that at least one object of this class is there to be counted.
  auto tower = New<engine::SceneObject>("tower");
  EXPECT_GT(MemoryUtils::GetUsedByType(ClassRef::Of<engine::SceneObject>()).totalNum, 0);
}

TEST_F(Probes, ReportTheDevice) {
  // The 315 is in tenths of a degree and appears as 31.5 in the report.
  PutInBattery({{1, 0}, {2, 0}, {4, 0}}, {{"temperature", 315}});
  engine::device().resolutions = {{1920, 1080}, {1280, 720}};
  std::string report = DeviceVerify::GetDeviceInfoDetail();
  size_t at = 0;
  for (const char* line : {
           "============================ Device Info ============================\n",
           "deviceSupport:True\n",
           "systemMemorySize:4096MB\n",
           "current Resolution: 1920 x 1080 R:60\n support 1 Resolution: 1920 x 1080 R:60\n"
           " support 2 Resolution: 1280 x 720 R:60\n",
           "power temperature:31.5℃\n",
           "supports32bitsIndexBuffer:True\n",
           "maxComputeBufferInputsHull:8\n",
           "Support VertexAttributeFormat:Float32 dim:4\n",
           "Support Either Format:RGBAFloat / Render\n",
       }) {
    // Each search begins where the former line was found, so the order of the lines is checked,
    // too.
    at = report.find(line, at);
    // Stops at the first missing line, because a search from npos could find none of the others.
    ASSERT_NE(at, std::string::npos) << line << " is missing in\n" << report;
  }
  EXPECT_NE(GameSystemInfo::GetNormalSystemInfo().find(
                "\nOperatSystem Info:-------------------------------\nOperatingSystem:Headless\n"),
            std::string::npos);
}

}  // namespace
}  // namespace client
