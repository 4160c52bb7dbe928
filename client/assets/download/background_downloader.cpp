#include "client/assets/download/background_downloader.h"

#include <filesystem>

#include "client/assets/asset_system.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "client/core/threads/task_manager.h"
#include "client/core/ufile.h"
#include "engine/base/pool.h"
#include "engine/device/device.h"

namespace client::Vorn::Download {

using engine::BackgroundTransfer;

BackgroundDownloader::BackgroundDownloader(const std::string& url, const std::string& savePath)
    : WebRequestBase(url),
      SavePath(savePath),
      _persistentDataPath(engine::device().persistentFolder) {
  LUA_CONSTRUCTOR(BackgroundDownloader, url, savePath);
}

void BackgroundDownloader::DownLoad() {
  LUA_METHOD(DownLoad);
  _paused = _disposed = false;
  const std::string pack = engine::enumName(Res::AssetSystem::ResQuality) + ".zip";
  _downloadPath = "versiondata/downloadCache/" + pack;
  _backgroundDownloads.clear();
  _succeedElements.clear();
  _failedElements.clear();
  _downloadingElements = Elements = UserData.As<ElementsByVersion>();
  auto known = BackgroundTransfer::all();
  for (const auto& [version, elements] : _downloadingElements) {
    auto adopted = std::ranges::find_if(
        known, [&](const auto& transfer) { return transfer->path() == Destination(version); });
    _backgroundDownloads[version] =
        adopted != known.end()
            ? *adopted
            : BackgroundTransfer::start(Res::Patch::PatchManager::Instance()->GetWebDownloadURL(
                                            URL, std::to_string(version), pack),
                                        Destination(version));
  }
  TaskManager::CreateTask(DownloadCheck(), none);
}

void BackgroundDownloader::OnAppPause() {
  LUA_METHOD(OnAppPause);
  _paused = true;
}

void BackgroundDownloader::Dispose() {
  LUA_METHOD(Dispose);
  _disposed = true;
  for (const auto& transfer : BackgroundTransfer::all()) transfer->remove();
  if (!IsUnzipping()) UFile::DeleteDirectory(SavePath);
  _backgroundDownloads.clear();
  _succeedElements.clear();
  _downloadingElements.clear();
  std::lock_guard held(lock_);
  _failedElements.clear();
}

bool BackgroundDownloader::IsDone() {
  LUA_METHOD(IsDone);
  return _isDone;
}

bool BackgroundDownloader::HasError() {
  LUA_METHOD(HasError);
  return _hasError;
}

void BackgroundDownloader::ReportError() { LUA_METHOD(ReportError); }

ElementsByVersion BackgroundDownloader::GetSucceedElements() {
  LUA_METHOD(GetSucceedElements);
  return _succeedElements;
}

ElementsByVersion BackgroundDownloader::GetFailedElements() {
  LUA_METHOD(GetFailedElements);
  std::lock_guard held(lock_);
  return _failedElements;
}

ElementsByVersion BackgroundDownloader::GetAllElements() {
  LUA_METHOD(GetAllElements);
  return _downloadingElements;
}

int64_t BackgroundDownloader::CurDownloadedBytes() const {
  LUA_GET(CurDownloadedBytes);
  return _downloadedBytes + _downloadingBytes;
}

int64_t BackgroundDownloader::TotalBytes() const {
  LUA_GET(TotalBytes);
  return _totalBytes;
}

engine::Routine BackgroundDownloader::DownloadCheck() {
  LUA_ROUTINE(DownloadCheck);
  while (!CheckTransfers()) co_await engine::seconds(0.5f);
  FinishTransfers();
}

std::string BackgroundDownloader::Destination(int32_t version) const {
  LUA_METHOD(Destination, version);
  return _downloadPath + "." + std::to_string(version);
}

std::string BackgroundDownloader::PackFile(int32_t version) const {
  LUA_METHOD(PackFile, version);
  return _persistentDataPath + "/" + Destination(version);
}

bool BackgroundDownloader::CheckTransfers() {
  LUA_METHOD(CheckTransfers);
  bool over = true;
  _downloadingBytes = _totalBytes = 0;
  for (const auto& [version, transfer] : _backgroundDownloads) {
    _totalBytes += transfer->totalBytes();
    if (transfer->status() == BackgroundTransfer::Status::Downloading) {
      over = false;
      _downloadingBytes += transfer->downloadedBytes();
      continue;
    }
    bool failed = transfer->status() == BackgroundTransfer::Status::Failed;
    if (failed) {
      Logger::LogError(transfer->path() + " 下载失败");
      _hasError = true;
    }
    std::lock_guard held(lock_);
    ElementsByVersion& results = failed ? _failedElements : _succeedElements;
    if (results.try_emplace(version, _downloadingElements[version]).second) {
      _downloadedBytes += transfer->downloadedBytes();
    }
  }
  CurDownloadedNum(static_cast<int32_t>(_succeedElements.size()));
  return over;
}

void BackgroundDownloader::FinishTransfers() {
  LUA_METHOD(FinishTransfers);
  for (const auto& [version, elements] : GetFailedElements()) {
    Logger::LogError("bg download failed {0}", {version});
    UFile::DeleteFile(PackFile(version));
    if (auto transfer = _backgroundDownloads.extract(version)) transfer.mapped()->remove();
  }
  std::vector<int32_t> versions;  // ascending
  for (const auto& [version, transfer] : _backgroundDownloads) {
    versions.push_back(version);
    if (!_hasError) transfer->remove();
  }
  if (_hasError || versions.empty() || !NeedUnzip || _paused) {
    _isDone = true;
    return;
  }
  IsUnzipping(true);
  engine::runOnPool(
      [self = Ref<BackgroundDownloader>(this), versions] { self->UnzipFiles(versions); });
}

void BackgroundDownloader::UnzipFiles(const std::vector<int32_t>& versions) {
  LUA_METHOD(UnzipFiles, versions);
  std::lock_guard held(packs_);
  for (int32_t version : versions) {
    if (_disposed || !Unpack(PackFile(version), SavePath, Elements.at(version))) {
      return FinishUnzipping({{version, Elements.at(version)}});
    }
  }
  Loom::QueueOnMainThread([self = Ref<BackgroundDownloader>(this)] {
    if (self->_disposed) return self->FinishUnzipping(self->Elements);
    self->Install(self->SavePath, [self](bool well) {
      self->FinishUnzipping(well ? ElementsByVersion() : self->Elements);
    });
  });
}

void BackgroundDownloader::FinishUnzipping(const ElementsByVersion& failed) {
  LUA_METHOD(FinishUnzipping, failed);
  std::error_code ignored;
  if (failed.empty()) {
    for (const auto& [version, elements] : Elements)
      std::filesystem::remove(PackFile(version), ignored);
  }
  if (_disposed) std::filesystem::remove_all(SavePath, ignored);
  {
    std::lock_guard held(lock_);
    _failedElements = failed;
  }
  _hasError = !failed.empty();
  Unpacked = failed.empty();
  IsUnzipping(false);
  _isDone = true;
}

}  // namespace client::Vorn::Download
