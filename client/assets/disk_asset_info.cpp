/*
 * Finds out where a bundle or resource lies, which version and checksum it has and what it depends
 * on. A bundle made by path alone gets these in `Made` from its manifest entry; one made with all
 * values keeps those it was given. `DiskAssetBundlerInfo` reuses this course and replaces only the
 * two virtual steps that differ: which manifest is asked, and which folder an address belongs to.
 */
#include "client/assets/disk_asset_info.h"

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_path_helper.h"
#include "client/assets/patch/patch_helper.h"
#include "client/core/logger.h"
#include "engine/base/log.h"

namespace client::Vorn::Res {

DiskAssetInfo::DiskAssetInfo() { LUA_CONSTRUCTOR(DiskAssetInfo); }

DiskAssetInfo::DiskAssetInfo(const std::string& manifestPath)
    : Name(FileNameWithoutExtension(manifestPath)), ManifestPath(manifestPath) {
  LUA_CONSTRUCTOR_N(2, DiskAssetInfo, manifestPath);
}

DiskAssetInfo::DiskAssetInfo(const std::string& manifestPath, const std::string& localPath,
                             int version, uint32_t crc)
    : Name(FileNameWithoutExtension(manifestPath)),
      ManifestPath(manifestPath),
      LocalPath(localPath),
      Version(version),
      Crc(crc) {
  LUA_CONSTRUCTOR_N(3, DiskAssetInfo, manifestPath, localPath, version, crc);
}

AppAssetBundleInfo::AppAssetBundleInfo(const std::string& manifestPath)
    : DiskAssetInfo(manifestPath), lookUp_(true) {
  LUA_CONSTRUCTOR(AppAssetBundleInfo, manifestPath);
}

AppAssetBundleInfo::AppAssetBundleInfo(const std::string& manifestPath,
                                       const std::string& localPath, int version, uint32_t crc)
    : DiskAssetInfo(manifestPath, localPath, version, crc) {
  LUA_CONSTRUCTOR_N(2, AppAssetBundleInfo, manifestPath, localPath, version, crc);
}

// The lookup is kept out of the constructor because it calls virtual methods: while this class's
// constructor runs, the overrides of `DiskAssetBundlerInfo` wouldn't be reached yet.
void AppAssetBundleInfo::Made() {
  LUA_METHOD(Made);
  if (!lookUp_) return;
  patchElement_ = GetAppPatchElement(ManifestPath);
  if (!patchElement_) {
    Logger::LogError("not find assetbundle " + ManifestPath);
    // Leaves `LocalPath` empty and the version and checksum at 0.
    return;
  }
  Version = patchElement_->ver;
  Crc = patchElement_->crc;
  // An address that leads out of its folder leaves the bundle without a file: it fails to load like
  // a missing one.
  engine::guarded(ManifestPath, [&] { LocalPath = ConvertAbAddress(patchElement_->addr); });
}

bool AppAssetBundleInfo::CheckContentIntegrity(const std::string& manifestPath) {
  LUA_METHOD(CheckContentIntegrity, manifestPath);
  return true;
}

// Answers from the entry found in `Made`, whatever path is passed. Without an entry, as after the
// constructor with four arguments, the list is empty and `GetResSize` gives 0.
std::vector<std::string> AppAssetBundleInfo::GetDirectDependencies(
    const std::string& manifestPath) {
  LUA_METHOD(GetDirectDependencies, manifestPath);
  return patchElement_ ? patchElement_->dep : std::vector<std::string>{};
}

float AppAssetBundleInfo::GetResSize() {
  LUA_METHOD(GetResSize);
  return patchElement_ ? static_cast<float>(patchElement_->size) : 0;
}

std::string AppAssetBundleInfo::ConvertAbAddress(const std::string& name) {
  LUA_METHOD(ConvertAbAddress, name);
  return AssetPathHelper::MakeStreamingLoadPath(name);
}

// Asks the manifest of the application package; null means that the path isn't listed there.
Ref<Patch::PatchElement> AppAssetBundleInfo::GetAppPatchElement(const std::string& manifestPath) {
  LUA_METHOD(GetAppPatchElement, manifestPath);
  return AssetBundleManager::Instance()->GetAPPPathElementInfo(manifestPath);
}

DiskAssetBundlerInfo::DiskAssetBundlerInfo(const std::string& manifestPath)
    : AppAssetBundleInfo(manifestPath) {
  LUA_CONSTRUCTOR(DiskAssetBundlerInfo, manifestPath);
}

// The same address from a manifest entry is placed in the download folder here, not among the
// shipped files.
std::string DiskAssetBundlerInfo::ConvertAbAddress(const std::string& name) {
  LUA_METHOD(ConvertAbAddress, name);
  return Patch::PatchHelper::MakeSandboxCacheFilePath(name);
}

// Has to fit `ConvertAbAddress`: an entry of the local manifest describes a file in the download
// folder.
Ref<Patch::PatchElement> DiskAssetBundlerInfo::GetAppPatchElement(const std::string& manifestPath) {
  LUA_METHOD(GetAppPatchElement, manifestPath);
  return AssetBundleManager::Instance()->GetLocalPathElementInfo(manifestPath);
}

DiskResourceAssetInfo::DiskResourceAssetInfo(const std::string& manifestPath,
                                             const std::string& localPath, int version,
                                             uint32_t crc)
    : DiskAssetInfo(manifestPath, localPath, version, crc) {
  LUA_CONSTRUCTOR(DiskResourceAssetInfo, manifestPath, localPath, version, crc);
}

bool DiskResourceAssetInfo::CheckContentIntegrity(const std::string& manifestPath) {
  LUA_METHOD(CheckContentIntegrity, manifestPath);
  return true;
}

// A built-in resource needs no bundle opened before it, and no manifest entry is kept that could
// tell its size.
std::vector<std::string> DiskResourceAssetInfo::GetDirectDependencies(
    const std::string& manifestPath) {
  LUA_METHOD(GetDirectDependencies, manifestPath);
  return {};
}

float DiskResourceAssetInfo::GetResSize() {
  LUA_METHOD(GetResSize);
  return 0;
}

}  // namespace client::Vorn::Res
