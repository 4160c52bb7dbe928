/*
 * Hands out one shared configuration, loaded on the first call; if the resource can't be had, a
 * new record with debugOn true takes its place.
 */
#include "client/shell/sdk/bvsdk_data.h"

#include "engine/assets/builtin.h"
#include "engine/frame/loop.h"

namespace client::Bvsdk {

Ref<BVSDKData> BVSDKData::Instance() {
  LUA_STATIC_GET(BVSDKData, Instance);
  static auto& instance = engine::Loop::untilEnd<Ref<BVSDKData>>();
  if (!instance) instance = engine::Builtin::load<BVSDKData>(SDKAssetName);
  if (!instance) instance = New<BVSDKData>();
  return instance;
}

REGISTER_TYPE(BVSDKData);

}  // namespace client::Bvsdk
