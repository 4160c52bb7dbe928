#pragma once
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "client/core/logger.h"
#include "client/core/lua/doubts.h"
#include "client/core/lua/lua_state.h"
#include "client/core/module_manager.h"
#include "engine/base/error.h"
#include "engine/base/log.h"

namespace client {

namespace Vorn::Res {
class AssetReference;
}
class RepeatTimer;

// Owns the Lua state that runs the game's rules and screens: starts it, gives it its frame, and is
// the way by which the client asks the rules. The main chunk returns a table of entry functions;
// what it leaves out is answered with neutral values.
class LuaManager : public ModuleManager<LuaManager> {
 public:
  using LanguageDelegate = Delegate<std::string(std::string key)>;
  using HandleMsgDelegate = Delegate<void(uint16_t number, Bytes body)>;
  using HandleEventDelegate = Delegate<void(int id, std::vector<std::string> texts)>;
  using HandleSpecialEventDelegate = Delegate<void(int id, Args values)>;
  template <class T>
  using ValueDelegate = Delegate<T(std::string function, Args arguments)>;

  LuaManager();

  void Start() override;
  void Tick(float deltaTime) override;
  void End() override;
  void DebugGUI() override;

  // Drops the Lua state, but not this manager: the login state may start it again.
  void DestoryLua(bool hotUpdate);
  // Makes a fresh Lua state without the module's own start.
  void ApplyNewLuaEnv();
  void InitLuaEnv();
  void StartLuaScript();
  void DestroyLuaEnv();
  void SetLuaGlobalMacro();

  // Runs Lua code that comes from elsewhere. A single result is answered as it is, several as a
  // list.
  Value ExecuteScript(const Bytes& code, const std::string& chunkName);
  std::optional<Args> LoadString(const std::string& code);

  // Calls a function of the rules by its dotted name, which is looked up each time. Answers nothing
  // when the function is missing or fails; a failure is logged.
  std::optional<Args> CallLuaFunc(const std::string& funcName, const Args& param = {});
  // Calls a function of the rules and answers its first result as a T, if there is one. A result of
  // another kind is logged with the function's name, and counts as none.
  template <class T>
  std::optional<T> Ask(const std::string& funcName, const Args& param = {});
  // Calls a function of the rules as `Ask` does, but answers the neutral value for none, and logs a
  // function that is missing or fails.
  template <class T>
  T CallLuaFuncAs(const std::string& funcName, const Args& param);

  // Ask the rules' "GetLuaValue" for a value by its name. The answer is neutral while that function
  // isn't bound, and when it fails or answers another kind, which is logged.
  int CallLuaIntFunc(const std::string& funcName, const Args& param = {});
  // Asks for an int when the caller must know whether the rules have answered one. A failure was
  // told already.
  std::optional<int> AskForInt(const std::string& funcName, const Args& param = {});
  bool CallLuaBoolFunc(const std::string& funcName, const Args& param = {});
  float CallLuaFloatFunc(const std::string& funcName, const Args& param = {});
  std::string CallLuaStringFunc(const std::string& funcName, const Args& param = {});
  engine::Vec2 CallLuaVector2Func(const std::string& funcName, const Args& param = {});
  engine::Vec3 CallLuaVector3Func(const std::string& funcName, const Args& param = {});
  engine::Vec2i CallLuaVector2IntFunc(const std::string& funcName, const Args& param = {});
  engine::Rect CallLuaRectFunc(const std::string& funcName, const Args& param = {});

  // Reads a global table of Lua as a T. One of another kind is logged and reads as the neutral
  // value.
  template <class T>
  T GetLuaGlobalTable(const std::string& tableName);
  template <class T>
  LuaTable ConvertArrayToLuaTable(const std::vector<T>& list);
  LuaTable CreateNewLuaTable();
  // A text in the player's language; empty when the rules have none, or fail.
  std::string GetLuaLanguage(const std::string& key);

  bool LuaEnvExist();
  // Whether the rules run. False also when there is no main chunk, or when the rules' start has
  // failed.
  bool RulesStarted() const;
  int64_t GetLuaUsedMemorySize();  // the memory that Lua uses, in kilobytes
  void Collect();

  LanguageDelegate FunLanguage;
  HandleMsgDelegate FunHandleMsg;
  HandleEventDelegate FunHandleEvent;
  HandleSpecialEventDelegate FunHandleSpecialEvent;
  BOOST_DESCRIBE_CLASS(LuaManager, (ModuleManager<LuaManager>),
                       (FunLanguage, FunHandleMsg, FunHandleEvent, FunHandleSpecialEvent), (), ())

 private:
  // The bytes of a Lua module, or nothing. Language tables are built in; everything else comes from
  // the bundles, where a module's own bundle goes before the common one.
  std::optional<Bytes> CustomLoaderMethod(const std::string& fileName);
  std::optional<Bytes> LoadFromBundle(const std::string& fileName);
  static Bytes DecryptLua(const Bytes& code);
  void StartRules();
  void Bind(const LuaTable& entries);
  void Unbind();
  void CheckBlackList();
  template <class T>
  static std::optional<T> First(const std::string& funcName, const std::optional<Args>& results);

  std::unique_ptr<LuaState> luaEnv_;
  Ref<Vorn::Res::AssetReference> logicLuaRef_;  // keeps the common bundle open between loads
  Ref<RepeatTimer> tickTimer_;                  // paces the housekeeping of the Lua state

  bool rulesBound_ = false, rulesStarted_ = false;
  Delegate<void()> funStart_;
  Delegate<void(bool hotUpdate)> funEnd_;
  Delegate<void(float seconds)> funUpdate_;
  ValueDelegate<std::optional<int>> funcGetLuaInt_;
  ValueDelegate<bool> funcGetLuaBool_;
  ValueDelegate<float> funcGetLuaFloat_;
  ValueDelegate<std::string> funcGetLuaString_;
  ValueDelegate<engine::Vec2> funcGetLuaVector2_;
  ValueDelegate<engine::Vec3> funcGetLuaVector3_;
  ValueDelegate<engine::Vec2i> funcGetLuaVector2Int_;
  ValueDelegate<engine::Rect> funcGetLuaRect_;
};

template <class T>
std::optional<T> LuaManager::First(const std::string& funcName,
                                   const std::optional<Args>& results) {
  std::optional<T> first;
  if (!results || results->empty() || (*results)[0].IsNone()) return first;
  const lua::NameRead naming(funcName);
  try {
    first = results->Get<T>(0);
  } catch (const std::exception& failure) {
    naming.refuse(engine::describe(failure));
  }
  return first;
}

template <class T>
std::optional<T> LuaManager::Ask(const std::string& funcName, const Args& param) {
  return First<T>(funcName, CallLuaFunc(funcName, param));
}

template <class T>
T LuaManager::CallLuaFuncAs(const std::string& funcName, const Args& param) {
  std::optional<Args> results = CallLuaFunc(funcName, param);
  if (!results) Logger::LogError("LuaManager.CallLuaFunc<" + funcName + "> failed");
  return First<T>(funcName, results).value_or(T());
}

template <class T>
T LuaManager::GetLuaGlobalTable(const std::string& tableName) {
  T table{};
  if (luaEnv_) engine::guarded(tableName, [&] { table = luaEnv_->Global<T>(tableName); });
  return table;
}

template <class T>
LuaTable LuaManager::ConvertArrayToLuaTable(const std::vector<T>& list) {
  return luaEnv_ ? luaEnv_->NewTable(Value(list)) : LuaTable();
}

}  // namespace client
