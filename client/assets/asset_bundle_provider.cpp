/*
 * Loads one asset from the bundle that the loader has open, step by step through Update or at once
 * through LoadAssetSync; both hand their result to Finish. The bundle is asked of the loader each
 * time and held only weakly, because the loader may close it or open it again while a request
 * runs.
 */
#include "client/assets/asset_bundle_provider.h"

#include "client/assets/asset_bundle_loader.h"
#include "client/core/logger.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"

namespace client::Vorn::Res {

AssetBundleProvider::AssetBundleProvider(const Ref<AssetBundleLoader>& owner,
                                         const std::string& assetName)
    : AssetProviderBase(owner, assetName), loader_(owner) {
  LUA_CONSTRUCTOR(AssetBundleProvider, owner, assetName);
}

void AssetBundleProvider::Update() {
  LUA_METHOD(Update);
  if (IsDone()) return;
  Ref<engine::Bundle> bundle = Bundle();
  // The loader is gone or has no bundle open, which ends the load for good, so Update should run
  // only once the loader has opened its file.
  if (!bundle) {
    States = EAssetStates::Fail;
    return;
  }
  if (source_ != bundle) {  // the loader has opened the bundle again, or nothing was requested yet
    source_ = bundle;
    cacheRequest_ = bundle->loadLater(AssetName);
    States = EAssetStates::Checking;
  }
  if (!cacheRequest_->done()) return;
  Finish(cacheRequest_->result());
  cacheRequest_ = none;
  if (States == EAssetStates::Fail) {
    engine::Log::warning("Failed to load asset object : " + AssetName +
                         " from bundle : " + loader_->diskAssetInfo->ManifestPath);
  }
}

Ref<AssetOperationHandle> AssetBundleProvider::LoadAssetSync(bool OnlyLoadAb) {
  LUA_METHOD(LoadAssetSync, OnlyLoadAb);
  if (IsDone()) return Handle();
  Ref<engine::Bundle> bundle = Bundle();
  // With OnlyLoadAb the bundle itself becomes the handle's asset object. Otherwise, without a
  // bundle, nothing is finished and the provider stays undone, which tells the loader not to keep
  // it.
  if (OnlyLoadAb) {
    Finish(bundle);
  } else if (bundle) {
    Finish(bundle->load(AssetName));
    if (States == EAssetStates::Fail) {
      Logger::LogWarning("Failed to load asset object : {0} from bundle : {1} {2}",
                         {AssetName, loader_->diskAssetInfo->ManifestPath, bundle});
    }
  }
  return Handle();
}

float AssetBundleProvider::Progress() const {
  LUA_GET(Progress);
  if (IsDone()) return 1;
  return cacheRequest_ ? cacheRequest_->progress() : 0;
}

void AssetBundleProvider::ReleaseSingleAsset() {
  LUA_METHOD(ReleaseSingleAsset);
  engine::destroyNow(AssetObject);
  AssetProviderBase::ReleaseSingleAsset();
}

// The two lists don't match by index: of the names a, b and c, with only b of the wanted kind,
// three names and one asset are returned.
AssetOperationHandle::BundleAssets AssetBundleProvider::GetAllBundleAssets(
    const ClassRef& kind) const {
  LUA_METHOD(GetAllBundleAssets, kind);
  Ref<engine::Bundle> bundle = Bundle();
  if (!bundle) return {};
  std::vector<Ref<engine::Asset>> assets = bundle->loadAll();
  std::erase_if(assets, [&](const auto& asset) { return !kind.Fits(*asset); });
  return {bundle->names(), assets};
}

Ref<engine::Bundle> AssetBundleProvider::Bundle() const {
  LUA_METHOD(Bundle);
  // The strong reference keeps the loader alive between the test and the read.
  Ref<AssetBundleLoader> loader = loader_;
  return loader ? loader->CacheBundle : none;
}

}  // namespace client::Vorn::Res
