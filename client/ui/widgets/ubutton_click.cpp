/*
 * Passes each click on its button to the rules as a Lua event that carries this component's name.
 * The listener is added once, at the start; without a button that only logs an error, and no click
 * is told.
 */
#include "client/ui/widgets/ubutton_click.h"

#include "client/core/held_news.h"
#include "client/core/logger.h"
#include "client/core/lua_event_manager.h"
#include "client/ui/widgets/ubutton.h"
#include "engine/base/record.h"

namespace client::Vorn::UI {

void UButtonClick::start() {
  LUA_METHOD(start);
  if (mButton) {
    mButton->AddListener({this, &UButtonClick::OnCallBack});
  } else {
    Logger::LogError(
        "响应任意点击UButton缺失,如果弃用请删除组件 (name its button, or remove the component)");
  }
}

void UButtonClick::OnCallBack() {
  LUA_METHOD(OnCallBack);
  TellRules(LuaEventKey::OnUButtonClickEvent, {name()});
  HeldNews::TellNow();  // the rules may take the button's other listeners back
}

REGISTER_TYPE(UButtonClick);

}  // namespace client::Vorn::UI
