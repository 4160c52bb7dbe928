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

bool LuaDataInterface::IsNewlyUnknown(const std::string& funName, int confid) {
  LUA_STATIC(LuaDataInterface, IsNewlyUnknown, funName, confid);
  static auto& told = engine::Loop::untilEnd<std::set<std::pair<std::string, int>>>();
  return confid > 0 && told.emplace(funName, confid).second;
}

void LuaDataInterface::TellUnknown(const std::string& funName, int confid) {
  LUA_STATIC(LuaDataInterface, TellUnknown, funName, confid);
  if (IsNewlyUnknown(funName, confid))
    engine::Log::error(funName + " knows no " + std::to_string(confid));
}

bool LuaDataInterface::Knows(const std::string& funName, int confid) {
  LUA_STATIC(LuaDataInterface, Knows, funName, confid);
  if (GetLuaConfigTable(funName, confid)) return true;
  IsNewlyUnknown(funName, confid);
  return false;
}

}  // namespace client
