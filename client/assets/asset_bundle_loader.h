#pragma once
#include "client/assets/asset_loader_base.h"
#include "engine/frame/operation.h"

namespace engine {
class Bundle;
}

namespace client::Vorn::Res {

// Opens one bundle file, after the bundles that it depends on. It holds one count on each of them for
// each count of its own.
class AssetBundleLoader : public AssetLoaderBase {
 public:
  explicit AssetBundleLoader(const std::string& manifestPath);

  void Reference() override;
  // Without owners the bundle stays for 3 more seconds.
  void Release() override;
  void Update() override;
  // When its file was missing and has been downloaded since, it begins anew.
  void OpenDownloaded();
  // True when an update has replaced what it needs: whoever wants its assets now needs another loader.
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
  // When the downloaded file can't be opened. False when there is nothing else to open.
  bool TurnToPackage();
  // The file is another by now, and may depend on others.
  void LookUpFile();

  std::vector<Ref<AssetLoaderBase>> depends_;
  Ref<engine::Operation<Ref<engine::Bundle>>> cacheRequest_;
};

}  // namespace client::Vorn::Res
