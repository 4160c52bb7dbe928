#pragma once
#include "client/assets/patch/dlc_patch_downloader.h"
#include "client/core/module_manager.h"

namespace client::Vorn::Res::Patch {

// Downloadable content for the rules: the size of its groups, and their downloads, which report to
// the rules by events. A group's label is the path of its main file.
class DLCDownloaderManager : public ModuleManager<DLCDownloaderManager> {
 public:
  void SetCdnInfo(const std::string& url);
  // How much of a group's content is still to be downloaded, in MiB.
  float GetDLCSize(const std::string& dlcLabel);
  float GetDLCesSize(const std::vector<std::string>& dlcLabel);

  // Starts to download a group. False when it is on its way already, complete or unknown.
  bool DownloadDLC(const std::string& dlcLabel);
  bool DownLoadDLCS(const std::vector<std::string>& dlcLabels);
  bool ContainsLoader(const std::string& label);
  void RemoveDlcLoader(const std::string& label);
  void Tick(float deltaTime) override;
  void Destroy() override;

  void DownLoadDLCFail(const std::string& dlcLabel);
  void DownloadSuccess(const std::string& dlcLabel);
  void DownloadDLCProcess(const std::string& dlcLabel, float value, bool isUnzipping);

  std::string remoteCDNURL;
  std::vector<Ref<DLCPatchDownloader>> dlcLoaderLists;
  BOOST_DESCRIBE_CLASS(DLCDownloaderManager, (ModuleManager<DLCDownloaderManager>),
                       (remoteCDNURL, dlcLoaderLists), (), ())
};

}  // namespace client::Vorn::Res::Patch
