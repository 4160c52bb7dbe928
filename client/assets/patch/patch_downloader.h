#pragma once
#include "client/assets/download/pack_transfer.h"
#include "client/assets/patch/patch_manager.h"

namespace client::Vorn::Res::Patch {

BOOST_DEFINE_ENUM_CLASS(EDownloaderStates, None, Loading, Failed, Succeed, Forbid)

// Downloads and verifies one list of files: those of the start-up update as one pack for each
// resource version, downloadable content file by file. Its owner calls Update every frame until it
// is done. Verified files are recorded even if others fail.
class PatchDownloader : public Object {
 public:
  using ElementsByVersion = Download::ElementsByVersion;
  using OnPatchFileDownloadSucceed =
      Delegate<void(float curProgress, int64_t totalDownloadedSize, int64_t totalSize,
                    bool isUnzipping, int curPkgNum, int totalPkgNum)>;
  // Hears of a failed download; `fileName` is a resource version here.
  using OnPatchFileDownloadFailed = Delegate<void(std::string fileName)>;
  using OnPatchFileCheckFailed = OnPatchFileDownloadFailed;

  PatchDownloader();
  PatchDownloader(const std::string& cdnUrl, const PatchManager::ElementList& downloadList,
                  bool bDlc);

  // Starts or resumes the download. One that has failed reports its failure again.
  void BeginDownload();
  void Update();
  bool IsDone();
  // Stops the running request, since the application went to the background. `BeginDownload`
  // resumes it.
  void Pause();
  void Dispose();
  std::string Failure() const;  // why the latest file or pack didn't come; empty if it has

  Ref<Download::WebRequestBase> CreateDownloader(int pkgIndex, const Ref<PatchElement>& element);
  Ref<Download::WebRequestBase> CreateResumeDownloader(const ElementsByVersion& elements);
  // Downloads packs through the platform's background transfers, for rules that replace
  // `CreateResumeDownloader` with it.
  Ref<Download::WebRequestBase> CreateBgDownloader(const ElementsByVersion& elements);

  EDownloaderStates DownloadStates = EDownloaderStates::None;
  int32_t TotalDownloadCount = 0;  // number of files, or of packs
  int64_t TotalDownloadBytes = 0;
  int64_t TotalDownloadedSizeBytes = 0;
  OnPatchFileDownloadSucceed OnPatchFileDownloadSucceedCallback;
  OnPatchFileDownloadFailed OnPatchFileDownloadFailedCallback;
  OnPatchFileCheckFailed OnPatchFileCheckFailedCallback;
  BOOST_DESCRIBE_CLASS(PatchDownloader, (Object),
                       (DownloadStates, TotalDownloadCount, TotalDownloadBytes,
                        TotalDownloadedSizeBytes, OnPatchFileDownloadSucceedCallback,
                        OnPatchFileDownloadFailedCallback, OnPatchFileCheckFailedCallback),
                       (), ())

 private:
  // How far the running request is: share from 0 to 1, bytes, number of packs.
  struct Progress {
    float share = 0;
    int64_t done = 0;
    int32_t packs = 0;
  };

  Progress Poll();
  void PollFile(const Ref<Download::WebFileRequest>& request, Progress& progress);
  void PollPacks(const Ref<Download::PackTransfer>& request, int64_t done, int64_t total,
                 Progress& progress);
  void FinishPacks(const ElementsByVersion& packs, bool error, bool unpacked);
  bool StartNext();
  ElementsByVersion TakeFile();
  void Finish();
  void ReportFailure();

  const std::string cdnUrl_;
  const bool dlc_;
  ElementsByVersion downloadList_, succeedList_, loadFailedList_, checkFailedList_;
  Ref<Download::WebRequestBase> loader_;
  std::string failure_;
  double tickTime_ = 0;
  double tickStep_ = 0;  // seconds of real time between two looks at the running request
};

}  // namespace client::Vorn::Res::Patch
