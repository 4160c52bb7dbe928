#include "client/assets/download/background_downloader.h"

#include <filesystem>

#include "client/assets/asset_system.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "client/core/threads/task_manager.h"
#include "client/core/ufile.h"
#include "engine/base/describe.h"
#include "engine/base/pool.h"
#include "engine/device/device.h"

namespace client::Vorn::Download {

using engine::BackgroundTransfer;

BackgroundDownloader::BackgroundDownloader(const std::string& url, const std::string& savePath)
    : WebRequestBase(url),
      SavePath(savePath),
      persistentDataPath_(engine::device().persistentFolder) {
  LUA_CONSTRUCTOR(BackgroundDownloader, url, savePath);
}

void BackgroundDownloader::DownLoad() {
  LUA_METHOD(DownLoad);
  paused_ = disposed_ = false;
  const std::string pack = engine::enumName(Res::AssetSystem::ResQuality) + ".zip";
  downloadPath_ = "versiondata/downloadCache/" + pack;
  backgroundDownloads_.clear();
  succeedElements_.clear();
  failedElements_.clear();
  downloadingElements_ = elements_ = UserData.As<ElementsByVersion>();
  auto known = BackgroundTransfer::all();
  for (const auto& [version, elements] : downloadingElements_) {
    auto adopted = std::ranges::find_if(
        known, [&](const auto& transfer) { return transfer->path() == Destination(version); });
    backgroundDownloads_[version] =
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
  paused_ = true;
}

void BackgroundDownloader::Dispose() {
  LUA_METHOD(Dispose);
  disposed_ = true;
  for (const auto& transfer : BackgroundTransfer::all()) transfer->remove();
  if (!IsUnzipping()) UFile::DeleteDirectory(SavePath);
  backgroundDownloads_.clear();
  succeedElements_.clear();
  downloadingElements_.clear();
  std::lock_guard held(lock_);
  failedElements_.clear();
}

bool BackgroundDownloader::IsDone() {
  LUA_METHOD(IsDone);
  return isDone_;
}

bool BackgroundDownloader::HasError() {
  LUA_METHOD(HasError);
  return hasError_;
}

void BackgroundDownloader::ReportError() { LUA_METHOD(ReportError); }

ElementsByVersion BackgroundDownloader::GetSucceedElements() {
  LUA_METHOD(GetSucceedElements);
  return succeedElements_;
}

ElementsByVersion BackgroundDownloader::GetFailedElements() {
  LUA_METHOD(GetFailedElements);
  std::lock_guard held(lock_);
  return failedElements_;
}

ElementsByVersion BackgroundDownloader::GetAllElements() {
  LUA_METHOD(GetAllElements);
  return downloadingElements_;
}

int64_t BackgroundDownloader::CurDownloadedBytes() const {
  LUA_GET(CurDownloadedBytes);
  return downloadedBytes_ + downloadingBytes_;
}

int64_t BackgroundDownloader::TotalBytes() const {
  LUA_GET(TotalBytes);
  return totalBytes_;
}

engine::Routine BackgroundDownloader::DownloadCheck() {
  LUA_ROUTINE(DownloadCheck);
  while (!CheckTransfers()) co_await engine::seconds(0.5f);
  FinishTransfers();
}

std::string BackgroundDownloader::Destination(int32_t version) const {
  LUA_METHOD(Destination, version);
  return downloadPath_ + "." + std::to_string(version);
}

std::string BackgroundDownloader::PackFile(int32_t version) const {
  LUA_METHOD(PackFile, version);
  return persistentDataPath_ + "/" + Destination(version);
}

bool BackgroundDownloader::CheckTransfers() {
  LUA_METHOD(CheckTransfers);
  bool over = true;
  downloadingBytes_ = totalBytes_ = 0;
  for (const auto& [version, transfer] : backgroundDownloads_) {
    totalBytes_ += transfer->totalBytes();
    if (transfer->status() == BackgroundTransfer::Status::Downloading) {
      over = false;
      downloadingBytes_ += transfer->downloadedBytes();
      continue;
    }
    bool failed = transfer->status() == BackgroundTransfer::Status::Failed;
    if (failed) {
      Logger::LogError(transfer->path() + " 下载失败");
      hasError_ = true;
    }
    std::lock_guard held(lock_);
    ElementsByVersion& results = failed ? failedElements_ : succeedElements_;
    if (results.try_emplace(version, downloadingElements_[version]).second) {
      downloadedBytes_ += transfer->downloadedBytes();
    }
  }
  CurDownloadedNum(static_cast<int32_t>(succeedElements_.size()));
  return over;
}

void BackgroundDownloader::FinishTransfers() {
  LUA_METHOD(FinishTransfers);
  for (const auto& [version, elements] : GetFailedElements()) {
    Logger::LogError("bg download failed {0}", {version});
    UFile::DeleteFile(PackFile(version));
    if (auto transfer = backgroundDownloads_.extract(version)) transfer.mapped()->remove();
  }
  std::vector<int32_t> versions;  // ascending
  for (const auto& [version, transfer] : backgroundDownloads_) {
    versions.push_back(version);
    if (!hasError_) transfer->remove();
  }
  if (hasError_ || versions.empty() || !NeedUnzip || paused_) {
    isDone_ = true;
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
    if (disposed_ || !Unpack(PackFile(version), SavePath, elements_.at(version))) {
      return FinishUnzipping({{version, elements_.at(version)}});
    }
  }
  Loom::QueueOnMainThread([self = Ref<BackgroundDownloader>(this)] {
    if (self->disposed_) return self->FinishUnzipping(self->elements_);
    self->Install(
        [self](bool well) { self->FinishUnzipping(well ? ElementsByVersion() : self->elements_); });
  });
}

void BackgroundDownloader::FinishUnzipping(const ElementsByVersion& failed) {
  LUA_METHOD(FinishUnzipping, failed);
  std::error_code ignored;
  if (failed.empty()) {
    for (const auto& [version, elements] : elements_)
      std::filesystem::remove(PackFile(version), ignored);
  }
  if (disposed_) std::filesystem::remove_all(SavePath, ignored);
  {
    std::lock_guard held(lock_);
    failedElements_ = failed;
  }
  hasError_ = !failed.empty();
  Unpacked = failed.empty();
  IsUnzipping(false);
  isDone_ = true;
}

}  // namespace client::Vorn::Download
