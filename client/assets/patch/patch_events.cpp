/*
 * Turns the plain arguments of a content update's steps into message objects and posts them on the
 * event bus. The methods are static and keep no state, so the order of calls is up to the callers.
 * The message classes themselves are listed for Lua at the end.
 */
#include "client/assets/patch/patch_events.h"

namespace client::Vorn::Res::Patch {

void PatchEventDispatcher::SendPatchStepsChangeMsg(EPatchStates currentStates) {
  LUA_STATIC(PatchEventDispatcher, SendPatchStepsChangeMsg, currentStates);
  auto message = New<PatchEventMessageDefine::PatchStatesChange>();
  message->CurrentStates = currentStates;
  // The event type and the message class are a pair of the same name; keep them matched when
  // adding a message, as nothing here checks it.
  EventManager::Instance()->PostMessage(EEventType::PatchStatesChange, message);
}

void PatchEventDispatcher::SendFoundUpdateFilesMsg(int totalCount, int64_t totalSizeBytes) {
  LUA_STATIC(PatchEventDispatcher, SendFoundUpdateFilesMsg, totalCount, totalSizeBytes);
  auto message = New<PatchEventMessageDefine::FoundUpdateFiles>();
  message->TotalCount = totalCount;
  // Stays 64 bits wide all the way from the argument to the field, so totals beyond 2 GB survive.
  message->TotalSizeBytes = totalSizeBytes;
  EventManager::Instance()->PostMessage(EEventType::FoundUpdateFiles, message);
}

void PatchEventDispatcher::SendWebFileDownloadFailedMsg(const std::string& name,
                                                        const std::string& reason) {
  LUA_STATIC(PatchEventDispatcher, SendWebFileDownloadFailedMsg, name, reason);
  auto message = New<PatchEventMessageDefine::WebFileDownloadFailed>();
  message->Name = name;
  // The reason travels beside the name, since PatchDownloader's failure callback passes only a
  // version.
  message->Reason = reason;
  EventManager::Instance()->PostMessage(EEventType::WebFileDownloadFailed, message);
}

void PatchEventDispatcher::SendWebFileCheckFailedMsg(const std::string& name) {
  LUA_STATIC(PatchEventDispatcher, SendWebFileCheckFailedMsg, name);
  EventManager::Instance()->PostMessage(EEventType::WebFileCheckFailed);
}

void PatchEventDispatcher::SendDownloadFilesProgressMsg(float curProgress,
                                                        int64_t totalDownloadedSize,
                                                        int64_t totalSize, bool isUnzipping,
                                                        int curPkgNum, int totalPkgNum) {
  LUA_STATIC(PatchEventDispatcher, SendDownloadFilesProgressMsg, curProgress, totalDownloadedSize,
             totalSize, isUnzipping, curPkgNum, totalPkgNum);
  // Copies the values unchanged: the share isn't recalculated from the two sizes, as it may tell
  // of unpacking instead.
  auto message = New<PatchEventMessageDefine::DownloadFilesProgress>();
  message->CurProgress = curProgress;
  message->TotalDownloadedSize = totalDownloadedSize;
  message->TotalSize = totalSize;
  message->IsUnzipping = isUnzipping;
  message->CurPkgNum = curPkgNum;
  message->TotalPkgNum = totalPkgNum;
  EventManager::Instance()->PostMessage(EEventType::DownloadFilesProgress, message);
}

// The seven nested classes are named one by one, so a new message class isn't included until it
// gets its own line.
LUA_EXPOSE(PatchEventMessageDefine::OperationEvent);
LUA_EXPOSE(PatchEventMessageDefine::PatchStatesChange);
LUA_EXPOSE(PatchEventMessageDefine::FoundForceInstallAPP);
LUA_EXPOSE(PatchEventMessageDefine::FoundUpdateFiles);
LUA_EXPOSE(PatchEventMessageDefine::DownloadFilesProgress);
LUA_EXPOSE(PatchEventMessageDefine::WebFileDownloadFailed);
LUA_EXPOSE(PatchEventMessageDefine::WebFileCheckFailed);

}  // namespace client::Vorn::Res::Patch
