#pragma once
#include <string>

#include "client/assets/asset_loader_base.h"

namespace client::Vorn::Res {

// One owner's hold on one bundle or resource path. It makes the path's loader on its first load, keeps
// exactly one count on it however much it loads, and gives the count back on Release: every owner
// releases its references when done.
class AssetReference : public Object {
 public:
  using Callback = AssetOperationHandle::Callback;

  // The callback is attached to every asynchronous load.
  explicit AssetReference(const Callback& handle = none);
  AssetReference(const std::string& resourcePath, const Callback& handle);

  void SetResourcesPath(const std::string& path);

  // Without a name, the asset named as the path's file: with its extension, the synchronous form
  // without. A callback may run inside the call, when the asset is already loaded.
  void LoadAssetAsync();
  void LoadAssetAsync(const std::string& assetName);
  void OnlyLoadAbASync();
  Ref<AssetOperationHandle> LoadAssetSceneAsync(bool bAdditive, bool bActive);
  Ref<AssetOperationHandle> LoadAssetSync();
  Ref<AssetOperationHandle> LoadAssetSync(const std::string& assetName, bool useResources,
                                          bool OnlyLoadAb);

  bool isLoadFinish();
  float Progress() const;
  // A loader is held, and it still stands.
  bool IsAcitive();

  // The reference can be given a new path afterwards.
  void Release();
  // For good: the callback goes, too.
  virtual void Dispose();
  // Lets go of the loader's finished assets, for all who share it; the count stays.
  void ReleaseStableAsset();

  std::string resourcePath;
  BOOST_DESCRIBE_CLASS(AssetReference, (Object), (resourcePath), (), ())

 private:
  void LoadAsyncInternal(const std::string& assetName);
  Ref<AssetOperationHandle> LoadInternalSync(const std::string& assetName, bool useResources,
                                             bool OnlyLoadAb);
  void Started(const Ref<AssetOperationHandle>& handle);

  Callback handleAction_;
  Ref<AssetOperationHandle> handle_;  // of the latest load
  Ref<AssetLoaderBase> cacheLoader_;
};

}  // namespace client::Vorn::Res
