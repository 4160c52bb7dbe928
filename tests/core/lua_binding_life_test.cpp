/*
 * Checks who keeps whom alive between Lua and the client, and what becomes of calls, errors and
 * threads at the edges of a Lua state's life. The tests run short Lua texts, mostly against one
 * Playground, the global ground, and then look at its fields, at the globals of the state and at
 * the counts of LuaState::Stats, which cover all states together. After each test the fixture
 * closes its state and expects these counts to add up to zero, so a leaked reference fails even a
 * test about something else.
 */
#include <gtest/gtest.h>

#include <thread>

#include "client/core/collections/live_list.h"
#include "client/core/collections/live_map.h"
#include "client/core/lua/lua_state.h"
#include "client/core/object.h"
#include "client/ui/widgets/ubutton.h"
#include "engine/base/entity.h"
#include "engine/frame/routine.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {

// An object with which the tests let Lua play.
class Playground : public engine::Entity {
 public:
  Playground() { LUA_CONSTRUCTOR(Playground); }
  // The Lua line comes before the throw, so "broken" fails in an object that Lua has already met.
  // The 2 is the number by which a test replaces this constructor, as 'new#2'.
  explicit Playground(const std::string& how) {
    LUA_CONSTRUCTOR_N(2, Playground, how);
    if (how == "broken") throw std::runtime_error("no ground");
  }
  // Calls a bound method from the destructor, so that a test can see whether a replacement of
  // Leave still runs for a dying object.
  ~Playground() override { Leave(); }

  void Leave() { LUA_METHOD(Leave); }
  void CloseLua() {
    LUA_METHOD(CloseLua);
    state->Close();
  }
  void Keep(Delegate<void()> function) {
    LUA_METHOD(Keep, function);
    // The copy outlives the call, so a function of Lua stays referenced from C++ until kept is
    // reset or its state closes.
    kept = function;
  }
  void CallBack(const Delegate<void()>& function) {
    LUA_METHOD(CallBack, function);
    function();
  }
  void DestroySelf() {
    LUA_METHOD(DestroySelf);
    // Destroys the object while its own method is still running and Lua still holds a reference to
    // it.
    engine::destroyNow(Ref<Entity>(this));
  }
  int Sum(const std::vector<int>& numbers) {
    LUA_METHOD(Sum, numbers);
    int sum = 0;
    for (int number : numbers) sum += number;
    return sum;
  }
  int Total(const Ref<LiveList<int>>& list) {
    LUA_METHOD(Total, list);
    int sum = 0;
    for (int number : *list) sum += number;
    return sum;
  }
  // Counts once as soon as it is started and then once a frame: with a count of 2, steps is 1 at
  // the start, 2 after one frame, and the routine ends in the frame after that.
  engine::Routine Steps(int count) {
    LUA_ROUTINE(Steps, count);
    for (; count > 0; --count) {
      ++steps;
      co_await engine::nextFrame();
    }
  }

  // Not owned, and set only by the fixture. It stays null in objects that Lua or a test makes, so
  // CloseLua is for the ground alone.
  LuaState* state = nullptr;
  Delegate<void()> kept;
  int steps = 0;
  Ref<LiveList<int>> numbers = New<LiveList<int>>();
  Ref<LiveMap<int, std::string>> names = New<LiveMap<int, std::string>>();
  std::vector<std::vector<int>> grid;
  BOOST_DESCRIBE_CLASS(Playground, (Entity), (kept, steps, numbers, names, grid), (), ())
};

// An object whose routines run on whoever starts them.
class Errand : public Object {
 public:
  engine::Routine Steps(int count) {
    LUA_ROUTINE(Steps, count);
    for (; count > 0; --count) {
      ++steps;
      co_await engine::nextFrame();
    }
    // Thrown only after the last wait, so the failure reaches whoever awaits the routine and not
    // whoever started it.
    if (isHopeless) throw engine::Error("no way");
  }

  int steps = 0;
  bool isHopeless = false;
  BOOST_DESCRIBE_CLASS(Errand, (Object), (steps, isHopeless), (), ())
};

namespace {

class LuaLife : public testing::Test {
 protected:
  LuaLife() {
    ground->state = &state;
    state.SetGlobal("ground", ground);
  }
  // The order matters: the ground outlives this body, so its kept function is dropped by hand,
  // then the state is closed, and only then can the counts be zero.
  ~LuaLife() override {
    ground->kept = none;
    state.Close();
    LuaState::Counts counts = LuaState::Stats();
    EXPECT_EQ(counts.userdata + counts.functions + counts.tables + counts.replacements, 0);
  }
  // Gives the error's text, or an empty string when the code succeeds. Only a LuaError is caught,
  // so another exception escapes and fails the test.
  std::string Failure(const std::string& code) {
    try {
      state.Run(code, "test");
    } catch (const LuaError& error) {
      return error.Text();
    }
    return "";
  }

  // Members are destroyed in reverse order, so the engine, declared first, is still there while
  // the ground and the state go.
  engine::TestEngine engine;
  LuaState state;
  Ref<Playground> ground = New<Playground>();
};

TEST_F(LuaLife, WhatTheLastFinalizersMakeIsLetGoOf) {
  {
    LuaState ending;
    // The finalizer runs only when the state closes at the end of the block. It then makes a new
    // object and hands it a new function, which the closing must release as well.
    ending.Run(
        "setmetatable({}, { __gc = function() late = Client.Playground() late:Keep(function() end) "
        "end })",
        "test");
    ending.SetGlobal("ground", ground);
  }
  EXPECT_EQ(LuaState::Stats().userdata, 1);  // the ground of the other state
}

TEST_F(LuaLife, SharedListsAndMapsAreTheSameOnBothSides) {
  ground->numbers->push_back(5);
  (*ground->names)[7] = "seven";
  // The list goes from 5 to 4, 5, 6 and back after the 9. In the loop, removing the 4 at the first
  // step shifts the 6 to index 2, so ipairs sees 4 and 6 but skips 5. The map is walked in the
  // order of insertion, 3 before 1, even while entries are removed. The list ends as 5 and 6,
  // hence the total of 11.
  state.Run(R"(
    local n, m = ground.numbers, ground.names
    assert(#n == 1 and n[1] == 5 and n[2] == nil and n.x == nil)
    n[#n + 1] = 6
    table.insert(n, 1, 4)
    table.insert(n, 9)
    assert(table.remove(n) == 9 and table.concat({table.unpack(n)}, ',') == '4,5,6')
    local seen = 0
    for i, v in ipairs(n) do
      seen = seen + v
      if v == 4 then table.remove(n, 1) end
    end
    assert(seen == 4 + 6)
    assert(not pcall(function() n[9] = 1 end))
    m[3] = 'three'
    m[7] = nil
    m[1] = 'one'
    local order = ''
    for k, v in pairs(m) do order = order .. k .. v; m[k] = nil end
    assert(order == '3three1one' and #m == 0 and m.text == nil)
    assert(ground:Total({1, 2, 3}) == 6 and ground:Total(n) == 11)
  )",
            "test");
  EXPECT_EQ(ground->numbers->size(), 2u);
  EXPECT_TRUE(ground->names->empty());
}

TEST_F(LuaLife, LuaMayCloseItsOwnState) {
  // The chunk goes on after its own state has been closed. Methods still work from there, as the
  // sum shows, but the function given to the second Keep arrives empty.
  state.Run(R"(
    ground:Keep(function() end)
    ground:CloseLua()
    ground:Keep(function() end)
    assert(ground:Sum({1, 2}) == 3)
  )",
            "test");
  EXPECT_FALSE(ground->kept);
  EXPECT_FALSE(state.IsOpen());
  EXPECT_EQ(LuaState::Stats().userdata, 0);
  EXPECT_TRUE(state.Run("return 1", "test").empty());
}

TEST_F(LuaLife, ANewStateStartsBeforeTheOldOneIsClosed) {
  LuaState next;
  next.SetGlobal("ground", ground);
  next.Run("Client.Replace(Client.Playground, 'Sum', function() return 1 end)", "test");
  // Closing the old state must leave the replacement made by the new one alone, so Sum still gives
  // 1. Once the new state closes too, the C++ body is back and sums an empty list to 0.
  state.Close();
  EXPECT_EQ(ground->Sum({}), 1);
  next.Close();
  EXPECT_EQ(ground->Sum({}), 0);
}

TEST_F(LuaLife, ErrorsAreNamedOnceWhereTheyArose) {
  // Level 0 keeps Lua from putting a position before the text. The error crosses two nested
  // CallBacks, and neither may add words of its own.
  EXPECT_EQ(
      Failure("ground:CallBack(function() ground:CallBack(function() error('deep', 0) end) end)"),
      "deep");
  EXPECT_EQ(Failure("ground:CallBack(function() Client.Playground('broken') end)"),
            "Playground: no ground");
  try {
    state.Run("function inner() error('x') end ground:CallBack(function() inner() end)", "chunk");
    FAIL();
  } catch (const LuaError& error) {
    // The text says where the error arose, but only the traceback names the Lua function that it
    // passed through.
    EXPECT_NE(error.Traceback().find("inner"), std::string::npos);
  }
}

TEST_F(LuaLife, DestroyedObjectsReadAsNone) {
  state.SetGlobal("other", New<Playground>());
  state.Run(R"(
    other:DestroySelf()
    assert(Client.IsNull(other))
    assert(not pcall(function() return other.steps end))
    assert(not pcall(other.Sum, other, {}))
    assert(not Client.Is(other, Client.Playground))
  )",
            "test");
}

TEST_F(LuaLife, AClosedPanelGoesThoughItsButtonsFunctionMentionsIt) {
  Weak<engine::SceneObject> panel = engine::createObject("Panel");
  // One below the panel's id, so that the later search in memory takes in the panel itself and not
  // only what was made after it.
  const int before = panel->id() - 1;
  state.SetGlobal("shown", panel);
  state.SetGlobal("button", panel->add<Vorn::UI::UButton>());
  state.SetGlobal("close", Delegate<void()>([&] { engine::destroyNow(panel.lock()); }));
  // The listener holds the panel and the button, while the button holds the listener: a ring that
  // runs through both languages. The last line clears all three globals, since Lua fills the
  // missing values with nil, so nothing but this ring refers to them from Lua.
  state.Run(R"(
    local panel, button, close = shown, button, close
    button:AddListener(function()
      close()
      closed = Client.IsNull(panel) and Client.IsNull(button)
    end)
    _G.shown, _G.button, _G.close = nil
  )",
            "test");
  panel->get<Vorn::UI::UButton>()->onClick();
  EXPECT_TRUE(state.Global<bool>("closed"));
  engine.step();
  state.Collect();
  EXPECT_EQ(engine::entitiesInMemory(before), std::vector<std::string>());
  state.Collect();
  EXPECT_EQ(LuaState::Stats().functions, 0);
  EXPECT_EQ(LuaState::Stats().userdata, 1);  // the only object that Lua still holds is the ground
}

TEST_F(LuaLife, AReplacedConstructorThatKeepsABrokenObjectSeesItDestroyed) {
  // The replacement stores self in a global and then fails, so New throws although Lua still
  // refers to the object. That reference must read as null afterwards.
  state.Run(
      "Client.Replace(Client.Playground, 'new#2', function(self) kept = self; error('no') end)",
      "test");
  EXPECT_THROW(New<Playground>("x"), LuaError);
  EXPECT_EQ(Failure("assert(Client.IsNull(kept)) collectgarbage()"), "");
}

TEST_F(LuaLife, ReplacementsDontRunForDyingObjectsOrOnWorkers) {
  state.Run(R"(
    calls = 0
    Client.Replace(Client.Playground, 'Leave', function() calls = calls + 1 end)
    Client.Replace(Client.Playground, 'Sum', function() calls = calls + 1 return -1 end)
  )",
            "test");
  // The object dies at once, and its destructor calls Leave. The count of calls is read before the
  // last Sum, which runs on this thread and therefore does reach the replacement.
  New<Playground>();
  std::thread([&] { EXPECT_EQ(ground->Sum({1}), 1); }).join();
  EXPECT_EQ(state.Global<int>("calls"), 0);
  EXPECT_EQ(ground->Sum({1}), -1);
}

TEST_F(LuaLife, KeptValuesMayBeDroppedOnWorkersButNotCalledThere) {
  auto function = state.Run("return function() end", "test").Get<Delegate<void()>>(0);
  LuaTable table = state.NewTable();
  // Moving both values in makes the worker their only owner. The lambda is mutable because it
  // resets its captures there.
  std::thread([function = std::move(function), table = std::move(table)]() mutable {
    EXPECT_THROW(function(), engine::WrongThread);
    function = none;
    table = none;
  }).join();
  // Values dropped on a worker are only set aside. They are swept up here and given back to Lua by
  // Housekeep, so the counts reach zero only after both calls.
  engine::sweepWorkerLeftovers();
  state.Housekeep();
  EXPECT_EQ(LuaState::Stats().functions + LuaState::Stats().tables, 0);
}

TEST_F(LuaLife, ARoutineStartsOnItsObject) {
  state.Run("ground:Steps(2)", "test");
  EXPECT_EQ(ground->steps, 1);
  engine.step();
  EXPECT_EQ(ground->steps, 2);
  state.Run(
      "Client.Replace(Client.Playground, 'Steps', function(self) self.steps = 50 end)"
      "ground:Steps(2)",
      "test");
  EXPECT_EQ(ground->steps, 50);
}

TEST_F(LuaLife, ARoutineLastsAsLongAsTheOwnBodyThatItsReplacementBegins) {
  struct Case {
    const char* replacement;
    // What awaiting the routine throws, or an empty text if it ends well. An error of the
    // replacement itself goes to the log and not to the awaiter.
    std::string failure;
  } cases[] = {{"own(self, 2) seen = self.steps", ""},
               {"own(self, 2) error('oops')", ""},
               // After its failure the method does what it would without the rules.
               {"error('oops')", ""},
               {"self.isHopeless = true own(self, 2)", "no way"}};
  engine.expectError("oops");
  for (const Case& one : cases) {
    SCOPED_TRACE(one.replacement);
    state.Run(std::string("own = Client.Replace(Client.Errand, 'Steps', function(self) ") +
                  one.replacement + " end)",
              "test");
    auto errand = New<Errand>(), stopped = New<Errand>();
    std::string end = "none";
    // The errand and the text are parameters because a coroutine keeps its parameters in its own
    // frame, while captures stay in the lambda.
    auto wait = [](Ref<Errand> errand, std::string* end) -> engine::Routine {
      try {
        co_await errand->Steps(2);
        *end = "";
      } catch (const std::exception& failure) {
        *end = failure.what();
      }
    };
    engine::start(*ground, wait(errand, &end));
    // Stopped right after its first step, so its count has to stay at 1 while the other errand
    // runs on.
    engine::stop(engine::start(*ground, stopped->Steps(2)));
    EXPECT_EQ(errand->steps, 1);
    engine.step();
    // After one frame the body has counted to 2 but waits once more, so the awaiter must not have
    // been resumed, even though the replacement returned long before.
    EXPECT_EQ(end, "none");
    engine.steps(2);
    EXPECT_EQ(errand->steps, 2);
    EXPECT_EQ(end, one.failure);
    EXPECT_EQ(stopped->steps, 1);
  }
  // Only the first case sets seen. It is 1 because own runs the body up to its first wait before
  // it returns.
  EXPECT_EQ(state.Global<int>("seen"), 1);
}

TEST_F(LuaLife, WhatLuaCollectsGoesAtTheNextHousekeeping) {
  auto owned = New<Playground>();
  Weak<Playground> watched = owned;
  // The delegate's capture is now the only strong reference to the object, so watched shows
  // exactly when the client lets go of the delegate.
  state.SetGlobal("call", Delegate<void()>([owned = std::move(owned)] {}));
  state.Run("call = nil collectgarbage()", "test");
  EXPECT_TRUE(watched);
  state.Housekeep();
  EXPECT_FALSE(watched);
}

TEST_F(LuaLife, FinalizersOfTheRulesMayCallTheClient) {
  state.Run(R"(
    Client.Replace(Client.Playground, 'Sum', function(self, numbers) return #numbers end)
    setmetatable({}, {__gc = function() found = ground:Sum({4, 5, 6}) end})
  )",
            "test");
  state.Collect();
  EXPECT_EQ(state.Global<int>("found"), 3);
}

TEST_F(LuaLife, CallsWorkInsideLuaCoroutines) {
  // A function called through C++ cannot yield across that call, so the pcall fails. The later
  // yield outside CallBack shows that the coroutine is still usable.
  state.Run(R"(
    local co = coroutine.wrap(function()
      ground:CallBack(function() inside = true end)
      local ok, text = pcall(function() ground:CallBack(function() coroutine.yield() end) end)
      assert(not ok)
      coroutine.yield(1)
      return 2
    end)
    assert(co() == 1 and inside and co() == 2)
  )",
            "test");
}

TEST_F(LuaLife, NothingThatLuaPassesBreaksTheClient) {
  const char* attempts[] = {
      "local t = {} t[1] = t ground.grid = t",
      "ground:Sum({n = 1 << 60})",
      "ground:Sum({n = -5})",
      "ground:Sum(setmetatable({}, {__index = function() error('no') end, __len = function() "
      "return 3 end}))",
      "ground.grid = setmetatable({}, {__len = function() return 2 end, __index = function()"
      "  ground.grid = {} return {1} end})",
      "getmetatable(Client.engine.Vec3()).__add(1, 2)",
      "getmetatable(Client.engine.Vec3()).__eq(1, {})",
      "getmetatable(Client.engine.Vec3()).__index()",
      "getmetatable(ground.numbers)",
      "ground.Keep(io.stdout, 1)",
      "ground.Keep()",
      "Client.Replace()",
      "Client.Replace(Client.Playground, 'Sum', 5)",
      "Client.Is(nil, nil)",
      "Client.TypeOf()",
      "Client.Playground.x = 1",
      "Client.Playground(1, 2, 3, 4)",
      "Client[1] = Client[nil]",
      "ground[nil] = 1",
      "ground.numbers[1 << 62] = 3",
      "ground.numbers[math.mininteger] = ground.numbers[math.mininteger]",
      "local function f() ground:CallBack(f) end f()",
      "ground.kept = 5",
      "for k, v in pairs(debug.getmetatable(ground)) do if k ~= '__gc' then pcall(v) pcall(v, 1, "
      "2) end end",
      "local e = ground.numbers; ground.numbers = nil; e[1] = 1",
      "string.rep('x', 10):Sum()",
      "require('nothing')",
  };
  // Whether an attempt fails is left open. What counts is that no exception but LuaError escapes
  // and that a plain call still gives 3 afterwards, so damage shows next to the attempt that
  // caused it.
  for (const char* attempt : attempts) {
    SCOPED_TRACE(attempt);
    Failure(attempt);
    EXPECT_EQ(ground->Sum({1, 2}), 3);
  }
}

TEST_F(LuaLife, RequireAsksNativeModulesThenTheLoader) {
  state.AddNativeModule("native", [](lua_State*) { return 0; });
  std::string asked;
  state.SetLoader([&](const std::string& name) -> std::optional<Bytes> {
    asked += name + " ";
    if (name == "bad") return engine::toBytes("this is no Lua");
    if (name != "a/b") return std::nullopt;
    // Begins with the mark that some editors write into UTF-8 files.
    return engine::toBytes("\xEF\xBB\xBFreturn {name = ...}");
  });
  state.Run("require('native') assert(require('a/b').name == 'a/b') assert(require('string').rep)",
            "test");
  // Neither the native module nor the standard string library has reached the loader. This is
  // checked before the two failures below, which add their own names to the text.
  EXPECT_EQ(asked, "a/b ");
  EXPECT_NE(Failure("require('gone')").find("gone"), std::string::npos);
  EXPECT_NE(Failure("require('bad')").find("bad"), std::string::npos);
}

}  // namespace
}  // namespace client
