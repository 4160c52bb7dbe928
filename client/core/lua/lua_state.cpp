/*
 * Carries out the operations of a Lua state on the Machine that the state holds until Close. An
 * operation that enters Lua first checks IsOpen, then opens a Running on the machine and works on
 * that Running's lua_State, either inside protect or through call. C++ values go in with pushValue
 * and come back as Args through resultsOf. The static diagnostics have no state to go by: they ask
 * Machine::busy for the Lua code that runs now, or add up all machines.
 */
#include "client/core/lua/lua_state.h"

#include "client/core/held_news.h"
#include "client/core/lua/classes.h"
#include "client/core/lua/directory.h"
#include "client/core/lua/doubts.h"
#include "client/core/lua/machine.h"
#include "client/core/lua/stack.h"
#include "engine/base/turn.h"

namespace client {

using lua::Machine;
using lua::Running;

LuaState::LuaState() : machine_(new Machine) {}
LuaState::~LuaState() { Close(); }

void LuaState::Close() {
  // The pointer is null before cutOff starts, so whatever cutOff sets off already finds this state
  // closed, and a second Close, as from the destructor, does nothing.
  if (auto machine = std::exchange(machine_, nullptr)) machine->cutOff();
}
bool LuaState::IsOpen() const { return machine_; }

void LuaState::SetLoader(Loader loader) {
  if (IsOpen()) machine_->loader = std::move(loader);
}

void LuaState::AddNativeModule(const std::string& name, int (*open)(lua_State*)) {
  if (!IsOpen()) return;
  Running running(*machine_);
  running.protect(0, [&](lua_State* L, int) {
    lua_getglobal(L, "package");
    lua_getfield(L, -1, "preload");
    // `require` looks in package.preload before it searches for files. The pushed function lies on
    // top, so the preload table is at -2.
    lua_pushcfunction(L, open);
    lua_setfield(L, -2, name.c_str());
  });
}

// The results lie side by side from running.base upwards: with base 3 and count 2, slots 3 and 4
// are read in that order.
static Args resultsOf(Running& running, int count) {
  Args results(static_cast<size_t>(count));
  int index = running.base;
  for (Value& value : results) value = lua::readValue(running.L, index++);
  return results;
}

Args LuaState::Run(std::string_view code, const std::string& chunkName) {
  if (!IsOpen()) return {};
  engine::Turn::Break acts;
  Running running(*machine_);
  // The leading "=" makes Lua show the chunk name as it stands in messages, not wrapped as [string
  // "..."].
  lua::loadChunk(running.L, code, "=" + chunkName);
  return resultsOf(running, running.call(0));
}
Args LuaState::Run(const engine::Bytes& code, const std::string& chunkName) {
  return Run(engine::asText(code), chunkName);
}

void LuaState::ReadGlobal(const std::string& name, const lua::Type& type, void* to) const {
  // On a closed state `to` stays untouched, so Global answers its neutral T{}.
  if (!IsOpen()) return;
  Running running(*machine_);
  running.protect(0, [&](lua_State* L, int base) {
    lua_getglobal(L, name.c_str());
    lua::read(L, base, type, to);
  });
}

void LuaState::SetGlobal(const std::string& name, const Value& value) {
  if (!IsOpen()) return;
  Running running(*machine_);
  running.protect(0, [&](lua_State* L, int) {
    lua::pushValue(L, value);
    lua_setglobal(L, name.c_str());
  });
}

LuaTable LuaState::NewTable() {
  if (!IsOpen()) return {};
  Running running(*machine_);
  lua_newtable(running.L);
  return LuaTable(machine_->keep(running.L));
}

LuaTable LuaState::NewTable(const Value& content) {
  if (!IsOpen()) return {};
  Running running(*machine_);
  lua::pushValue(running.L, content);
  if (!lua_istable(running.L, -1)) throw WrongKind("This value is no table in Lua");
  return LuaTable(machine_->keep(running.L));
}

std::optional<Args> LuaState::Call(const std::string& name, const Args& arguments) {
  std::optional<Args> results;
  if (!IsOpen()) return results;
  Running running(*machine_);
  const HeldNews::Answer answer;
  // An empty optional means that no function was found; a function that returns nothing gives Args
  // of size 0.
  if (!machine_->pushByName(running, name)) return results;
  // Lua grants a C function only 20 free slots unless asked for more; 30 arguments ask for 38
  // here.
  luaL_checkstack(running.L, static_cast<int>(arguments.size()) + 8, "arguments");
  for (const Value& value : arguments) lua::pushValue(running.L, value);
  results = resultsOf(running, running.call(static_cast<int>(arguments.size())));
  return results;
}

void LuaState::Tell(const std::string& text) {
  if (!IsOpen()) return;
  Running running(*machine_);
  lua::tell(running.L, text);
}

bool LuaState::HasClass(const std::string& name) {
  lua::refreshDirectory();
  return lua::findClass(name) != nullptr;
}

void LuaState::Housekeep() {
  if (IsOpen()) machine_->housekeep();
}
int64_t LuaState::UsedKilobytes() const {
  return IsOpen() ? lua_gc(machine_->main, LUA_GCCOUNT, 0) : 0;
}
void LuaState::Collect() {
  if (!IsOpen()) return;
  // What C++ has let go must be given back first, or this collection couldn't free it. The second
  // Housekeep then forgets what was collected, and does nothing if a finalizer has closed the
  // state.
  Housekeep();
  {
    Running running(*machine_);  // the rules' finalizers may call the client
    running.protect(0, [](lua_State* L, int) { lua_gc(L, LUA_GCCOLLECT, 0); });
  }
  Housekeep();
}

bool LuaState::TellCaller(const std::string& text) {
  lua_State* L = lua::isLuaThread ? Machine::busy() : nullptr;
  if (L) lua::tellRoadOnce(L, text);
  return L != nullptr;
}

bool LuaState::IsToldOf() {
  lua_State* L = lua::isLuaThread ? Machine::busy() : nullptr;
  // Without the test for empty, a machine that has told nothing would match an empty road of
  // callers.
  return L && !Machine::of(L).toldRoad.empty() && Machine::of(L).toldRoad == lua::callersOfClient();
}

// Lua's own traceback looks through all modules for the name of each function, which takes longer
// than a hundred calls of the client, and a careless line may run in each frame.
std::string LuaState::Traceback() {
  if (!lua::isLuaThread || !lua::NameRead::text().empty()) return "";
  lua_State* L = Machine::busy();
  bool isCalled = false;  // whether the rules have called, and not only the client itself
  std::string road = "stack traceback:";
  lua_Debug call;
  for (int level = 0; L && lua_getstack(L, level, &call) != 0; ++level) {
    // Levels 0 to 19 are written and level 20 becomes "...", so deep recursion keeps the text
    // short. Only the written levels count for isCalled.
    if (level == 20) {
      road += "\n\t...";
      break;
    }
    lua_getinfo(L, "Sln", &call);
    // Lua gives currentline as -1 for C functions, so only a frame of Lua code sets this.
    isCalled |= call.currentline > 0;
    road += std::string("\n\t") + call.short_src + ":";
    if (call.currentline > 0) road += std::to_string(call.currentline) + ":";
    road += call.name           ? std::string(" in function '") + call.name + "'"
            : *call.what == 'm' ? " in main chunk"
                                : " in a function";
  }
  return isCalled ? road : "";
}

LuaState::Counts LuaState::Stats() {
  Counts counts;
  for (Machine* machine : Machine::all()) {
    counts.userdata += machine->userdata;
    counts.functions += machine->functions;
    counts.tables += machine->tables;
    counts.replacements += static_cast<int>(machine->replaced.size());
  }
  return counts;
}

}  // namespace client
