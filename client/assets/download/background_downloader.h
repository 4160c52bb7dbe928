#pragma once
#include <mutex>

#include "client/assets/download/web_request_base.h"
#include "engine/frame/routine.h"
#include "engine/web/background_transfer.h"

namespace client::Vorn::Download {

// The packs of several resource versions through the platform's background downloads, which go on while
// the application sleeps. Finished ones are unpacked on a worker, the oldest first.
class BackgroundDownloader : public WebRequestBase {
 public:
  BackgroundDownloader(const std::string& url, const std::string& savePath);

  void DownLoad() override;
  // Nothing is unpacked any more; the transfers go on.
  void OnAppPause();
  void Dispose() override;

  bool IsDone() override;
  bool HasError() override;
  void ReportError() override;
  ElementsByVersion GetSucceedElements();
  ElementsByVersion GetFailedElements();
  ElementsByVersion GetAllElements();

  int64_t CurDownloadedBytes() const;
  int64_t TotalBytes() const;

  engine::Routine DownloadCheck();

  const std::string SavePath;
  BOOST_DESCRIBE_CLASS(BackgroundDownloader, (WebRequestBase), (SavePath), (), ())

 private:
  std::string Destination(int32_t version) const;  // below the persistent folder
  std::string PackFile(int32_t version) const;
  // One look at all transfers; false while one is under way.
  bool CheckTransfers();
  void FinishTransfers();
  void UnzipFiles(const std::vector<int32_t>& versions);
  void FinishUnzipping(const ElementsByVersion& failed);

  const std::string persistentDataPath_;
  std::string downloadPath_;
  std::map<int32_t, Ref<engine::BackgroundTransfer>> backgroundDownloads_;
  ElementsByVersion downloadingElements_, succeedElements_;
  int64_t downloadedBytes_ = 0, downloadingBytes_ = 0, totalBytes_ = 0;
  std::mutex lock_;  // guards this one
  ElementsByVersion failedElements_;
  std::atomic<bool> isDone_ = false, hasError_ = false, disposed_ = false, paused_ = false;
};

}  // namespace client::Vorn::Download
