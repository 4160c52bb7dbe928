#pragma once
#include "client/core/lua_event_key.h"
#include "client/shooter/script/map_event_manager.h"
#include "client/shooter/script/map_event_show.h"
#include "tests/shooter/level_test.h"

namespace client::Vorn::ShootingGame {

// Levels with a script of the test's own.
class ScriptTest : public LevelTest {
 protected:
  ScriptTest() {
    auto& hear = LuaManager::Instance()->FunHandleSpecialEvent;
    hear = [this, rules = hear](int id, const Args& values) {
      if (id == LuaEventKey::ShootingGameEvent) notices.push_back(values);
      rules(id, values);
    };
  }

  // A stored event of a script, with a trigger that waits.
  static std::string Event(int id, const std::string& nodes, const std::string& trigger = "",
                           const std::string& model = "") {
    return R"({ "eventId": )" + std::to_string(id) + ", " +
           (trigger.empty() ? R"("triggerType": "Wait")" : trigger) + R"(, "model": { )" +
           (model.empty() ? R"("runType": "passive")" : model) + R"(, "nodes": [)" + nodes +
           "] } }";
  }
  // Begins a level and its script.
  void Script(const std::string& events, const std::string& layout = "") {
    Begin(layout, R"("triggers": [)" + events + "]");
    MapEventManager::Instance()->StartEvent();
    notices.clear();
  }
  static Ref<MapEventManager> Events() { return MapEventManager::Instance(); }
  static bool Start(int event) { return Events()->TriggerWaitEvent(event); }
  static bool Runs(int event) { return Events()->runEventDict.contains(event); }
  static Ref<MapEventNode> Node(int event, size_t index = 0) {
    return (*(*Events()->runEventDict.find(event))->model->nodes)[index];
  }
  // The events that have started since the last question.
  static std::vector<int> Started() {
    std::vector<int> events;
    for (const std::string& line : Shown(Show::EventStart)) events.push_back(std::stoi(line));
    return events;
  }
  // The managers of the level that exist. None of them may outlive it, or come back to life.
  static std::vector<std::string> Managers() {
    std::vector<std::string> names;
    if (Ref<engine::SceneObject> boot = engine::findObject("Boot")) {
      for (const auto& one : boot->children()) names.push_back(one->name());
    }
    return names;
  }
  void Stand(Vec3 place) {
    Player()->transform->setPosition(place);
    frame();
  }

  std::vector<Args> notices;  // what the level's script tells the rules
};

}  // namespace client::Vorn::ShootingGame
