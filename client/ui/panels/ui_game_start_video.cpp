#include "client/ui/panels/ui_game_start_video.h"

#include "engine/base/record.h"

namespace client {

void UIGameStartVideo::start() {
  LUA_METHOD(start);
  VideoEnd = true;
}

REGISTER_TYPE(UIGameStartVideo);

}  // namespace client
