#include "client/shell/sdk/bvsdk_data.h"

#include "client/core/singletons.h"
#include "engine/assets/builtin.h"

namespace client::Bvsdk {

Ref<BVSDKData> BVSDKData::Instance() {
  LUA_STATIC_GET(BVSDKData, Instance);
  if (!_instance) {
    _instance = engine::Builtin::load<BVSDKData>(SDKAssetName);
    if (!_instance) _instance = New<BVSDKData>();
    Singletons::Remember([] { _instance = none; });
  }
  return _instance;
}

REGISTER_TYPE(BVSDKData);

}  // namespace client::Bvsdk
