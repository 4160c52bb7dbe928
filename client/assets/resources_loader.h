#pragma once
#include "client/assets/asset_loader_base.h"

namespace client::Vorn::Res {

// The loader of one built-in resource, which has no bundle to open.
class ResourcesLoader : public AssetLoaderBase {
 public:
  explicit ResourcesLoader(const std::string& manifestPath);

  void Update() override;
  void LoadAssetFromDiskAsync() override;
  Ref<DiskAssetInfo> GetAssetBundleInfo(const std::string& manifestPath) override;
  BOOST_DESCRIBE_CLASS(ResourcesLoader, (AssetLoaderBase), (), (), ())

 protected:
  Ref<AssetProviderBase> MakeProvider(const std::string& assetName) override;
};

}  // namespace client::Vorn::Res
