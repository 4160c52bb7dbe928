/*
 * Asks a function of the rules for the table of an id, turns any other answer into an empty table,
 * and tells from that whether the id is known.
 */
#include "client/core/lua_data_interface.h"

#include "engine/base/log.h"

namespace client {

LuaTable LuaDataInterface::GetLuaConfigTable(const std::string& funName, int confid) {
  LUA_STATIC(LuaDataInterface, GetLuaConfigTable, funName, confid);
  std::optional<Args> results = LuaManager::Instance()->CallLuaFunc(funName, {confid});
  if (!results) lua::NameRead(funName, confid).doubt();  // why there is no answer was told
  // A table that is followed by a second result doesn't count either.
  bool oneTable = results && results->size() == 1 && (*results)[0].Is<LuaTable>();
  return oneTable ? results->Get<LuaTable>(0) : LuaTable();
}

std::string LuaDataInterface::Unknown(const std::string& funName, int confid) {
  LUA_STATIC(LuaDataInterface, Unknown, funName, confid);
  return funName + " knows no " + std::to_string(confid);
}

bool LuaDataInterface::Knows(const std::string& funName, int confid) {
  LUA_STATIC(LuaDataInterface, Knows, funName, confid);
  if (GetLuaConfigTable(funName, confid)) return true;
  // Called only for its effect; the text is the same that GetLuaConfig tells for an unknown id.
  engine::Log::isNew(Unknown(funName, confid));  // told from here on
  return false;
}

}  // namespace client
