#include "client/core/slips.h"

#include <set>

#include "client/core/logger.h"
#include "client/core/lua/lua_state.h"
#include "client/core/lua_manager.h"
#include "engine/base/log.h"
#include "engine/frame/loop.h"

namespace client {

// Writes through the logger, to which the rules may listen.
void TellSlip(const std::string& text) {
  static auto& told = engine::Loop::untilEnd<std::set<std::string>>();
  const std::string road = LuaState::Traceback();
  const std::string line = road.empty() ? text : text + "\n" + road;
  if (told.insert(line).second) Logger::LogError(line);
}

void TellDoubt(const std::string& text) {
  if (LuaState::TellCaller(text)) return;
  static auto& told = engine::Loop::untilEnd<std::set<std::string>>();
  Ref<LuaManager> rules = LuaManager::InstanceIfAlive();
  if (rules && told.insert(text).second) rules->CallLuaFunc("print", {text});
}

}  // namespace client
