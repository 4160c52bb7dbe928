#include "client/core/held_news.h"

#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"
#include "tests/client_fixture.h"

namespace client {

// A walker takes two steps for each change, and tells the rules between them.
class Walker : public ModuleManager<Walker> {
 public:
  void Go(int to) {
    LUA_METHOD(Go, to);
    ++place;
    TellRules(LuaEventKey::ArmMove, {to});
    place = to;
  }
  void Ask(const Delegate<void()>& callback) {
    LUA_METHOD(Ask, callback);
    TellRules(LuaEventKey::ArmMove, {0});
    callback();
  }
  void Tick(float) override { Go(3); }

  int place = 0;
  BOOST_DESCRIBE_CLASS(Walker, (ModuleManager<Walker>), (place), (), ())
};

namespace {

class HeldNewsTest : public ClientTest {
 protected:
  HeldNewsTest() {
    StartResourceMode();
    Write("resources/framework/Release.lua", "");
    Write("resources/main.lua", R"(
      heard = ""
      return { HandleSpecialEvent = function(_, values) heard = heard .. values[1] .. " " Answer(values[1]) end }
    )");
    LuaManager::Instance()->Start();
    Run("function Answer() end  walker = Client.Walker.Instance");
  }
};

}  // namespace

TEST_F(HeldNewsTest, WhatTheRulesAnswerStandsWhereverTheyWereTold) {
  // A module's turn, and a call from the rules.
  Run("function Answer(to) if to < 9 then walker:Go(9) end end");
  Game::Instance()->RegisterModuleAndRun(Walker::Instance());
  engine.step(0.1);
  EXPECT_EQ(Walker::Instance()->place, 9);
  Game::Instance()->UnRegisterModule(Walker::Instance());
  Run("heard = ''  walker:Go(5)  here = walker.place");
  EXPECT_EQ(Global<int>("here"), 9) << "they hear before their call returns";
  EXPECT_EQ(Global("heard"), "5 9 ");
}

// Also without a module: a component's frame, the end of a tween, and a task of the rules, which
// hear before each call returns.
TEST_F(HeldNewsTest, WhateverTheEngineCallsIsATurn) {
  Run("function Answer(to) if to < 9 then walker:Go(9) end end");
  Ref<Walker> walker = Walker::Instance();
  struct Stepper : engine::Component {
    Stepper() { join(engine::Pass::Update); }
    void update() override { Walker::Instance()->Go(3); }
  };
  Ref<Stepper> stepper = engine::createObject("stepper")->add<Stepper>();
  engine.step(0.1);
  EXPECT_EQ(walker->place, 9);
  engine::destroyNow(stepper->object());
  walker->place = 0;
  engine::sequence()->appendInterval(0.1f)->onComplete([&] { walker->Go(4); });
  engine.steps(3, 0.1);
  EXPECT_EQ(walker->place, 9);
  Run(R"(
    Client.TaskManager.CreateTask(function()
      walker:Go(5)
      first = walker.place
      coroutine.yield()
      walker:Go(6)
      second = walker.place
    end)
  )");
  engine.steps(3, 0.1);
  EXPECT_EQ(Global<int>("first"), 9);
  EXPECT_EQ(Global<int>("second"), 9);
}

TEST_F(HeldNewsTest, NewsComesInTheOrderOfTheChanges) {
  Run(R"(
    function Answer(to) if to == 1 then walker:Go(3) end end
    walker:Ask(function() heard = heard .. "callback " walker:Go(1) heard = heard .. "whole " end)
  )");
  EXPECT_EQ(Global("heard"), "0 callback 1 3 whole ");
  {
    HeldNews change;
    Run(R"(
      heard = ""
      function Answer(to)
        if to == 1 then walker:Go(3) end
        heard = heard .. "over "
      end
    )");
    TellRules(LuaEventKey::ArmMove, {1});
    TellRules(LuaEventKey::ArmMove, {2});
    EXPECT_EQ(Global("heard"), "");
  }
  EXPECT_EQ(Global("heard"), "1 3 over over 2 over ")
      << "what an answer causes is heard within it, and nothing else is";
}

// Also where the rules have put it in place of a method, and so in the midst of a turn.
TEST_F(HeldNewsTest, AFunctionOfTheRulesHearsOnlyWhatItCauses) {
  Run(R"(
    Client.Replace(Client.Walker, "Ask", function()
      walker:Go(3)
      heard = heard .. "over "
    end)
  )");
  HeldNews change;
  TellRules(LuaEventKey::ArmMove, {1});
  Walker::Instance()->Ask(none);
  EXPECT_EQ(Global("heard"), "3 over ");
}

// They end themselves as they hear what has happened before, and nobody calls them any more.
TEST_F(HeldNewsTest, RulesThatHaveEndedAreCalledNoMore) {
  Run("function Answer() Client.LuaManager.Instance:DestoryLua() end  function listener() end");
  const auto listener = Global<Delegate<void()>>("listener");
  HeldNews change;
  Walker::Instance()->Ask(listener);
  EXPECT_FALSE(LuaManager::Instance()->LuaEnvExist());
}

// An answer that causes its own event again and again, once or twice, fails, and the game goes on.
TEST_F(HeldNewsTest, AnEndlessAnswerFails) {
  engine.expectError("overflow");
  Run("function Answer(to) walker:Go(to + 1) end  walker:Go(1)");
  engine.expectError("without end");
  Run("function Answer(to) walker:Go(to + 1) walker:Go(to + 1) end  walker:Go(1)");
  Run("function Answer() end  heard = ''  walker:Go(5)");
  EXPECT_EQ(Global("heard"), "5 ");
}

}  // namespace client

template class client::ManagerBase<client::Walker>;
template class client::ModuleManager<client::Walker>;
