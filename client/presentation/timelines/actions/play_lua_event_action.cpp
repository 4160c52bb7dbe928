/*
 * Sends one event with the owner's name and the record's `boneName`.
 */
#include "client/presentation/timelines/actions/play_lua_event_action.h"

#include "client/core/lua_event_manager.h"

namespace client {

void PlayLuaEventAction::PreLoadRes() {
  LUA_METHOD(PreLoadRes);
  // The inherited loading would fail for an empty resource name and so block play.
  bResOk = true;
}

void PlayLuaEventAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  TellRulesInTexts(LuaEventKey::SkillTriggerEvent, {InstanceObj->name(), actionData->boneName});
}

}  // namespace client
