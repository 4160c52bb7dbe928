#include "client/shell/sdk/bvsdk_api.h"

#include "engine/bridge.h"

namespace client::Bvsdk {
namespace {

constexpr const char* javaClass = "com.brevanto.bvsdkapi.BvsdkAPI";

}  // namespace

void BvsdkAPI::logPatchingStart() {
  LUA_STATIC(BvsdkAPI, logPatchingStart);
  engine::Bridge::callStatic(javaClass, "logPatchingStart");
}

void BvsdkAPI::logPatchingEnd() {
  LUA_STATIC(BvsdkAPI, logPatchingEnd);
  engine::Bridge::callStatic(javaClass, "logPatchingEnd");
}

void BvsdkAPI::logResourceUnzipStart() {
  LUA_STATIC(BvsdkAPI, logResourceUnzipStart);
  engine::Bridge::callStatic(javaClass, "logResourceUnzipStart");
}

void BvsdkAPI::logResourceUnzipEnd() {
  LUA_STATIC(BvsdkAPI, logResourceUnzipEnd);
  engine::Bridge::callStatic(javaClass, "logResourceUnzipEnd");
}

}  // namespace client::Bvsdk
