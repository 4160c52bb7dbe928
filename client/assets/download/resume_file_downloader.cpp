#include "client/assets/download/resume_file_downloader.h"

#include <filesystem>
#include <fstream>

#include "client/assets/asset_system.h"
#include "client/assets/file_packer.h"
#include "client/assets/patch_manager.h"
#include "client/core/logger.h"
#include "client/core/loom.h"
#include "engine/pool.h"

namespace client::Vorn::Download {

namespace fs = std::filesystem;
using Res::Patch::PatchManager;

ResumeFileDownloader::ResumeFileDownloader(const std::string& url, const std::string& savePath)
    : WebRequestBase(url), SavePath(savePath) {
  LUA_CONSTRUCTOR(ResumeFileDownloader, url, savePath);
}

void ResumeFileDownloader::DownLoad() {
  LUA_METHOD(DownLoad);
  {
    std::lock_guard held(lock_);
    _downloadingElements = Elements;
  }
  for (const auto& [version, elements] : Elements) {
    urls_[version] = PatchManager::Instance()->GetWebDownloadURL(
        URL, std::to_string(version), engine::enumName(Res::AssetSystem::ResQuality) + ".zip");
  }
  _stop = _dispose = false;
  engine::runOnPool([self = Ref<ResumeFileDownloader>(this)] { self->AsyncDownLoad(); });
}

void ResumeFileDownloader::Stop() {
  LUA_METHOD(Stop);
  _stop = true;
}

void ResumeFileDownloader::Dispose() {
  LUA_METHOD(Dispose);
  _dispose = true;
}

bool ResumeFileDownloader::IsDone() {
  LUA_METHOD(IsDone);
  return _isDone;
}

bool ResumeFileDownloader::HasError() {
  LUA_METHOD(HasError);
  return _hasError;
}

void ResumeFileDownloader::ReportError() { LUA_METHOD(ReportError); }

ElementsByVersion ResumeFileDownloader::GetSucceedElements() {
  LUA_METHOD(GetSucceedElements);
  std::lock_guard held(lock_);
  return _succeedElements;
}

ElementsByVersion ResumeFileDownloader::GetFailedElements() {
  LUA_METHOD(GetFailedElements);
  std::lock_guard held(lock_);
  return _failedElements;
}

ElementsByVersion ResumeFileDownloader::GetAllElements() {
  LUA_METHOD(GetAllElements);
  std::lock_guard held(lock_);
  return _downloadingElements;
}

float ResumeFileDownloader::UnzipProgress() const {
  LUA_GET(UnzipProgress);
  return _unzipProgress;
}

int64_t ResumeFileDownloader::CurDownloadedBytes() const {
  LUA_GET(CurDownloadedBytes);
  return _downloadedBytes;
}

int64_t ResumeFileDownloader::TotalByte() const {
  LUA_GET(TotalByte);
  return _totalByte;
}

std::string ResumeFileDownloader::PackFile(int32_t version) const {
  LUA_METHOD(PackFile, version);
  return SavePath + "/" + std::to_string(version);
}

void ResumeFileDownloader::AsyncDownLoad() {
  LUA_METHOD(AsyncDownLoad);
  IsUnzipping(false);
  if (!DownLoadPacks()) return;
  if (NeedUnzip && !_stop && !_dispose) UnpackAll();
  _isDone = true;
}

bool ResumeFileDownloader::DownLoadPacks() {
  LUA_METHOD(DownLoadPacks);
  while (true) {
    int32_t version;
    std::vector<Ref<Res::Patch::PatchElement>> elements;
    {
      std::lock_guard held(lock_);
      if (_downloadingElements.empty()) return true;
      auto first = _downloadingElements.begin();
      version = first->first;
      elements = first->second;
      _downloadingElements.erase(first);
    }
    Result result;
    try {
      result = FetchPack(version);
    } catch (const std::exception& failure) {
      std::lock_guard held(lock_);
      _failedElements[version] = elements;
      Fail(version, failure.what());
      return false;
    }
    std::lock_guard held(lock_);
    if (result == Result::Ended) return false;
    if (result == Result::Again) {
      _downloadingElements[version] = elements;
    } else {
      _succeedElements[version] = elements;
      CurDownloadedNum = static_cast<int32_t>(_succeedElements.size());
    }
  }
}

// A pack's file is written in place. Its marker stands from the first byte until it is whole.
ResumeFileDownloader::Result ResumeFileDownloader::FetchPack(int32_t version) {
  LUA_METHOD(FetchPack, version);
  const std::string file = PackFile(version), marker = file + ".tmp";
  fs::create_directories(SavePath);
  if (fs::exists(file) && !fs::exists(marker)) {
    _downloadedBytes = _totalByte = static_cast<int64_t>(fs::file_size(file));
    return Result::Done;
  }
  std::ofstream(marker).flush();
  std::ofstream out(file, std::ios::binary | std::ios::app);
  const int64_t before = static_cast<int64_t>(fs::file_size(file));
  _downloadedBytes = before;

  bool refusedRange = false, complete = false;
  std::string problem;
  engine::HttpTransfer transfer;
  transfer.url = urls_.at(version);
  transfer.from = before;
  transfer.stallSeconds = 10;
  transfer.cancelled = [this] { return _stop || _dispose; };
  transfer.began = [&](const engine::HttpAnswer& answer) {
    if (answer.status == 416) {
      refusedRange = true;
      complete = answer.total == before;
      return false;
    }
    if (answer.status >= 400) {
      problem = "HTTP status " + std::to_string(answer.status);
      return false;
    }
    if (answer.status != 206 || answer.from != before) {  // the whole file comes, not its rest
      out.close();
      out.open(file, std::ios::binary | std::ios::trunc);
      _downloadedBytes = 0;
    }
    _totalByte = answer.length < 0 ? 0 : answer.length + _downloadedBytes;
    return true;
  };
  transfer.receive = [&](std::string_view piece) {
    if (_stop || _dispose) return false;
    if (!out.write(piece.data(), static_cast<std::streamsize>(piece.size()))) {
      problem = "Can't write " + file;
      return false;
    }
    _downloadedBytes += static_cast<int64_t>(piece.size());
    return true;
  };
  std::optional<std::string> failure = transfer.run();
  out.close();
  if (_stop || _dispose) return Result::Ended;
  if (refusedRange && !complete) {
    fs::remove(file);  // longer than the server's: begin again
    return Result::Again;
  }
  if (!complete) {
    if (!problem.empty()) throw std::runtime_error(problem);
    if (!out) throw std::runtime_error("Can't write " + file);
    // The body ended early: the rest follows, as long as something arrives.
    bool early = _downloadedBytes < _totalByte && _downloadedBytes > before;
    if (early) return Result::Again;
    if (failure) throw std::runtime_error(*failure);
  }
  fs::remove(marker);
  return Result::Done;
}

void ResumeFileDownloader::UnpackAll() {
  LUA_METHOD(UnpackAll);
  IsUnzipping(true);
  const std::string target = fs::path(SavePath).parent_path();
  for (const auto& [version, elements] : GetSucceedElements()) {
    if (_dispose) break;
    auto progress = [this](float share) { _unzipProgress = share; };
    if (FilePacker::UnPackFiles(PackFile(version), target, progress, true, false)) continue;
    _hasError = true;
    if (!_dispose) {
      std::lock_guard held(lock_);
      _failedElements[version] = elements;
    }
    std::error_code ignored;
    fs::remove(PackFile(version), ignored);  // to be fetched afresh
    break;
  }
  IsUnzipping(false);
}

void ResumeFileDownloader::Fail(int32_t version, const std::string& error) {
  LUA_METHOD(Fail, version, error);
  _hasError = true;
  _isDone = true;
  Loom::QueueOnMainThread([url = urls_.at(version), error] {
    Logger::LogError("ResumeFileDownloader {0} {1}", {url, error});
  });
}

}  // namespace client::Vorn::Download
