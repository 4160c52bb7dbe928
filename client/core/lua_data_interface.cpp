#include "client/core/lua_data_interface.h"

#include <set>

#include "engine/frame/loop.h"

namespace client {

LuaTable LuaDataInterface::GetLuaConfigTable(const std::string& funName, int confid) {
  LUA_STATIC(LuaDataInterface, GetLuaConfigTable, funName, confid);
  std::optional<Args> results = LuaManager::Instance()->CallLuaFunc(funName, {confid});
  bool oneTable = results && results->size() == 1 && (*results)[0].Is<LuaTable>();
  return oneTable ? results->Get<LuaTable>(0) : LuaTable();
}

void LuaDataInterface::ReportOnce(const std::string& line) {
  LUA_STATIC(LuaDataInterface, ReportOnce, line);
  static auto& reported = engine::Loop::untilEnd<std::set<std::string>>();
  if (reported.insert(line).second) engine::Log::error(line);
}

}  // namespace client
