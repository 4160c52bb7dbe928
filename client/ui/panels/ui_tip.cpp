/*
 * Ends the application's main loop when the button is clicked; without a button nothing is bound.
 */
#include "client/ui/panels/ui_tip.h"

#include "engine/base/record.h"
#include "engine/frame/loop.h"

namespace client {

void UITip::start() {
  LUA_METHOD(start);
  if (btn) btn->onClick.add({this, &UITip::Quit});
}

void UITip::Quit() {
  LUA_METHOD(Quit);
  engine::Loop::quit();
}

REGISTER_TYPE(UITip);

}  // namespace client
