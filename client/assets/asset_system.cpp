#include "client/assets/asset_system.h"

#include "client/assets/asset_bundle_loader.h"
#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_path_helper.h"
#include "client/assets/patch/patch_manager.h"
#include "client/assets/resources_loader.h"
#include "client/core/text/ustring.h"
#include "client/core/ufile.h"
#include "client/render/quality/game_quality.h"
#include "engine/assets/assets.h"
#include "engine/device/device.h"
#include "engine/frame/time.h"

namespace client::Vorn::Res {
namespace {

// The live loaders in order, and those that were released while still loading.
struct Table {
  std::vector<Ref<AssetLoaderBase>> loaders;
  std::unordered_map<std::string, Ref<AssetLoaderBase>> byPath;
  std::vector<Ref<AssetLoaderBase>> parked;
  bool initialized = false;
  bool clearBundles = false;

  void Add(const Ref<AssetLoaderBase>& loader) {
    loaders.push_back(loader);
    byPath[loader->diskAssetInfo->ManifestPath] = loader;
  }
  void RemoveAt(size_t i) {
    byPath.erase(loaders[i]->diskAssetInfo->ManifestPath);
    loaders.erase(loaders.begin() + i);
  }
};

Table& table() {
  static auto* one = new Table;
  return *one;
}

// By index: a completion callback may add loaders, or remove them.
void UpdateAll(std::vector<Ref<AssetLoaderBase>>& loaders) {
  for (size_t i = 0; i < loaders.size(); ++i) {
    Ref<AssetLoaderBase> loader = loaders[i];
    if (!loader->IsDone()) loader->Update();
  }
}

}  // namespace

void AssetSystem::Initialize(const std::string& resRoot, EAssetLoadMode resMode,
                             ResDefine::ResQuality resQuality,
                             const Ref<IDecryptServices>& decryptServices) {
  LUA_STATIC(AssetSystem, Initialize, resRoot, resMode, resQuality, decryptServices);
  if (table().initialized) {
    Release();
    ForceReleaseAll();
  }
  if (table().clearBundles) {
    Release();
    table().clearBundles = false;
    Patch::PatchManager::Instance()->ClearCache();
  }
  table().initialized = true;
  LocationRoot = resRoot;
  LoadMode = resMode;
  ResQuality = resQuality;
  DecryptServices = decryptServices;
  if (resMode == EAssetLoadMode::BundleMode) AssetBundleManager::Instance()->Init({});
}

bool AssetSystem::Initialized() {
  LUA_STATIC_GET(AssetSystem, Initialized);
  if (!table().initialized) return false;
  return LoadMode != EAssetLoadMode::BundleMode || AssetBundleManager::Instance()->bInit;
}

void AssetSystem::SetClearAbAndDirty() {
  LUA_STATIC(AssetSystem, SetClearAbAndDirty);
  table().clearBundles = true;
}

bool AssetSystem::CheckAssetExist(const std::string& assetPath) {
  LUA_STATIC(AssetSystem, CheckAssetExist, assetPath);
  if (LoadMode == EAssetLoadMode::BundleMode) {
    return AssetBundleManager::Instance()->CheckAssetExist(assetPath);
  }
  return UFile::Exist(engine::device().dataFolder + "/Works/Resources/" + assetPath);
}

Ref<AssetLoaderBase> AssetSystem::CreateLoader(const std::string& resourcePath, bool useResources) {
  LUA_STATIC(AssetSystem, CreateLoader, resourcePath, useResources);
  bool fromBundle = LoadMode == EAssetLoadMode::BundleMode && !useResources;
  std::string path =
      fromBundle ? AssetPathHelper::ConvertResourcePathToManifestPath(resourcePath) : resourcePath;
  return CreateLoaderInternal(UString::ToLowerFast(path), useResources);
}

Ref<AssetLoaderBase> AssetSystem::CreateLoaderInternal(const std::string& ManifestPath,
                                                       bool useResources) {
  LUA_STATIC(AssetSystem, CreateLoaderInternal, ManifestPath, useResources);
  if (Ref<AssetLoaderBase> known = TryGetLoader(ManifestPath)) {
    known->Reference();
    return known;
  }
  Ref<AssetLoaderBase> loader;
  if (LoadMode == EAssetLoadMode::ResourceMode || useResources) {
    loader = New<ResourcesLoader>(ManifestPath);
  } else {
    loader = New<AssetBundleLoader>(ManifestPath);
  }
  table().Add(loader);
  return loader;
}

Ref<AssetLoaderBase> AssetSystem::TryGetLoader(const std::string& manifestPath) {
  LUA_STATIC(AssetSystem, TryGetLoader, manifestPath);
  if (auto live = table().byPath.find(manifestPath); live != table().byPath.end()) {
    return live->second;
  }
  auto parked = std::ranges::find_if(table().parked, [&](const auto& loader) {
    return loader->diskAssetInfo->ManifestPath == manifestPath;
  });
  if (parked == table().parked.end()) return none;
  Ref<AssetLoaderBase> loader = *parked;
  table().parked.erase(parked);
  if (loader->IsDone()) {  // its time is over: a reload would take away what it has just handed out
    loader->Destroy(true, false);
    return none;
  }
  loader->NeedReload = true;
  loader->CreateDepends(manifestPath);
  table().Add(loader);
  return loader;
}

void AssetSystem::UpdatePoll() {
  LUA_STATIC(AssetSystem, UpdatePoll);
  UpdateAll(table().loaders);
  // Parked ones too, so that the bundles they were opening are closed again.
  UpdateAll(table().parked);
}

void AssetSystem::Release() {
  LUA_STATIC(AssetSystem, Release);
  if (!table().initialized) return;
  std::erase_if(table().parked, [](const auto& loader) {
    if (!loader->IsDone()) return false;
    loader->Destroy(true, false);
    return true;
  });
  for (size_t i = table().loaders.size(); i-- > 0;) {
    Ref<AssetLoaderBase> loader = table().loaders[i];
    if (loader->RefCount >= 1 || engine::Time::realNow() < loader->UnloadTime) continue;
    table().RemoveAt(i);
    if (loader->IsDone()) {
      loader->Destroy(true, false);
    } else {
      table().parked.push_back(loader);
      loader->CancelProviders();
    }
  }
  GameQuality::Instance()->CheckMonoGCCollect();
}

void AssetSystem::ReleaseScene() {
  LUA_STATIC(AssetSystem, ReleaseScene);
  if (!table().initialized) return;
  for (size_t i = table().loaders.size(); i-- > 0;) {
    Ref<AssetLoaderBase> loader = table().loaders[i];
    if (!loader->IsSceneLoader || loader->RefCount >= 1) continue;
    if (loader->IsDone()) {
      table().RemoveAt(i);
      loader->Destroy(true, false);
    } else {
      loader->CancelProviders();
    }
  }
}

void AssetSystem::ForceReleaseAll() {
  LUA_STATIC(AssetSystem, ForceReleaseAll);
  if (!table().initialized) return;
  for (const auto& loader : std::exchange(table().loaders, {})) loader->Destroy(true, true);
  table().byPath.clear();
  engine::unloadUnused();
}

void AssetSystem::ForceReleaseForHotUpdate() {
  LUA_STATIC(AssetSystem, ForceReleaseForHotUpdate);
  if (!table().initialized) return;
  for (size_t i = table().loaders.size(); i-- > 0;) {
    Ref<AssetLoaderBase> loader = table().loaders[i];
    if (std::ranges::count(ResDefine::unloadResLists, loader->diskAssetInfo->Name) > 0) continue;
    table().RemoveAt(i);
    loader->Destroy(true, true);
  }
  engine::unloadUnused();
  bForceDestoryLoader = true;
}

bool AssetSystem::IsAllLoaderDone() {
  LUA_STATIC(AssetSystem, IsAllLoaderDone);
  return std::ranges::all_of(table().loaders, [](const auto& loader) { return loader->IsDone(); });
}

std::vector<Ref<AssetLoaderBase>> AssetSystem::GetAllLoaders() {
  LUA_STATIC(AssetSystem, GetAllLoaders);
  return table().loaders;
}

int AssetSystem::GetLoaderCount() {
  LUA_STATIC(AssetSystem, GetLoaderCount);
  return static_cast<int>(table().loaders.size());
}

int AssetSystem::GetLoaderFailedCount() {
  LUA_STATIC(AssetSystem, GetLoaderFailedCount);
  return static_cast<int>(std::ranges::count_if(table().loaders, [](const auto& loader) {
    return loader->States == ELoaderStates::Fail || loader->GetFailedProviderCount() > 0;
  }));
}

void AssetSystem::Reset() {
  LUA_STATIC(AssetSystem, Reset);
  ForceReleaseAll();
  table() = Table();
  bForceDestoryLoader = false;
  LocationRoot.clear();
  LoadMode = EAssetLoadMode::ResourceMode;
  DecryptServices = none;
  ResQuality = ResDefine::Default_HD;
}

}  // namespace client::Vorn::Res
