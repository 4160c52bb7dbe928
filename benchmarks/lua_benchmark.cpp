// What crossing between the client and Lua costs, each row beside the same work written by hand on the
// plain Lua C API, or without the line.
#include <benchmark/benchmark.h>

#include <lua.hpp>

#include "client/core/lua/lua_state.h"
#include "client/core/object.h"

namespace client {

// Times five kinds of crossing in pairs: one row goes through the client's own binding, and the
// row ending in Bare does the same work directly. Both rows of a pair work on the same class or
// the same script text, so that they differ in the binding alone. The Bare rows that need Lua take
// it from HandMade, which opens a state of its own and gives it a small metatable for Fighter.
// Loading scripts and keeping functions comes before the timed loop, so just the crossing is
// measured.
#define TEN(what) what(0) what(1) what(2) what(3) what(4) what(5) what(6) what(7) what(8) what(9)

// A configuration record of fifty fields.
struct Config {
// Five fields for each digit, so ten digits make the fifty: FIELDS(3) declares whole3, count3,
// part3, share3 and word3.
#define FIELDS(i)                  \
  int whole##i = 0, count##i = 0;  \
  float part##i = 0, share##i = 0; \
  std::string word##i;
  TEN(FIELDS)
#undef FIELDS
};
// Boost.Describe knows just the members named here. A field added to FIELDS must also come here
// for each digit, and into tableText and READ, or the two rows no longer carry the same work.
BOOST_DESCRIBE_STRUCT(Config, (),
                      (whole0, count0, part0, share0, word0, whole1, count1, part1, share1, word1,
                       whole2, count2, part2, share2, word2, whole3, count3, part3, share3, word3,
                       whole4, count4, part4, share4, word4, whole5, count5, part5, share5, word5,
                       whole6, count6, part6, share6, word6, whole7, count7, part7, share7, word7,
                       whole8, count8, part8, share8, word8, whole9, count9, part9, share9, word9))

class Fighter : public Object {
 public:
  virtual int Plain(int blow);
  virtual int Hit(int blow, int times);
  virtual int Lined(int blow);

  // High enough that blows of 1 take over a billion calls to bring it to zero, far from overflow.
  int health = 1 << 30;
  BOOST_DESCRIBE_CLASS(Fighter, (Object), (health), (), ())
};
// Leaves health as it is, unlike Plain and Lined, so Hit(2, 3) gives health - 6 however often the
// loop calls it.
int Fighter::Hit(int blow, int times) {
  LUA_METHOD(Hit, blow, times);
  return health - blow * times;
}
// Both stand for methods of another source file, which the compiler can't see through.
[[gnu::noinline]] int Fighter::Plain(int blow) {
  health -= blow;
  return health;
}
[[gnu::noinline]] int Fighter::Lined(int blow) {
  // The one difference from Plain, so the gap between the two rows is the cost of this line.
  LUA_METHOD(Lined, blow);
  health -= blow;
  return health;
}

namespace {

// Must equal the bound written in `loop`, because the items processed are iterations times this:
// 20 runs count as 20,000 calls.
constexpr int calls = 1000;  // in one run of a Lua loop

// An empty replacement slot

void MethodWithLineBare(benchmark::State& state) {
  Ref<Fighter> fighter = New<Fighter>();
  Fighter* plain = fighter.get();
  for (auto _ : state) {
    // Makes the compiler treat the pointer as used outside, so that it keeps the virtual call in
    // each iteration.
    benchmark::DoNotOptimize(plain);
    benchmark::DoNotOptimize(plain->Plain(1));
  }
}
BENCHMARK(MethodWithLineBare);

void MethodWithLine(benchmark::State& state) {
  Ref<Fighter> fighter = New<Fighter>();
  Fighter* plain = fighter.get();
  for (auto _ : state) {
    benchmark::DoNotOptimize(plain);
    benchmark::DoNotOptimize(plain->Lined(1));
  }
}
BENCHMARK(MethodWithLine);

// Lua calls a method with two arguments

const char* const loop = R"(
  local fighter = ...
  return function() for i = 1, 1000 do fighter:Hit(2, 3) end end)";

void LuaCallsMethod(benchmark::State& state) {
  LuaState lua;
  lua.SetGlobal("fighter", New<Fighter>());
  // The text takes the fighter from `...`, so it is wrapped in a vararg function and called with
  // the global. What is kept is the inner function, which reaches the fighter as an upvalue and
  // looks up no global in its loop.
  auto run = lua.Run("return (function(...) " + std::string(loop) + " end)(fighter)", "loop")
                 .Get<Delegate<void()>>(0);
  for (auto _ : state) run();
  state.SetItemsProcessed(state.iterations() * calls);
}
BENCHMARK(LuaCallsMethod);

// By hand: a userdata with a checked metatable, as small as such a binding can be. Objects have fields beside their
// methods, and a table can't read those: so a function finds what a name means.
struct HandMade {
  lua_State* L = luaL_newstate();
  // The userdata holds a bare pointer, so this reference keeps the object alive for as long as Lua
  // may use it.
  Ref<Fighter> fighter = New<Fighter>();

  HandMade() {
    luaL_openlibs(L);
    *static_cast<Fighter**>(lua_newuserdata(L, sizeof(Fighter*))) = fighter.get();
    luaL_newmetatable(L, "Fighter");
    lua_newtable(L);
    lua_pushcfunction(L, [](lua_State* L) {
      auto* self = *static_cast<Fighter**>(luaL_checkudata(L, 1, "Fighter"));
      int blow = static_cast<int>(luaL_checkinteger(L, 2));
      int times = static_cast<int>(luaL_checkinteger(L, 3));
      lua_pushinteger(L, self->Hit(blow, times));
      return 1;
    });
    lua_setfield(L, -2, "Hit");
    // Takes the method table off the stack as its upvalue, which leaves the userdata and the
    // metatable.
    lua_pushcclosure(
        L,
        [](lua_State* L) {
          // The name asked for is on top of the stack and is replaced by its method, or by nil if
          // there is none.
          lua_rawget(L, lua_upvalueindex(1));
          return 1;
        },
        1);
    lua_setfield(L, -2, "__index");
    // The userdata stays on top, where Load expects its argument.
    lua_setmetatable(L, -2);
  }
  // Runs before the members are destroyed, so the state closes while the fighter still exists.
  ~HandMade() { lua_close(L); }
  // Leaves what the text returns on the stack; the topmost value is its argument.
  void Load(const char* text) {
    luaL_loadstring(L, text);
    // The chunk was pushed above its argument, but lua_call needs the function below it.
    lua_insert(L, -2);
    lua_call(L, 1, 1);
  }
};

void LuaCallsMethodBare(benchmark::State& state) {
  HandMade hand;
  hand.Load(loop);
  for (auto _ : state) {
    // lua_call pops the function it calls, so each run uses a copy and the original stays for the
    // next.
    lua_pushvalue(hand.L, -1);
    lua_call(hand.L, 0, 0);
  }
  state.SetItemsProcessed(state.iterations() * calls);
}
BENCHMARK(LuaCallsMethodBare);

// The client calls a kept Lua function

void ClientCallsLua(benchmark::State& state) {
  LuaState lua;
  auto next = lua.Run("return function(n) return n + 1 end", "next").Get<Delegate<int(int)>>(0);
  int n = 0;
  // Each result is the next argument, so the calls form a chain: 0, 1, 2 and so on.
  for (auto _ : state) benchmark::DoNotOptimize(n = next(n));
}
BENCHMARK(ClientCallsLua);

void ClientCallsLuaBare(benchmark::State& state) {
  HandMade hand;
  lua_State* L = hand.L;
  // Drops the userdata, so that the message handler pushed next has index 1, the one given to
  // lua_pcall.
  lua_settop(L, 0);
  lua_pushcfunction(L, [](lua_State* L) {
    luaL_traceback(L, L, lua_tostring(L, 1), 1);
    return 1;
  });
  luaL_dostring(L, "return function(n) return n + 1 end");
  int function = luaL_ref(L, LUA_REGISTRYINDEX);
  int n = 0;
  for (auto _ : state) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, function);
    lua_pushinteger(L, n);
    if (lua_pcall(L, 1, 1, 1) != LUA_OK) state.SkipWithError("failed");
    n = static_cast<int>(luaL_checkinteger(L, -1));
    // Without this the stack would grow by one value in each iteration.
    lua_pop(L, 1);
  }
  benchmark::DoNotOptimize(n);
}
BENCHMARK(ClientCallsLuaBare);

// An event with four values

const char* const handler = "return function(id, values) return values.n + values[1] end";

void Event(benchmark::State& state) {
  LuaState lua;
  auto handle = lua.Run(handler, "event").Get<Delegate<void(int, const Args&)>>(0);
  for (auto _ : state) handle(9100, {int64_t{77}, 1.5f, true, "castle"});
}
BENCHMARK(Event);

void EventBare(benchmark::State& state) {
  HandMade hand;
  lua_State* L = hand.L;
  lua_settop(L, 0);
  lua_pushcfunction(L, [](lua_State* L) {
    luaL_traceback(L, L, lua_tostring(L, 1), 1);
    return 1;
  });
  luaL_dostring(L, handler);
  int function = luaL_ref(L, LUA_REGISTRYINDEX);
  for (auto _ : state) {
    lua_rawgeti(L, LUA_REGISTRYINDEX, function);
    lua_pushinteger(L, 9100);
    // Room for four array items and one named field, so filling the table doesn't make it grow.
    lua_createtable(L, 4, 1);
    lua_pushinteger(L, 77);
    lua_rawseti(L, -2, 1);
    lua_pushnumber(L, 1.5);
    lua_rawseti(L, -2, 2);
    lua_pushboolean(L, true);
    lua_rawseti(L, -2, 3);
    lua_pushstring(L, "castle");
    lua_rawseti(L, -2, 4);
    lua_pushinteger(L, 4);
    // The handler adds this to the first value, 4 + 77 = 81, and lua_pcall drops the result.
    lua_setfield(L, -2, "n");
    if (lua_pcall(L, 2, 0, 1) != LUA_OK) state.SkipWithError("failed");
  }
}
BENCHMARK(EventBare);

// A table to a record of fifty fields

std::string tableText() {
  std::string text = "return {";
  for (int i = 0; i < 10; ++i) {
    std::string n = std::to_string(i);
    text += "whole" + n + " = 1, count" + n + " = 2, part" + n + " = 1.5, share" + n +
            " = 2.5, word" + n + " = 'some text',";
  }
  return text + "}";
}

void TableToRecord(benchmark::State& state) {
  LuaState lua;
  auto table = lua.Run(tableText(), "table").Get<LuaTable>(0);
  for (auto _ : state) benchmark::DoNotOptimize(table.As<Config>());
}
BENCHMARK(TableToRecord);

void TableToRecordBare(benchmark::State& state) {
  HandMade hand;
  lua_State* L = hand.L;
  luaL_dostring(L, tableText().c_str());
  // An absolute index, which stays right while the readers below push and pop values.
  int table = lua_gettop(L);
  auto whole = [&](const char* name, int& to) {
    lua_getfield(L, table, name);
    to = static_cast<int>(luaL_checkinteger(L, -1));
    lua_pop(L, 1);
  };
  auto part = [&](const char* name, float& to) {
    lua_getfield(L, table, name);
    to = static_cast<float>(luaL_checknumber(L, -1));
    lua_pop(L, 1);
  };
  auto word = [&](const char* name, std::string& to) {
    lua_getfield(L, table, name);
    size_t length = 0;
    const char* text = luaL_checklstring(L, -1, &length);
    // Copied before the pop, since Lua guarantees the text only while its value is on the stack.
    to.assign(text, length);
    lua_pop(L, 1);
  };
  for (auto _ : state) {
    Config config;
// Joins the digit to both names: READ(3) begins with whole("whole3", config.whole3).
#define READ(i)                       \
  whole("whole" #i, config.whole##i); \
  whole("count" #i, config.count##i); \
  part("part" #i, config.part##i);    \
  part("share" #i, config.share##i);  \
  word("word" #i, config.word##i);
    TEN(READ)
#undef READ
    benchmark::DoNotOptimize(config);
  }
}
BENCHMARK(TableToRecordBare);

}  // namespace
}  // namespace client
