/*
 * Serves the client without a publisher: the account texts are fixed or come from the settings,
 * and the help pages do nothing.
 */
#include "client/shell/sdk/nosdk.h"

#include "client/core/lua_event_manager.h"
#include "client/core/settings.h"

namespace client {

void NOSDK::Init() {
  LUA_METHOD(Init);
  isInited = true;
}

std::string NOSDK::GetAppId() {
  LUA_METHOD(GetAppId);
  return "nosdk";
}

std::optional<std::string> NOSDK::GetAppUid() {
  LUA_METHOD(GetAppUid);
  return "";
}

std::optional<std::string> NOSDK::GetAppToken() {
  LUA_METHOD(GetAppToken);
  return Settings::Text("noSdkAppToken");
}

std::optional<std::string> NOSDK::GetRestoreCode() {
  LUA_METHOD(GetRestoreCode);
  return "";
}

void NOSDK::ShowFAQ() { LUA_METHOD(ShowFAQ); }

void NOSDK::ShowCustomerService(const std::string& msg) { LUA_METHOD(ShowCustomerService, msg); }

void NOSDK::Login() {
  LUA_METHOD(Login);
  // Sent before Login returns, so listeners must be ready beforehand. False means that the account
  // isn't a new one.
  TellRules(LuaEventKey::OnLoginReturn, {false});
}

}  // namespace client
