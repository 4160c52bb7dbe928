// An evening in the sample's world, whose server tells which armies stand where. On a bad day it cuts the line, hangs, and
// tells late or twice, while the phone sleeps, rings and runs out of memory. In the end all must be as on a good one.
#include <cstdlib>
#include <random>

#include "client/core/crypt.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/game_starter.h"
#include "client/shell/net/net_manager.h"
#include "engine/base/file.h"
#include "engine/device/bridge.h"
#include "tests/peers/game_server.h"
#include "tests/play_fixture.h"

namespace client {
namespace {

using engine::Loop;

// Each message of the server tells all, and its number: what is older than the latest is passed over.
constexpr const char* rules = R"lua(
  local map, Vec2, Vec3, goals = Client.BigWorldManager.Instance, Client.engine.Vec2, Client.engine.Vec3, {}
  latest = 0
  function NetSystem.March()   -- a new connection asks for all
    NetSystem.marching = true
    Client.NetManager.Instance:SendBytesMsg(2000, "")
  end
  local own, sign = NetSystem.HandleMsg, 1000
  function NetSystem.HandleMsg(message, body)
    own(sign, "")   -- the server is alive
    local number = tonumber(body:match("^%d+"))
    if message ~= 2001 or number <= latest then return end
    latest = number
    local told = {}
    for uid, x, z in body:gmatch(" (%d+):(%d+),(%d+)") do told[tonumber(uid)] = Vec2(tonumber(x), tonumber(z)) end
    for uid in pairs(goals) do
      if not told[uid] then map:DeleteArmy(uid, true) goals[uid] = nil end
    end
    for uid, goal in pairs(told) do
      if not goals[uid] then
        map:SpwanArmyByFormat(uid, 1, 60, 0, Client.ArmType.HUMEN, Vec3(goal.x, 0, goal.y), true, Vec2(1, 0), false)
      elseif goals[uid] ~= goal then
        Armies.March(uid, goal)
      end
      goals[uid] = goal
    end
  end
  function Places()
    local places = ""
    for uid = 1, 9 do
      local place = goals[uid] and map:GetArmyClientWorldPos(uid)
      if place then places = places .. string.format(" %d:%.0f,%.0f", uid, place.x, place.z) end
    end
    return places
  end
)lua";

class Evening : public ClientTest {
 protected:
  struct End {
    std::map<std::string, int> seen;
    std::string places, stored;
  };

  Evening() {
    engine::device().dataFolder = "content";
    engine::device().packageFolder = "content/package";
    Settings::Set("serverSeed", Crypt::ToHex(engine::toBytes(seed_)));
    setenv("GAME_SERVER", ("127.0.0.1:" + std::to_string(server_.port())).c_str(), 1);
    server_.behave(sound_);
    auto phone = engine::readFile("content/phone.json");
    engine::Bridge::answerFrom(engine::toText(phone.value()));
    engine::Bridge::setActivity(New<engine::JavaObject>("android.app.Activity"));
  }

  void frames(int count) {
    for (int i = 0; i < count; ++i) {
      engine.step(0.05);
      answer();
    }
  }
  template <class Condition>
  void until(const char* what, Condition&& isSo) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
    while (!isSo()) {
      ASSERT_LT(std::chrono::steady_clock::now(), end) << "never: " << what;
      engine.step(0.005);  // the server needs some real time
      answer();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  }

  // Plays one evening, from the start of the client to its end.
  End play(unsigned seed, bool isBad) {
    std::mt19937 story(seed), trouble(seed);
    armies_.clear();
    number_ = 0;
    std::filesystem::remove_all(engine::device().persistentFolder);
    UPlayerPrefs::SetInt("CGVideoShow", 1);
    engine::openSceneNow("start");
    until("the world",
          [] { return LuaManager::Instance()->LuaEnvExist() && isTrue("World.ready"); });
    Run(rules);
    NetManager::Instance()->DisconnectServer(DisconnectReason::Other);
    for (int i = 0; i < 12; ++i) {
      news(story);
      choose(story);
      if (isBad) spoil(i == 0 ? 1 : trouble() % 8);
      frames(static_cast<int>(story() % 60));
    }
    server_.behave(sound_);
    until("a connection", [] { return NetManager::Instance()->IsReady(); });
    tell();
    until("the latest news", [&] { return isTrue("latest == " + std::to_string(number_)); });
    Run("Client.BigWorldManager.Instance:MoveCameraToPosImmediate(Client.engine.Vec3(480, 0, 480), "
        "40)");
    frames(1200);  // a minute, in which all arrive
    Loop::pause(true);
    Run("places = Places()");
    End end{Picture::drawn(), Global("places"), ""};
    end.stored = engine::toText(
        engine::readFile(engine::device().persistentFolder + "/prefs.json").value_or(Bytes()));
    engine::destroyNow(GameStarter::Instance->object());
    Singletons::ForgetAll();
    Vorn::Res::AssetSystem::Reset();
    return end;
  }

 private:
  struct Picture : PlayTest {
    using PlayTest::drawn;
  };

  static bool isTrue(const std::string& condition) {
    Run("isSo = " + condition);
    return Global<bool>("isSo");
  }

  size_t asked() const {
    size_t count = 0;
    for (const GameServer::Message& message : server_.received()) count += message.number == 2000;
    return count;
  }
  void answer() {
    if (asked() > std::exchange(answered_, asked())) tell();
  }
  // Tells the player the news. Who isn't connected asks when he comes back.
  void tell() {
    if (!NetManager::Instance()->IsReady()) return;
    std::string all = std::to_string(number_);
    for (const auto& [uid, place] : armies_) all += " " + std::to_string(uid) + ":" + place;
    server_.send(2001, all);
  }
  void news(std::mt19937& story) {
    int uid = 1 + static_cast<int>(story() % 5);
    std::string place =
        std::to_string(470 + story() % 20) + "," + std::to_string(470 + story() % 20);
    if (story() % 4 == 0) {
      armies_.erase(uid);
    } else {
      armies_[uid] = place;
    }
    ++number_;
    tell();
  }
  // Draws what the player does during the evening.
  static void choose(std::mt19937& story) {
    std::string value = std::to_string(story() % 100);
    switch (story() % 4) {
      case 0: return Run("Client.UPlayerPrefs.SetInt('choice', " + value + ")");
      case 1: return Run("Client.BigWorldManager.Instance.CanShakeCam = " + value + " % 2 == 0");
      case 2: return Run("UIManager.Open('Shop', function() end)");
      default: return Run("UIManager.Close('Shop')");
    }
  }
  void spoil(unsigned trouble) {
    auto away = [&](double seconds) {
      Loop::pause(true);
      engine.advanceReal(seconds);
      Loop::pause(false);
    };
    switch (trouble) {
      case 0: return server_.cut();
      case 1:  // the server hangs, also for clients that connect anew
        server_.behave({.silent = true});
        server_.cut();
        engine.expectError("hasn't answered the key exchange in time");
        frames(160);
        server_.behave(sound_);
        return server_.cut();
      case 2: return tell();
      case 3: return frames(40);  // the player waits for the next news
      case 4: return away(3600);
      case 5:  // the phone rings, and nobody says that the finger has gone
        engine::Input::press({900, 500});
        frames(5);
        return away(20);
      case 6: return Loop::lowMemory();
      default:
        engine::device().reachability = engine::Reachability::None;
        frames(40);
        engine::device().reachability = engine::Reachability::Mobile;
    }
  }

  const std::string seed_ = "a mask of just thirty-two bytes!";
  const GameServer::Manner sound_{.echo = false};
  GameServer server_{seed_};
  std::map<int, std::string> armies_;
  int number_ = 0;
  size_t answered_ = 0;
};

}  // namespace

// For more evenings set EVENINGS=50, for other ones EVENING_SEED=2.
TEST_F(Evening, OfABadDayEndsAsOneOfAGoodDay) {
  auto setting = [](const char* name, int otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
  };
  const int first = setting("EVENING_SEED", 1);
  for (int seed = first; seed < first + setting("EVENINGS", 1) && !HasFailure(); ++seed) {
    End good = play(seed, false), bad = play(seed, true);
    EXPECT_EQ(bad.places, good.places) << seed;
    EXPECT_EQ(bad.seen, good.seen) << seed;
    EXPECT_EQ(bad.stored, good.stored) << seed;
    EXPECT_FALSE(good.places.empty() || good.seen.empty() || good.stored.empty());
  }
}

}  // namespace client
