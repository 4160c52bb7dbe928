#pragma once
#include "client/assets/download/pack_transfer.h"
#include "engine/frame/routine.h"
#include "engine/web/background_transfer.h"

namespace client::Vorn::Download {

// Downloads packs through the platform's background transfers, which go on while the application
// sleeps.
class BackgroundDownloader : public PackTransfer {
 public:
  BackgroundDownloader(const std::string& url, const std::string& savePath);

  void DownLoad() override;
  // Called when the application sleeps: transfers go on, but no pack is unpacked any more.
  void OnAppPause();
  void Dispose() override;

  int64_t CurDownloadedBytes() const;
  int64_t TotalBytes() const;

  engine::Routine DownloadCheck();

  BOOST_DESCRIBE_CLASS(BackgroundDownloader, (PackTransfer), (), (), ())

 private:
  std::string Destination(int32_t version) const;  // a pack's path below the persistent folder
  std::string PackFile(int32_t version) const override;
  bool IsOver() const override;
  // Looks at all transfers and counts what has come; false while one is under way.
  bool CheckTransfers();
  void FinishTransfers();
  void UnzipFiles();
  void FinishUnpacking(const ElementsByVersion& failed) override;

  const std::string persistentDataPath_;
  std::string downloadPath_;
  std::map<int32_t, Ref<engine::BackgroundTransfer>> backgroundDownloads_;
  int64_t downloadedBytes_ = 0, downloadingBytes_ = 0, totalBytes_ = 0;
  std::atomic<bool> disposed_ = false, paused_ = false;
};

}  // namespace client::Vorn::Download
