#pragma once
#include <mutex>

#include "client/assets/download/web_request_base.h"
#include "engine/web/resumed_download.h"

namespace client::Vorn::Download {

// Fetches the packs of several resource versions, each going on where its file on disk ends, then
// unpacks them, the oldest first. One worker does it all; the main thread looks at the counters, and at
// the results once it is done.
class ResumeFileDownloader : public WebRequestBase {
 public:
  ResumeFileDownloader(const std::string& url, const std::string& savePath);

  void DownLoad() override;
  // Both end the worker at its next piece and don't wait. What is on disk stays.
  void Stop();
  void Dispose() override;

  bool IsDone() override;
  bool HasError() override;
  void ReportError() override;
  ElementsByVersion GetSucceedElements();
  ElementsByVersion GetFailedElements();
  ElementsByVersion GetAllElements();  // not started yet

  int64_t CurDownloadedBytes() const;  // of the present pack, what is on disk
  int64_t TotalByte() const;           // its full size
  // The file of a version's pack. While ".tmp" stands beside it, it isn't whole.
  std::string PackFile(int32_t version) const;

  const std::string SavePath;
  BOOST_DESCRIBE_CLASS(ResumeFileDownloader, (WebRequestBase), (SavePath), (), ())

 private:
  void AsyncDownLoad();
  bool DownLoadPacks();             // false when it failed or was stopped
  bool FetchPack(int32_t version);  // false when it was stopped
  void UnpackAll();
  void FinishUnpacking(const ElementsByVersion& failed);
  void Fail(int32_t version, const std::string& error);

  std::atomic<bool> isDone_ = false, stop_ = false, dispose_ = false, hasError_ = false;
  engine::ResumedDownload download_;  // of the present pack

  std::map<int32_t, std::string> urls_;  // of the packs
  std::mutex lock_;                      // guards these
  ElementsByVersion succeedElements_, failedElements_, downloadingElements_;
};

}  // namespace client::Vorn::Download
