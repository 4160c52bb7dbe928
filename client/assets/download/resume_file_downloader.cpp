#include "client/assets/download/resume_file_downloader.h"

#include <filesystem>

#include "client/assets/asset_system.h"
#include "client/assets/patch/patch_manager.h"
#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "engine/base/describe.h"
#include "engine/base/file.h"
#include "engine/base/pool.h"

namespace client::Vorn::Download {

namespace fs = std::filesystem;
using Res::Patch::PatchManager;

ResumeFileDownloader::ResumeFileDownloader(const std::string& url, const std::string& savePath)
    : WebRequestBase(url), SavePath(savePath) {
  LUA_CONSTRUCTOR(ResumeFileDownloader, url, savePath);
  download_.stallSeconds = 10;
  download_.cancelled = [this] { return stop_ || dispose_; };
}

void ResumeFileDownloader::DownLoad() {
  LUA_METHOD(DownLoad);
  elements_ = UserData.As<ElementsByVersion>();
  {
    std::lock_guard held(lock_);
    downloadingElements_ = elements_;
  }
  for (const auto& [version, elements] : elements_) {
    urls_[version] = PatchManager::Instance()->GetWebDownloadURL(
        URL, std::to_string(version), engine::enumName(Res::AssetSystem::ResQuality) + ".zip");
  }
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

bool ResumeFileDownloader::IsDone() {
  LUA_METHOD(IsDone);
  return isDone_;
}

bool ResumeFileDownloader::HasError() {
  LUA_METHOD(HasError);
  return hasError_;
}

void ResumeFileDownloader::ReportError() { LUA_METHOD(ReportError); }

ElementsByVersion ResumeFileDownloader::GetSucceedElements() {
  LUA_METHOD(GetSucceedElements);
  std::lock_guard held(lock_);
  return succeedElements_;
}

ElementsByVersion ResumeFileDownloader::GetFailedElements() {
  LUA_METHOD(GetFailedElements);
  std::lock_guard held(lock_);
  return failedElements_;
}

ElementsByVersion ResumeFileDownloader::GetAllElements() {
  LUA_METHOD(GetAllElements);
  std::lock_guard held(lock_);
  return downloadingElements_;
}

int64_t ResumeFileDownloader::CurDownloadedBytes() const {
  LUA_GET(CurDownloadedBytes);
  return download_.done;
}

int64_t ResumeFileDownloader::TotalByte() const {
  LUA_GET(TotalByte);
  return download_.total;
}

std::string ResumeFileDownloader::PackFile(int32_t version) const {
  LUA_METHOD(PackFile, version);
  return SavePath + "/" + std::to_string(version);
}

void ResumeFileDownloader::AsyncDownLoad() {
  LUA_METHOD(AsyncDownLoad);
  std::lock_guard held(packs_);
  IsUnzipping(false);
  if (!DownLoadPacks()) return;
  if (NeedUnzip && !stop_ && !dispose_) {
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
      std::lock_guard held(lock_);
      failedElements_[version] = elements;
      Fail(version, failure.what());
      return false;
    }
    std::lock_guard held(lock_);
    succeedElements_[version] = elements;
    CurDownloadedNum(static_cast<int32_t>(succeedElements_.size()));
  }
}

// A pack's file is written in place. Its marker stands from the first byte until it is whole.
bool ResumeFileDownloader::FetchPack(int32_t version) {
  LUA_METHOD(FetchPack, version);
  const std::string file = PackFile(version), marker = file + ".tmp";
  fs::create_directories(SavePath);
  if (fs::exists(file) && !fs::exists(marker)) {
    download_.done = download_.total = static_cast<int64_t>(fs::file_size(file));
    return true;
  }
  engine::writeFile(marker, "");
  download_.url = urls_.at(version);
  download_.file = file;
  if (!download_.run()) return false;
  fs::remove(marker);
  return true;
}

void ResumeFileDownloader::UnpackAll() {
  LUA_METHOD(UnpackAll);
  IsUnzipping(true);
  for (const auto& [version, elements] : GetSucceedElements()) {
    if (stop_ || dispose_ || !Unpack(PackFile(version), SavePath, elements)) {
      return FinishUnpacking({{version, elements}});
    }
  }
  Loom::QueueOnMainThread([self = Ref<ResumeFileDownloader>(this)] {
    if (self->stop_ || self->dispose_) return self->FinishUnpacking(self->elements_);
    self->Install(
        [self](bool well) { self->FinishUnpacking(well ? ElementsByVersion() : self->elements_); });
  });
}

void ResumeFileDownloader::FinishUnpacking(const ElementsByVersion& failed) {
  LUA_METHOD(FinishUnpacking, failed);
  {
    std::lock_guard held(lock_);
    failedElements_ = failed;
  }
  hasError_ = !failed.empty();
  Unpacked = failed.empty();
  IsUnzipping(false);
  isDone_ = true;
}

void ResumeFileDownloader::Fail(int32_t version, const std::string& error) {
  LUA_METHOD(Fail, version, error);
  hasError_ = true;
  isDone_ = true;
  Loom::QueueOnMainThread([url = urls_.at(version), error] {
    Logger::LogError("ResumeFileDownloader {0} {1}", {url, error});
  });
}

}  // namespace client::Vorn::Download
