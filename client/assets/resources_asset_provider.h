#pragma once
#include "client/assets/asset_provider_base.h"
#include "engine/frame/operation.h"

namespace client::Vorn::Res {

// Whether there is a loose file of that path, in upper or lower case, with or without its
// extension.
bool IsLooseFile(const std::string& path);

// Loads the one built-in resource that its loader stands for; the asset's name only counts for a
// loader that stands for a folder.
class ResourcesAssetProvider : public AssetProviderBase {
 public:
  using Request = Ref<engine::Operation<Ref<engine::Asset>>>;

  ResourcesAssetProvider(const Ref<AssetLoaderBase>& owner, const std::string& assetName);

  void Update() override;
  Ref<AssetOperationHandle> LoadAssetSync(bool OnlyLoadAb) override;
  void InvokeCompletion() override;
  // Progress in percent, but only 0 or 100.
  float Progress() const override;
  virtual Request LoadResAsync(const std::string& path);
  virtual Ref<engine::Asset> LoadResSync(const std::string& path);
  BOOST_DESCRIBE_CLASS(ResourcesAssetProvider, (AssetProviderBase), (), (), ())

 private:
  void TellIfMissing() const;

  Request cacheRequest_;
};

// These two providers prefer the variant of a resource that was made for a lower quality level.
class L1ResourcesAssetProvider : public ResourcesAssetProvider {
 public:
  L1ResourcesAssetProvider(const Ref<AssetLoaderBase>& owner, const std::string& assetName);
  Request LoadResAsync(const std::string& path) override;
  Ref<engine::Asset> LoadResSync(const std::string& path) override;
  BOOST_DESCRIBE_CLASS(L1ResourcesAssetProvider, (ResourcesAssetProvider), (), (), ())
};

class L2ResourcesAssetProvider : public ResourcesAssetProvider {
 public:
  L2ResourcesAssetProvider(const Ref<AssetLoaderBase>& owner, const std::string& assetName);
  Request LoadResAsync(const std::string& path) override;
  Ref<engine::Asset> LoadResSync(const std::string& path) override;
  BOOST_DESCRIBE_CLASS(L2ResourcesAssetProvider, (ResourcesAssetProvider), (), (), ())
};

}  // namespace client::Vorn::Res
