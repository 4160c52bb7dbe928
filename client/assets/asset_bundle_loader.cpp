#include "client/assets/asset_bundle_loader.h"

#include <functional>
#include <set>

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_bundle_provider.h"
#include "client/assets/asset_system.h"
#include "client/core/logger.h"
#include "client/core/text/ustring.h"
#include "engine/assets/bundle.h"
#include "engine/base/log.h"
#include "engine/frame/time.h"

namespace client::Vorn::Res {
namespace {

constexpr float unloadDelay = 3;  // seconds of real time that an unused bundle stays open

// One bundle whose needs are being looked up, within the look-up for the one that needs it. A list
// of files may lead in a circle, or on and on.
class LookUp {
 public:
  explicit LookUp(const std::string& path) { chain_.push_back(path); }
  ~LookUp() { chain_.pop_back(); }

  bool LeadsOnTo(const std::string& path) const {
    if (chain_.size() < longest && std::ranges::count(chain_, path) == 0) return true;
    Logger::LogError("{0} does without {1}: they need each other, or too many one after the other",
                     {chain_.back(), path});
    return false;
  }

 private:
  static constexpr size_t longest = 100;
  static inline std::vector<std::string> chain_;
};

// Which bundles were found whole since the outermost question for one, so that none is looked at twice in
// however many ways they need each other.
class WholeBundles {
 public:
  WholeBundles() { ++depth_; }
  ~WholeBundles() {
    if (--depth_ == 0) found_.clear();
  }
  bool Have(const AssetBundleLoader* bundle) const { return found_.contains(bundle); }
  void Add(const AssetBundleLoader* bundle) { found_.insert(bundle); }

 private:
  static inline int depth_ = 0;
  static inline std::set<const AssetBundleLoader*> found_;
};

// What the bundle read service says of one bundle.
struct Source {
  explicit Source(const Ref<DiskAssetInfo>& info) {
    Ref<IDecryptServices> service = AssetSystem::DecryptServices;
    if (!service) {
      throw std::runtime_error("AssetBundleLoader need IDecryptServices : " + info->ManifestPath);
    }
    switch (service->DecryptType()) {
      case ResDefine::GetDecryptBinary:
        binary = service->GetDecryptBinary(info).value_or(Bytes());
        return;
      case ResDefine::GetDecryptOffset: offset = service->GetDecryptOffset(info); return;
    }
    throw std::logic_error(std::to_string(service->DecryptType()));
  }

  std::optional<Bytes> binary;
  uint64_t offset = 0;
};

}  // namespace

AssetBundleLoader::AssetBundleLoader(const std::string& manifestPath)
    : AssetLoaderBase(manifestPath) {
  LUA_CONSTRUCTOR(AssetBundleLoader, manifestPath);
}

// Where bundles need each other in many ways, counts that went on to all that they need would double from
// one to the next.
void AssetBundleLoader::Reference() {
  LUA_METHOD(Reference);
  AssetLoaderBase::Reference();
  if (RefCount == 1) {
    for (const auto& depend : depends_) depend->Reference();
  }
  if (RefCount > 0) UnloadTime = 0;
}

void AssetBundleLoader::Release() {
  LUA_METHOD(Release);
  AssetLoaderBase::Release();
  if (RefCount == 0) {
    for (const auto& depend : depends_) depend->Release();
  }
  if (RefCount < 1 && UnloadTime == 0) {
    UnloadTime = static_cast<float>(engine::Time::realNow()) + unloadDelay;
  }
}

void AssetBundleLoader::Update() {
  LUA_METHOD(Update);
  if (HasEnded()) {
    NeedReload ? Reload() : UpdateAllProvider();
    return;
  }
  if (States == ELoaderStates::None) {
    if (diskAssetInfo->LocalPath.empty()) {
      States = ELoaderStates::Fail;
      return;
    }
    States = ELoaderStates::CheckDepends;
  }
  if (States == ELoaderStates::CheckDepends) {
    if (!std::ranges::all_of(depends_, [](const auto& depend) { return depend->IsDone(); })) return;
    States = ELoaderStates::LoadFile;
  }
  if (States == ELoaderStates::LoadFile) {
    Source source(diskAssetInfo);
    cacheRequest_ = source.binary ? engine::Bundle::openLater(*source.binary)
                                  : engine::Bundle::openLater(diskAssetInfo->LocalPath,
                                                              source.offset, diskAssetInfo->Crc);
    States = ELoaderStates::CheckFile;
  }
  if (!cacheRequest_->done()) return;
  Ref<engine::Bundle> bundle = std::exchange(cacheRequest_, none)->result();
  if (NeedReload) {
    CacheBundle = bundle;
    Reload();
  } else if (!bundle && TurnToPackage()) {
    States = ELoaderStates::None;
  } else {
    Opened(bundle);
  }
}

void AssetBundleLoader::OpenDownloaded() {
  LUA_METHOD(OpenDownloaded);
  if (!HasArrived()) return;
  LookUpFile();
  ClearStableProvider();
  States = ELoaderStates::None;
}

bool AssetBundleLoader::GivesWay() {
  LUA_METHOD(GivesWay);
  WholeBundles whole;
  if (whole.Have(this)) return false;
  OpenDownloaded();
  bool isWhole = std::ranges::all_of(depends_, [](const auto& depend) {
    return AssetSystem::TryGetLoader(depend->diskAssetInfo->ManifestPath) == depend;
  });
  if (isWhole) whole.Add(this);
  if (isWhole || !IsDone()) return false;
  // The bundle is closed here, since the loader that comes next opens the same file.
  if (Ref<engine::Bundle> bundle = std::exchange(CacheBundle, none)) bundle->unload(false);
  return true;
}

void AssetBundleLoader::LoadAssetFromDiskAsync() {
  LUA_METHOD(LoadAssetFromDiskAsync);
  if (States == ELoaderStates::CheckFile) {  // the file is being opened already
    engine::waitNow(cacheRequest_);
    Update();
  }
  if (HasEnded() && NeedReload) Reload();
  if (HasEnded()) return;
  for (const auto& depend : depends_) depend->LoadAssetFromDiskAsync();
  if (diskAssetInfo->LocalPath.empty()) return Opened(none);  // no manifest knows the bundle
  Source source(diskAssetInfo);
  Ref<engine::Bundle> bundle =
      source.binary
          ? engine::Bundle::open(*source.binary)
          : engine::Bundle::open(diskAssetInfo->LocalPath, source.offset, diskAssetInfo->Crc);
  if (!bundle && TurnToPackage()) return LoadAssetFromDiskAsync();
  Opened(bundle);
}

void AssetBundleLoader::CreateDepends(const std::string& manifestPath) {
  LUA_METHOD(CreateDepends, manifestPath);
  const LookUp lookUp(manifestPath);
  if (depends_.empty()) {
    std::set<const AssetLoaderBase*> asked;
    std::function<bool(const Ref<AssetLoaderBase>&)> needsThis = [&](const auto& loader) {
      auto other = refCast<AssetBundleLoader>(loader);
      if (!other || !asked.insert(other.get()).second) return false;
      return other.get() == this || std::ranges::any_of(other->depends_, needsThis);
    };
    for (const auto& needed : diskAssetInfo->GetDirectDependencies(manifestPath)) {
      const std::string path =
          AssetBundleManager::Instance()->GetManifestPath(UString::ToLowerFast(needed));
      if (!lookUp.LeadsOnTo(path)) continue;
      Ref<AssetLoaderBase> depend = AssetSystem::CreateLoaderInternal(path, false);
      if (!needsThis(depend)) {
        depends_.push_back(depend);
        continue;
      }
      // This bundle has been downloaded since the other one was opened, and found to need it.
      depend->Release();
      asked.clear();
    }
    return;
  }
  // The loader was released while it loaded, and is wanted again. The bundles that it depends on
  // may have been removed meanwhile.
  for (auto& depend : depends_) {
    depend = AssetSystem::CreateLoader(depend->diskAssetInfo->ManifestPath, false);
    depend->Release();
  }
}

Ref<DiskAssetInfo> AssetBundleLoader::GetAssetBundleInfo(const std::string& manifestPath) {
  LUA_METHOD(GetAssetBundleInfo, manifestPath);
  if (AssetBundleManager::Instance()->CheckPatchInLocalPath(manifestPath)) {
    return New<DiskAssetBundlerInfo>(manifestPath);
  }
  return New<AppAssetBundleInfo>(manifestPath);
}

void AssetBundleLoader::Destroy(bool force, bool ingoreRefCount) {
  LUA_METHOD(Destroy, force, ingoreRefCount);
  AssetLoaderBase::Destroy(force, ingoreRefCount);
  if (!ingoreRefCount && RefCount > 0) {
    throw std::runtime_error("Bundle file loader ref is not zero : " + diskAssetInfo->ManifestPath);
  }
  if (auto request = std::exchange(cacheRequest_, none)) {
    CacheBundle = request->result();  // the bundle was opened, but not taken over yet
    request->cancel();
  }
  if (Ref<engine::Bundle> bundle = std::exchange(CacheBundle, none)) bundle->unload(force);
  depends_.clear();
}

Ref<AssetProviderBase> AssetBundleLoader::MakeProvider(const std::string& assetName) {
  LUA_METHOD(MakeProvider, assetName);
  return New<AssetBundleProvider>(Ref<AssetBundleLoader>(this), assetName);
}

void AssetBundleLoader::Reload() {
  LUA_METHOD(Reload);
  if (Ref<engine::Bundle> bundle = std::exchange(CacheBundle, none)) bundle->unload(true);
  States = ELoaderStates::CheckDepends;
  NeedReload = false;
}

void AssetBundleLoader::Opened(const Ref<engine::Bundle>& bundle) {
  LUA_METHOD(Opened, bundle);
  CacheBundle = bundle;
  NeedReload = false;
  States = bundle ? ELoaderStates::Success : ELoaderStates::Fail;
  if (bundle) return;
  engine::Log::warning("Failed to load assetBundle file : " + diskAssetInfo->LocalPath);
}

bool AssetBundleLoader::TurnToPackage() {
  LUA_METHOD(TurnToPackage);
  const std::string path = diskAssetInfo->ManifestPath;
  bool downloaded = refCast<DiskAssetBundlerInfo>(diskAssetInfo) != none;
  if (!downloaded || !AssetBundleManager::Instance()->ForgetDamagedFile(path)) return false;
  LookUpFile();
  return !diskAssetInfo->LocalPath.empty();
}

void AssetBundleLoader::LookUpFile() {
  LUA_METHOD(LookUpFile);
  const std::string path = diskAssetInfo->ManifestPath;
  diskAssetInfo = GetAssetBundleInfo(path);
  const auto before = std::exchange(depends_, {});
  CreateDepends(path);  // makes this bundle an owner of each dependency
  for (const auto& depend : RefCount > 0 ? before : depends_) depend->Release();
}

}  // namespace client::Vorn::Res
