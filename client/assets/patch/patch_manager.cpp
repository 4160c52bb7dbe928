#include "client/assets/patch/patch_manager.h"

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_path_helper.h"
#include "client/assets/asset_system.h"
#include "client/assets/patch/patch_helper.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/text/ustring.h"
#include "client/core/ufile.h"
#include "engine/base/log.h"
#include "engine/device/device.h"

namespace client::Vorn::Res::Patch {
namespace {

std::string WithoutLastPart(const std::string& version) {
  return version.substr(0, version.rfind('.'));
}

}  // namespace

void PatchManager::Start() {
  LUA_METHOD(Start);
  Initialize();
}

void PatchManager::Initialize() {
  LUA_METHOD(Initialize);
  const std::string version = engine::device().version;
  _cache = PatchCache::LoadCache();
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  if (_cache->CacheVersion.empty()) {  // no record
    _cache->CacheVersion = version;
    _cache->SaveCache();
  } else if (_cache->CacheVersion != version) {
    ClearCache();
  }
  // They differ when an update was interrupted, or the stored manifest is damaged. What was shipped is
  // whole all the same.
  if (_cache->ResourceVersion != bundles->ResourceVersion) {
    bool shipped = bundles->ResourceVersion == bundles->GetAppResourceVersion();
    _cache->ResourceVersion = shipped ? bundles->ResourceVersion : PatchCache::DEFAULT_VERSION;
    _cache->SaveCache();
    if (!shipped) FinishInterruptedUpdate();
  }
}

void PatchManager::FinishInterruptedUpdate() {
  LUA_METHOD(FinishInterruptedUpdate);
  engine::guarded("patch files", [&] {
    for (const auto& element : GetPatchDownloadList()) {
      const std::string unpacked = PatchHelper::unpackedFolder + ("/" + element->addr);
      if (!CheckContentIntegrity(unpacked, element->md5, element->size)) continue;
      UFile::MoveFile(PatchHelper::MakeSandboxCacheFilePath(unpacked),
                      PatchHelper::MakeSandboxCacheFilePath(element->addr));
    }
    CacheAndFilterDownloadList(GetPatchDownloadList());
  });
}

void PatchManager::ClearCache() {
  LUA_METHOD(ClearCache);
  if (!_cache) return;
  _cache->ClearCache();
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  bundles->UseStoredPatchManifest();  // which is gone
  _cache->CacheVersion = engine::device().version;
  _cache->ResourceVersion = bundles->ResourceVersion;
  _cache->SaveCache();
}

int PatchManager::LocalResourceVersion() const {
  LUA_GET(LocalResourceVersion);
  return _cache ? _cache->ResourceVersion : PatchCache::DEFAULT_VERSION;
}

PatchManager::ElementList PatchManager::GetAutoPatchDownloadList() {
  LUA_METHOD(GetAutoPatchDownloadList);
  return GetPatchDownloadList();
}

PatchManager::ElementList PatchManager::GetPatchDownloadList() {
  LUA_METHOD(GetPatchDownloadList);
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  ElementList missing;
  for (const auto& element : bundles->localPatchManifest->ElementList) {
    if (element->isDlc || CacheContainFile(element->addr, element->md5)) continue;
    Ref<PatchElement> shipped;
    bool inPackage = bundles->appPatchManifest->TryGetValue(element->path, element->vn, shipped) &&
                     !shipped->isDlc && shipped->md5 == element->md5;
    if (!inPackage) missing.push_back(element);
  }
  return missing;
}

PatchManager::ElementList PatchManager::GetDLCPatchDownloadList(const std::string& dlcLabel) {
  LUA_METHOD(GetDLCPatchDownloadList, dlcLabel);
  return GetDLCPatchDownLoadList({UString::ToLowerFast(dlcLabel)});
}

PatchManager::ElementList PatchManager::GetDLCPatchDownLoadList(
    const std::vector<std::string>& DLCLabels) {
  LUA_METHOD(GetDLCPatchDownLoadList, DLCLabels);
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  ElementList wanted;
  for (const std::string& label : DLCLabels) {
    Ref<PatchElement> main = bundles->GetLocalPathElementInfo(label);
    if (!main || !main->isDlc) continue;
    wanted.push_back(main);
    for (const std::string& path : main->dlc) {
      Ref<PatchElement> other = bundles->GetLocalPathElementInfo(path);
      if (other && other->isDlc) wanted.push_back(other);
    }
  }
  return CacheAndFilterDownloadList(wanted);
}

PatchManager::ElementList PatchManager::CacheAndFilterDownloadList(
    const ElementList& downloadList) {
  LUA_METHOD(CacheAndFilterDownloadList, downloadList);
  ElementList missing, intact;
  for (const auto& element : downloadList) {
    (CheckContentIntegrity(element) ? intact : missing).push_back(element);
  }
  if (!intact.empty()) CacheDownloadPatchFiles(intact);
  // A finished group says nothing about the files that start-up still has to fetch.
  if (missing.empty() && GetPatchDownloadList().empty()) CacheLocalResourceVersion();
  return missing;
}

void PatchManager::CacheDownloadPatchFiles(const ElementList& downloadList) {
  LUA_METHOD(CacheDownloadPatchFiles, downloadList);
  std::map<std::string, std::string> hashes;
  for (const auto& element : downloadList) hashes[element->addr] = element->md5;
  _cache->CacheDownloadPatchFiles(hashes);
}

void PatchManager::CacheDownloadPatchFile(const Ref<PatchElement>& element) {
  LUA_METHOD(CacheDownloadPatchFile, element);
  _cache->CacheDownloadPatchFile(element->addr, element->md5);
}

void PatchManager::ForgetDownloadPatchFiles(const ElementList& downloadList) {
  LUA_METHOD(ForgetDownloadPatchFiles, downloadList);
  bool known = false;
  for (const auto& element : downloadList) {
    if (!_cache->CachedFileHashList.erase(element->addr)) continue;
    known = true;
    if (!element->isDlc) _cache->ResourceVersion = PatchCache::DEFAULT_VERSION;  // no longer whole
  }
  if (known) _cache->SaveCache();
}

void PatchManager::CacheLocalResourceVersion() {
  LUA_METHOD(CacheLocalResourceVersion);
  Ref<PatchManifest> manifest = AssetBundleManager::Instance()->localPatchManifest;
  bool isNew = _cache->ResourceVersion != manifest->ResourceVersion;
  if (isNew && stored_ != manifest) StorePatchManifest();
  _cache->ResourceVersion = manifest->ResourceVersion;
  _cache->SaveCache();
}

bool PatchManager::CacheContainFile(const std::string& addressPath, const std::string& md5) {
  LUA_METHOD(CacheContainFile, addressPath, md5);
  return _cache && _cache->Contains(addressPath, md5);
}

bool PatchManager::CheckContentIntegrity(const Ref<PatchElement>& element) {
  LUA_METHOD(CheckContentIntegrity, element);
  return CheckContentIntegrity(element->addr, element->md5, element->size);
}

bool PatchManager::CheckContentIntegrity(const std::string& fileName, const std::string& md5,
                                         int64_t size) {
  LUA_METHOD_N(2, CheckContentIntegrity, fileName, md5, size);
  std::string file;
  try {
    file = PatchHelper::MakeSandboxCacheFilePath(fileName);
  } catch (const engine::Error&) {
    return false;  // an address that leaves the download folder
  }
  if (!UFile::Exist(file)) return false;
  switch (_checkLevel) {
    case ResDefine::CheckMD5: return UFile::FileMD5(file) == md5;
    case ResDefine::CheckSize: return UFile::GetFileSize(file) == size;
  }
  throw std::logic_error("No such check level: " + std::to_string(_checkLevel));
}

bool PatchManager::CheckContentIntegrity(const ElementList& elements) {
  LUA_METHOD_N(3, CheckContentIntegrity, elements);
  for (const auto& element : elements) {
    if (CheckContentIntegrity(element)) continue;
    Logger::LogError("Check download content integrity failed : " + element->path);
    return false;
  }
  return true;
}

bool PatchManager::CheckForceInstall(const std::string& webGameVersion) {
  LUA_METHOD(CheckForceInstall, webGameVersion);
  return WithoutLastPart(webGameVersion) == WithoutLastPart(_cache->CacheVersion);
}

bool PatchManager::CompareResVersion(const std::string& resVersion) {
  LUA_METHOD(CompareResVersion, resVersion);
  return std::to_string(LocalResourceVersion()) == resVersion;
}

void PatchManager::SaveRemotePatchManifest(const Bytes& content) {
  LUA_METHOD(SaveRemotePatchManifest, content);
  AssetBundleManager::Instance()->UpdateLocaPatchManifest(content);
}

void PatchManager::StorePatchManifest() {
  LUA_METHOD(StorePatchManifest);
  Ref<PatchManifest> manifest = AssetBundleManager::Instance()->localPatchManifest;
  PatchManifest::Serialize(PatchHelper::GetSandboxPatchManifestPath(), manifest, false);
  stored_ = manifest;
}

void PatchManager::LeaveUnfinishedUpdate() {
  LUA_METHOD(LeaveUnfinishedUpdate);
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  if (!_cache || _cache->ResourceVersion == bundles->ResourceVersion) return;
  bundles->UseStoredPatchManifest();
  if (_cache->ResourceVersion != bundles->ResourceVersion) FinishInterruptedUpdate();
}

std::string PatchManager::GetWebDownloadURL(const std::string& cdnUrl,
                                            const std::string& resourceVersion,
                                            const std::string& addressPath) {
  LUA_METHOD(GetWebDownloadURL, cdnUrl, resourceVersion, addressPath);
  return cdnUrl + "/" + resourceVersion + "/" + addressPath;
}

LUA_EXPOSE(PatchManager::WebPost);

}  // namespace client::Vorn::Res::Patch

template class client::ManagerBase<client::Vorn::Res::Patch::PatchManager>;
