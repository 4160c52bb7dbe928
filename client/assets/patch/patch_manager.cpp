/*
 * Decides which resource version runs and brings its files into place. Initialize must come first:
 * it loads the record of downloads, chooses between the package's manifest and the stored one, and
 * lets Settle complete that version from what lies on disk. An update replaces the local manifest,
 * has its missing files listed by GetPatchDownloadList, and goes through InstallFiles, MoveFiles
 * and RecordMovedFiles. `stored_` is the manifest that counts on disk, while the bundle manager's
 * localPatchManifest may already be a newer one. Files are moved on a worker thread, whose
 * operation `installing_` holds.
 */
#include "client/assets/patch/patch_manager.h"

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_path_helper.h"
#include "client/assets/asset_system.h"
#include "client/assets/patch/patch_helper.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/text/ustring.h"
#include "client/core/ufile.h"
#include "client/core/uplayer_prefs.h"
#include "client/shell/sdk/sdk_manager.h"
#include "engine/base/file.h"
#include "engine/base/log.h"
#include "engine/device/device.h"

namespace client::Vorn::Res::Patch {
namespace {

// How often in a row the downloaded version was begun without leading to a running game.
constexpr const char* triesKey = "DownloadedRulesTries";

void SetTries(int count) {
  if (UPlayerPrefs::GetInt(triesKey) != count) UPlayerPrefs::SetInt(triesKey, count);
}

// Gives "1.4" for "1.4.2". Without a dot rfind answers npos, and the version comes back whole.
std::string WithoutLastPart(const std::string& version) {
  return version.substr(0, version.rfind('.'));
}

// Moves the unpacked files of an update to their places, on a worker thread. Answers the files that
// are in place in the end.
PatchManager::ElementList MoveToPlaces(const PatchManager::ElementList& files,
                                       const std::string& folder, ResDefine::ECheckLevel level) {
  PatchManager::ElementList there;
  const std::string aside = folder + "/" + PatchHelper::unpackedFolder;
  engine::guarded("patch files", [&] {
    for (const auto& element : files) {
      const std::string waiting = engine::pathInside(aside, element->addr);
      const std::string place = engine::pathInside(folder, element->addr);
      // A waiting file that passes the given check replaces the one in place. Otherwise an earlier
      // run that was cut off may have moved it already. An older file of the same size could lie
      // there, too, so only the MD5 decides, whatever the level. A file that fits in neither spot
      // is left out of the answer.
      if (element->Fits(waiting, level)) {
        UFile::MoveFile(waiting, place);
      } else if (!element->Fits(place, ResDefine::CheckMD5)) {
        continue;
      }
      there.push_back(element);
    }
    // Comes after the loop, since a throw inside it skips this line and keeps the waiting files
    // for another attempt.
    UFile::DeleteDirectory(aside);
  });
  return there;
}

bool LiesThere(const PatchElement& element, ResDefine::ECheckLevel level) {
  try {
    return element.Fits(PatchHelper::MakeSandboxCacheFilePath(element.addr), level);
  } catch (const engine::Error&) {
    return false;  // the address leads out of the download folder
  }
}

}  // namespace

void PatchManager::Start() {
  LUA_METHOD(Start);
  Initialize();
}

void PatchManager::Initialize() {
  LUA_METHOD(Initialize);
  const std::string version = engine::device().version;
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  // The record is first loaded below, so its absence marks the first call. Later calls are returns
  // to the login, which leave the count of tries alone.
  const bool isStart = !_cache;
  // Whoever returns to the login keeps what he had: the package, or the downloaded version.
  bool usesPackage =
      !isStart && stored_->ResourceVersion == bundles->appPatchManifest->ResourceVersion;
  stored_ = bundles->appPatchManifest;
  _cache = PatchCache::LoadCache();
  if (!_cache->CacheVersion.empty() && _cache->CacheVersion != version) ClearCache();
  _cache->CacheVersion = version;
  if (isStart && PatchHelper::CheckSandboxPatchManifestFileExist()) {
    const int tries = UPlayerPrefs::GetInt(triesKey);
    usesPackage = tries >= 2;
    // With a game that never gets going, the count runs 0, 1, 2 over two starts of the downloaded
    // version. The third start finds 2, uses the package and sets 1, so the fourth tries the
    // download again and the fifth is back at the package.
    SetTries(usesPackage ? 1 : tries + 1);
    if (usesPackage)
      Logger::LogError("The downloaded version has led nowhere twice: this start uses the package");
  }
  if (!usesPackage) bundles->UseStoredPatchManifest();
  stored_ = bundles->localPatchManifest;
  Settle();
}

void PatchManager::VersionWorks() {
  LUA_METHOD(VersionWorks);
  // While the package runs in place of a download, the count stays, so that its success isn't
  // credited to the version that failed.
  if (!UsesPackage()) SetTries(0);
}

void PatchManager::LeaveOutVersion() {
  LUA_METHOD(LeaveOutVersion);
  LeaveOut(std::to_string(LocalResourceVersion()));
  // On the return to the login Initialize compares this manifest's version with the package's,
  // finds them equal and stays with the package. The stored manifest remains on disk for the next
  // start.
  stored_ = AssetBundleManager::Instance()->appPatchManifest;
}

void PatchManager::LeaveOut(const std::string& resVersion) {
  LUA_METHOD(LeaveOut, resVersion);
  leftOut_ = resVersion;
}

bool PatchManager::IsLeftOut(const std::string& resVersion) const {
  LUA_METHOD(IsLeftOut, resVersion);
  return resVersion == leftOut_;
}

void PatchManager::ForgetOtherVersion() {
  LUA_METHOD(ForgetOtherVersion);
  if (!UsesPackage()) return;
  engine::guarded("patch cache",
                  [] { UFile::DeleteFile(PatchHelper::GetSandboxPatchManifestPath()); });
}

bool PatchManager::UsesPackage() const {
  LUA_METHOD(UsesPackage);
  // Compares pointers, not version numbers, so a downloaded manifest with the package's number
  // still counts as a download. Before Initialize there is no manifest, and the package is
  // assumed.
  return !stored_ || stored_ == AssetBundleManager::Instance()->appPatchManifest;
}

void PatchManager::Settle() {
  LUA_METHOD(Settle);
  // Files that the record doesn't name may still lie in the download folder or wait aside after an
  // install that was cut off. They count as missing here and go to MoveFiles, which finds them by
  // MD5 and records them again.
  ElementList missing = GetPatchDownloadList();
  if (_cache->CachedFileHashList.empty()) {  // the list of downloaded files may have been lost
    for (const auto& element : stored_->ElementList) {
      // Optional files aren't in the list above, which skips isDlc, so they are looked for here.
      // The size is a cheap first sieve; the MD5 check in MoveFiles decides.
      if (element->isDlc && LiesThere(*element, ResDefine::CheckSize)) missing.push_back(element);
    }
  }
  if (!missing.empty()) {
    MoveFiles(missing, ResDefine::CheckMD5, [this](bool whole) {
      if (!whole) engine::guarded("patch cache", [this] { UsePackage(); });
    });
  } else if (_cache->ResourceVersion != stored_->ResourceVersion) {
    // Nothing is missing but the record carries another number, as when the package takes its
    // turn. Since stored_ is the local manifest, only the number is written and the manifest on
    // disk stays.
    CacheLocalResourceVersion();
  }
}

void PatchManager::UsePackage() {
  LUA_METHOD(UsePackage);
  UFile::DeleteFile(PatchHelper::GetSandboxPatchManifestPath());
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  bundles->UsePatchManifest(bundles->appPatchManifest);
  // Set before the next call, which would otherwise see a difference and write the package's
  // manifest into the sandbox.
  stored_ = bundles->appPatchManifest;
  CacheLocalResourceVersion();
}

void PatchManager::ClearCache() {
  LUA_METHOD(ClearCache);
  if (!_cache) return;
  // A worker still moving files would put them back into the folder being deleted.
  engine::waitNow(installing_);
  _cache->ClearCache();
  _cache->CacheVersion = engine::device().version;
  UsePackage();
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
    // An optional element in the package's manifest doesn't count as shipped, and neither does one
    // with another MD5: a path shipped with MD5 "a1" and now listed with "b2" is downloaded.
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
  if (!bundles->localPatchManifest) return {};  // loose files are never downloaded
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
  ElementList missing, found;
  for (const auto& element : downloadList) {
    if (CacheContainFile(element->addr, element->md5) &&
        LiesThere(*element, ResDefine::CheckSize)) {
      continue;  // the file's content was verified when it was recorded
    }
    // A former version's file is recorded, too, or has another size, and needn't be read.
    const bool isFormer = (_cache && _cache->CachedFileHashList.contains(element->addr)) ||
                          !LiesThere(*element, ResDefine::CheckSize);
    (!isFormer && CheckContentIntegrity(element) ? found : missing).push_back(element);
  }
  if (!found.empty()) CacheDownloadPatchFiles(found);
  // The new version only counts when the start-up update lacks nothing either, whatever the
  // finished group says.
  bool isKnown =
      LocalResourceVersion() == AssetBundleManager::Instance()->localPatchManifest->ResourceVersion;
  if (missing.empty() && !isKnown && GetPatchDownloadList().empty()) CacheLocalResourceVersion();
  return missing;
}

void PatchManager::CacheDownloadPatchFiles(const ElementList& downloadList) {
  LUA_METHOD(CacheDownloadPatchFiles, downloadList);
  std::unordered_map<std::string, std::string> hashes(downloadList.size());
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
    // Without this file the recorded version isn't whole any more.
    if (!element->isDlc) _cache->ResourceVersion = PatchCache::DEFAULT_VERSION;
  }
  if (known) _cache->SaveCache();
}

void PatchManager::CacheLocalResourceVersion() {
  LUA_METHOD(CacheLocalResourceVersion);
  Ref<PatchManifest> manifest = AssetBundleManager::Instance()->localPatchManifest;
  // The manifest is written before the number: if storing it throws, the record keeps the former
  // version.
  if (stored_ != manifest) StorePatchManifest();
  _cache->ResourceVersion = manifest->ResourceVersion;
  _cache->SaveCache();
}

bool PatchManager::CacheContainFile(const std::string& addressPath, const std::string& md5) {
  LUA_METHOD(CacheContainFile, addressPath, md5);
  return _cache && _cache->Contains(addressPath, md5);
}

bool PatchManager::CheckContentIntegrity(const Ref<PatchElement>& element) {
  LUA_METHOD(CheckContentIntegrity, element);
  return LiesThere(*element, _checkLevel);
}

bool PatchManager::CheckContentIntegrity(const std::string& fileName, const std::string& md5,
                                         int64_t size) {
  LUA_METHOD_N(2, CheckContentIntegrity, fileName, md5, size);
  PatchElement file;
  file.addr = fileName;
  file.md5 = md5;
  file.size = size;
  return LiesThere(file, _checkLevel);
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
  // With "1.4.2" installed, "1.4.9" passes and "1.5.0" doesn't, as only "1.4" and "1.5" are
  // compared. The record must be loaded, so Initialize has to come first.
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
  // Counts the present run as the first try, so one more start may fail before Initialize falls
  // back to the package. Storing the same manifest again leaves the count alone.
  if (stored_ != manifest) SetTries(1);  // a new version begins at once
  stored_ = manifest;
}

void PatchManager::InstallFiles(const ElementList& files,
                                const std::function<void(bool well)>& finished) {
  LUA_METHOD(InstallFiles, files, finished);
  // From here on the new version counts on disk though its files aren't in place yet; after a kill
  // Settle picks them up from the folder aside.
  bool stored = engine::guarded("patch cache", [&] { StorePatchManifest(); });
  stored ? MoveFiles(files, ResDefine::CheckSize, finished) : finished(false);
}

void PatchManager::MoveFiles(const ElementList& files, ResDefine::ECheckLevel level,
                             const std::function<void(bool well)>& finished) {
  LUA_METHOD(MoveFiles, files, level, finished);
  // The record forgets the files first, so that it never names a file that may be another one.
  bool begun = engine::guarded("patch cache", [&] { ForgetDownloadPatchFiles(files); });
  if (!begun) return finished(false);
  const std::string folder = AssetPathHelper::MakePersistentLoadPath("versiondata");
  installing_ =
      engine::inBackground([=] { return MoveToPlaces(files, folder, level); },
                           [self = Weak<PatchManager>(this), finished](const ElementList& there) {
                             bool whole = self && self->RecordMovedFiles(there);
                             // When the manager is gone by now, nobody is called back, and the
                             // operation ends with false.
                             if (self) finished(whole);
                             return whole;
                           });
}

bool PatchManager::RecordMovedFiles(const ElementList& files) {
  LUA_METHOD(RecordMovedFiles, files);
  // The order matters: the files are recorded first, because GetPatchDownloadList reads the
  // record, and the version number is written only once that list is empty. A required file that
  // failed to move thus keeps the version from being recorded, while the others needn't be fetched
  // again.
  return engine::guarded("patch cache", [&] { CacheDownloadPatchFiles(files); }) &&
         GetPatchDownloadList().empty() &&
         engine::guarded("patch cache", [&] { CacheLocalResourceVersion(); });
}

bool PatchManager::Installing() const {
  LUA_METHOD(Installing);
  return installing_ && !installing_->done() && !installing_->cancelled();
}

bool PatchManager::LeaveUnfinishedUpdate() {
  LUA_METHOD(LeaveUnfinishedUpdate);
  if (!_cache || !stored_) return false;
  engine::waitNow(installing_);
  const Ref<PatchManifest> before = stored_;
  AssetBundleManager::Instance()->UsePatchManifest(stored_);
  // Equal numbers mean that the stored version is whole, so putting its manifest back was enough.
  // Forgetting a required file resets the number to DEFAULT_VERSION, which leads on to Settle.
  if (_cache->ResourceVersion == stored_->ResourceVersion) return false;
  Settle();
  engine::waitNow(installing_);
  return stored_ != before;
}

std::string PatchManager::GetApplicationURL() const {
  LUA_METHOD(GetApplicationURL);
  std::string folder = WithoutLastPart(engine::device().version);
  // "1.4.2" has become "1.4" and now turns into "1/4", which makes the address end in
  // "/Android/1/4".
  std::ranges::replace(folder, '.', '/');
  return SDKManager::Instance()->GameConfig->CDNUrl + "/Android/" + folder;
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
