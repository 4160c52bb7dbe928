/*
 * Loads one built-in resource for a loader, either at once or over several calls of Update. PathOf
 * first settles which file is meant, then the virtual LoadResAsync or LoadResSync fetches it, and
 * Finish takes the result into the provider's state. The two derived providers change only the
 * path on that way, by trying the variant for their quality level first. A failure is reported
 * from that state, so the report has to follow Finish.
 */
#include "client/assets/resources_asset_provider.h"

#include "client/assets/asset_loader_base.h"
#include "client/assets/asset_path_helper.h"
#include "client/core/res_define.h"
#include "engine/assets/builtin.h"

namespace client::Vorn::Res {
namespace {

// Where the variant of a resource for a quality level lies: that of "folder/file" is
// "folder.variant/file".
std::string VariantPath(const std::string& path, ResDefine::ResQuality quality) {
  return AssetPathHelper::GetDirectory(path) + ResDefine::GetAssetBundleVariant(quality) + "/" +
         FileNameOf(path);
}

// Whether the variant exists is found out by loading it synchronously, also on the way to an
// asynchronous load. Without a variant the plain path comes back unchecked, and the load that
// follows shows whether it exists.
std::string ExistingPath(const std::string& path, ResDefine::ResQuality quality) {
  std::string variant = VariantPath(path, quality);
  return engine::Builtin::load(variant) ? variant : path;
}

// The path of an asset's loose file. Released content may keep the file in the bundle of its
// folder, and asks for it there by name: then the loader's path is the folder, and the name is
// added.
std::string PathOf(const AssetLoaderBase& owner, const std::string& assetName) {
  const std::string& path = owner.diskAssetInfo->ManifestPath;
  const std::string below = path + "/" + assetName;
  // The name is added only if the loader's path is no file itself and the longer path is one. With
  // "ui/icons" and "gold" that gives "ui/icons/gold"; if "ui/icons" is itself a file, the name is
  // ignored. If neither exists, the loader's path is returned and its load fails.
  return !IsLooseFile(path) && IsLooseFile(below) ? below : path;
}

}  // namespace

bool IsLooseFile(const std::string& path) {
  // One folder that has the file is enough; with no folders the answer is false.
  return std::ranges::any_of(engine::Builtin::folders(),
                             [&](const auto& folder) { return folder->has(path); });
}

ResourcesAssetProvider::ResourcesAssetProvider(const Ref<AssetLoaderBase>& owner,
                                               const std::string& assetName)
    : AssetProviderBase(owner, assetName) {
  LUA_CONSTRUCTOR(ResourcesAssetProvider, owner, assetName);
}

// Meant to be called again and again: the first call starts the request, later ones look whether
// it is done. A request that is done at once is finished in the same call.
void ResourcesAssetProvider::Update() {
  LUA_METHOD(Update);
  if (IsDone()) return;
  if (!cacheRequest_) {
    cacheRequest_ = LoadResAsync(PathOf(*Ref<AssetLoaderBase>(_owner), AssetName));
    States = EAssetStates::Checking;
  }
  if (!cacheRequest_->done()) return;
  // The request is taken out of the member before Finish runs. From then on IsDone has to hold, or
  // the next Update would start the load anew.
  Finish(std::exchange(cacheRequest_, none)->result());
}

Ref<AssetOperationHandle> ResourcesAssetProvider::LoadAssetSync(bool OnlyLoadAb) {
  LUA_METHOD(LoadAssetSync, OnlyLoadAb);
  // There is no bundle to load ahead of the asset, so this request succeeds at once, without an
  // object.
  if (OnlyLoadAb) {
    States = EAssetStates::Success;
  } else {
    Finish(LoadResSync(PathOf(*Ref<AssetLoaderBase>(_owner), AssetName)));
    // TellIfMissing reads the state that results from Finish, so the order of the two matters.
    TellIfMissing();
  }
  return Handle();
}

float ResourcesAssetProvider::Progress() const { LUA_GET(Progress, IsDone() ? 100 : 0); }

// Receives the path that PathOf has settled. An override may redirect it, but should end here so
// that the request stays of the kind that Update polls.
ResourcesAssetProvider::Request ResourcesAssetProvider::LoadResAsync(const std::string& path) {
  LUA_METHOD(LoadResAsync, path);
  return engine::Builtin::loadLater(path);
}

Ref<engine::Asset> ResourcesAssetProvider::LoadResSync(const std::string& path) {
  LUA_METHOD(LoadResSync, path);
  return engine::Builtin::load(path);
}

// Who has waited for a missing asset knows best where it is named, so he tells first.
void ResourcesAssetProvider::InvokeCompletion() {
  LUA_METHOD(InvokeCompletion);
  AssetProviderBase::InvokeCompletion();
  TellIfMissing();
}

void ResourcesAssetProvider::TellIfMissing() const {
  LUA_METHOD(TellIfMissing);
  if (States != EAssetStates::Fail) return;
  // An empty name is reported as an empty path; otherwise the message ends like "ui/icons : gold",
  // which shows both the loader and the asset asked for.
  TellMissing("Failed to load asset object : " +
              (AssetName.empty() ? "its path is empty"
                                 : _owner->diskAssetInfo->LocalPath + " : " + AssetName));
}

L1ResourcesAssetProvider::L1ResourcesAssetProvider(const Ref<AssetLoaderBase>& owner,
                                                   const std::string& assetName)
    : ResourcesAssetProvider(owner, assetName) {
  LUA_CONSTRUCTOR(L1ResourcesAssetProvider, owner, assetName);
}

// The variant is looked up for the settled path, after PathOf has added a name where needed.
ResourcesAssetProvider::Request L1ResourcesAssetProvider::LoadResAsync(const std::string& path) {
  LUA_METHOD(LoadResAsync, path);
  return ResourcesAssetProvider::LoadResAsync(ExistingPath(path, ResDefine::Low));
}

Ref<engine::Asset> L1ResourcesAssetProvider::LoadResSync(const std::string& path) {
  LUA_METHOD(LoadResSync, path);
  return ResourcesAssetProvider::LoadResSync(ExistingPath(path, ResDefine::Low));
}

L2ResourcesAssetProvider::L2ResourcesAssetProvider(const Ref<AssetLoaderBase>& owner,
                                                   const std::string& assetName)
    : ResourcesAssetProvider(owner, assetName) {
  LUA_CONSTRUCTOR(L2ResourcesAssetProvider, owner, assetName);
}

// Falls back from its own variant straight to the plain resource; the variant for `Low` isn't
// tried in between.
ResourcesAssetProvider::Request L2ResourcesAssetProvider::LoadResAsync(const std::string& path) {
  LUA_METHOD(LoadResAsync, path);
  return ResourcesAssetProvider::LoadResAsync(ExistingPath(path, ResDefine::Low2));
}

Ref<engine::Asset> L2ResourcesAssetProvider::LoadResSync(const std::string& path) {
  LUA_METHOD(LoadResSync, path);
  return ResourcesAssetProvider::LoadResSync(ExistingPath(path, ResDefine::Low2));
}

}  // namespace client::Vorn::Res
