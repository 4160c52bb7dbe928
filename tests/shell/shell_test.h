#pragma once
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "client/assets/asset_system.h"
#include "client/core/lua_manager.h"
#include "client/core/singletons.h"
#include "client/shell/fsm/fsm_manager.h"
#include "client/shell/game_starter.h"
#include "engine/device.h"
#include "engine/loop.h"
#include "engine/scene.h"
#include "tests/engine_fixture.h"

namespace client {

// A client on a package of its own, whose rules note what they are asked for.
class ShellTest : public EngineTest {
 protected:
  using State = Vorn::Fsm::EFsmStateType;

  ShellTest() {
    [[maybe_unused]] static const bool once = [] {
      engine::Loop::atEnd([] {
        Singletons::ForgetAll();
        Vorn::Res::AssetSystem::Reset();
      });
      return true;
    }();
    std::filesystem::remove_all(folder);
    engine::device().packageFolder = engine::device().dataFolder = folder + "/package";
    engine::device().persistentFolder = folder + "/data";
    Write("gameconfig.txt", R"({"CDNUrl": "https://example.org"})");
    Write("resources/Devices.json", R"({"HighDevice": {"DeviceList": [{"GpuName": "headless"}]}})");
    Write("resources/UI/UITip.asset",
          R"({"class": "Template", "name": "Tip", "components": [{"class": "UITip"}]})");
    Write(
        "resources/UI/UIGameStartVideo.asset",
        R"({"class": "Template", "name": "Video", "components": [{"class": "UIGameStartVideo"}]})");
    Write("resources/framework/Release.lua", "");
    Write("resources/main.lua", R"(
      heard = ""
      local function note(text) heard = heard .. text .. "; " end
      Game = {
        SetLanguageType = function() note("language") end,
        ChangeFsmState = function(state) note("state " .. state) end,
      }
      QualityConfig = {
        SetNormalLevel = function() note("normal") end,
        SetHighLevel = function() note("high") end,
      }
      return {}
    )");
    Vorn::Fsm::FsmManager::Entering.clear();
    Vorn::Fsm::FsmManager::Entering.add([this](int state) { states.push_back(State(state)); });
  }
  ~ShellTest() override {
    Vorn::Fsm::FsmManager::Entering.clear();
    std::error_code ignored;
    std::filesystem::remove_all(folder, ignored);
  }

  void Write(const std::string& path, const std::string& text) {
    std::filesystem::path file = folder + "/package/" + path;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << text;
  }

  // Places the starter as the first scene does, and runs a frame.
  void Start() {
    starter = engine::createObject("Starter")->add<GameStarter>();
    engine.step();
  }
  void ChangeState(State state) { Vorn::Fsm::FsmManager::Instance()->ChangeState(state); }
  std::string Heard() { return LuaManager::Instance()->GetLuaGlobalTable<std::string>("heard"); }

  const std::string folder = testing::TempDir() + "shell_test_" + std::to_string(getpid());
  Weak<GameStarter> starter;
  std::vector<State> states;  // as they were entered
};

}  // namespace client
