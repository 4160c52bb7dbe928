#pragma once
#include <lua.hpp>
#include <mutex>
#include <set>

#include "client/core/lua/lua.h"
#include "client/core/lua/lua_state.h"
#include "client/core/lua/watch.h"
#include "engine/base/meanwhile.h"

// The running side of one Lua state. Only the binding's own sources include this.
namespace client::lua {

class Machine;
class Running;
struct Method;

// What kept values share with their state; it outlives the state.
struct Link {
  std::atomic<Machine*> machine;  // null once the state is cut off
  std::mutex lock;
  std::vector<int> dropped;  // references that Lua gets back at the next housekeeping
  explicit Link(Machine* machine) : machine(machine) {}
};

class Kept {
 public:
  Kept(std::shared_ptr<Link> link, int reference) : link_(std::move(link)), reference_(reference) {}
  ~Kept();
  Machine* machine() const { return link_->machine.load(std::memory_order_relaxed); }
  // Only for an open state.
  void push(lua_State* L) const { lua_rawgeti(L, LUA_REGISTRYINDEX, reference_); }

  mutable bool isGuarded = false;  // a failure of this function is only logged

 private:
  std::shared_ptr<Link> link_;
  int reference_;
};

// Pushes the function of a chunk. Text only: Lua doesn't check compiled chunks, and a damaged one could
// do anything. Throws LuaError.
void loadChunk(lua_State* L, std::string_view code, const std::string& name);

// Writes a line where the rules print: what their author should know, though nothing has failed.
void tell(lua_State* L, const std::string& text);
// What may happen in each frame.
void tellOnce(lua_State* L, const std::string& text);
// "Game/World:12: " while a function of the rules calls the client.
std::string callerOf(lua_State* L);

// A client object in Lua's hands.
struct Box {
  const void* mark;  // tells a box from foreign userdata
  Class* cls;
  engine::Ref<engine::Object> object;
  const std::type_info* kind;  // of the object when `cls` was found; constructors change it
};

// Lives from LuaState's start until it is cut off and its outermost running call has returned.
class Machine {
 public:
  // Fixed places in Lua's registry.
  enum Place : int { Objects = LUA_RIDX_LAST + 1, Names, Metatables, ClassTables, LastPlace };

  Machine();
  static Machine& of(lua_State* L) { return **static_cast<Machine**>(lua_getextraspace(L)); }
  static const std::vector<Machine*>& all();
  // Tasks of the rules stand still, for who looks at single frames.
  static inline bool tasksRest = false;
  // The Lua thread on which rules run now; null when none do.
  static lua_State* busy();

  // Nothing enters the state from here on. Deletes the machine, at once or when Lua has returned.
  void cutOff();

  // Keeps the value on top of the stack and takes it off. Nothing once the state is cut off.
  Handle keep(lua_State* L);
  void housekeep();
  // The function that a dotted name leads to now. Pushes nothing when there is none.
  bool pushByName(Running& running, const std::string& name);

  lua_State* main = nullptr;
  lua_State* current = nullptr;  // the Lua thread that runs now
  int depth = 0;                 // of nested tables while a value is read
  // Given up by Lua, not yet by us: it collects at any moment, also in the middle of a client's
  // method.
  std::vector<engine::Ref<engine::Object>> collected;
  std::vector<CallbackOperations::Body> collectedCalls;
  std::vector<Method*> replaced;
  LuaState::Loader loader;
  std::set<std::string> told;  // once
  int userdata = 0, functions = 0, tables = 0;

  // The error that is on its way through several calls keeps its first traceback.
  bool passing = false;
  std::string errorText, errorTraceback;

 private:
  friend class Running;
  ~Machine();
  void openLibraries();

  std::shared_ptr<Link> link_;
  std::vector<uint8_t> kinds_;  // of kept references, for the counts
  std::unordered_map<std::string, std::vector<std::string>> names_;  // split at their dots
  int running_ = 0;
  bool cutOff_ = false;
  std::optional<Watch> watch_;
};

// A call from C++ into Lua for its whole length. Leaves the stack as it was.
class Running {
 public:
  explicit Running(Machine& machine);
  ~Running();
  Running(const Running&) = delete;

  lua_State* const L;
  // Calls the function below `arguments` values on top. Its results stand from `base` on; the answer
  // is their number. Throws LuaError.
  int call(int arguments, int results = LUA_MULTRET);
  const int base;
  // The results of a piece of Lua text.
  int evaluate(const std::string& text);
  // For whatever may run Lua code without looking like it: tables can have metamethods. Moves the
  // topmost values over and calls use(L, index of the first).
  template <class F>
  void protect(int values, F&& use);

 private:
  // `explain`, which adds the traceback to an error, stands right below `base`.
  static constexpr int lowest = 2;
  static int enterDeeper(lua_State* L);
  void check(int status);

  Machine& machine_;
};

// The outermost call finds `explain` and enough room in place.
inline Running::Running(Machine& machine)
    : L(isLuaThread ? machine.current
                    : throw engine::WrongThread("Lua runs on the main thread only")),
      base(machine.running_ == 0 ? lowest : enterDeeper(L)),
      machine_(machine) {
  if (machine.running_++ == 0) machine.watch_->turn();
}

inline Running::~Running() {
  const bool outermost = --machine_.running_ == 0;
  if (outermost) machine_.watch_->turn();
  lua_settop(L, outermost ? base - 1 : base - 2);
  if (outermost && machine_.cutOff_) delete &machine_;
}

inline int Running::call(int arguments, int results) {
  check(lua_pcall(L, arguments, results, base - 1));
  return results == LUA_MULTRET ? lua_gettop(L) - base + 1 : results;
}

template <class F>
void Running::protect(int values, F&& use) {
  struct Context {
    F& use;
    std::exception_ptr failure;
  } context{use, nullptr};
  lua_pushcfunction(L, [](lua_State* L) {
    auto& context = *static_cast<Context*>(lua_touserdata(L, 1));
    try {
      context.use(L, 2);
    } catch (const std::exception&) {
      context.failure = std::current_exception();  // Lua itself would swallow it
    }
    return 0;
  });
  lua_pushlightuserdata(L, &context);
  lua_rotate(L, -2 - values, 2);
  check(lua_pcall(L, 1 + values, 0, base - 1));
  if (context.failure) std::rethrow_exception(context.failure);
}

// Runs a function that Lua called and turns a C++ exception into a Lua error. `name` is put before the
// text of an exception that arose here.
template <class Name, class F>
int answerLua(lua_State* L, Name&& name, F&& function);
// Throws a Lua error.
[[noreturn]] void raise(lua_State* L, const std::string& text);
std::string textOf(lua_State* L, const std::exception& failure, const std::string& place);

template <class Name, class F>
int answerLua(lua_State* L, Name&& name, F&& function) {
  engine::Meanwhile inside(Machine::of(L).current, L);
  std::string text;
  try {
    return function();
  } catch (const std::exception& failure) {
    text = textOf(L, failure, name());
  }
  raise(L, text);
}

}  // namespace client::lua
