#pragma once
#include "client/assets/download/pack_transfer.h"
#include "engine/web/resumed_download.h"

namespace client::Vorn::Download {

// Fetches packs, each going on where its file on disk ends. One worker does it all.
class ResumeFileDownloader : public PackTransfer {
 public:
  ResumeFileDownloader(const std::string& url, const std::string& savePath);

  void DownLoad() override;
  // Both end the worker at its next piece and don't wait. What is on disk stays.
  void Stop();
  void Dispose() override;

  int64_t CurDownloadedBytes() const;  // of the present pack, what is on disk
  int64_t TotalByte() const;           // its full size
  BOOST_DESCRIBE_CLASS(ResumeFileDownloader, (PackTransfer), (), (), ())

 private:
  // The file of a version's pack. While ".tmp" stands beside it, it isn't whole.
  std::string PackFile(int32_t version) const override;
  bool IsOver() const override;
  void AsyncDownLoad();
  bool DownLoadPacks();             // false when it failed or was stopped
  bool FetchPack(int32_t version);  // false when it was stopped
  void Fail(int32_t version, const std::string& error);

  std::atomic<bool> stop_ = false, dispose_ = false;
  engine::ResumedDownload download_;     // of the present pack
  std::map<int32_t, std::string> urls_;  // of the packs
};

}  // namespace client::Vorn::Download
