/*
 * Fetches the files of one content group and reports on the group as a whole.
 * `CreateDownloadDLCLoader` gets the list of files, makes a `PatchDownloader` for them and starts
 * the routine `DownloadFile`, which connects the callbacks, begins the download and waits for its
 * end. Meanwhile `Tick` has to be called to keep the downloader updated. Failures are reported
 * from the callbacks, success from the end of the routine.
 */
#include "client/assets/patch/dlc_patch_downloader.h"

#include "client/core/logger.h"
#include "client/core/threads/task_manager.h"

namespace client::Vorn::Res::Patch {

DLCPatchDownloader::DLCPatchDownloader(const std::string& url, const std::string& label)
    : dlcLabel(label), remoteCdnUrl(url) {
  LUA_CONSTRUCTOR(DLCPatchDownloader, url, label);
}

bool DLCPatchDownloader::CreateDownloadDLCLoader(const Report& failAction,
                                                 const Report& finidhAction,
                                                 const Process& processAction) {
  LUA_METHOD(CreateDownloadDLCLoader, failAction, finidhAction, processAction);
  if (remoteCdnUrl.empty()) return false;
  // The reports are stored before the task is created, since the callbacks set up in
  // `DownloadFile` use them.
  downloadFail = failAction;
  downloadFinish = finidhAction;
  downloadProcess = processAction;
  auto files = PatchManager::Instance()->GetDLCPatchDownloadList(dlcLabel);
  // No files means that nothing is left to fetch. `dlcDownloader` stays none and no report is ever
  // made.
  if (files.empty()) {
    Logger::Log("Found update web files : 0");
    return false;
  }
  dlcDownloader = New<PatchDownloader>(remoteCdnUrl, files, true);
  TaskManager::CreateTask(DownloadFile(dlcDownloader), none);
  return true;
}

void DLCPatchDownloader::Tick() {
  LUA_METHOD(Tick);
  if (dlcDownloader) dlcDownloader->Update();
}

void DLCPatchDownloader::CheckDLCFailed(const std::string& name) {
  LUA_METHOD(CheckDLCFailed, name);
  Logger::LogError("效验DLC 文件失败，" + dlcLabel + " " + name);
  // The report names the group and not the file, since the manager finds its loader by the label.
  downloadFail(dlcLabel);
}

void DLCPatchDownloader::DownloadDLCFailed(const std::string& name) {
  LUA_METHOD(DownloadDLCFailed, name);
  Logger::LogError("下载DLC 文件失败，" + dlcLabel + " " + name);
  downloadFail(dlcLabel);
}

// Tells the progress of the whole group. `curProgress` is that of the present file, and would run
// to the end once for each.
void DLCPatchDownloader::OnPatchFileDownloadProgress(float curProgress, int64_t downloadedBytes,
                                                     int64_t totalBytes, bool isUnzipping,
                                                     int curPkgNum, int totalPkgNum) {
  LUA_METHOD(OnPatchFileDownloadProgress, curProgress, downloadedBytes, totalBytes, isUnzipping,
             curPkgNum, totalPkgNum);
  // With 30 of 120 bytes there the group is at 0.25, even if the present file is at 1. While the
  // total is 0 the file's own progress is passed on, which avoids a division by zero.
  if (totalBytes > 0) {
    curProgress = static_cast<float>(downloadedBytes) / static_cast<float>(totalBytes);
  }
  downloadProcess(dlcLabel, curProgress, isUnzipping);
}

// The reference is passed by value, so the routine's frame keeps the downloader alive over the
// wait.
engine::Routine DLCPatchDownloader::DownloadFile(Ref<PatchDownloader> InternalDownloader) {
  LUA_ROUTINE(DownloadFile, InternalDownloader);
  // All callbacks are set before `BeginDownload`, or an early report would find nobody.
  InternalDownloader->OnPatchFileCheckFailedCallback = {
      this, [this](const std::string& name) { CheckDLCFailed(name); }};
  InternalDownloader->OnPatchFileDownloadFailedCallback = {
      this, [this](const std::string& name) { DownloadDLCFailed(name); }};
  InternalDownloader->OnPatchFileDownloadSucceedCallback = {
      this, &DLCPatchDownloader::OnPatchFileDownloadProgress};
  InternalDownloader->BeginDownload();
  auto done = [InternalDownloader] { return InternalDownloader->IsDone(); };
  co_await done;
  // Being done doesn't mean success, so the state is checked before the finish is reported.
  if (InternalDownloader->DownloadStates == EDownloaderStates::Succeed) downloadFinish(dlcLabel);
}

}  // namespace client::Vorn::Res::Patch
