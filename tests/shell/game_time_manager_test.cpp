/*
 * Checks that the server's time comes from the Lua rules after Init() has bound them, with the
 * engine's clock as the fallback, and that the fastest of several hosts is chosen.
 */
#include "client/shell/net/game_time_manager.h"

#include "client/shell/net/ping_helper.h"
#include "engine/frame/time.h"
#include "tests/shell/shell_test.h"

namespace client {
namespace {

using GameTime = ShellTest;

TEST_F(GameTime, ComesFromTheRulesOnceTheyAreBound) {
  Start();
  engine.steps(3);
  Ref<LuaManager> rules = LuaManager::Instance();
  rules->LoadString(R"(NetSystem = {
    GetServerTime = function() return 1e12 + 0.5 end,
    GetFormatUtcServerTime = function(format) return format .. "!" end,
  })");
  // The clock is in milliseconds. No step follows in this test, so later answers can be compared
  // exactly.
  double clock = engine::Time::now() * 1000.0;
  Ref<GameTimeManager> time = GameTimeManager::Instance();
  // The rules have their functions already, but before Init() the clock and an empty text are the
  // answers.
  EXPECT_EQ(time->GetServerTime(), clock);
  EXPECT_EQ(time->GetFormatUtcServerTime("HH:mm"), "");

  time->Init();
  EXPECT_EQ(time->GetServerTime(), 1e12 + 0.5);
  EXPECT_EQ(time->GetFormatUtcServerTime("HH:mm"), "HH:mm!");
  EXPECT_EQ(time->GetCurNetWorkDelay(), 0);

  engine.expectError("no clock");
  rules->LoadString("NetSystem.GetServerTime = function() error('no clock') end");
  // Binds again to pick up the new function. As that one fails, the clock steps in.
  time->Init();
  EXPECT_EQ(time->GetServerTime(), clock);

  // The bound functions belong to the Lua state, so with it gone the answer is empty again.
  rules->DestoryLua(false);
  EXPECT_EQ(time->GetFormatUtcServerTime("HH:mm"), "");
}

TEST_F(GameTime, TheFastestHostIsTheFirstOfEquals) {
  Start();
  engine.steps(3);
  // A time of 0 means no answer and must not win as the smallest. near and alike tie at 40, and
  // the one listed first is taken.
  LuaManager::Instance()->LoadString(R"(
    local times = { silent = 0, near = 40, alike = 40, far = 90 }
    Client.Replace(Client.PingHelper, "GetRoundtripTime", function(host) return times[host] end)
  )");
  EXPECT_EQ(PingHelper::GetFasterUrl({"silent", "far", "near", "alike"}), "near");
  EXPECT_EQ(PingHelper::GetFasterUrl({"silent"}), "");
  EXPECT_EQ(PingHelper::GetFasterUrl({}), "");
}

}  // namespace
}  // namespace client
