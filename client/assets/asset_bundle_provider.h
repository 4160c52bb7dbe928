#pragma once
#include "client/assets/asset_provider_base.h"
#include "engine/frame/operation.h"

namespace engine {
class Bundle;
}

namespace client::Vorn::Res {

class AssetBundleLoader;

// Loads one asset from its loader's bundle.
class AssetBundleProvider : public AssetProviderBase {
 public:
  AssetBundleProvider(const Ref<AssetBundleLoader>& owner, const std::string& assetName);

  void Update() override;
  Ref<AssetOperationHandle> LoadAssetSync(bool OnlyLoadAb) override;
  float Progress() const override;
  void ReleaseSingleAsset() override;
  // The names of all assets in the bundle, and those assets that are of the given kind.
  AssetOperationHandle::BundleAssets GetAllBundleAssets(const ClassRef& kind) const;
  BOOST_DESCRIBE_CLASS(AssetBundleProvider, (AssetProviderBase), (), (), ())

 private:
  // The bundle that the loader has open, or none.
  Ref<engine::Bundle> Bundle() const;

  const Weak<AssetBundleLoader> loader_;
  Weak<engine::Bundle> source_;  // the bundle that the running request reads
  Ref<engine::Operation<Ref<engine::Asset>>> cacheRequest_;
};

}  // namespace client::Vorn::Res
