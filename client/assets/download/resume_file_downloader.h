#pragma once
#include <mutex>

#include "client/assets/download/web_request_base.h"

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

  float UnzipProgress() const;       // of the present pack
  int64_t CurDownloadedBytes() const;  // of the present pack, what is on disk
  int64_t TotalByte() const;           // its full size
  // The file of a version's pack. While ".tmp" stands beside it, it isn't whole.
  std::string PackFile(int32_t version) const;

  const std::string SavePath;
  BOOST_DESCRIBE_CLASS(ResumeFileDownloader, (WebRequestBase), (SavePath), (), ())

 private:
  enum class Result { Done, Again, Ended };

  void AsyncDownLoad();
  bool DownLoadPacks();  // false when it failed or was stopped
  Result FetchPack(int32_t version);
  void UnpackAll();
  void Fail(int32_t version, const std::string& error);

  std::atomic<bool> _isDone = false, _stop = false, _dispose = false, _hasError = false;
  std::atomic<int64_t> _downloadedBytes = 0, _totalByte = 0;
  std::atomic<float> _unzipProgress = 0;

  std::map<int32_t, std::string> urls_;  // of the packs
  std::mutex lock_;                      // guards these
  ElementsByVersion _succeedElements, _failedElements, _downloadingElements;
};

}  // namespace client::Vorn::Download
