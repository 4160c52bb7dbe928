#pragma once
#include "client/assets/asset_loader_base.h"
#include "engine/frame/operation.h"

namespace engine {
class Bundle;
}

namespace client::Vorn::Res {

// Opens one bundle file, after the bundles that it depends on. While it has owners, it is an owner of
// theirs.
class AssetBundleLoader : public AssetLoaderBase {
 public:
  explicit AssetBundleLoader(const std::string& manifestPath);

  void Reference() override;
  // A bundle that nobody owns any more stays open for 3 more seconds.
  void Release() override;
  void Update() override;
  // A loader whose file was missing begins anew once the file has been downloaded.
  void OpenDownloaded();
  // True when an update has replaced bundles that this one depends on: whoever wants its assets now
  // needs another loader.
  bool GivesWay();
  void LoadAssetFromDiskAsync() override;
  void CreateDepends(const std::string& manifestPath) override;
  Ref<DiskAssetInfo> GetAssetBundleInfo(const std::string& manifestPath) override;
  void Destroy(bool force, bool ingoreRefCount) override;

  Ref<engine::Bundle> CacheBundle;
  BOOST_DESCRIBE_CLASS(AssetBundleLoader, (AssetLoaderBase), (CacheBundle), (), ())

 protected:
  Ref<AssetProviderBase> MakeProvider(const std::string& assetName) override;

 private:
  void Reload();
  void Opened(const Ref<engine::Bundle>& bundle);
  // Opens the package's copy of a bundle whose downloaded file is damaged. False when there is
  // none.
  bool TurnToPackage();
  // Asks the manifests again for the bundle's file and the bundles that it depends on.
  void LookUpFile();

  std::vector<Ref<AssetLoaderBase>> depends_;
  Ref<engine::Operation<Ref<engine::Bundle>>> cacheRequest_;
};

}  // namespace client::Vorn::Res
