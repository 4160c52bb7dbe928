#include "client/core/lua_data_interface.h"

namespace client {

LuaTable LuaDataInterface::GetLuaConfigTable(const std::string& funName, int confid) {
  LUA_STATIC(LuaDataInterface, GetLuaConfigTable, funName, confid);
  std::optional<Args> results = LuaManager::Instance()->CallLuaFunc(funName, {confid});
  bool oneTable = results && results->size() == 1 && (*results)[0].Is<LuaTable>();
  return oneTable ? results->Get<LuaTable>(0) : LuaTable();
}

}  // namespace client
