/*
 * Downloads packs one after another on a web pool thread and, if NeedUnzip is set, unpacks them on
 * the same thread. DownLoad prepares lists and addresses before the worker starts; DownLoadPacks
 * then moves each version from the waiting list to the succeeded or failed one, while FetchPack
 * fills the single download_ object for the present pack. Stop and Dispose merely set flags, which
 * the worker sees through IsOver.
 */
#include "client/assets/download/resume_file_downloader.h"

#include <filesystem>

#include "client/assets/patch/file_packer.h"
#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "engine/base/file.h"
#include "engine/base/pool.h"

namespace client::Vorn::Download {

namespace fs = std::filesystem;

ResumeFileDownloader::ResumeFileDownloader(const std::string& url, const std::string& savePath)
    : PackTransfer(url, savePath) {
  LUA_CONSTRUCTOR(ResumeFileDownloader, url, savePath);
  download_.stallSeconds = 10;
  // A running download learns of Stop and Dispose through this callback. It may hold a bare this,
  // since download_ is a member.
  download_.cancelled = [this] { return IsOver(); };
}

void ResumeFileDownloader::DownLoad() {
  LUA_METHOD(DownLoad);
  Begin();
  for (const auto& [version, elements] : elements_) urls_[version] = AddressOf(version);
  // Cleared before the worker is queued; a flag left from an earlier Stop would end the new run at
  // once.
  stop_ = dispose_ = false;
  engine::runOnWebPool([self = Ref<ResumeFileDownloader>(this)] { self->AsyncDownLoad(); });
}

void ResumeFileDownloader::Stop() {
  LUA_METHOD(Stop);
  stop_ = true;
}

void ResumeFileDownloader::Dispose() {
  LUA_METHOD(Dispose);
  dispose_ = true;
}

int64_t ResumeFileDownloader::CurDownloadedBytes() const {
  LUA_GET(CurDownloadedBytes);
  return download_.done;
}

int64_t ResumeFileDownloader::TotalByte() const { LUA_GET(TotalByte, download_.total); }

std::string ResumeFileDownloader::PackFile(int32_t version) const {
  LUA_METHOD(PackFile, version);
  return SavePath + "/" + std::to_string(version);
}

bool ResumeFileDownloader::IsOver() const {
  LUA_METHOD(IsOver);
  return stop_ || dispose_;
}

void ResumeFileDownloader::AsyncDownLoad() {
  LUA_METHOD(AsyncDownLoad);
  // A new downloader waits here until a stopped one has let go, since both may write to the same
  // files.
  std::lock_guard held(packs_);
  IsUnzipping(false);
  // After a failure, Fail has already set isDone_; a stop leaves it as it was.
  if (!DownLoadPacks()) return;
  if (NeedUnzip && !IsOver()) {
    UnpackAll();
  } else {
    isDone_ = true;
  }
}

bool ResumeFileDownloader::DownLoadPacks() {
  LUA_METHOD(DownLoadPacks);
  while (true) {
    int32_t version;
    std::vector<Ref<Res::Patch::PatchElement>> elements;
    {
      // The lock covers just the taking of the entry, so the getters needn't wait for a whole
      // download.
      std::lock_guard held(lock_);
      if (downloadingElements_.empty()) return true;
      auto first = downloadingElements_.begin();
      version = first->first;
      elements = first->second;
      downloadingElements_.erase(first);
    }
    try {
      if (!FetchPack(version)) return false;
    } catch (const std::exception& failure) {
      {
        std::lock_guard held(lock_);
        // Recorded before Fail sets isDone_, so that whoever sees the end also finds the version
        // and the reason. Later versions stay in the waiting list.
        failedElements_[version] = elements;
        failure_ = failure.what();
      }
      Fail(version, failure.what());
      return false;
    }
    std::lock_guard held(lock_);
    succeedElements_[version] = elements;
    CurDownloadedNum(static_cast<int32_t>(succeedElements_.size()));
  }
}

// Downloads one pack, straight into its file. A marker file stands beside it from the first byte
// until the pack is whole.
bool ResumeFileDownloader::FetchPack(int32_t version) {
  LUA_METHOD(FetchPack, version);
  const std::string file = PackFile(version), marker = file + ".tmp";
  fs::create_directories(SavePath);
  // A file named 12 without 12.tmp beside it is whole and isn't fetched again.
  if (fs::exists(file) && !fs::exists(marker)) {
    download_.done = download_.total = static_cast<int64_t>(fs::file_size(file));
    return true;
  }
  // Written before the first byte: were the application to end in between, a partial file without
  // its marker would pass for a whole one.
  engine::writeFile(marker, "");
  download_.url = urls_.at(version);
  download_.file = file;
  // The length is asked of the pack's file until it is positive, then remembered: answers of 0, 0
  // and 5000 mean that later calls return 5000 without another look.
  download_.length = [file, length = int64_t{0}]() mutable {
    return length > 0 ? length : length = FilePacker::LengthOf(file);
  };
  if (!download_.run()) return false;
  fs::remove(marker);
  return true;
}

void ResumeFileDownloader::Fail(int32_t version, const std::string& error) {
  LUA_METHOD(Fail, version, error);
  hasError_ = true;
  isDone_ = true;
  // The address and the text are copied because this runs later, when the downloader may be gone.
  Loom::QueueOnMainThread([url = urls_.at(version), error] {
    Logger::LogError("ResumeFileDownloader {0} {1}", {url, error});
  });
}

}  // namespace client::Vorn::Download
