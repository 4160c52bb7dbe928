#include "client/shell/devtools/game_profiler.h"

#include "engine/frame/time.h"

namespace client {

void GameProfiler::BeginProfiler(const std::string& key) {
  LUA_STATIC(GameProfiler, BeginProfiler, key);
  _samplers[key] = {key, engine::Time::realNow()};
}

void GameProfiler::EndProfiler(const std::string& key) {
  LUA_STATIC(GameProfiler, EndProfiler, key);
  _samplers.erase(key);
}

}  // namespace client
