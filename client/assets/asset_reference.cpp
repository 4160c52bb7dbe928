#include "client/assets/asset_reference.h"

#include "client/assets/asset_path_helper.h"
#include "client/assets/asset_system.h"

namespace client::Vorn::Res {

AssetReference::AssetReference(const Callback& handle) : _handleAction(handle) {
  LUA_CONSTRUCTOR(AssetReference, handle);
}

AssetReference::AssetReference(const std::string& resourcePath, const Callback& handle)
    : resourcePath(resourcePath), _handleAction(handle) {
  LUA_CONSTRUCTOR_N(2, AssetReference, resourcePath, handle);
}

void AssetReference::SetResourcesPath(const std::string& path) {
  LUA_METHOD(SetResourcesPath, path);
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
  if (!_cacheLoader) _cacheLoader = AssetSystem::CreateLoader(resourcePath, false);
  _cacheLoader->IsSceneLoader = true;
  Ref<AssetOperationHandle> handle =
      _cacheLoader->LoadAssetSceneAsync(FileNameWithoutExtension(resourcePath), bAdditive, bActive);
  Started(handle);  // a callback may let go of this very reference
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
  return _handle && _handle->IsDone();
}

float AssetReference::Progress() const {
  LUA_GET(Progress);
  return _handle ? _handle->Progress() : 0;
}

bool AssetReference::IsAcitive() {
  LUA_METHOD(IsAcitive);
  return _cacheLoader && !_cacheLoader->IsDestroy;
}

void AssetReference::Release() {
  LUA_METHOD(Release);
  if (Ref<AssetLoaderBase> loader = std::exchange(_cacheLoader, none)) {
    if (_handle && _handleAction) _handle->Completed()->Remove(_handleAction);
    loader->Release();
  }
  resourcePath.clear();
}

void AssetReference::Dispose() {
  LUA_METHOD(Dispose);
  Release();
}

void AssetReference::ReleaseStableAsset() {
  LUA_METHOD(ReleaseStableAsset);
  if (_cacheLoader) _cacheLoader->ClearStableProvider();
}

void AssetReference::LoadAsyncInternal(const std::string& assetName) {
  LUA_METHOD(LoadAsyncInternal, assetName);
  if (!_cacheLoader) _cacheLoader = AssetSystem::CreateLoader(resourcePath, false);
  Started(_cacheLoader->LoadAssetAsync(assetName));
}

Ref<AssetOperationHandle> AssetReference::LoadInternalSync(const std::string& assetName,
                                                           bool useResources, bool OnlyLoadAb) {
  LUA_METHOD(LoadInternalSync, assetName, useResources, OnlyLoadAb);
  if (!_cacheLoader) _cacheLoader = AssetSystem::CreateLoader(resourcePath, useResources);
  _handle = _cacheLoader->LoadAssetSync(assetName, OnlyLoadAb);
  return _handle;
}

void AssetReference::Started(const Ref<AssetOperationHandle>& handle) {
  LUA_METHOD(Started, handle);
  _handle = handle;
  if (_handleAction) handle->Completed()->Add(_handleAction);
}

}  // namespace client::Vorn::Res
