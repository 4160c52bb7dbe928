/*
 * Carries functions and routines between Lua and the client in both directions. A value that only
 * comes home is unwrapped: a callback made from a Lua function is pushed as that function, and a
 * client callback of the same type or a held routine is given back as it was. Otherwise
 * pushCallback puts the callback's body in a userdata behind a C closure, and readCallback keeps
 * the Lua function in the machine. A Lua function that is wanted as a routine becomes a step
 * function, which runSteps calls repeatedly, awaiting what each step returns.
 */
#include "client/core/lua/functions.h"

#include "client/core/lua/classes.h"
#include "client/core/lua/convert.h"
#include "client/core/lua/stack.h"
#include "engine/base/turn.h"
#include "engine/frame/routine.h"

namespace client::lua {
namespace {

// A client callable that Lua calls like an ordinary function.
struct Callable {
  const Type* type;
  CallbackOperations::Body body;
};

// Runs as `__gc`. The body moves to the machine's list first, so that it isn't destroyed in the
// middle of a collection. Lua frees only the memory, so the destructor of the object made by
// placement new has to be called by hand.
int dropCallable(lua_State* L) {
  auto* callable = static_cast<Callable*>(lua_touserdata(L, 1));
  Machine::of(L).collectedCalls.push_back(std::move(callable->body));
  callable->~Callable();
  return 0;
}

int callCallable(lua_State* L) {
  return answerLua(
      L, [] { return std::string("A client function"); },
      [&] {
        // A copy, so that the call uses a body of its own and not the one inside the userdata.
        const Callable callable = *static_cast<Callable*>(lua_touserdata(L, lua_upvalueindex(1)));
        auto& operations = callable.type->with<CallbackOperations>();
        Call call{L, *operations.signature, &callable.body, nullptr, 1};
        return operations.call(call);
      });
}

// Runs a function of the rules as a coroutine. It yields what it waits for: one of TaskManager's
// waits, another task, something that can be asked whether it IsDone, or nothing for the next
// frame.
constexpr const char* stepsOfFunction = R"(
  local run, awaited = coroutine.create(...), nil
  local function IsPending(what)
    local canTell, isDone = pcall(function()
      local answer = what.IsDone   -- a method of some, a property of others
      if answer == nil and what.Running ~= nil then return not what.Running end   -- a task
      if type(answer) ~= "boolean" then answer = answer(what) end
      return answer
    end)
    return canTell and not isDone, canTell
  end
  return function()
    if awaited and IsPending(awaited) then return true end
    awaited = nil
    local fine, wait = coroutine.resume(run)
    if fine and coroutine.status(run) == "dead" then return false end
    if fine and type(wait) == "userdata" and select(2, IsPending(wait)) then
      awaited = wait
      return true
    end
    if fine and wait and type(wait) ~= "table" then
      fine, wait = false, "a task can't wait for " .. tostring(wait)
    end
    if not fine then return false, nil, debug.traceback(run, tostring(wait)) end
    return true, wait
  end)";

using Step = engine::Callback<std::tuple<bool, engine::Wait, std::string>()>;

engine::Routine runSteps(Step step) {
  while (true) {
    // The lambda ends the scope of `acts` before the routine suspends at co_await.
    auto [goesOn, wait, failure] = [&] {
      engine::Turn::Break acts;
      return step();
    }();
    // A failed step arrives as (false, nil, traceback), so the failure has to be looked at before
    // goesOn. The other way round, an error would look like a normal end.
    if (!failure.empty()) throw LuaError(failure, "");
    if (!goesOn) co_return;
    co_await wait;
    while (Machine::tasksRest) co_await engine::nextFrame();
  }
}

// A client routine that Lua has got. The rules can only hand it on.
struct HeldRoutine : engine::Object {
  explicit HeldRoutine(engine::Routine routine) : routine(std::move(routine)) {}
  engine::Routine routine;
};

}  // namespace

void pushHandle(lua_State* L, const Handle& handle) {
  if (handle && handle->machine() == &Machine::of(L)) {
    handle->push(L);
  } else {
    lua_pushnil(L);
  }
}

Handle keepAt(lua_State* L, int index) {
  lua_pushvalue(L, index);
  return Machine::of(L).keep(L);
}

void pushCallback(lua_State* L, const Type& type, const void* callback) {
  CallbackOperations::Body body = type.with<CallbackOperations>().body(callback);
  if (!body || !body->alive()) {
    lua_pushnil(L);
    return;
  }
  if (auto* function = dynamic_cast<const LuaTarget*>(body.get())) {
    pushHandle(L, function->function);
    return;
  }
  new (lua_newuserdata(L, sizeof(Callable))) Callable{&type, std::move(body)};
  // The address of the key, not its value, names the metatable in the registry. Each Lua state has
  // its own registry, so the table is made at the first use in each.
  static const char key = 0;
  if (lua_rawgetp(L, LUA_REGISTRYINDEX, &key) == LUA_TNIL) {
    lua_pop(L, 1);
    lua_newtable(L);
    lua_pushcfunction(L, &dropCallable);
    lua_setfield(L, -2, "__gc");
    lua_pushvalue(L, -1);
    lua_rawsetp(L, LUA_REGISTRYINDEX, &key);
  }
  lua_setmetatable(L, -2);
  // The userdata becomes upvalue 1, where callCallable and readCallback look for it.
  lua_pushcclosure(L, &callCallable, 1);
}

void readCallback(lua_State* L, int index, const Type& type, void* to) {
  if (!lua_isfunction(L, index)) mismatch(L, index, "a function");
  auto& operations = type.with<CallbackOperations>();
  // The function is a client callable that comes back.
  if (lua_tocfunction(L, index) == &callCallable) {
    lua_getupvalue(L, index, 1);
    const Callable callable = *static_cast<Callable*>(lua_touserdata(L, -1));
    lua_pop(L, 1);
    // A body fits only the type it was made for. With another type, the closure is kept below like
    // any Lua function, and its calls pass through Lua.
    if (callable.type == &type) return operations.set(to, callable.body);
  }
  lua_pushvalue(L, index);
  operations.setFunction(to, Machine::of(L).keep(L));
}

void pushRoutine(lua_State* L, const engine::Routine& routine) {
  pushObject(L, routine ? engine::New<HeldRoutine>(routine).get() : nullptr);
}

void readRoutine(lua_State* L, int index, engine::Routine& to) {
  Box* box = boxAt(L, index);
  if (auto* held = box ? dynamic_cast<HeldRoutine*>(box->object.object()) : nullptr) {
    to = held->routine;
    return;
  }
  if (!lua_isfunction(L, index)) mismatch(L, index, "a function");
  // The chunk gets the function as its `...` and returns the step closure, which is read as a Step
  // and then popped. The index must count from the bottom of the stack, since the chunk is pushed
  // before the index is used again.
  luaL_loadstring(L, stepsOfFunction);
  lua_pushvalue(L, index);
  lua_call(L, 1, 1);
  Step step;
  read(L, lua_gettop(L), typeOf<Step>, &step);
  lua_pop(L, 1);
  to = runSteps(step);
}

}  // namespace client::lua
