#pragma once
#include "client/assets/patch/patch_cache.h"
#include "client/assets/patch/patch_manifest.h"
#include "client/assets/patch/tries.h"
#include "client/core/manager_base.h"
#include "client/core/res_define.h"
#include "engine/frame/operation.h"

namespace client::Vorn::Res::Patch {

// Keeps the books of downloads: which files of the local manifest are missing, which are there and
// verified, which resource version that makes, and where the network has them.
//
// On disk a version counts while its manifest is stored and all its files are there: those that the
// package lacks lie in the download folder, and the record names them. Otherwise the package counts.
class PatchManager : public ManagerBase<PatchManager> {
 public:
  using ElementList = std::vector<Ref<PatchElement>>;

  // What rules may send with their own question for the newest version.
  struct WebPost {
    std::string AppVersion;
    int32_t ServerID = 0, ChannelID = 0;
    std::string DeviceUID;
    int32_t TestFlag = 0;
    BOOST_DESCRIBE_CLASS(WebPost, (), (AppVersion, ServerID, ChannelID, DeviceUID, TestFlag), (),
                         ())
  };

  // Once the package's manifest is read. Decides which version counts; another one of the
  // application discards all downloads. Assets can be loaded when no files are changing places any
  // more.
  void Start();
  void Initialize();
  // Forgets and deletes all downloads; the record then tells the application's own version.
  void ClearCache();
  int LocalResourceVersion() const;  // -1 when there is no record

  // A downloaded version may crash or hang the client wherever it is first used, or its rules may
  // lead nowhere. So each part of a start is noted before it begins, and the note goes when it has
  // come to its end. What hasn't twice in a row gives way at the next start: the version to the
  // package, a list of files to the version that is there.
  void VersionBegins();  // its files are about to be opened
  void RulesReachCheck();
  void GameBegins();
  void GameGoesOn();                               // or the player has left it
  bool ListBegins(const std::string& resVersion);  // false when it isn't to be read
  void ListIsRead();
  // The player leaves while the client answers: what he leaves hasn't crashed or hung.
  void PlayerLeaves();
  // It was given up at this start, and isn't taken again before the next.
  bool IsGivenUp(const std::string& resVersion) const;
  bool UsesPackage() const;

  // What start-up has to fetch: neither downloaded yet nor in the package.
  ElementList GetAutoPatchDownloadList();
  ElementList GetPatchDownloadList();
  // What groups of downloadable content still need. A label is the path of the group's main file.
  ElementList GetDLCPatchDownloadList(const std::string& dlcLabel);
  ElementList GetDLCPatchDownLoadList(const std::vector<std::string>& DLCLabels);
  // Records files that are in the download folder already, and answers the others.
  ElementList CacheAndFilterDownloadList(const ElementList& downloadList);

  void CacheDownloadPatchFiles(const ElementList& downloadList);
  void CacheDownloadPatchFile(const Ref<PatchElement>& element);
  // Before these files are replaced.
  void ForgetDownloadPatchFiles(const ElementList& downloadList);
  // All files of the local manifest are there: it is stored, and counts from now on.
  void CacheLocalResourceVersion();
  // Whether a downloaded file may be read. False while there is no record.
  bool CacheContainFile(const std::string& addressPath, const std::string& md5);

  bool CheckContentIntegrity(const Ref<PatchElement>& element);
  bool CheckContentIntegrity(const std::string& fileName, const std::string& md5, int64_t size);
  bool CheckContentIntegrity(const ElementList& elements);

  // False when the server wants a new installation: another major or minor version.
  bool CheckForceInstall(const std::string& webGameVersion);
  bool CompareResVersion(const std::string& resVersion);
  // Plain manifest JSON becomes the local manifest. Until its files are there the one before stays
  // stored, so that a kill leaves the installed version as it was.
  void SaveRemotePatchManifest(const Bytes& content);
  void StorePatchManifest();
  // These files of the local manifest wait aside, all of them. The manifest is stored, then a worker
  // moves them to their places. After a kill the next start goes on.
  void InstallFiles(const ElementList& files, const std::function<void(bool well)>& finished);
  bool Installing() const;
  // Goes back to the version on disk, unless all files of the new one are there. True when that is
  // another than before the update. Waits for files that are changing places.
  bool LeaveUnfinishedUpdate();
  // Where the network has all versions of the content that this application can run.
  std::string GetApplicationURL() const;
  std::string GetWebDownloadURL(const std::string& cdnUrl, const std::string& resourceVersion,
                                const std::string& addressPath);

  ResDefine::ECheckLevel _checkLevel = ResDefine::CheckMD5;
  Ref<PatchCache> _cache;
  BOOST_DESCRIBE_CLASS(PatchManager, (ManagerBase<PatchManager>), (_checkLevel, _cache), (), ())

 private:
  // Makes the stored manifest whole from what is on disk, or turns to the package's.
  void Settle();
  void UsePackage();
  void GiveUpVersion();
  void MoveFiles(const ElementList& files, ResDefine::ECheckLevel level,
                 const std::function<void(bool well)>& finished);
  bool RecordMovedFiles(const ElementList& files);

  Ref<PatchManifest> stored_;  // what is on disk, or the package's
  Ref<engine::Operation<bool>> installing_;
  const Tries starts_{"DownloadedRulesTries"}, games_{"DownloadedGameTries"},
      lists_{"ListOfFilesTries"};
  std::string givenUp_;
};

}  // namespace client::Vorn::Res::Patch
