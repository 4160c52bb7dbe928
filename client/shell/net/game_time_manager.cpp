/*
 * Answers questions about the server's time by calling functions of the rules. Init fetches the
 * handlers, each query goes through Ask, and Destroy lets the handlers go, after which the queries
 * give their substitute values.
 */
#include "client/shell/net/game_time_manager.h"

#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "engine/frame/time.h"

namespace client {
namespace {

// What the rules say, or `otherwise` when they can't be asked or fail.
template <class T, class Handler, class... Arguments>
T Ask(const Handler& handler, T otherwise, const Arguments&... arguments) {
  if (!handler) return otherwise;  // the handler is gone with the rules
  try {
    // An exception from the rules ends here in the log, so a query gives its caller the substitute
    // instead of failing.
    return handler(arguments...);
  } catch (const std::exception& failure) {
    Logger::LogError(engine::describe(failure));
    return otherwise;
  }
}

}  // namespace

void GameTimeManager::Init() {
  LUA_METHOD(Init);
  auto rules = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("NetSystem");
  // Without the table the handlers aren't bound, and Ask treats an empty one like a failed one.
  if (!rules) return;
  getServerTimeHandler_ = rules.Get<GetServerTimeDelegate>("GetServerTime");
  getFormatUtcServerTimeHandler_ =
      rules.Get<GetFormatUtcServerTimeDelegate>("GetFormatUtcServerTime");
  getNetWorkDelayHandler_ = rules.Get<GetNetWorkDelay>("GetNetWorkDelay");
}

void GameTimeManager::Destroy() {
  LUA_METHOD(Destroy);
  getServerTimeHandler_ = none;
  getFormatUtcServerTimeHandler_ = none;
  getNetWorkDelayHandler_ = none;
}

double GameTimeManager::GetServerTime() {
  LUA_METHOD(GetServerTime);
  // The game's clock counts seconds, so 12.5 becomes 12500 milliseconds.
  return Ask(getServerTimeHandler_, engine::Time::now() * 1000.0);
}

std::string GameTimeManager::GetFormatUtcServerTime(const std::string& format) {
  LUA_METHOD(GetFormatUtcServerTime, format);
  return Ask(getFormatUtcServerTimeHandler_, std::string(), format);
}

double GameTimeManager::GetCurNetWorkDelay() {
  LUA_METHOD(GetCurNetWorkDelay);
  return Ask(getNetWorkDelayHandler_, 0.0);
}

}  // namespace client

template class client::ManagerBase<client::GameTimeManager>;
