/*
 * Forwards a pointer click as the MiniMapClick event, with the pointer's position passed on
 * unconverted for the rules to interpret.
 */
#include "client/world/scene/mini_map_ui_click.h"

#include "client/core/lua_event_manager.h"
#include "engine/base/record.h"

namespace client {

void MiniMapUIClick::onPointerClick(engine::PointerEvent& event) {
  LUA_METHOD(onPointerClick, event);
  TellRules(LuaEventKey::MiniMapClick, {event.position});
}

REGISTER_TYPE(MiniMapUIClick);

}  // namespace client
