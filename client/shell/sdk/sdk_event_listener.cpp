/*
 * Watches the escape key in each update and tells the rules when it goes down. The constructor
 * joins the update pass, and start keeps the object and listens for turns of the screen.
 */
#include "client/shell/sdk/sdk_event_listener.h"

#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "engine/base/record.h"
#include "engine/frame/input.h"
#include "engine/frame/loop.h"
#include "engine/scene/scene.h"

namespace client {

SDKEventListener::SDKEventListener() {
  LUA_CONSTRUCTOR(SDKEventListener);
  join(engine::Pass::Update);
}

void SDKEventListener::start() {
  LUA_METHOD(start);
  engine::keep(object());
  engine::Loop::listen(Ref(this), "OnLandscapeChange",
                       {this, &SDKEventListener::OnLandscapeChange});
}

void SDKEventListener::OnLandscapeChange(const std::string& orientation) {
  // A turn of the screen is received but changes nothing here.
  LUA_METHOD(OnLandscapeChange, orientation);
}

void SDKEventListener::update() {
  LUA_METHOD(update);
  if (!engine::Input::escapeDown()) return;
  TellRules(LuaEventKey::OnClickBtnReturn, {});
}

REGISTER_TYPE(SDKEventListener);

}  // namespace client
