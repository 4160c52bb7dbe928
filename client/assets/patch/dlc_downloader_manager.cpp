/*
 * Starts the downloads of content groups, advances them frame by frame and turns their outcomes
 * into events for the rules. Each running download is a `DLCPatchDownloader` in `dlcLoaderLists`,
 * found by its label: `DownloadDLC` puts it there, `Tick` drives it, and its reports come back
 * through the callbacks given to it. A failure or success takes the loader off the list before the
 * rules hear of it. `SetCdnInfo` has to come first, since without an address no download starts.
 */
#include "client/assets/patch/dlc_downloader_manager.h"

#include "client/assets/asset_bundle_loader.h"
#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_system.h"
#include "client/assets/awaited_assets.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/slips.h"
#include "client/core/text/ustring.h"
#include "client/scene/lod/lod_adapter_manager.h"
#include "client/shell/game.h"
#include "engine/base/log.h"

namespace client::Vorn::Res::Patch {

void DLCDownloaderManager::SetCdnInfo(const std::string& url) {
  LUA_METHOD(SetCdnInfo, url);
  remoteCDNURL = url;
}

// Adds up the files that `PatchManager` still lists for the group, so a list with nothing left
// gives 0.
float DLCDownloaderManager::GetDLCSize(const std::string& dlcLabel) {
  LUA_METHOD(GetDLCSize, dlcLabel);
  int64_t size = 0;
  for (const auto& element : PatchManager::Instance()->GetDLCPatchDownloadList(dlcLabel)) {
    size += element->size;
  }
  // The cast comes before the division to keep the fraction: 1,572,864 bytes / 1,048,576 gives
  // 1.5, not 1.
  return static_cast<float>(size) / (1 << 20);
}

// Each label is summed on its own, so one that is given twice counts twice.
float DLCDownloaderManager::GetDLCesSize(const std::vector<std::string>& dlcLabel) {
  LUA_METHOD(GetDLCesSize, dlcLabel);
  float size = 0;
  for (const std::string& label : dlcLabel) size += GetDLCSize(label);
  return size;
}

bool DLCDownloaderManager::DownloadDLC(const std::string& dlcLabel) {
  LUA_METHOD(DownloadDLC, dlcLabel);
  Ref<AssetBundleManager> bundles = AssetBundleManager::Instance();
  if (!bundles->localPatchManifest) return false;  // loose files are all there
  if (remoteCDNURL.empty())
    TellSlip("Before the game begins, nobody knows from where to download " + dlcLabel);
  // Reports and removal know a loader by its label alone, so two loaders with one label couldn't
  // be told apart.
  if (remoteCDNURL.empty() || ContainsLoader(dlcLabel)) return false;
  // A miss is only logged. The attempt goes on, and ends below if the group has no files to fetch.
  if (!bundles->GetLocalPathElementInfo(UString::ToLowerFast(dlcLabel)))
    TellSlip("No downloadable group begins with " + dlcLabel);
  auto loader = New<DLCPatchDownloader>(remoteCDNURL, dlcLabel);
  auto fail = [this](const std::string& label) { DownLoadDLCFail(label); };
  auto finish = [this](const std::string& label) { DownloadSuccess(label); };
  auto process = [this](const std::string& label, float progress, bool isUnzipping) {
    DownloadDLCProcess(label, progress, isUnzipping);
  };
  // A loader with nothing to fetch answers false here and never enters the list.
  if (!loader->CreateDownloadDLCLoader({this, fail}, {this, finish}, {this, process})) return false;
  dlcLoaderLists.push_back(loader);
  if (index() < 0)
    // The game itself advances this manager, since downloads outlive all scenes.
    Game::Instance()->RegisterModuleAndRun(Ref(this));
  return true;
}

// Answers true whatever became of the single downloads; `ContainsLoader` tells which are on their
// way.
bool DLCDownloaderManager::DownLoadDLCS(const std::vector<std::string>& dlcLabels) {
  LUA_METHOD(DownLoadDLCS, dlcLabels);
  for (const std::string& label : dlcLabels) DownloadDLC(label);
  return true;
}

bool DLCDownloaderManager::ContainsLoader(const std::string& label) {
  LUA_METHOD(ContainsLoader, label);
  return std::ranges::any_of(dlcLoaderLists,
                             [&](const auto& loader) { return loader->dlcLabel == label; });
}

void DLCDownloaderManager::RemoveDlcLoader(const std::string& label) {
  LUA_METHOD(RemoveDlcLoader, label);
  // Counts down without going below zero: with three loaders `i` is 2, 1, 0, and with none the
  // body never runs. An unknown label changes nothing.
  for (size_t i = dlcLoaderLists.size(); i-- > 0;) {
    if (dlcLoaderLists[i]->dlcLabel != label) continue;
    dlcLoaderLists.erase(dlcLoaderLists.begin() + i);
    return;
  }
}

void DLCDownloaderManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // An index, since a report can erase a loader or lead the rules to add one, which would
  // invalidate iterators. The size is read anew in each round for the same reason.
  for (size_t i = 0; i < dlcLoaderLists.size(); ++i) {
    // A report of the loader may remove it from the list, so it is held here.
    Ref<DLCPatchDownloader> loader = dlcLoaderLists[i];
    loader->Tick();
  }
}

// The next login may bring an update. A download that went on would put its old file in place of
// the new one.
void DLCDownloaderManager::Destroy() {
  LUA_METHOD(Destroy);
  // The list is emptied before the first `Dispose`, so whatever runs during it can't disturb this
  // loop.
  for (const auto& loader : std::exchange(dlcLoaderLists, {})) {
    if (loader->dlcDownloader) loader->dlcDownloader->Dispose();
  }
}

// Failed checks and failed transfers both end here. The event carries just the group's label; the
// file's name is in the log.
void DLCDownloaderManager::DownLoadDLCFail(const std::string& dlcLabel) {
  LUA_METHOD(DownLoadDLCFail, dlcLabel);
  RemoveDlcLoader(dlcLabel);  // the rules may start it again at once
  TellRules(LuaEventKey::DownloadDLCFail, {dlcLabel});
}

void DLCDownloaderManager::DownloadSuccess(const std::string& dlcLabel) {
  LUA_METHOD(DownloadSuccess, dlcLabel);
  if (auto map = LodAdapterManager::InstanceIfAlive()) map->ShowDownloaded();
  RemoveDlcLoader(dlcLabel);
  // The bundle loaders come before `LoadAwaitedAssets`, so that they can open the new files before
  // the missing assets are asked for again. Loads that wait for another group find their asset
  // still to be downloaded and go on waiting.
  for (const auto& loader : AssetSystem::GetAllLoaders()) {
    if (auto bundle = refCast<AssetBundleLoader>(loader)) bundle->OpenDownloaded();
  }
  LoadAwaitedAssets();
  TellRules(LuaEventKey::DownloadDLCSuccess, {dlcLabel});
}

void DLCDownloaderManager::DownloadDLCProcess(const std::string& dlcLabel, float value,
                                              bool isUnzipping) {
  LUA_METHOD(DownloadDLCProcess, dlcLabel, value, isUnzipping);
  // The event carries the label and the progress, but not `isUnzipping`.
  TellRules(LuaEventKey::DownloadDLCProcess, {dlcLabel, value});
}

}  // namespace client::Vorn::Res::Patch

// These stand outside the namespace above, because an explicit instantiation has to be in a
// namespace that encloses its template, and `ManagerBase` belongs to `client`.
template class client::ManagerBase<client::Vorn::Res::Patch::DLCDownloaderManager>;
template class client::ModuleManager<client::Vorn::Res::Patch::DLCDownloaderManager>;
