/*
 * Keeps the table of loaders, hands them out by manifest path and destroys those that nobody owns
 * any more. CreateLoader turns a path into its key and then shares the known loader or makes a new
 * one. UpdatePoll advances the loaders, and Release removes those without owners: finished ones
 * are destroyed, unfinished ones are parked until they finish or are asked for again. Initialize
 * has to run first, because until then the release methods do nothing.
 */
#include "client/assets/asset_system.h"

#include "client/assets/asset_bundle_loader.h"
#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_path_helper.h"
#include "client/assets/patch/patch_manager.h"
#include "client/assets/resources_asset_provider.h"
#include "client/assets/resources_loader.h"
#include "client/core/logger.h"
#include "client/core/text/ustring.h"
#include "client/core/ufile.h"
#include "client/render/quality/game_quality.h"
#include "engine/assets/assets.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/frame/time.h"

namespace client::Vorn::Res {
namespace {

// The loaders in use, in order, and the parked ones, which were released while they still loaded.
struct Table {
  std::vector<Ref<AssetLoaderBase>> loaders;
  // Holds one loader for each manifest path, the one added last. An older loader of the same path
  // may still be in the list above.
  std::unordered_map<std::string, Ref<AssetLoaderBase>> byPath;
  std::vector<Ref<AssetLoaderBase>> parked;
  bool initialized = false;
  bool clearBundles = false;

  void Add(const Ref<AssetLoaderBase>& loader) {
    loaders.push_back(loader);
    byPath[loader->diskAssetInfo->ManifestPath] = loader;
  }
  void RemoveAt(size_t i) {
    auto known = byPath.find(loaders[i]->diskAssetInfo->ManifestPath);
    // The entry may belong to a newer loader of the same path by now, and that one must stay
    // findable.
    if (known != byPath.end() && known->second == loaders[i]) byPath.erase(known);
    loaders.erase(loaders.begin() + i);
  }
};

Table& Loaders() {
  // The table is never deleted, so it can still be used while other static objects are destroyed
  // at exit.
  static auto* one = new Table;
  return *one;
}

// The loaders are walked by index, since a completion callback may add some, or remove them.
void UpdateAll(std::vector<Ref<AssetLoaderBase>>& loaders) {
  for (size_t i = 0; i < loaders.size(); ++i) {
    // The copy keeps the loader alive, and the reference to it valid, when a callback removes it
    // or makes the list grow during Update.
    Ref<AssetLoaderBase> loader = loaders[i];
    if (!loader->IsDone()) loader->Update();
  }
}

}  // namespace

void AssetSystem::Initialize(const std::string& resRoot, EAssetLoadMode resMode,
                             ResDefine::ResQuality resQuality,
                             const Ref<IDecryptServices>& decryptServices) {
  LUA_STATIC(AssetSystem, Initialize, resRoot, resMode, resQuality, decryptServices);
  if (Loaders().initialized) {
    // Release comes first, so that ownerless loaders whose unload time has passed while they still
    // load are parked. ForceReleaseAll then destroys what is left in the list and doesn't touch
    // the parked ones.
    Release();
    ForceReleaseAll();
  }
  // On the first initialization Release returns at once, and only the cache is cleared. This has
  // to happen before the bundle manager is set up below.
  if (Loaders().clearBundles) {
    Release();
    Loaders().clearBundles = false;
    Patch::PatchManager::Instance()->ClearCache();
  }
  Loaders().initialized = true;
  LocationRoot = resRoot;
  LoadMode = resMode;
  ResQuality = resQuality;
  DecryptServices = decryptServices;
  if (resMode == EAssetLoadMode::BundleMode) AssetBundleManager::Instance()->Init({});
}

bool AssetSystem::Initialized() {
  LUA_STATIC_GET(AssetSystem, Initialized);
  if (!Loaders().initialized) return false;
  // Resource mode is ready right after Initialize, while bundle mode also waits for the bundle
  // manager.
  return LoadMode != EAssetLoadMode::BundleMode || AssetBundleManager::Instance()->bInit;
}

void AssetSystem::SetClearAbAndDirty() {
  LUA_STATIC(AssetSystem, SetClearAbAndDirty);
  // This only leaves a mark; the cache is cleared by the next Initialize.
  Loaders().clearBundles = true;
}

bool AssetSystem::CheckAssetExist(const std::string& assetPath) {
  LUA_STATIC(AssetSystem, CheckAssetExist, assetPath);
  if (LoadMode == EAssetLoadMode::BundleMode) {
    return AssetBundleManager::Instance()->CheckAssetExist(assetPath);
  }
  // The lists of the folders date from the client's start, so a file that came since is looked for
  // on the disk.
  return IsLooseFile(assetPath) ||
         UFile::Exist(engine::device().dataFolder + "/Works/Resources/" + assetPath);
}

void AssetSystem::TellMissing(const std::string& assetPath, const std::string& text) {
  LUA_STATIC(AssetSystem, TellMissing, assetPath, text);
  const std::string path = UString::ToLowerFast(assetPath);
  // In resource mode a file that exists isn't missing, whatever made its load fail, so nothing is
  // logged.
  if (LoadMode == EAssetLoadMode::ResourceMode && !path.empty() && CheckAssetExist(path)) return;
  // The key is the path and not the text, because the text may end with the Lua calls that asked
  // for the asset, and these differ from one caller to the next.
  if (engine::Log::isNew(path.empty() ? text : "missing " + path)) Logger::LogError(text);
}

Ref<AssetLoaderBase> AssetSystem::CreateLoader(const std::string& resourcePath, bool useResources) {
  LUA_STATIC(AssetSystem, CreateLoader, resourcePath, useResources);
  bool fromBundle = LoadMode == EAssetLoadMode::BundleMode && !useResources;
  // "UI/Icons/A.png" becomes "ui/icons/a.png". That is already the key of a loose resource, while
  // for a bundle the manager turns it into the bundle's manifest path.
  std::string path = UString::ToLowerFast(resourcePath);
  if (fromBundle) path = AssetBundleManager::Instance()->GetManifestPath(path);
  return CreateLoaderInternal(path, useResources);
}

Ref<AssetLoaderBase> AssetSystem::CreateLoaderInternal(const std::string& ManifestPath,
                                                       bool useResources) {
  LUA_STATIC(AssetSystem, CreateLoaderInternal, ManifestPath, useResources);
  // The lookup goes by path alone, so useResources matters only when a new loader has to be made.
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
  Loaders().Add(loader);
  return loader;
}

Ref<AssetLoaderBase> AssetSystem::TryGetLoader(const std::string& manifestPath) {
  LUA_STATIC(AssetSystem, TryGetLoader, manifestPath);
  if (auto live = Loaders().byPath.find(manifestPath); live != Loaders().byPath.end()) {
    auto bundle = refCast<AssetBundleLoader>(live->second);
    // A bundle loader that gives way counts as unknown here. The caller then makes a new one,
    // which takes over the path's entry, while the old one stays in the list until its owners let
    // go.
    return bundle && bundle->GivesWay() ? none : live->second;
  }
  // This lookup changes the table: a parked loader that matches is either destroyed or put back in
  // use.
  auto parked = std::ranges::find_if(Loaders().parked, [&](const auto& loader) {
    return loader->diskAssetInfo->ManifestPath == manifestPath;
  });
  if (parked == Loaders().parked.end()) return none;
  // The copy has to be made before the erase, which drops the table's own reference.
  Ref<AssetLoaderBase> loader = *parked;
  Loaders().parked.erase(parked);
  // A parked loader that is done must go: to reload it would take away the assets that it has just
  // handed out.
  if (loader->IsDone()) {
    loader->Destroy(true, false);
    return none;
  }
  // The parked loader had its providers cancelled, so it is told to load again and gets its
  // dependencies anew. Its owner count isn't raised here; CreateLoaderInternal does that for the
  // new owner.
  loader->NeedReload = true;
  loader->CreateDepends(manifestPath);
  Loaders().Add(loader);
  return loader;
}

void AssetSystem::UpdatePoll() {
  LUA_STATIC(AssetSystem, UpdatePoll);
  UpdateAll(Loaders().loaders);
  // Parked loaders advance, too, so that the bundles they were opening are closed again.
  UpdateAll(Loaders().parked);
}

void AssetSystem::Release() {
  LUA_STATIC(AssetSystem, Release);
  if (!Loaders().initialized) return;
  std::erase_if(Loaders().parked, [](const auto& loader) {
    if (!loader->IsDone()) return false;
    loader->Destroy(true, false);
    return true;
  });
  // Going from the back, a removal moves only entries that were visited already. With three
  // loaders the indices are 2, 1 and 0, and with none the loop doesn't start.
  for (size_t i = Loaders().loaders.size(); i-- > 0;) {
    Ref<AssetLoaderBase> loader = Loaders().loaders[i];
    // A loader without owners stays until its unload time: with 100 it is kept at 95 and goes at
    // 100. Until then a new owner gets it back without another load.
    if (loader->RefCount >= 1 || engine::Time::realNow() < loader->UnloadTime) continue;
    Loaders().RemoveAt(i);
    if (loader->IsDone()) {
      loader->Destroy(true, false);
    } else {
      // An unfinished loader isn't destroyed yet. In the parked list UpdatePoll still advances it,
      // and TryGetLoader can bring it back.
      Loaders().parked.push_back(loader);
      loader->CancelProviders();
    }
  }
  GameQuality::Instance()->CheckMonoGCCollect();
}

void AssetSystem::ReleaseScene() {
  LUA_STATIC(AssetSystem, ReleaseScene);
  if (!Loaders().initialized) return;
  for (size_t i = Loaders().loaders.size(); i-- > 0;) {
    Ref<AssetLoaderBase> loader = Loaders().loaders[i];
    // Unlike in Release, the unload time isn't asked, so a closed scene's loader goes at once.
    if (!loader->IsSceneLoader || loader->RefCount >= 1) continue;
    if (loader->IsDone()) {
      Loaders().RemoveAt(i);
      loader->Destroy(true, false);
    } else {
      // The loader stays in the table while it finishes, and a later call of this method or of
      // Release removes it.
      loader->CancelProviders();
    }
  }
}

void AssetSystem::ForceReleaseAll() {
  LUA_STATIC(AssetSystem, ForceReleaseAll);
  if (!Loaders().initialized) return;
  // Owners aren't asked here, so their references may be left with destroyed loaders and have to
  // check IsDestroy. The list is emptied first, so the loop walks its own copy whatever Destroy
  // sets off.
  for (const auto& loader : std::exchange(Loaders().loaders, {})) loader->Destroy(true, true);
  Loaders().byPath.clear();
  // Assets can only count as unused once the loaders have let go of them, so this comes last.
  engine::unloadUnused();
}

void AssetSystem::ForceReleaseForHotUpdate() {
  LUA_STATIC(AssetSystem, ForceReleaseForHotUpdate);
  if (!Loaders().initialized) return;
  for (size_t i = Loaders().loaders.size(); i-- > 0;) {
    Ref<AssetLoaderBase> loader = Loaders().loaders[i];
    // Loaders named in the list survive with their owners' holds intact; the others go even if
    // they are owned.
    if (std::ranges::count(ResDefine::unloadResLists, loader->diskAssetInfo->Name) > 0) continue;
    Loaders().RemoveAt(i);
    loader->Destroy(true, true);
  }
  engine::unloadUnused();
  bForceDestoryLoader = true;
}

bool AssetSystem::IsAllLoaderDone() {
  LUA_STATIC(AssetSystem, IsAllLoaderDone);
  // Parked loaders don't count, and an empty table gives true.
  return std::ranges::all_of(Loaders().loaders,
                             [](const auto& loader) { return loader->IsDone(); });
}

std::vector<Ref<AssetLoaderBase>> AssetSystem::GetAllLoaders() {
  LUA_STATIC(AssetSystem, GetAllLoaders);
  // The caller gets a copy of the list, so it can walk it while loaders are added or removed.
  return Loaders().loaders;
}

int AssetSystem::GetLoaderCount() {
  LUA_STATIC(AssetSystem, GetLoaderCount);
  return static_cast<int>(Loaders().loaders.size());
}

int AssetSystem::GetLoaderFailedCount() {
  LUA_STATIC(AssetSystem, GetLoaderFailedCount);
  return static_cast<int>(std::ranges::count_if(Loaders().loaders, [](const auto& loader) {
    // A loader counts once, however many of its providers have failed.
    return loader->States == ELoaderStates::Fail || loader->GetFailedProviderCount() > 0;
  }));
}

void AssetSystem::Reset() {
  LUA_STATIC(AssetSystem, Reset);
  // This must come before the table is replaced, since it needs the loaders and the initialized
  // flag. The new table then starts without parked loaders and with both flags false.
  ForceReleaseAll();
  Loaders() = Table();
  bForceDestoryLoader = false;
  LocationRoot.clear();
  LoadMode = EAssetLoadMode::ResourceMode;
  DecryptServices = none;
  ResQuality = ResDefine::Default_HD;
}

}  // namespace client::Vorn::Res
