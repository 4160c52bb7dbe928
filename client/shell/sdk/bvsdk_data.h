#pragma once
#include "client/core/object.h"
#include "engine/assets/asset.h"

namespace client::Bvsdk {

// The configuration of the publisher's SDK, a built-in resource. All else that the
// resource may hold serves the making of the application.
class BVSDKData : public engine::Record {
 public:
  static Ref<BVSDKData> Instance();

  static constexpr const char* SDKAssetPath = "Assets/BvsdkAPI/Resources";
  static constexpr const char* SDKAssetName = "BvsdkAPI";
  static constexpr const char* SDKAssetExtension = ".asset";

  bool debugOn = true;
  BOOST_DESCRIBE_CLASS(BVSDKData, (engine::Record),
                       (SDKAssetPath, SDKAssetName, SDKAssetExtension, debugOn), (), ())
};

}  // namespace client::Bvsdk
