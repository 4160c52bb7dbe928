/*
 * Shares the loads of one manifest path among all who ask for the same asset name. Asynchronous
 * providers wait in alives_ until UpdateAllProvider finds them done, moves them to stables_ and
 * calls their listeners; a new provider that a synchronous load finishes goes straight to
 * stables_. The dictionaries find providers by name, so a released asset must leave them too, or
 * later callers would get its old handle.
 */
#include "client/assets/asset_loader_base.h"

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_provider_base.h"
#include "client/assets/asset_scene_provider.h"

namespace client::Vorn::Res {

AssetLoaderBase::AssetLoaderBase(const std::string& manifestPath) : manifestPath_(manifestPath) {
  LUA_CONSTRUCTOR(AssetLoaderBase, manifestPath);
}

// These calls are virtual and would not reach the derived class from the constructor, so they wait
// until the object is made.
void AssetLoaderBase::Made() {
  LUA_METHOD(Made);
  diskAssetInfo = GetAssetBundleInfo(manifestPath_);
  CreateDepends(manifestPath_);
}

void AssetLoaderBase::Reference() {
  LUA_METHOD(Reference);
  ++RefCount;
}

// Only counts: reaching 0 destroys nothing here. The count starts at 1, so whoever makes the
// loader is already an owner and must not call Reference for itself.
void AssetLoaderBase::Release() {
  LUA_METHOD(Release);
  --RefCount;
}

Ref<AssetOperationHandle> AssetLoaderBase::LoadAssetAsync(const std::string& assetName) {
  LUA_METHOD(LoadAssetAsync, assetName);
  // The reference points into the dictionary, so filling it registers the provider. A finished
  // provider is handed out again, even a failed one, until ClearStableProvider forgets it.
  Ref<AssetProviderBase>& provider = allDict_[assetName];
  if (!provider) {
    provider = MakeProvider(assetName);
    alives_.push_back(provider);
  }
  return provider->Handle();
}

Ref<AssetOperationHandle> AssetLoaderBase::LoadAssetSceneAsync(const std::string& sceneName,
                                                               bool bAdditive, bool bActive) {
  LUA_METHOD(LoadAssetSceneAsync, sceneName, bAdditive, bActive);
  // While a scene's provider is shared, bAdditive and bActive of later calls have no effect, as
  // they are passed on only when a provider is made.
  Ref<AssetProviderBase>& provider = scenes_[sceneName];
  // The load failed, or the scene was unloaded since, so it is loaded afresh.
  if (!provider || (provider->IsDone() && !provider->AssetObject)) {
    provider = New<AssetSceneProvider>(Ref<AssetLoaderBase>(this), sceneName, bAdditive, bActive);
    alives_.push_back(provider);
  }
  return provider->Handle();
}

Ref<AssetOperationHandle> AssetLoaderBase::LoadAssetSync(const std::string& assetName,
                                                         bool OnlyLoadAb) {
  LUA_METHOD(LoadAssetSync, assetName, OnlyLoadAb);
  Ref<AssetProviderBase> known = TryGetProvider(assetName);
  if (known && known->IsDone() && !OnlyLoadAb) return known->Handle();
  LoadAssetFromDiskAsync();
  // The running provider is finished on the spot but stays in alives_, so that UpdateAllProvider
  // still moves it and calls its listeners.
  if (known && !OnlyLoadAb)
    // Others who wait for this asset are told in the next frame.
    return known->LoadAssetSync(false);
  Ref<AssetProviderBase> provider = MakeProvider(assetName);
  provider->LoadAssetSync(OnlyLoadAb);
  if (OnlyLoadAb) return provider->Handle();  // only the bundle is open: there is no asset to share
  if (provider->IsDone()) {                   // a load without a bundle never gets done
    stables_.push_back(provider);
    allDict_[assetName] = provider;
  }
  return provider->Handle();
}

Ref<AssetProviderBase> AssetLoaderBase::TryGetProvider(const std::string& assetName) {
  LUA_METHOD(TryGetProvider, assetName);
  auto found = allDict_.find(assetName);
  return found == allDict_.end() ? none : found->second;
}

bool AssetLoaderBase::IsDone() {
  LUA_METHOD(IsDone);
  return HasEnded() && CheckAllProviderIsDone();
}

bool AssetLoaderBase::HasEnded() {
  LUA_METHOD(HasEnded);
  return States == ELoaderStates::Success || States == ELoaderStates::Fail;
}

// The place noted when the loader was made is compared with the one that holds now. Without this,
// a file that is there but can't be opened would count as newly arrived.
bool AssetLoaderBase::HasArrived() {
  LUA_METHOD(HasArrived);
  const std::string& path = diskAssetInfo->ManifestPath;
  return States == ELoaderStates::Fail && AssetBundleManager::Instance()->CheckAssetExist(path) &&
         GetAssetBundleInfo(path)->LocalPath != diskAssetInfo->LocalPath;
}

void AssetLoaderBase::CreateDepends(const std::string& manifestPath) {
  LUA_METHOD(CreateDepends, manifestPath);
}

int AssetLoaderBase::aliveCount() const { LUA_GET(aliveCount, static_cast<int>(alives_.size())); }

void AssetLoaderBase::UpdateAllProvider() {
  LUA_METHOD(UpdateAllProvider);
  // The list is walked by index, since a completion callback may ask this loader for more assets,
  // or destroy it.
  for (size_t i = 0; i < alives_.size();) {
    // The copy keeps the provider alive even if its own update empties the list. If another
    // provider has taken its place, the index stays and that one is handled next.
    Ref<AssetProviderBase> provider = alives_[i];
    provider->Update();
    if (i >= alives_.size() || alives_[i] != provider) continue;
    if (provider->IsDone()) {
      // The lists are put in order before the listeners run, since these may call the loader
      // again. With A, B and C and B done at index 1, C moves to index 1 and is next, so the index
      // must not grow.
      stables_.push_back(provider);
      alives_.erase(alives_.begin() + i);
      provider->InvokeCompletion();
    } else {
      ++i;
    }
  }
}

// A provider finished by LoadAssetSync still counts as open here while listeners wait, which keeps
// IsDone false until they were told.
bool AssetLoaderBase::CheckAllProviderIsDone() {
  LUA_METHOD(CheckAllProviderIsDone);
  return std::ranges::all_of(alives_, [](const auto& provider) {
    return provider->IsDone() && provider->Callback.empty();
  });
}

int AssetLoaderBase::GetFailedProviderCount() {
  LUA_METHOD(GetFailedProviderCount);
  return static_cast<int>(std::ranges::count_if(
      alives_, [](const auto& provider) { return provider->States == EAssetStates::Fail; }));
}

void AssetLoaderBase::CancelProviders() {
  LUA_METHOD(CancelProviders);
  for (const auto& provider : alives_) provider->Cancel();
}

void AssetLoaderBase::ClearStableProvider() {
  LUA_METHOD(ClearStableProvider);
  // The list is emptied before it is walked, so calls that come back to this loader can't change
  // it underway.
  for (const auto& provider : std::exchange(stables_, {})) {
    provider->ReleaseSingleAsset();
    // The released asset is forgotten by name, so that the next load reads it afresh.
    if (TryGetProvider(provider->AssetName) == provider) allDict_.erase(provider->AssetName);
  }
}

// The mark is set first, so that the handles are already invalid while providers are cancelled and
// released. Neither the owner count nor the two flags are looked at here.
void AssetLoaderBase::Destroy(bool force, bool ingoreRefCount) {
  LUA_METHOD(Destroy, force, ingoreRefCount);
  IsDestroy = true;
  CancelProviders();
  for (const auto& provider : std::exchange(alives_, {})) provider->Release();
  for (const auto& provider : std::exchange(stables_, {})) provider->Release();
}

}  // namespace client::Vorn::Res
