/*
 * Stands in for a bundle loader where the resource is built in: it has nothing to open, reports
 * success on its first update and leaves the real loading to its providers.
 */
#include "client/assets/resources_loader.h"

#include "client/assets/asset_system.h"
#include "client/assets/resources_asset_provider.h"

namespace client::Vorn::Res {

ResourcesLoader::ResourcesLoader(const std::string& manifestPath) : AssetLoaderBase(manifestPath) {
  LUA_CONSTRUCTOR(ResourcesLoader, manifestPath);
}

void ResourcesLoader::Update() {
  LUA_METHOD(Update);
  // The call that sets the state doesn't touch the providers; their updates begin with a later
  // call, once HasEnded holds.
  if (HasEnded()) {
    UpdateAllProvider();
  } else {
    States = ELoaderStates::Success;
  }
}

void ResourcesLoader::LoadAssetFromDiskAsync() { LUA_METHOD(LoadAssetFromDiskAsync); }

Ref<DiskAssetInfo> ResourcesLoader::GetAssetBundleInfo(const std::string& manifestPath) {
  LUA_METHOD(GetAssetBundleInfo, manifestPath);
  // A built-in resource has no separate place on disk, so one path serves for both.
  return New<DiskResourceAssetInfo>(manifestPath, manifestPath, 0, 0);
}

Ref<AssetProviderBase> ResourcesLoader::MakeProvider(const std::string& assetName) {
  LUA_METHOD(MakeProvider, assetName);
  Ref<AssetLoaderBase> self(this);
  // The quality is read when a provider is made, so a later change affects only providers made
  // after it.
  switch (AssetSystem::ResQuality) {
    case ResDefine::Low: return New<L1ResourcesAssetProvider>(self, assetName);
    case ResDefine::Low2: return New<L2ResourcesAssetProvider>(self, assetName);
    default: return New<ResourcesAssetProvider>(self, assetName);
  }
}

}  // namespace client::Vorn::Res
