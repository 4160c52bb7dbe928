#pragma once
#include "client/assets/download/pack_transfer.h"
#include "engine/web/resumed_download.h"

namespace client::Vorn::Download {

// Fetches packs on one worker thread. A download that was interrupted goes on where its file on
// disk ends.
class ResumeFileDownloader : public PackTransfer {
 public:
  ResumeFileDownloader(const std::string& url, const std::string& savePath);

  void DownLoad() override;
  // `Stop` and `Dispose` end the worker at its next piece, without waiting for it. Whatever is on
  // disk stays.
  void Stop();
  void Dispose() override;

  int64_t CurDownloadedBytes() const;  // how much of the present pack is on disk
  int64_t TotalByte() const;           // size of the present pack
  BOOST_DESCRIBE_CLASS(ResumeFileDownloader, (PackTransfer), (), (), ())

 private:
  // The file of a version's pack. While a file of the same name with ".tmp" stands beside it, the
  // pack isn't whole.
  std::string PackFile(int32_t version) const override;
  bool IsOver() const override;
  void AsyncDownLoad();
  bool DownLoadPacks();             // downloads all packs; false when one failed or was stopped
  bool FetchPack(int32_t version);  // downloads one pack; false when that was stopped
  void Fail(int32_t version, const std::string& error);

  std::atomic<bool> stop_ = false, dispose_ = false;
  engine::ResumedDownload download_;     // download of the present pack
  std::map<int32_t, std::string> urls_;  // addresses of the packs
};

}  // namespace client::Vorn::Download
