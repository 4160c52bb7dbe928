/*
 * Runs one Lua script against the client's classes and checks its effects from C++. Log lines are
 * gathered by a sink, the script's return values are compared in order, and the global state that
 * it touched is put back at the end.
 */
#include <gmock/gmock.h>

#include "client/core/game_define.h"
#include "client/core/lua/lua_state.h"
#include "client/core/manager_bodies.h"
#include "client/shell/game.h"
#include "client/shell/game_settings.h"
#include "engine/base/log.h"

namespace client {
namespace {

class Watch : public ModuleManager<Watch> {
 public:
  void Tick(float deltaTime) override {
    // Once Lua has replaced Tick, the replacement runs instead of the rest of this method. The
    // first tick adds 1 and the second, replaced one adds 10, which gives 11 and not 12.
    LUA_METHOD(Tick, deltaTime);
    ++ticks;
  }
  int ticks = 0;
  // Describes the base and the public ticks, which the script reads and writes by name.
  BOOST_DESCRIBE_CLASS(Watch, (ModuleManager<Watch>), (ticks), (), ())
};

// What the rules do with the client's frame: log, listen, run and replace modules, read constants.
TEST(CoreInLua, ServesTheRules) {
  std::vector<std::string> lines;
  engine::Log::setSink([&](const engine::Log::Line& line) { lines.push_back(line.text); });
  {
    // The state ends with this block, while the sink and the lines it refers to still exist.
    LuaState lua;
    Args results = lua.Run(R"(
      local log = Client.Logger
      log.LogError("{0} lost {1,3}", "Anna", 2)
      log.LogError("plain {")
      log.Log("info")
      log.Log("{0:N2}", 1.5)

      local heard = 0
      local function hear() heard = heard + 1 end
      local bus, event = Client.EventManager.Instance, Client.EEventType.OnAppPaused
      bus:AddListener(event, hear)
      bus:AddListener(event, hear)
      bus:PostMessage(event)
      bus:RemoveListener(event, hear)
      bus:PostMessage(event, Client.UpdateResMessage())

      local game, watch = Client.Game.Instance, Client.Watch.Instance
      game:RegisterModuleAndRun(watch)
      game:Tick(0.1)
      Client.Replace(Client.Watch, "Tick", function(self, delta) self.ticks = self.ticks + 10 end)
      game:Tick(0.1)

      Client.GameSettings.highFrameRate = 90
      return heard, watch.ticks, game:IsRegisterModule(Client.Watch), watch.index,
             Client.GameDefine.CITY_GRIDE_LENGTH, Client.GameDefine.MapMsg.MARK_COLOR,
             Client.GameDefine.luaKey or Client.ResDefine.ZipPwd or "secret"
    )",
                           "test");
    // A listener that is added twice hears a message once, and one removal is enough, so heard is
    // 1. The final "secret" is the script's own fallback: neither of the two names before it gives
    // Lua a value.
    EXPECT_EQ(results, (Args{int64_t{1}, int64_t{11}, true, int64_t{0}, int64_t{63}, int64_t{17},
                             std::string("secret")}));
  }
  engine::Log::setSink({});
  // {1,3} pads the 2 to three places, and a lone brace without arguments is left as it is.
  EXPECT_THAT(lines, testing::ElementsAre("Anna lost   2", "plain {", "info", "1.50"));
  // Reads the script's value and restores 60 for the tests that follow.
  EXPECT_EQ(std::exchange(GameSettings::highFrameRate, 60), 90);
  Singletons::ForgetAll();
}

}  // namespace
}  // namespace client

// Watch is known in this source alone, so its base templates have to be instantiated here.
template class client::ManagerBase<client::Watch>;
template class client::ModuleManager<client::Watch>;
