#include "client/shell/game_settings.h"

#include "client/core/object.h"
#include "engine/device.h"

namespace client {

int GameSettings::GetScreenWidth() {
  LUA_STATIC(GameSettings, GetScreenWidth);
  return std::max(engine::device().screen.x, engine::device().screen.y);
}

int GameSettings::GetScreenHeight() {
  LUA_STATIC(GameSettings, GetScreenHeight);
  return std::min(engine::device().screen.x, engine::device().screen.y);
}

}  // namespace client
