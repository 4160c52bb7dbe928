/*
 * Ties a group's label and download address to the `PatchDownloader` that fetches its files. The
 * owner calls `CreateDownloadDLCLoader` and, if it answers true, `Tick` again and again until a
 * failure or the finish is reported.
 */
#pragma once
#include "client/assets/patch/patch_downloader.h"
#include "engine/frame/routine.h"

namespace client::Vorn::Res::Patch {

// Downloads one group of downloadable content.
class DLCPatchDownloader : public Object {
 public:
  using Report = Delegate<void(std::string label)>;
  using Process = Delegate<void(std::string label, float progress, bool isUnzipping)>;

  DLCPatchDownloader(const std::string& url, const std::string& label);

  // False when there is nothing to download.
  bool CreateDownloadDLCLoader(const Report& failAction, const Report& finidhAction,
                               const Process& processAction);
  void Tick();

  void CheckDLCFailed(const std::string& name);
  void DownloadDLCFailed(const std::string& name);
  void OnPatchFileDownloadProgress(float curProgress, int64_t downloadedBytes, int64_t totalBytes,
                                   bool isUnzipping, int curPkgNum, int totalPkgNum);
  // Started as a task by `CreateDownloadDLCLoader`; it needs the reports to be set already.
  engine::Routine DownloadFile(Ref<PatchDownloader> InternalDownloader);

  // Handed back unchanged in each report, so that the owner can find this loader by it.
  std::string dlcLabel;
  std::string remoteCdnUrl;
  Report downloadFail, downloadFinish;
  Process downloadProcess;
  // None until files to download have been found; `Tick` does nothing before that.
  Ref<PatchDownloader> dlcDownloader;
  BOOST_DESCRIBE_CLASS(DLCPatchDownloader, (Object),
                       (dlcLabel, remoteCdnUrl, downloadFail, downloadFinish, downloadProcess,
                        dlcDownloader),
                       (), ())
};

}  // namespace client::Vorn::Res::Patch
