#pragma once
#include <string>
#include <type_traits>
#include <unordered_map>

#include "client/core/lua/doubts.h"
#include "client/core/lua_manager.h"
#include "client/core/slips.h"

namespace client {

// Reads the rules' configuration tables and their global configuration functions.
class LuaDataInterface {
 public:
  static constexpr const char* GLOBALCONFIG = "GlobalConfig";

  // The table that a function of the rules answers for an id; empty when it answers anything else.
  static LuaTable GetLuaConfigTable(const std::string& funName, int confid);

  // Whether the rules' configuration has an id. Who asks tells where a missing one is named, so
  // nobody else tells of it.
  static bool Knows(const std::string& funName, int confid);
  // A record from the rules' configuration; none for an unknown id above 0 and for a record that
  // can't be read, each of which is told once. A record without an id gets the one that was asked
  // for.
  template <class T>
  static std::optional<T> GetLuaConfig(const std::string& funName, int confid);
  // A record from the rules' configuration, which is asked for once for each id and then known. An
  // unknown id gives T(), and is asked for again each time.
  template <class T>
  static T AskOnce(std::unordered_map<int, T>& known, const std::string& funName, int confid);

  // Calls the rules' `tableName.funName` and answers its first result as a T: a record, list, map,
  // number. A result that can't be converted is logged, and gives the neutral value. `fileName`
  // tells where the table is written.
  template <class T>
  static T CallLuaFunction(const std::string& fileName, const std::string& tableName,
                           const std::string& funName, const Args& ps = {});
  template <class T>
  static T CallGlobalLuaFunction(const std::string& funName, const Args& ps = {}) {
    return CallLuaFunction<T>("Define/GlobalConfig.lua", GLOBALCONFIG, funName, ps);
  }

  // Calls a function of the rules that the client keeps. Where it fails, or answers another kind, it
  // is told once by its name, and the answer is neutral.
  template <class Ask>
  static std::invoke_result_t<Ask> AnswerOf(const std::string& funName, Ask ask);
  // Tells what the class of a record finds wrong with it (engine/base/record.h), unless a fault of it
  // was told already. Of a list that is the first record with a slip.
  template <class T>
  static void Judge(const T& answer, const std::string& funName, int confid = 0);
  BOOST_DESCRIBE_CLASS(LuaDataInterface, (), (GLOBALCONFIG), (), ())

 private:
  // How an unknown id is told.
  static std::string Unknown(const std::string& funName, int confid);
  template <class T>
  static std::string SlipOf(const T& answer);
};

template <class T>
std::optional<T> LuaDataInterface::GetLuaConfig(const std::string& funName, int confid) {
  LuaTable table = GetLuaConfigTable(funName, confid);
  const lua::NameRead naming(funName, confid);
  if (!table) {
    if (confid > 0 && !naming.isDoubted(funName, confid)) TellSlip(Unknown(funName, confid));
    return {};
  }
  T record{};
  try {
    record = table.As<T>();
  } catch (const WrongKind& failure) {
    naming.refuse(failure.what());
    return {};
  }
  if constexpr (requires { record->id; }) {
    if (record && record->id == 0) record->id = confid;
  } else if constexpr (requires { record.id; }) {
    if (record.id == 0) record.id = confid;
  }
  Judge(record, funName, confid);
  return record;
}
template <class Ask>
std::invoke_result_t<Ask> LuaDataInterface::AnswerOf(const std::string& funName, Ask ask) {
  try {
    return ask();
  } catch (const std::exception& failure) {
    lua::NameRead(funName).refuse(engine::describe(failure));
    return {};
  }
}
template <class T>
void LuaDataInterface::Judge(const T& answer, const std::string& funName, int confid) {
  const lua::NameRead naming(funName, confid);
  const std::string slip = naming.isDoubted(funName, confid) ? "" : SlipOf(answer);
  if (!slip.empty()) TellSlip(naming.text() + slip);
}
template <class T>
std::string LuaDataInterface::SlipOf(const T& answer) {
  std::string slip;
  if constexpr (requires { answer.slip(); }) {
    slip = answer.slip();
  } else if constexpr (requires { answer->slip(); }) {
    if (answer) slip = answer->slip();
  } else if constexpr (requires { answer.front().slip(); }) {
    for (auto one = answer.begin(); one != answer.end() && slip.empty(); ++one) slip = one->slip();
  }
  return slip;
}
template <class T>
T LuaDataInterface::AskOnce(std::unordered_map<int, T>& known, const std::string& funName,
                            int confid) {
  if (auto found = known.find(confid); found != known.end()) return found->second;
  auto record = GetLuaConfig<T>(funName, confid);
  return record ? known[confid] = *record : T();
}
template <class T>
T LuaDataInterface::CallLuaFunction(const std::string&, const std::string& tableName,
                                    const std::string& funName, const Args& ps) {
  const std::string function = tableName + "." + funName;
  const T answer = LuaManager::Instance()->Ask<T>(function, ps).value_or(T());
  Judge(answer, function);
  return answer;
}

}  // namespace client
