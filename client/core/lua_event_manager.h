#pragma once
#include "client/core/lua/value.h"
#include "client/core/lua_event_key.h"
#include "client/core/module_manager.h"

namespace client {

class NetReceivePackage;

// Tells the rules that something happened, and hands them the server's messages. While they have no
// handler, a delivery is dropped without a trace. An event whose handler fails is logged.
class LuaEventManager : public ModuleManager<LuaEventManager> {
 public:
  // `eventType` is a LuaEventKey. Answers whether the rules' handler has failed: a caller that
  // waits for the rules then goes on alone.
  bool SendSpecialEventToLua(int eventType, const Args& param = {});
  void SendEventToLua(int eventType, const std::vector<std::string>& param = {});
  void SendNetBytes(const Ref<NetReceivePackage>& package);
  // Handles an event that comes as texts. Empty until the rules replace it.
  void OnHandleLuaEvent(const std::string& type, const std::string& data);
  BOOST_DESCRIBE_CLASS(LuaEventManager, (ModuleManager<LuaEventManager>), (), (), ())
};

// Tell the rules of something when the change that it belongs to is whole (held_news.h). This is how
// the client tells them; the manager's own methods do it at once.
void TellRules(int event, const Args& values = {});
void TellRulesInTexts(int event, const std::vector<std::string>& texts = {});
// Calls a function of the rules.
void TellRules(const std::string& function, const Args& values = {});

}  // namespace client
