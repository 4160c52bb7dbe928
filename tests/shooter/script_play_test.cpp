// Scripts of any nodes with any values, and rules that do anything when they hear of them.
#include "client/shooter/show/shoot_effect_manager.h"
#include "tests/shooter/script_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

// Plays random scripts while the rules answer at random, and checks that the same managers remain
// after a level as existed before it. The constructor wraps the handler of notices, so Answer and
// Act run inside the script's own step and may complete a node, pause the level or end it there.
// Any and AnyScript fill the stored configs field by field, and the frame loop begins a new level
// whenever the former one is gone. The second test leaves one level at chosen frames and compares
// the camera too.
class ScriptPlay : public ScriptTest {
 protected:
  ScriptPlay() {
    managers = Managers();
    auto& hear = LuaManager::Instance()->FunHandleSpecialEvent;
    hear = [this, rules = hear](int id, const Args& values) {
      rules(id, values);
      if (id == LuaEventKey::ShootingGameEvent && values.size() > 1) Answer(values);
      if (id == LuaEventKey::ShootingShowEvent && chance(100)) Act();
    };
  }

  // Chooses a value by the type of the field. The last branch returns a Vec3, so a field of a new
  // type needs a branch of its own unless a Vec3 converts to it.
  template <class T>
  T Any() {
    if constexpr (std::is_same_v<T, bool>) {
      return chance(2);
    } else if constexpr (std::is_enum_v<T>) {
      return static_cast<T>(number(std::is_same_v<T, EMapEventDoType> ? 57 : 7));
    } else if constexpr (std::is_same_v<T, int>) {
      constexpr int ids[] = {0,    1,    2,    3,    6,    -1,   1001, 1004,
                             1005, 1008, 2001, 3001, 4001, 4002, 5001, 5003};
      // Part of the draws give 0 to 19, so that steps often name an event of this script. Its ids
      // run from 1 to 20, so 0 names none of them.
      return chance(3) ? number(events) : ids[number(std::size(ids))];
    } else if constexpr (std::is_same_v<T, float>) {
      constexpr float values[] = {0, 0.1f, 0.5f, 1, 20, -1, 1e9f};
      return values[number(std::size(values))];
    } else if constexpr (std::is_same_v<T, std::string>) {
      const char* texts[] = {"", "audio/march", "models/prefabs/shoot_crate", "missing"};
      return texts[number(std::size(texts))];
    } else if constexpr (std::is_same_v<T, std::vector<int>>) {
      return {1};
    } else if constexpr (std::is_same_v<T, Vec2>) {
      return {Any<float>(), 1};
    } else {
      return Vec3{static_cast<float>(number(40) - 20), 0, static_cast<float>(number(60) - 20)};
    }
  }

  std::string AnyScript() {
    std::string all;
    for (int id = 1; id <= events; ++id) {
      MapEventTriggerConfig trigger;
      auto fill = [&](const char*, auto& field) {
        using T = std::remove_cvref_t<decltype(field)>;
        // The model and the list of nodes are filled by calls of their own below. Without this
        // check Any would be built for both types, which it can't return.
        if constexpr (!std::is_same_v<T, MapEventModelConfig> &&
                      !std::is_same_v<T, std::vector<MapEventNodeConfig>>)
          field = Any<T>();
      };
      engine::forEachField(trigger, fill);
      engine::forEachField(trigger.model, fill);
      // Set after the fill, which draws enums of this kind below 7 and so would leave out the
      // triggers 7 to 14.
      trigger.triggerType = static_cast<EMapEventTriggerType>(number(15));
      trigger.eventId = chance(10) ? 1 : id;
      trigger.model.nodes.resize(number(6));
      for (auto& node : trigger.model.nodes) engine::forEachField(node, fill);
      all += (id > 1 ? "," : "") + engine::toJson(trigger);
    }
    return all;
  }

  // Answers the script at once, late, twice or never.
  void Answer(const Args& values) {
    if (Ref<MapEventNode> node = values.Get<Ref<MapEventNode>>(1)) {
      // The two draws are independent. A node may be completed here and again later, only here,
      // only later, or not at all. Kept nodes aren't dropped with their level, so one may be
      // completed while the next level plays.
      if (chance(2)) node->isComplete = true;
      if (chance(2)) asked.push_back(node);
    }
    if (chance(10)) Act();
  }
  void Act() {
    // A notice or an earlier act may already have ended the level, so both managers are looked for
    // before either is used.
    if (!ShootGameManager::InstanceIfAlive() || !MapEventManager::InstanceIfAlive()) return;
    switch (number(12)) {
      case 0: return Level()->PauseBattle();
      case 1: return Level()->ResumeBattle();
      case 2: return Level()->PauseLevel();
      case 3: return Level()->ResumeLevel();
      case 4:
        if (chance(5)) Level()->EndLevel();
        return;
      case 5: Events()->RunActiveMapEvent(); return;
      case 6: return Events()->BreakActiveEvent();
      case 7: return Events()->ActiveTrigger(EMapEventTriggerType::ReleaseSkill);
      case 8:
        if (Player()) Player()->transform->setPosition(Any<Vec3>());
        return;
      default: Start(number(events)); return;
    }
  }

  static constexpr int events = 20;
  std::vector<Ref<MapEventNode>> asked;
  std::vector<std::string> managers;  // managers that exist without a level
};

// For a longer play set SCRIPT_FRAMES=100000, for another one SCRIPT_SEED=2.
TEST_F(ScriptPlay, AnyScriptPlaysAndEnds) {
  random.seed(setting("SCRIPT_SEED", 1));
  for (int i = setting("SCRIPT_FRAMES", 1500); i-- > 0;) {
    engine.finishAll = chance(2);  // models come at once or late
    if (!ShootGameManager::InstanceIfAlive()) {
      EXPECT_EQ(Managers(), managers);
      std::string script = R"("triggers": [)" + AnyScript() + "]";
      Ask("", script, "mapInfoConfigPath = 'Asset/shoot_yard_layout', maxTime = 60");
      frames(number(20));
      // The script starts after 0 to 19 frames, perhaps amid loading, and the level may have ended
      // by then.
      if (auto events = MapEventManager::InstanceIfAlive()) events->StartEvent();
    }
    if (chance(4)) Act();
    if (!asked.empty() && chance(4)) {
      asked.back()->isComplete = true;
      asked.pop_back();
    }
    frame();
    if (HasFailure()) return;
  }
  engine.finishAll = true;
  if (auto level = ShootGameManager::InstanceIfAlive()) level->EndLevel();
  frames(200);
  EXPECT_EQ(Managers(), managers);
  for (const char* text :
       {"event ", "找不到", "没有此对象id", "knows no", "nobody knows the aiType",
        "Failed to load asset", "is a Template, not a ", "The animations of character",
        ", which isn't ", "two events have", "can't be sent away", "has no meaning",
        "isn't 0 or more", " needs its "}) {
    // Random values need not cause each of these messages, so one is expected only when the log
    // has it.
    if (engine.logged(text)) engine.expectError(text);
  }
}

// The sample's level is left at many moments: while it loads, in its talk, during the walker's introduction.
TEST_F(ScriptPlay, TheNextLevelStartsClean) {
  Run(R"(OnNews = function(id, key, node)
    if id == 10002 then Client.Vorn.ShootingGame.ShootGameManager.Instance:StartShootEvent() end
  end)");
  auto camera = [] {
    auto own = CameraManager::Instance()->GetCurCamera();
    return engine::toJson(own->transform()->eulerAngles()) + std::to_string(own->fieldOfView) +
           std::to_string(own->layers);
  };
  std::string untouched = camera();
  for (int moment : {0, 1, 2, 3, 5, 8, 13, 20, 30, 45, 60, 80, 110, 150}) {
    engine.finishAll = moment % 2 == 0;
    Run("Shooter.Load(11)");
    for (int i = 0; i < moment; ++i) {
      // Only moments above 20 get this far, and only those above 40 complete the kept nodes below.
      if (i == 20 && Player()) Player()->transform->setPosition({0, 0, 12});
      if (i == 40) {
        for (const auto& node : std::exchange(asked, {})) node->isComplete = true;
      }
      frame();
    }
    Level()->EndLevel();
    engine.finishAll = true;
    frames(5);
    EXPECT_EQ(Managers(), managers) << moment;
    EXPECT_EQ(camera(), untouched) << moment;
    if (HasFailure()) return;
  }
  News(LuaEventKey::ShootingShowEvent);
  Run("Shooter.Load(11)");
  frames(30);
  // After the abandoned levels a fresh one must start its first event alone, with the player at
  // full 1000 hp.
  EXPECT_THAT(Started(), testing::ElementsAre(1));
  EXPECT_EQ(Player()->resource->hp, 1000);
  Level()->EndLevel();
  frames(200);
  EXPECT_THAT(held("models/prefabs/shoot"), testing::IsEmpty());
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
