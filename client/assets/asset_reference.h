#pragma once
#include <string>

#include "client/assets/asset_loader_base.h"

namespace client::Vorn::Res {

// One owner's hold on one bundle or resource path. It makes the path's loader on its first load,
// counts as exactly one of the loader's owners however much it loads, and stops that on Release:
// every owner releases its references when done.
class AssetReference : public Object {
 public:
  using Callback = AssetOperationHandle::Callback;

  // `handle` is called at the end of every asynchronous load.
  explicit AssetReference(const Callback& handle = none);
  AssetReference(const std::string& resourcePath, const Callback& handle);

  void SetResourcesPath(const std::string& path);

  // When no name is given, the asset named like the path's file is loaded: with its extension here,
  // without it in the synchronous form. When the asset is already loaded, the callback runs inside
  // the call.
  void LoadAssetAsync();
  void LoadAssetAsync(const std::string& assetName);
  void OnlyLoadAbASync();
  Ref<AssetOperationHandle> LoadAssetSceneAsync(bool bAdditive, bool bActive);
  Ref<AssetOperationHandle> LoadAssetSync();
  Ref<AssetOperationHandle> LoadAssetSync(const std::string& assetName, bool useResources,
                                          bool OnlyLoadAb);

  bool isLoadFinish();
  float Progress() const;
  // True while the reference holds a loader that hasn't been destroyed.
  bool IsAcitive();

  // Gives the loader back. The reference can be given a new path afterwards.
  void Release();
  // Releases the reference for good and drops its callback, too.
  virtual void Dispose();
  // Lets go of the loader's finished assets, for all who share it. The reference keeps holding the
  // loader.
  void ReleaseStableAsset();

  std::string resourcePath;
  BOOST_DESCRIBE_CLASS(AssetReference, (Object), (resourcePath), (), ())

 private:
  void LoadAsyncInternal(const std::string& assetName);
  Ref<AssetOperationHandle> LoadInternalSync(const std::string& assetName, bool useResources,
                                             bool OnlyLoadAb);
  void Started(const Ref<AssetOperationHandle>& handle);

  Callback handleAction_;
  Ref<AssetOperationHandle> handle_;  // handle of the latest load
  Ref<AssetLoaderBase> cacheLoader_;
};

}  // namespace client::Vorn::Res
