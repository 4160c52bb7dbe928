#pragma once
#include <string_view>

#include "client/core/lua/lua_table.h"
#include "client/core/lua/value.h"

struct lua_State;

namespace client {

namespace lua {
class Machine;
}

// A failure in Lua, with the calls that led there.
class LuaError : public std::runtime_error {
 public:
  LuaError(std::string text, std::string traceback);

  const std::string& Text() const { return text_; }
  const std::string& Traceback() const { return traceback_; }

 private:
  std::string text_, traceback_;
};

// One state of the Lua rules, with Lua's standard libraries and the client's classes under the
// global `Client`. Main thread only. All operations that run Lua throw LuaError when it fails.
class LuaState {
 public:
  // Answers the bytes of a Lua module by its name, or nothing. Lua's own file search comes after
  // it.
  using Loader = engine::Callback<std::optional<engine::Bytes>(const std::string& module)>;

  LuaState();
  ~LuaState();
  LuaState(const LuaState&) = delete;
  LuaState& operator=(const LuaState&) = delete;

  void SetLoader(Loader loader);
  // Offers a module written in C++. Lua calls `open` at the first `require` of the module's name.
  void AddNativeModule(const std::string& name, int (*open)(lua_State*));

  // Runs Lua text and answers its results in order.
  Args Run(std::string_view code, const std::string& chunkName);
  Args Run(const engine::Bytes& code, const std::string& chunkName);

  // Reads a global of Lua. A missing one reads as the neutral value, one of another kind throws
  // WrongKind.
  template <class T>
  T Global(const std::string& name) const {
    T result{};
    ReadGlobal(name, lua::typeOf<T>, &result);
    return result;
  }
  void SetGlobal(const std::string& name, const Value& value);

  LuaTable NewTable();
  // Makes a new Lua table from a list, map or record.
  LuaTable NewTable(const Value& content);

  // Calls the Lua function that a dotted name leads to now. Answers nothing when the last word of
  // the name is missing or no function; a missing table before a dot is a Lua error.
  std::optional<Args> Call(const std::string& name, const Args& arguments);

  // Writes a line where the rules print.
  void Tell(const std::string& text);

  // Whether Lua reaches a class by this full name, without the leading `Client`.
  static bool HasClass(const std::string& name);

  // Called once a second: gives back what C++ holds no longer, and forgets what Lua has collected.
  void Housekeep();
  int64_t UsedKilobytes() const;
  void Collect();

  // Writes once where the rules print, with the calls that led here. False while no rules run.
  static bool TellCaller(const std::string& text);
  // Whether a fault was told of the very call of the rules that has led here, as of an argument that
  // is nil. What the client finds wrong now follows from that.
  static bool IsToldOf();
  // The calls in which Lua is now; empty while no Lua runs, and while a record is read that has a
  // name of its own (NameRead).
  static std::string Traceback();

  // Counts what is alive between Lua and the client, in all Lua states.
  struct Counts {
    int userdata = 0, functions = 0, tables = 0, replacements = 0;
  };
  static Counts Stats();

  // Cuts off all that the client holds of this state: nothing enters it from here on. The state's
  // memory goes when the outermost running call has returned. A closed state answers every
  // operation with nothing.
  void Close();
  bool IsOpen() const;

 private:
  void ReadGlobal(const std::string& name, const lua::Type& type, void* to) const;

  lua::Machine* machine_;  // null once the state is closed
};

}  // namespace client
