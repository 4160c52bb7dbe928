#include "client/ui/panels/ui_tip.h"

#include "engine/loop.h"
#include "engine/record.h"

namespace client {

void UITip::Quit() {
  LUA_METHOD(Quit);
  engine::Loop::quit();
}

REGISTER_TYPE(UITip);

}  // namespace client
