/*
 * Defines the steps and messages of a content update and the class that posts them. The messages
 * are plain data derived from IMessage, with defaults for numbers, flags and enums. Their fields
 * are also named in Boost.Describe lists, so a new field has to be added there to be visible to
 * reflection. PatchEventDispatcher offers methods for the progress and failure of an update, whose
 * arguments follow the downloader's reports.
 */
#pragma once
#include <string>

#include "client/core/event_manager.h"

namespace client::Vorn::Res::Patch {

// Where an update of the content stands, and what its screen may ask for.
BOOST_DEFINE_ENUM_CLASS(EPatchStates, GetWebPatchManifest, GetDonwloadList, DownloadWebFiles,
                        DownloadOver)
BOOST_DEFINE_ENUM_CLASS(EPatchOperation, BeginingDownloadWebFiles, TryRequestGameVersion,
                        TryDownloadWebPatchManifest, TryDownloadWebFiles)

// The messages that the event bus carries during an update of the content.
class PatchEventMessageDefine {
 public:
  // Has no method in PatchEventDispatcher, so whoever sends it builds and posts it directly.
  class OperationEvent : public IMessage {
   public:
    EPatchOperation operation = EPatchOperation::BeginingDownloadWebFiles;
    BOOST_DESCRIBE_CLASS(OperationEvent, (IMessage), (operation), (), ())
  };
  class PatchStatesChange : public IMessage {
   public:
    // The default is the first step, so a message whose state was never set reads as that step.
    EPatchStates CurrentStates = EPatchStates::GetWebPatchManifest;
    BOOST_DESCRIBE_CLASS(PatchStatesChange, (IMessage), (CurrentStates), (), ())
  };
  class FoundForceInstallAPP : public IMessage {
   public:
    std::string NewVersion, InstallURL;
    BOOST_DESCRIBE_CLASS(FoundForceInstallAPP, (IMessage), (NewVersion, InstallURL), (), ())
  };
  class FoundUpdateFiles : public IMessage {
   public:
    int32_t TotalCount = 0;
    // Needs 64 bits: 3 GiB are 3221225472 bytes, above the 2147483647 that int32_t can hold.
    int64_t TotalSizeBytes = 0;
    BOOST_DESCRIBE_CLASS(FoundUpdateFiles, (IMessage), (TotalCount, TotalSizeBytes), (), ())
  };
  class DownloadFilesProgress : public IMessage {
   public:
    float CurProgress = 0;  // progress from 0 to 1
    int64_t TotalDownloadedSize = 0, TotalSize = 0;
    // From PatchDownloader, true means that CurProgress is the share unpacked, while the sizes
    // still count downloaded bytes.
    bool IsUnzipping = false;
    // For downloadable content these count files rather than packs.
    int32_t CurPkgNum = 0, TotalPkgNum = 0;
    BOOST_DESCRIBE_CLASS(DownloadFilesProgress, (IMessage),
                         (CurProgress, TotalDownloadedSize, TotalSize, IsUnzipping, CurPkgNum,
                          TotalPkgNum),
                         (), ())
  };
  class WebFileDownloadFailed : public IMessage {
   public:
    std::string Name, Reason;
    BOOST_DESCRIBE_CLASS(WebFileDownloadFailed, (IMessage), (Name, Reason), (), ())
  };
  class WebFileCheckFailed : public IMessage {
   public:
    std::string Name;
    BOOST_DESCRIBE_CLASS(WebFileCheckFailed, (IMessage), (Name), (), ())
  };
};

// Posts the messages of a content update. The last two methods fit the callbacks of the patch
// downloader.
class PatchEventDispatcher {
 public:
  static void SendPatchStepsChangeMsg(EPatchStates currentStates);
  static void SendFoundUpdateFilesMsg(int totalCount, int64_t totalSizeBytes);
  static void SendWebFileDownloadFailedMsg(const std::string& name, const std::string& reason);
  static void SendWebFileCheckFailedMsg(const std::string& name);
  // Takes its arguments in the order of OnPatchFileDownloadSucceed. Neighbours of the same type,
  // such as the two sizes, could be swapped without a compile error.
  static void SendDownloadFilesProgressMsg(float curProgress, int64_t totalDownloadedSize,
                                           int64_t totalSize, bool isUnzipping, int curPkgNum,
                                           int totalPkgNum);
  BOOST_DESCRIBE_CLASS(PatchEventDispatcher, (), (), (), ())
};

}  // namespace client::Vorn::Res::Patch
