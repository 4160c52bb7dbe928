#pragma once
#include <gmock/gmock.h>

#include <algorithm>
#include <map>
#include <optional>
#include <random>
#include <sstream>

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/core/threads/loom.h"
#include "client/core/timers/timer_system.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/assets/builtin.h"
#include "engine/frame/input.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/pipeline/rendering.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

// The sample's content and a player who does anything at any moment.
class PlayTest : public ClientTest {
 protected:
  using Vec2 = engine::Vec2;
  using Vec3 = engine::Vec3;

  PlayTest() {
    engine::device().dataFolder = "content";
    engine::device().packageFolder = "content/package";
    StartResourceMode();
    LuaManager::Instance()->Start();
    Run("World.Ready = function() end");
    engine::PipelineAsset::setGraphics(
        engine::Builtin::load<engine::PipelineAsset>("Pipeline/Standard"));
    Loom::Initialize();
    Game::Instance()->RegisterModuleAndRun(AudioManager::Instance());
    engine::openSceneNow("scenes/world");
    frame();
  }

  void frame(float seconds = 0.05f) { engine.step(seconds); }
  void frames(int count) {
    for (int i = 0; i < count; ++i) frame();
  }

  // The way into the world, for plays that lead there: all of the map is explored when he arrives.
  static void exploreWorld() {
    Run(R"(
      World.Ready = function()
        World.Explore(string.rep("\xAA", 625))
        World.ready = true
      end
    )");
  }
  // Whether the player is in the world; false while he is still on his way.
  virtual bool visitsWorld() {
    facade->ChangeSceneManager(ESceneType::BigWorld);
    Run("isReady = World.ready");
    return Global<bool>("isReady");
  }
  // Fails where the way never ends, as without the sample's map.
  void enterWorld() {
    for (int left = 20000; !visitsWorld(); frame()) {
      if (--left == 0) throw std::runtime_error("The world never gets ready");
    }
  }
  void leaveWorld() {
    Run("World.ready = false");
    facade->ExitSceneManager();
  }

  // A setting from the environment, which makes plays longer, or other ones.
  static int setting(const char* name, int otherwise) {
    const char* text = std::getenv(name);
    return text ? std::atoi(text) : otherwise;
  }
  int number(int below) { return static_cast<int>(random() % below); }
  bool chance(int of) { return number(of) == 0; }
  Vec2 place() { return {static_cast<float>(number(1920)), static_cast<float>(number(1080))}; }

  // Plays with the fingers, often at the goal, or resting where they are.
  void playFingers(std::optional<Vec3> goal = {}) {
    auto aim = [&] {
      return goal && chance(2) ? facade->ConvertWorldPosToScreenPos(*goal) : place();
    };
    if (chance(3)) engine::Input::press(aim());
    for (const engine::Touch& touch : std::vector(engine::Input::touches())) {
      if (chance(4))
        engine::Input::lift(touch.fingerId);
      else if (chance(2))
        engine::Input::move(touch.fingerId, aim());
    }
  }

  // How often each thing is drawn in this frame, by the names of its renderers. Clouds have none: they drift by chance.
  // Shadows don't count, since they are drawn only when something has changed.
  static std::map<std::string, int> drawn() {
    std::map<std::string, int> seen;
    for (const std::string& line : engine::Rendering::record()) {
      if (line.find("draw ShadowCaster") != std::string::npos) continue;
      size_t names = line.find("draw "), from = line.find(": ", names);
      if (names == std::string::npos || from == std::string::npos) continue;
      std::istringstream list(line.substr(from + 2));
      for (std::string name; std::getline(list >> std::ws, name, ',');) {
        if (!name.empty()) ++seen[name];
      }
    }
    return seen;
  }
  // Whatever has happened before, objects that rest look the same after the camera was elsewhere,
  // and at another height.
  void expectSameAfterTrips(Vec3 where, float height) {
    engine.finishAll = true;
    auto look = [&](Vec3 place, float from) {
      facade->MoveCameraToPosImmediate(place, from);
      frames(100);  // 5 seconds, enough for the camera to arrive
      std::map<std::string, int> seen;
      for (int i = 0; i < 90; ++i) {  // the sparks of a smithy come with each blow
        frames(1);
        for (const auto& [name, times] : drawn()) seen[name] = std::max(seen[name], times);
      }
      return seen;
    };
    auto before = look(where, height);
    look(where + Vec3(300, 0, 0), height);
    EXPECT_EQ(look(where, height), before) << "after the camera was away, from " << height;
    look(where, height < 60 ? 120 : 20);
    EXPECT_EQ(look(where, height), before) << "after another height, from " << height;
  }

  // Assets below a folder that somebody still holds.
  static std::vector<std::string> held(const std::string& folder) {
    std::vector<std::string> paths;
    for (const auto& loader : Vorn::Res::AssetSystem::GetAllLoaders()) {
      const std::string& path = loader->diskAssetInfo->LocalPath;
      if (path.starts_with(folder)) paths.push_back(path);
    }
    return paths;
  }

  std::mt19937 random;
  Ref<BigWorldManager> facade = BigWorldManager::Instance();
};

}  // namespace client
