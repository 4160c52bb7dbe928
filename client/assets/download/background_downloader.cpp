/*
 * Fetches packs through the platform's background transfers and polls them from a routine twice a
 * second. DownLoad adopts or starts one transfer for each version; CheckTransfers sorts the ended
 * ones into the succeeded and failed lists until none is downloading. FinishTransfers then either
 * ends the course with isDone_ or sends the packs to a pool thread for unpacking. Dispose may come
 * at any point, so disposed_ is atomic.
 */
#include "client/assets/download/background_downloader.h"

#include <filesystem>

#include "client/assets/asset_system.h"
#include "client/core/logger.h"
#include "client/core/threads/task_manager.h"
#include "client/core/ufile.h"
#include "engine/base/describe.h"
#include "engine/base/pool.h"
#include "engine/device/device.h"

namespace client::Vorn::Download {

using engine::BackgroundTransfer;

BackgroundDownloader::BackgroundDownloader(const std::string& url, const std::string& savePath)
    : PackTransfer(url, savePath), persistentDataPath_(engine::device().persistentFolder) {
  LUA_CONSTRUCTOR(BackgroundDownloader, url, savePath);
}

void BackgroundDownloader::DownLoad() {
  LUA_METHOD(DownLoad);
  paused_ = disposed_ = false;
  // Destination builds on this path, so it is set before the loop below. If the quality were named
  // HD, version 12 would land in versiondata/downloadCache/HD.zip.12.
  downloadPath_ =
      "versiondata/downloadCache/" + engine::enumName(Res::AssetSystem::ResQuality) + ".zip";
  backgroundDownloads_.clear();
  Begin();
  auto known = BackgroundTransfer::all();
  for (const auto& [version, elements] : elements_) {
    // A transfer the platform already knows is recognised by its destination; starting another
    // would set two of them writing to one file.
    auto adopted = std::ranges::find_if(
        known, [&](const auto& transfer) { return transfer->path() == Destination(version); });
    backgroundDownloads_[version] =
        adopted != known.end()
            ? *adopted
            : BackgroundTransfer::start(AddressOf(version), Destination(version));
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
  // While packs are being unpacked the folder is still in use, so its deletion is left to
  // FinishUnpacking.
  if (!IsUnzipping()) UFile::DeleteDirectory(SavePath);
  backgroundDownloads_.clear();
  std::lock_guard held(lock_);
  succeedElements_.clear();
  downloadingElements_.clear();
  failedElements_.clear();
}

int64_t BackgroundDownloader::CurDownloadedBytes() const {
  LUA_GET(CurDownloadedBytes);
  return downloadedBytes_ + downloadingBytes_;
}

int64_t BackgroundDownloader::TotalBytes() const { LUA_GET(TotalBytes, totalBytes_); }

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

bool BackgroundDownloader::IsOver() const {
  LUA_METHOD(IsOver);
  return disposed_;
}

bool BackgroundDownloader::CheckTransfers() {
  LUA_METHOD(CheckTransfers);
  bool over = true;
  // Both sums are built anew on each poll. With one pack ended at 40 bytes and another at 10 of
  // 30, the total is 70 and CurDownloadedBytes gives 40 + 10 = 50.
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
    // An ended transfer is met again on later polls; try_emplace inserts it once, so its bytes are
    // added once.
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
  // After an error the transfers that succeeded stay with the platform, so the next DownLoad can
  // adopt them.
  if (!hasError_) {
    for (const auto& [version, transfer] : backgroundDownloads_) transfer->remove();
  }
  // Dispose empties the map, which makes CheckTransfers report the end, and the routine then stops
  // here.
  if (hasError_ || backgroundDownloads_.empty() || !NeedUnzip || paused_) {
    isDone_ = true;
    return;
  }
  // Set before the job is queued: a Dispose in between then leaves the folder to FinishUnpacking.
  IsUnzipping(true);
  engine::runOnPool([self = Ref<BackgroundDownloader>(this)] { self->UnzipFiles(); });
}

void BackgroundDownloader::UnzipFiles() {
  LUA_METHOD(UnzipFiles);
  std::lock_guard held(packs_);
  UnpackAll();
}

void BackgroundDownloader::FinishUnpacking(const ElementsByVersion& failed) {
  LUA_METHOD(FinishUnpacking, failed);
  std::error_code ignored;
  if (disposed_) std::filesystem::remove_all(SavePath, ignored);
  PackTransfer::FinishUnpacking(failed);
}

}  // namespace client::Vorn::Download
