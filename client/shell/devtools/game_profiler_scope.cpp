#include "client/shell/devtools/game_profiler_scope.h"

namespace client {

GameProfilerScope::GameProfilerScope(const std::string& tag) : tag_(tag) {
  LUA_CONSTRUCTOR(GameProfilerScope, tag);
}

void GameProfilerScope::Dispose() { LUA_METHOD(Dispose); }

}  // namespace client
