#include "engine/services/services.h"

#include "client/shell/sdk/bugly_custom_ins.h"
#include "client/shell/sdk/push_manager.h"
#include "client/shell/sdk/sdk_manager.h"
#include "client/shell/sdk/tap_sdk_manager.h"
#include "engine/frame/time.h"
#include "engine/services/analytics_stand_in.h"
#include "engine/services/crash_reports_stand_in.h"
#include "engine/services/notifications_stand_in.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

using Calls = std::vector<engine::Recorder::Call>;

struct CrashReportsTest : ClientTest {
  CrashReportsTest() { engine::services().crashReports = reports; }
  Ref<engine::CrashReportsStandIn> reports = New<engine::CrashReportsStandIn>();
};

TEST_F(CrashReportsTest, StartOnceEverythingIsSet) {
  engine::device().debugBuild = true;
  BuglyCustomIns::instance()->InitBugly();
  Calls calls = reports->takeCalls();
  ASSERT_EQ(calls.size(), 5u);
  EXPECT_EQ(calls.back()[0], "write");
  calls.pop_back();
  EXPECT_EQ(calls, (Calls{{"setDebug", "true"},
                          {"start", "e7c3a18b06"},
                          {"setReportLevel", "Assert"},
                          {"catchUncaught"}}));
}

TEST_F(CrashReportsTest, NameAPlayerAlsoWhenThereIsNone) {
  BuglyCustomIns::instance()->SetBuglyUserId("42");
  EXPECT_FALSE(engine.logged("获取的玩家id为空"));
  BuglyCustomIns::instance()->SetBuglyUserId("");
  EXPECT_TRUE(engine.logged("获取的玩家id为空"));
  EXPECT_EQ(reports->takeCalls(), (Calls{{"setUser", "42"}, {"setUser", "emptyuser"}}));
}

struct AnalyticsTest : ClientTest {
  AnalyticsTest() {
    engine::services().analytics = analytics;
    SDKManager::Instance()->sdkType = ESDKType::BVSDK;
  }
  Ref<engine::AnalyticsStandIn> analytics = New<engine::AnalyticsStandIn>();
};

TEST_F(AnalyticsTest, CountAnEventOnceAndOnlyForAKnownUser) {
  const std::string event = TapSDKManager::EVENT_KEY_START_SDK_INIT;
  TapSDKManager::TrackEvent(event);
  EXPECT_EQ(analytics->takeCalls(), Calls{});

  TapSDKManager::SetUserId("a");
  TapSDKManager::TrackEvent(event);
  TapSDKManager::TrackEvent(event);
  EXPECT_EQ(analytics->takeCalls(), (Calls{{"setUser", "a"}, {"track", "#1start_sdk_init"}}));

  // The next run of the game on this device.
  Singletons::ForgetAll();
  SDKManager::Instance()->sdkType = ESDKType::BVSDK;
  TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_CG_END);
  TapSDKManager::SetUserId("a");
  TapSDKManager::TrackEvent(event);
  EXPECT_EQ(analytics->takeCalls(), (Calls{{"setUser", "a"}}));
}

TEST_F(AnalyticsTest, HearNothingOfPlayersWithoutAPublisher) {
  SDKManager::Instance()->sdkType = ESDKType::NOSDK;
  TapSDKManager::SetUserId("a");
  TapSDKManager::SetUserInfo("s1", "Ann", 3);
  TapSDKManager::TrackEvent("event");
  EXPECT_EQ(analytics->takeCalls(), Calls{});

  SDKManager::Instance()->sdkType = ESDKType::BVSDK;
  TapSDKManager::TrackEvent("event");  // no user was named yet
  EXPECT_EQ(analytics->takeCalls(), Calls{});
}

struct NotificationsTest : ShellTest {
  NotificationsTest() { engine::services().notifications = notifications; }

  static int64_t At(int day, int hour, int minute) {
    std::tm time{};
    time.tm_year = 124;
    time.tm_mon = 4;
    time.tm_mday = day;
    time.tm_hour = hour;
    time.tm_min = minute;
    time.tm_isdst = -1;
    return std::mktime(&time);
  }
  Ref<engine::NotificationsStandIn> notifications = New<engine::NotificationsStandIn>();
};

TEST_F(NotificationsTest, ComeDailyAtAnHourOrOnceAfterADelay) {
  struct Case {
    int hour, minute, time;
    bool repeat;
    int64_t fires;
  } cases[] = {
      {19, 30, 20, true, At(31, 20, 0)},     {20, 0, 20, true, At(32, 20, 0)},
      {20, 10, 20, true, At(32, 20, 0)},     {0, 10, 0, true, At(32, 0, 0)},
      {19, 30, 3600, false, At(31, 20, 30)},
  };
  for (const Case& one : cases) {
    SCOPED_TRACE(std::to_string(one.hour) + ":" + std::to_string(one.minute));
    engine::Time::setCalendar(At(31, one.hour, one.minute));
    PushManager::Instance()->PushMsg("Title", "Text", one.time, one.repeat);
    auto [notification, channel] = notifications->waiting.back();
    EXPECT_EQ(notification.fireTime, one.fires);
    EXPECT_EQ(notification.repeatInterval, one.repeat ? 86400 : 0);
    EXPECT_EQ(channel, "1001");
  }
}

TEST_F(NotificationsTest, AreTakenBackWhenTheGameIsInFront) {
  PushManager::Instance()->PushMsg("Left over", "", 60, false);
  Start();
  EXPECT_EQ(notifications->waiting.size(), 0u);
  ASSERT_EQ(notifications->channels.size(), 1u);
  EXPECT_EQ(notifications->channels[0].id, "1001");

  PushManager::Instance()->PushMsg("Come back", "", 60, false);
  engine::Loop::pause(true);
  engine.step();
  EXPECT_EQ(notifications->waiting.size(), 1u);
  engine::Loop::pause(false);
  engine.step();
  EXPECT_EQ(notifications->waiting.size(), 0u);
}

}  // namespace
}  // namespace client
