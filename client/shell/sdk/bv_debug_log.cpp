/*
 * Both methods go through Write, which drops the line while no BvsdkAPI exists or its isDebug is
 * off.
 */
#include "client/shell/sdk/bv_debug_log.h"

#include "client/shell/sdk/bvsdk_api.h"
#include "engine/base/log.h"

namespace client::Bvsdk {
namespace {

void Write(void (*write)(const std::string& text), const std::string& s) {
  Ref<BvsdkAPI> api = BvsdkAPI::Instance();
  // The version is asked of Java for each line, so writing can fail as that call can.
  if (api && api->isDebug) write("BvsdKAPIEngine v" + api->getSdkVersion() + ":" + s);
}

}  // namespace

void BvDebugLog::Log(const std::string& s) {
  LUA_STATIC(BvDebugLog, Log, s);
  Write(engine::Log::info, s);
}

void BvDebugLog::LogError(const std::string& s) {
  LUA_STATIC(BvDebugLog, LogError, s);
  Write(engine::Log::error, s);
}

}  // namespace client::Bvsdk
