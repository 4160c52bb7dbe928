#include "client/shell/sdk/bvsdk_data.h"

#include "client/core/singletons.h"
#include "engine/assets/builtin.h"

namespace client::Bvsdk {

Ref<BVSDKData> BVSDKData::Instance() {
  LUA_STATIC_GET(BVSDKData, Instance);
  if (!instance_) {
    instance_ = engine::Builtin::load<BVSDKData>(SDKAssetName);
    if (!instance_) instance_ = New<BVSDKData>();
    Singletons::Remember([] { instance_ = none; });
  }
  return instance_;
}

REGISTER_TYPE(BVSDKData);

}  // namespace client::Bvsdk
