/*
 * Hands events and server messages to the handlers that LuaManager has bound from the rules. The
 * class's methods call a handler at once, and Tell catches an event handler that fails. The free
 * functions leave the moment of the call to HeldNews.
 */
#include "client/core/lua_event_manager.h"

#include "client/core/held_news.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/shell/net/net_receive_package.h"
#include "engine/base/log.h"
#include "engine/base/turn.h"

namespace client {
namespace {

// Calls the rules. A handler that fails doesn't stop the game logic that sent the event. Answers
// whether it has failed.
template <class Call>
bool Tell(int event, Call&& call) {
  return !engine::guarded({"Lua event", event}, [&] {
    engine::Turn::Break rules;
    call();
  });
}

}  // namespace

LUA_EXPOSE(LuaEventKey);

bool LuaEventManager::SendSpecialEventToLua(int eventType, const Args& param) {
  LUA_METHOD(SendSpecialEventToLua, eventType, param);
  return Tell(eventType, [&] { LuaManager::Instance()->FunHandleSpecialEvent(eventType, param); });
}

// Drops Tell's answer, so the caller can't learn that the handler has failed.
void LuaEventManager::SendEventToLua(int eventType, const std::vector<std::string>& param) {
  LUA_METHOD(SendEventToLua, eventType, param);
  Tell(eventType, [&] { LuaManager::Instance()->FunHandleEvent(eventType, param); });
}

// Doesn't go through Tell, so what the message handler throws reaches the caller. The package must
// not be null.
void LuaEventManager::SendNetBytes(const Ref<NetReceivePackage>& package) {
  LUA_METHOD(SendNetBytes, package);
  LuaManager::Instance()->FunHandleMsg(package->Num, package->BytesData);
}

void LuaEventManager::OnHandleLuaEvent(const std::string& type, const std::string& data) {
  LUA_METHOD(OnHandleLuaEvent, type, data);
}

void TellRules(int event, const Args& values) {
  // The capture copies the arguments, so the caller's own may be gone by the time the call is
  // made.
  HeldNews::Tell([=] { LuaEventManager::Instance()->SendSpecialEventToLua(event, values); });
}
void TellRulesInTexts(int event, const std::vector<std::string>& texts) {
  HeldNews::Tell([=] { LuaEventManager::Instance()->SendEventToLua(event, texts); });
}
void TellRules(const std::string& function, const Args& values) {
  HeldNews::Tell([=] { LuaManager::Instance()->CallLuaFunc(function, values); });
}

}  // namespace client

template class client::ManagerBase<client::LuaEventManager>;
template class client::ModuleManager<client::LuaEventManager>;
