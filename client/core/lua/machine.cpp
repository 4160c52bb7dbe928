/*
 * Opens, runs and closes a Lua state and carries errors between Lua and C++. A Machine installs
 * the client's module searcher and its own coroutine functions, so that `current` follows the Lua
 * thread that runs. Errors pass through explain, which records a traceback in the machine; fail
 * turns them into a LuaError, and textOf with raise hands them back to Lua without losing that
 * traceback. Values kept for C++ are given up in two steps: Kept queues its reference, and
 * housekeep frees it.
 */
#include "client/core/lua/machine.h"

#include "client/core/lua/classes.h"
#include "client/core/lua/directory.h"
#include "engine/base/log.h"

namespace client {

LuaError::LuaError(std::string text, std::string traceback)
    : std::runtime_error(traceback.empty() ? text : text + "\n" + traceback),
      text_(std::move(text)),
      traceback_(std::move(traceback)) {}

}  // namespace client

namespace client::lua {
namespace {

std::vector<Machine*>& machines() {
  static auto* all = new std::vector<Machine*>;
  return *all;
}

// Lua aborts the program when a panic function returns, so an error outside a protected call
// leaves as an exception.
int panic(lua_State* L) {
  const char* text = lua_tostring(L, -1);
  throw LuaError(text ? text : "unknown error", "");
}

// Adds the calls that led to an error, unless the error brings them from further down.
int explain(lua_State* L) {
  Machine& machine = Machine::of(L);
  luaL_tolstring(L, 1, nullptr);
  std::string_view text = lua_tostring(L, -1);
  // After an error has crossed C++, the recorded traceback reaches further down than a new one
  // would. The texts are compared as well, since Lua code may have caught that error and raised
  // another.
  if (!machine.passing || text != machine.errorText) {
    luaL_traceback(L, L, nullptr, 1);
    machine.errorTraceback = lua_tostring(L, -1);
    machine.errorText = text;
    lua_pop(L, 1);
  }
  machine.passing = false;
  return 1;
}

int searchChunk(lua_State* L) {
  return answerLua(
      L, [] { return std::string("require"); },
      [&] {
        const std::string name = luaL_checkstring(L, 1);
        auto chunk = Machine::of(L).loader(name);
        if (!chunk) {
          lua_pushfstring(L, "\n\tno chunk '%s' in the content", name.c_str());
          return 1;
        }
        loadChunk(L, engine::asText(*chunk), "@" + name);
        lua_pushstring(L, name.c_str());
        return 2;
      });
}

// Runs one of Lua's own functions that switch to another Lua thread, so that the machine knows
// which one runs.
int enter(lua_State* L, lua_State* thread, lua_CFunction own) {
  lua_State*& current = Machine::of(L).current;
  engine::Meanwhile inside(current, thread ? thread : current);
  return own(L);
}
int resume(lua_State* L) {
  return enter(L, lua_tothread(L, 1), lua_tocfunction(L, lua_upvalueindex(1)));
}
int resumeWrapped(lua_State* L) {
  return enter(L, lua_tothread(L, lua_upvalueindex(1)), lua_tocfunction(L, lua_upvalueindex(2)));
}
int wrap(lua_State* L) {
  lua_tocfunction(L, lua_upvalueindex(1))(L);
  lua_getupvalue(L, -1, 1);  // the Lua thread of the wrapped coroutine
  // Lua's own function is later called directly and takes its coroutine from upvalue 1 of the
  // running closure, so the thread must come first and the wrapped function second.
  lua_insert(L, -2);
  lua_pushcclosure(L, &resumeWrapped, 2);
  return 1;
}

}  // namespace

void loadChunk(lua_State* L, std::string_view code, const std::string& name) {
  // Skips a byte order mark before the Lua text.
  if (code.starts_with("\xEF\xBB\xBF")) code.remove_prefix(3);
  if (luaL_loadbufferx(L, code.data(), code.size(), name.c_str(), "t") != LUA_OK) {
    throw LuaError(lua_tostring(L, -1), "");
  }
}

void tellOnce(lua_State* L, const std::string& text) {
  if (engine::Log::isNew(text)) tell(L, text);
}

void tellRoadOnce(lua_State* L, const std::string& text) {
  const std::string road = LuaState::Traceback();
  tellOnce(L, road.empty() ? text : text + "\n" + road);
}

std::string callersOfClient() {
  std::string road = LuaState::Traceback();
  // Entries begin with "\n\t", so the second one is where the callers start. In
  // "\n\tGame/World:12: in ..." `end` finds the colon after 12 and `line` the one before it, and
  // the result is "\n\tGame/World: in ...".
  const size_t own = road.find("\n\t"), callers = road.find("\n\t", own + 1);
  if (callers == std::string::npos) return "";
  road.erase(0, callers);
  const size_t end = road.find(": "), line = road.rfind(':', end - 1);
  if (line != std::string::npos) road.erase(line, end - line);
  return road;
}

void tell(lua_State* L, const std::string& text) {
  luaL_checkstack(L, 8, "print");
  const int top = lua_gettop(L);
  lua_rawgeti(L, LUA_REGISTRYINDEX, LUA_RIDX_GLOBALS);
  lua_pushstring(L, "print");
  lua_rawget(L, -2);
  lua_pushlstring(L, text.data(), text.size());
  lua_pcall(L, 1, 0, 0);
  lua_settop(L, top);
}

std::string callerOf(lua_State* L) {
  luaL_where(L, 1);
  std::string place = lua_tostring(L, -1);
  lua_pop(L, 1);
  return place;
}

const std::vector<Machine*>& Machine::all() { return machines(); }

lua_State* Machine::busy() {
  lua_Debug innermost;
  for (Machine* machine : machines()) {
    // Level 0 exists only while a function runs on that thread.
    if (lua_getstack(machine->current, 0, &innermost)) return machine->current;
  }
  return nullptr;
}

Machine::Machine() : link_(std::make_shared<Link>(this)) {
  refreshDirectory();
  isLuaThread = true;
  lua_State* L = luaL_newstate();
  if (!L) throw std::bad_alloc();
  // Lua copies the main thread's extra space into each new coroutine, so the pointer stored next
  // serves Machine::of on all of them.
  main = current = L;
  *static_cast<Machine**>(lua_getextraspace(L)) = this;
  machines().push_back(this);
  lua_atpanic(L, &panic);
  openLibraries();
  watch_.emplace(*this);
}

void Machine::openLibraries() {
  lua_State* L = main;
  luaL_openlibs(L);
  for (int place = Objects; place < LastPlace; ++place) {
    lua_newtable(L);
    lua_rawseti(L, LUA_REGISTRYINDEX, place);
  }
  openClasses(L);

  // The client's loader of modules comes second, after the native modules in package.preload.
  lua_getglobal(L, "package");
  lua_getfield(L, -1, "searchers");
  // Moves from the end down so that nothing is overwritten: of four searchers, 4 goes to 5, 3 to 4
  // and 2 to 3, which frees place 2.
  for (auto i = static_cast<int>(lua_rawlen(L, -1)); i >= 2; --i) {
    lua_rawgeti(L, -1, i);
    lua_rawseti(L, -2, i + 1);
  }
  lua_pushcfunction(L, &searchChunk);
  lua_rawseti(L, -2, 2);
  lua_getglobal(L, "coroutine");
  for (const char* name : {"resume", "wrap"}) {
    lua_getfield(L, -1, name);
    lua_pushcclosure(L, *name == 'r' ? &resume : &wrap, 1);
    lua_setfield(L, -2, name);
  }
  lua_settop(L, 0);
  // Stays at index 1 for the life of the state: an outermost Running has base 2 and takes its
  // error handler from base - 1.
  lua_pushcfunction(L, &explain);
}

void Machine::cutOff() {
  if (cutOff_) return;
  cutOff_ = true;
  link_->machine = nullptr;
  while (!replaced.empty()) dropReplacement(*replaced.back());
  loader = engine::none;
  functions = tables = 0;
  // While a call runs, the outermost Running deletes the machine when it ends.
  if (running_ == 0) delete this;
}

Machine::~Machine() {
  watch_.reset();
  current = main;
  lua_close(main);
  std::erase(machines(), this);
}

Handle Machine::keep(lua_State* L) {
  if (cutOff_) {
    lua_pop(L, 1);
    return nullptr;
  }
  bool isTable = lua_istable(L, -1);
  int reference = luaL_ref(L, LUA_REGISTRYINDEX);
  if (kinds_.size() <= static_cast<size_t>(reference)) kinds_.resize(reference + 64);
  kinds_[reference] = isTable;
  ++(isTable ? tables : functions);
  return std::make_shared<Kept>(link_, reference);
}

void Machine::housekeep() {
  std::vector<int> dropped;
  {
    // The lock covers just the swap, so a Kept that dies on another thread hardly waits, and Lua
    // is touched afterwards.
    std::lock_guard lock(link_->lock);
    dropped.swap(link_->dropped);
  }
  for (int reference : dropped) {
    luaL_unref(main, LUA_REGISTRYINDEX, reference);
    --(kinds_[reference] ? tables : functions);
  }
  // Empties the member before the objects are let go, since a destructor may bring new entries
  // into it.
  std::exchange(collected, {}).clear();
  std::exchange(collectedCalls, {}).clear();
}

// The words of a dotted name. None for any other text, which is an expression.
static std::vector<std::string> split(const std::string& name) {
  std::vector<std::string> words{""};
  for (char c : name) {
    if (c == '.') {
      words.emplace_back();
    } else if (std::isalnum(static_cast<unsigned char>(c)) || c == '_') {
      words.back() += c;
    } else {
      return {};
    }
  }
  return words;
}

bool Machine::pushByName(Running& running, const std::string& name) {
  lua_State* L = running.L;
  auto [entry, isNew] = names_.try_emplace(name);
  if (isNew) entry->second = split(name);
  // Raw access alone is used here, since a metamethod could raise an error outside a protected
  // call. Each step replaces the table with its field, so one value remains.
  lua_rawgeti(L, LUA_REGISTRYINDEX, LUA_RIDX_GLOBALS);
  for (const std::string& word : entry->second) {
    if (!lua_istable(L, -1)) break;
    lua_pushlstring(L, word.data(), word.size());
    lua_rawget(L, -2);
    bool isPlain = !lua_isnil(L, -1) || !lua_getmetatable(L, -2);
    if (!isPlain) break;
    lua_remove(L, -2);
    if (&word == &entry->second.back()) return lua_isfunction(L, -1);
  }
  // The name is an expression, or leads over a metatable or a missing table: Lua itself finds out
  // what that means.
  running.evaluate("return " + name);
  // Keeps exactly one result: further ones are dropped, and nil stands in when there is none.
  lua_settop(L, running.base);
  return lua_isfunction(L, -1);
}

Kept::~Kept() {
  std::lock_guard lock(link_->lock);
  link_->dropped.push_back(reference_);
}

int Running::enterDeeper(lua_State* L) {
  if (!lua_checkstack(L, 24)) throw LuaError("stack overflow", "");
  lua_pushcfunction(L, &explain);
  return lua_gettop(L) + 1;
}

void Running::fail() {
  const char* text = lua_tostring(L, -1);
  // Equal texts show that explain saw this error. Lua doesn't call it when memory runs out, and
  // the traceback then stays empty.
  bool explained = text && machine_.errorText == text;
  throw LuaError(text ? text : "unknown error", explained ? machine_.errorTraceback : "");
}

int Running::evaluate(const std::string& text) {
  lua_settop(L, base - 1);
  loadChunk(L, text, "=" + text);
  return call(0);
}

std::string textOf(lua_State* L, const std::exception& failure, const std::string& place) {
  auto* fromLua = dynamic_cast<const LuaError*>(&failure);
  if (!fromLua) return place + ": " + failure.what();
  Machine& machine = Machine::of(L);
  // Tells explain to keep the traceback stored below instead of making one from this higher place.
  machine.passing = true;
  machine.errorText = fromLua->Text();
  machine.errorTraceback = fromLua->Traceback();
  return fromLua->Text();
}

void raise(lua_State* L, const std::string& text) {
  // Adds no position, unlike luaL_error, since explain must find the text equal to errorText.
  lua_pushlstring(L, text.data(), text.size());
  lua_error(L);
  __builtin_unreachable();
}

}  // namespace client::lua
