#pragma once
#include "client/shell/fsm/fsm_manager.h"
#include "client/shell/game_starter.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

// A client whose rules note what they are asked for.
class ShellTest : public ClientTest {
 protected:
  using State = Vorn::Fsm::EFsmStateType;

  ShellTest() {
    Write("gameconfig.txt", R"({"CDNUrl": "https://example.org"})");
    Write("resources/Devices.json", R"({"HighDevice": {"DeviceList": [{"GpuName": "headless"}]}})");
    Write("resources/UI/UITip.asset",
          R"({"class": "Template", "name": "Tip", "components": [{"class": "UITip"}]})");
    Write("resources/UI/UIGameStartVideo.asset",
          R"({"class": "Template", "name": "Video",
              "children": [{"name": "Player", "components": [{"class": "UIGameStartVideo"}]}]})");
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
      Client.Replace(Client.Vorn.Fsm.FsmGame, "RegisterModules", function() note("modules") end)
      return {
        Update = function()
          if wanted then Client.Vorn.Fsm.FsmManager.Instance:ChangeState(wanted) end
          wanted = nil
        end,
        GetLuaValue = function(name, arguments)
          local place, last = name:match('(.*)%.(.*)')
          local found = _G[place] and _G[place][last]
          return found and found(table.unpack(arguments, 1, arguments.n))
        end,
      }
    )");
    Vorn::Fsm::FsmManager::Entering.clear();
    Vorn::Fsm::FsmManager::Entering.add([this](int state) { states.push_back(State(state)); });
  }
  ~ShellTest() override { Vorn::Fsm::FsmManager::Entering.clear(); }

  // Places the starter as the first scene does, and runs a frame.
  void Start() {
    starter = engine::createObject("Starter")->add<GameStarter>();
    engine.step();
  }
  // The rules change the state in their next frame.
  void ChangeState(State state) {
    LuaManager::Instance()->LoadString("wanted = " + std::to_string(static_cast<int>(state)));
  }
  static std::string Heard() { return Global("heard"); }

  Weak<GameStarter> starter;
  std::vector<State> states;  // states in the order in which they were entered
};

}  // namespace client
