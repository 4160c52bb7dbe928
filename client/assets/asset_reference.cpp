/*
 * Ties an owner to the loader of one path and forwards its loads to it. Each load first goes
 * through Hold, which keeps or exchanges the loader, and then stores the handle it gets as the
 * latest one. Asynchronous loads also add the owner's callback to that handle through Started,
 * while synchronous ones only return it. Release undoes both: it withdraws the callback and gives
 * the loader back.
 */
#include "client/assets/asset_reference.h"

#include "client/assets/asset_path_helper.h"
#include "client/assets/asset_system.h"
#include "client/core/text/ustring.h"

namespace client::Vorn::Res {
namespace {

// The name of an asset in its bundle. A whole folder's bundle may have files of one name in several
// folders, so there the name has its folders before it.
std::string NameIn(const AssetLoaderBase& loader, const std::string& path,
                   const std::string& name) {
  // The slash keeps a sibling out: "ui/icon" is no folder of "ui/icons/a.png". For the bundle
  // "ui/icons", the path "UI/Icons/Big/A.png" and the name "A", the result is "UI/Icons/Big/A".
  bool isBelow = UString::ToLowerFast(path).starts_with(loader.diskAssetInfo->ManifestPath + "/");
  return isBelow ? path.substr(0, path.rfind('/') + 1) + name : name;
}

// Makes sure that a reference holds the loader that is in use for its path today, not one that was
// replaced.
void Hold(Ref<AssetLoaderBase>& loader, const std::string& path, bool useResources) {
  // A loader that is still in use for its path is kept without another count, so repeated loads
  // leave the reference a single owner.
  if (loader && AssetSystem::TryGetLoader(loader->diskAssetInfo->ManifestPath) == loader) return;
  // The count on a replaced loader is given back before the new one is taken. A destroyed loader
  // is just dropped.
  if (loader && !loader->IsDestroy) loader->Release();
  loader = AssetSystem::CreateLoader(path, useResources);
}

}  // namespace

AssetReference::AssetReference(const Callback& handle) : handleAction_(handle) {
  LUA_CONSTRUCTOR(AssetReference, handle);
}

AssetReference::AssetReference(const std::string& resourcePath, const Callback& handle)
    : resourcePath(resourcePath), handleAction_(handle) {
  LUA_CONSTRUCTOR_N(2, AssetReference, resourcePath, handle);
}

void AssetReference::SetResourcesPath(const std::string& path) {
  LUA_METHOD(SetResourcesPath, path);
  if (path != resourcePath) Release();  // otherwise the next load would bring the old path's asset
  resourcePath = path;
}

void AssetReference::LoadAssetAsync() {
  LUA_METHOD(LoadAssetAsync);
  LoadAsyncInternal(FileNameOf(resourcePath));
}

void AssetReference::LoadAssetAsync(const std::string& assetName) {
  LUA_METHOD_N(2, LoadAssetAsync, assetName);
  LoadAsyncInternal(assetName);
}

void AssetReference::OnlyLoadAbASync() {
  LUA_METHOD(OnlyLoadAbASync);
  LoadAssetAsync();
}

Ref<AssetOperationHandle> AssetReference::LoadAssetSceneAsync(bool bAdditive, bool bActive) {
  LUA_METHOD(LoadAssetSceneAsync, bAdditive, bActive);
  Hold(cacheLoader_, resourcePath, false);
  // The mark lets AssetSystem::ReleaseScene find this loader when the scene is unloaded.
  cacheLoader_->IsSceneLoader = true;
  Ref<AssetOperationHandle> handle =
      cacheLoader_->LoadAssetSceneAsync(FileNameWithoutExtension(resourcePath), bAdditive, bActive);
  Started(handle);  // a callback may release this very reference
  return handle;
}

Ref<AssetOperationHandle> AssetReference::LoadAssetSync() {
  LUA_METHOD(LoadAssetSync);
  return LoadInternalSync(FileNameWithoutExtension(resourcePath), false, false);
}

Ref<AssetOperationHandle> AssetReference::LoadAssetSync(const std::string& assetName,
                                                        bool useResources, bool OnlyLoadAb) {
  LUA_METHOD_N(2, LoadAssetSync, assetName, useResources, OnlyLoadAb);
  return LoadInternalSync(assetName, useResources, OnlyLoadAb);
}

bool AssetReference::isLoadFinish() {
  LUA_METHOD(isLoadFinish);
  return handle_ && handle_->IsDone();
}

float AssetReference::Progress() const { LUA_GET(Progress, handle_ ? handle_->Progress() : 0); }

bool AssetReference::IsAcitive() {
  LUA_METHOD(IsAcitive);
  return cacheLoader_ && !cacheLoader_->IsDestroy;
}

void AssetReference::Release() {
  LUA_METHOD(Release);
  // Emptying the member first means that a second Release finds no loader and can't give the count
  // back twice.
  Ref<AssetLoaderBase> loader = std::exchange(cacheLoader_, none);
  if (loader && !loader->IsDestroy) {  // a destroyed loader has dropped its callbacks already
    // The load may go on for other owners of the loader, so this owner's callback has to be
    // withdrawn before the loader is given back.
    if (handle_ && handleAction_) handle_->Completed()->Remove(handleAction_);
    loader->Release();
  }
  // The path is gone from here on, so SetResourcesPath has to come before the next load. The
  // handle stays, and isLoadFinish and Progress still answer for the last load.
  resourcePath.clear();
}

void AssetReference::Dispose() {
  LUA_METHOD(Dispose);
  // Release has to run while the callback is still set, as it needs it to find the entry to
  // remove.
  Release();
  handleAction_ = none;
}

void AssetReference::ReleaseStableAsset() {
  LUA_METHOD(ReleaseStableAsset);
  if (cacheLoader_) cacheLoader_->ClearStableProvider();
}

void AssetReference::LoadAsyncInternal(const std::string& assetName) {
  LUA_METHOD(LoadAsyncInternal, assetName);
  Hold(cacheLoader_, resourcePath, false);
  // NameIn reads the manifest path of the loader, so Hold must have set it before.
  Started(cacheLoader_->LoadAssetAsync(NameIn(*cacheLoader_, resourcePath, assetName)));
}

Ref<AssetOperationHandle> AssetReference::LoadInternalSync(const std::string& assetName,
                                                           bool useResources, bool OnlyLoadAb) {
  LUA_METHOD(LoadInternalSync, assetName, useResources, OnlyLoadAb);
  Hold(cacheLoader_, resourcePath, useResources);
  // The callback isn't added here: a synchronous caller takes the result from the returned handle.
  handle_ = cacheLoader_->LoadAssetSync(NameIn(*cacheLoader_, resourcePath, assetName), OnlyLoadAb);
  return handle_;
}

void AssetReference::Started(const Ref<AssetOperationHandle>& handle) {
  LUA_METHOD(Started, handle);
  // The handle is stored before the callback is added, since the callback may run inside Add and
  // then ask isLoadFinish or call Release, which both use it.
  handle_ = handle;
  if (handleAction_) handle->Completed()->Add(handleAction_);
}

}  // namespace client::Vorn::Res
