#include "client/core/slips.h"

#include <set>

#include "client/core/logger.h"
#include "client/core/lua/lua_state.h"
#include "engine/frame/loop.h"

namespace client {

void TellSlip(const std::string& text) {
  static auto& told = engine::Loop::untilEnd<std::set<std::string>>();
  const std::string road = LuaState::Traceback();
  const std::string line = road.empty() ? text : text + "\n" + road;
  if (told.insert(line).second) Logger::LogError(line);
}

}  // namespace client
