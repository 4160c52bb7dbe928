#pragma once
#include <chrono>
#include <thread>

#include "client/core/crypt.h"
#include "client/core/settings.h"
#include "client/shell/net/net_manager.h"
#include "tests/peers/game_server.h"
#include "tests/shell/shell_test.h"

namespace client {

// A client with rules, and a game server for it. Game time stands still unless a test moves it.
class NetTest : public ShellTest {
 protected:
  NetTest() {
    Settings::Set("serverSeed", Crypt::ToHex(engine::toBytes(seed)));
    Start();
    Until([] { return LuaManager::Instance()->LuaEnvExist(); });
    LuaManager::Instance()->LoadString(R"(
      heard = ""
      NetSystem = {
        OnNoticeNetState = function(state) heard = heard .. state .. " " end,
        OnNoticeNetReachChange = function(network) heard = heard .. "network " .. network .. " " end,
      })");
    LuaManager::Instance()->FunHandleMsg = [this](uint16_t number, const Bytes& body) {
      messages.push_back(std::to_string(number) + ":" + engine::toText(body));
    };
  }
  ~NetTest() override {
    engine::Loop::quit();
    EXPECT_EQ(server.complaint(), "");
  }

  // Runs frames until a condition holds; false when that takes too long.
  template <class Condition>
  bool Until(Condition&& condition) {
    using Clock = std::chrono::steady_clock;
    for (auto start = Clock::now(); Clock::now() - start < std::chrono::minutes(2);) {
      if (condition()) return true;
      engine.step(0);
      std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
    return false;
  }
  bool UntilState(ENetworkState state) {
    return Until([&] { return Net()->State() == state; });
  }
  static Ref<NetManager> Net() { return NetManager::Instance(); }
  void Connect() { Net()->ConnectServer("127.0.0.1", server.port()); }
  bool ConnectWhole() {
    Connect();
    return Until([] { return Net()->IsReady(); });
  }
  // Whether all goes well again: a new connection carries a message there and back.
  bool WorksAgain() {
    server.behave({});
    messages.clear();
    if (!ConnectWhole()) return false;
    Net()->SendBytesMsg(9, engine::toBytes("again"));
    bool isBack = Until([&] { return !messages.empty(); }) && messages.back() == "9:again";
    Net()->DisconnectServer(DisconnectReason::Other);
    return isBack;
  }
  std::string TakeHeard() {
    std::string text = Heard();
    LuaManager::Instance()->LoadString("heard = ''");
    return text;
  }

  const std::string seed = "a mask of just thirty-two bytes!";
  GameServer server{seed};
  std::vector<std::string> messages;  // messages that the rules got, as "number:body"
};

}  // namespace client
