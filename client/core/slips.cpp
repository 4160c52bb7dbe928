#include "client/core/slips.h"

#include "client/core/logger.h"
#include "client/core/lua/lua_state.h"
#include "client/core/lua_manager.h"
#include "engine/base/log.h"

namespace client {

// Writes through the logger, to which the rules may listen.
void TellSlip(const std::string& text) {
  if (LuaState::IsToldOf()) return;
  const std::string road = LuaState::Traceback();
  const bool isNew = engine::Log::isNew(text);  // what a call has told isn't told without it again
  if (road.empty() && isNew) Logger::LogError(text);
  if (!road.empty() && engine::Log::isNew(text + "\n" + road)) Logger::LogError(text + "\n" + road);
}

void TellDoubt(const std::string& text) {
  if (!LuaState::IsToldOf() && !LuaState::TellCaller(text)) TellSetting(text);
}

void TellSetting(const std::string& text) {
  Ref<LuaManager> rules = LuaManager::InstanceIfAlive();
  if (rules && engine::Log::isNew(text)) rules->CallLuaFunc("print", {text});
}

}  // namespace client
