/*
 * Works out the screen's middle on first use and keeps it: 1920 by 1080 gives (960, 540). A stored
 * (0, 0) means not yet known.
 */
#include "client/shell/game_define.h"

#include "client/shell/game_settings.h"

namespace client {

engine::Vec2 GameDefine::ScreenCenter() {
  LUA_STATIC_GET(GameDefine, ScreenCenter);
  if (_screenCenter == engine::Vec2{}) {
    _screenCenter = {GameSettings::GetScreenWidth() * 0.5f, GameSettings::GetScreenHeight() * 0.5f};
  }
  return _screenCenter;
}

}  // namespace client
