#pragma once
#include "client/assets/patch/patch_cache.h"
#include "client/assets/patch/patch_manifest.h"
#include "client/core/manager_base.h"
#include "client/core/res_define.h"
#include "engine/frame/operation.h"

namespace client::Vorn::Res::Patch {

// Keeps the books of downloads: which files of the local manifest are missing, which are there and
// verified, which resource version that makes, and where they can be downloaded.
//
// On disk a version counts while its manifest is stored and all its files are there: those that the
// package lacks lie in the download folder, and the record names them. Otherwise the package
// counts.
class PatchManager : public ManagerBase<PatchManager> {
 public:
  using ElementList = std::vector<Ref<PatchElement>>;

  // What rules may send when they ask a server for the newest version themselves.
  struct WebPost {
    std::string AppVersion;
    int32_t ServerID = 0, ChannelID = 0;
    std::string DeviceUID;
    int32_t TestFlag = 0;
    BOOST_DESCRIBE_CLASS(WebPost, (), (AppVersion, ServerID, ChannelID, DeviceUID, TestFlag), (),
                         ())
  };

  // Called once the manifests are read. Downloads of another version of the application are
  // discarded. Assets can be loaded once files have stopped changing places, which `Installing`
  // tells.
  void Start();
  void Initialize();
  // Forgets and deletes all downloads, and turns to the package's content.
  void ClearCache();
  // Version of the downloaded content; -1 when there is no record of it.
  int LocalResourceVersion() const;

  // A downloaded version that was begun twice in a row without leading to a running game gives way
  // to the package for one start, and so on at every second one. The package's rules look for
  // updates, too, so no version can keep a player from the next one. If the server still offers the
  // same version it is taken again, without a download.
  void VersionWorks();  // its game has run for a while, or the player has left it
  // Turns to the package until the next start, since the downloaded rules can't even be started.
  // The player must return to the login now.
  void LeaveOutVersion();
  void LeaveOut(const std::string& resVersion);  // doesn't fetch it until the next start
  bool IsLeftOut(const std::string& resVersion) const;
  // The server wants the running version. If that is the package's, a downloaded one that gave way
  // to it mustn't have its turn at the next start.
  void ForgetOtherVersion();
  bool UsesPackage() const;

  // The files that the start-up update has to download: neither there yet nor in the package.
  ElementList GetAutoPatchDownloadList();
  ElementList GetPatchDownloadList();
  // The files that groups of downloadable content still need. A label is the path of the group's
  // main file.
  ElementList GetDLCPatchDownloadList(const std::string& dlcLabel);
  ElementList GetDLCPatchDownLoadList(const std::vector<std::string>& DLCLabels);
  // Records those of the files that are in the download folder already, and answers the others.
  ElementList CacheAndFilterDownloadList(const ElementList& downloadList);

  void CacheDownloadPatchFiles(const ElementList& downloadList);
  void CacheDownloadPatchFile(const Ref<PatchElement>& element);
  // Takes files out of the record; called before they are replaced.
  void ForgetDownloadPatchFiles(const ElementList& downloadList);
  // Called when all files of the local manifest are there: stores the manifest, which counts from
  // now on.
  void CacheLocalResourceVersion();
  // Whether a downloaded file may be read: the record must name it with this MD5.
  bool CacheContainFile(const std::string& addressPath, const std::string& md5);

  bool CheckContentIntegrity(const Ref<PatchElement>& element);
  bool CheckContentIntegrity(const std::string& fileName, const std::string& md5, int64_t size);
  bool CheckContentIntegrity(const ElementList& elements);

  // False when the server's application has another major or minor version, so that the player must
  // install it.
  bool CheckForceInstall(const std::string& webGameVersion);
  bool CompareResVersion(const std::string& resVersion);
  // Makes plain manifest JSON the local manifest. Until its files are there the one before stays
  // stored, so that a kill leaves the installed version as it was.
  void SaveRemotePatchManifest(const Bytes& content);
  void StorePatchManifest();
  // Installs the downloaded files of the local manifest, which all wait in a folder aside: stores
  // the manifest, then moves them to their places on a worker thread. After a kill the next start
  // goes on.
  void InstallFiles(const ElementList& files, const std::function<void(bool well)>& finished);
  bool Installing() const;
  // Goes back to the version on disk, unless all files of the new one are there. True when another
  // version than before the update counts now. Waits for files that are changing places.
  bool LeaveUnfinishedUpdate();
  // The web address below which all versions of the content for this application lie.
  std::string GetApplicationURL() const;
  std::string GetWebDownloadURL(const std::string& cdnUrl, const std::string& resourceVersion,
                                const std::string& addressPath);

  ResDefine::ECheckLevel _checkLevel = ResDefine::CheckMD5;
  Ref<PatchCache> _cache;
  BOOST_DESCRIBE_CLASS(PatchManager, (ManagerBase<PatchManager>), (_checkLevel, _cache), (), ())

 private:
  // Completes the stored version with the files that are on disk, or turns to the package's.
  void Settle();
  void UsePackage();
  void MoveFiles(const ElementList& files, ResDefine::ECheckLevel level,
                 const std::function<void(bool well)>& finished);
  bool RecordMovedFiles(const ElementList& files);

  Ref<PatchManifest> stored_;  // the manifest on disk, or the package's
  Ref<engine::Operation<bool>> installing_;
  std::string leftOut_;
};

}  // namespace client::Vorn::Res::Patch
