#pragma once
#include <lua.hpp>
#include <mutex>
#include <set>

#include "client/core/lua/lua.h"
#include "client/core/lua/lua_state.h"
#include "client/core/lua/watch.h"
#include "engine/base/meanwhile.h"

// The running side of one Lua state. Only the Lua binding's own sources include this.
namespace client::lua {

class Machine;
class Running;
struct Method;

// What the Lua values that C++ keeps share with their Lua state. It outlives the state.
struct Link {
  std::atomic<Machine*> machine;  // null once the Lua state is cut off
  std::mutex lock;
  std::vector<int> dropped;  // references to values that Lua gets back at the next housekeeping
  explicit Link(Machine* machine) : machine(machine) {}
};

class Kept {
 public:
  Kept(std::shared_ptr<Link> link, int reference) : link_(std::move(link)), reference_(reference) {}
  ~Kept();
  Machine* machine() const { return link_->machine.load(std::memory_order_relaxed); }
  // Pushes the kept value. Only for an open Lua state.
  void push(lua_State* L) const { lua_rawgeti(L, LUA_REGISTRYINDEX, reference_); }

  mutable bool isGuarded = false;  // a failure of this function is only logged

 private:
  std::shared_ptr<Link> link_;
  int reference_;
};

// Pushes the function of a chunk. Takes Lua text only: Lua doesn't check compiled chunks, and a
// damaged one could do anything. Throws LuaError.
void loadChunk(lua_State* L, std::string_view code, const std::string& name);

// Writes a line where the rules print: something that their author should know, though nothing has
// failed.
void tell(lua_State* L, const std::string& text);
// Writes a line only once, for hints that would come in each frame.
void tellOnce(lua_State* L, const std::string& text);
// Writes a line once, with all calls that led here: the author may have written one further up.
void tellRoadOnce(lua_State* L, const std::string& text);
// The place from which the rules call the client, such as "Game/World:12: "; empty while they
// don't.
std::string callerOf(lua_State* L);

// The calls of the rules that led to the client, without the client's own part and without the
// innermost line, since a call may take several. Two faults on the same road are one: a misspelled
// name gives a nil, and a nil an army without men.
std::string callersOfClient();

// A client object in Lua's hands.
struct Box {
  const void* mark;  // tells a client object from foreign userdata
  Class* cls;
  engine::Ref<engine::Object> object;
  const std::type_info* kind;  // the object's type when `cls` was found; constructors change it
};

// The inner side of a LuaState. It lives until the state is cut off and its outermost running call
// has returned.
class Machine {
 public:
  // Fixed places of the binding's tables in Lua's registry.
  enum Place : int { Objects = LUA_RIDX_LAST + 1, Names, Metatables, ClassTables, LastPlace };

  Machine();
  static Machine& of(lua_State* L) { return **static_cast<Machine**>(lua_getextraspace(L)); }
  static const std::vector<Machine*>& all();
  // Makes tasks of the rules stand still, for tests that look at single frames.
  static inline bool tasksRest = false;
  // The Lua thread on which rules run now; null when none do.
  static lua_State* busy();

  // Cuts the Lua state off: nothing enters it from here on. Deletes the machine, at once or when
  // Lua has returned.
  void cutOff();

  // Takes the value on top of the stack off and keeps it for C++. Answers nothing once the state is
  // cut off.
  Handle keep(lua_State* L);
  void housekeep();
  // Pushes the function that a dotted name leads to now. False, and nothing pushed, when there is
  // none.
  bool pushByName(Running& running, const std::string& name);

  lua_State* main = nullptr;
  lua_State* current = nullptr;  // the Lua thread that runs now
  int depth = 0;                 // depth of nested tables while a value is read
  // Objects that Lua has given up, and the client still holds: Lua collects at any moment, also in
  // the middle of a client's method.
  std::vector<engine::Ref<engine::Object>> collected;
  std::vector<CallbackOperations::Body> collectedCalls;
  std::vector<Method*> replaced;
  LuaState::Loader loader;
  std::string toldRoad;  // the calls of the rules that led to the latest fault that was told
  std::set<std::string> doubted;  // the names of answers of the rules in which a fault was found
  int userdata = 0, functions = 0, tables = 0;

  // An error that passes through several calls keeps its first traceback.
  bool passing = false;
  std::string errorText, errorTraceback;

 private:
  friend class Running;
  ~Machine();
  void openLibraries();

  std::shared_ptr<Link> link_;
  std::vector<uint8_t> kinds_;  // kinds of the kept references, for the counts
  // Dotted names, split into their words.
  std::unordered_map<std::string, std::vector<std::string>> names_;
  int running_ = 0;
  bool cutOff_ = false;
  std::optional<Watch> watch_;
};

// A call from C++ into Lua for its whole length. It leaves the Lua stack as it was.
class Running {
 public:
  explicit Running(Machine& machine);
  ~Running();
  Running(const Running&) = delete;

  lua_State* const L;
  // Calls the function below the topmost `arguments` values. Its results stand from `base` on, and
  // their number is the answer. Throws LuaError.
  int call(int arguments, int results = LUA_MULTRET);
  const int base;
  // Runs a piece of Lua text and answers the number of its results.
  int evaluate(const std::string& text);
  // Runs code that may call Lua without looking like it, since tables can have metamethods. Hands
  // the topmost values over and calls use(L, index of the first).
  template <class F>
  void protect(int values, F&& use);

 private:
  // The lowest place for a call's values. `explain`, which adds the traceback to an error, stands
  // right below.
  static constexpr int lowest = 2;
  static int enterDeeper(lua_State* L);
  void check(int status) {
    if (status != LUA_OK) fail();
  }
  [[noreturn]] void fail();  // throws the error on top of the stack

  Machine& machine_;
};

// Begins a call into Lua. The outermost call finds `explain` and enough room on the stack.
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
      // The exception is kept here, since Lua itself would swallow it.
      context.failure = std::current_exception();
    }
    return 0;
  });
  lua_pushlightuserdata(L, &context);
  lua_rotate(L, -2 - values, 2);
  check(lua_pcall(L, 1 + values, 0, base - 1));
  if (context.failure) std::rethrow_exception(context.failure);
}

// Runs a function that Lua called, and turns a C++ exception into a Lua error. `name` is put before
// the text of an exception that arose here.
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
