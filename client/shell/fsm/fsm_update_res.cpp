/*
 * Carries out an update in steps that Execute starts from three flags: fetch the manifest, work
 * out the list of files, download them. Events and finished steps set the flags, so the work
 * itself begins in the next Execute. ReceiveMsg has to bring the address and version before the
 * manifest is requested. A recorded update leads back to the login, and Exit then reloads the
 * content if updateRes_ is set. A failed step stays in this state and waits for an event that sets
 * its flag again.
 */
#include "client/shell/fsm/fsm_update_res.h"

#include "client/assets/asset_bundle_manager.h"
#include "client/assets/asset_system.h"
#include "client/assets/compression.h"
#include "client/assets/game_scene_manager.h"
#include "client/assets/patch/patch_events.h"
#include "client/assets/res_manager.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/threads/task_manager.h"
#include "client/scene/camera_manager.h"
#include "client/shell/fsm/fsm_manager.h"
#include "client/shell/sdk/bvsdk_api.h"
#include "client/shell/sdk/sdk_manager.h"
#include "client/shell/sdk/tap_sdk_manager.h"
#include "client/ui/widgets/atlas/dynamic_atlas_mgr.h"
#include "client/ui/widgets/text_setting_loader.h"
#include "client/ui/widgets/ubuiltin_material.h"

namespace client::Vorn::Fsm {

using Res::AssetBundleManager;
using Res::AssetSystem;
using Res::Patch::EDownloaderStates;
using Res::Patch::EPatchOperation;
using Res::Patch::EPatchStates;
using Res::Patch::PatchDownloader;
using Res::Patch::PatchEventDispatcher;
using Res::Patch::PatchEventMessageDefine;
using Res::Patch::PatchManager;

namespace {

// Tells the publisher's statistics how far an update is. No update stops because they fail.
void Mark(void (Bvsdk::BvsdkAPI::*mark)()) {
  // The marks go to BvsdkAPI alone, so with another SDK this does nothing.
  if (SDKManager::Instance()->sdkType != ESDKType::BVSDK) return;
  engine::guarded("Publisher's statistics", [mark] { ((*Bvsdk::BvsdkAPI::Instance()).*mark)(); });
}

}  // namespace

FsmUpdateRes::FsmUpdateRes() : FsmState(EFsmStateType::UpdateRes) { LUA_CONSTRUCTOR(FsmUpdateRes); }

void FsmUpdateRes::Enter() {
  LUA_METHOD(Enter);
  Listen(true);
  nextToDownloadPatchManifest_ = true;
  // Drops what an earlier visit may have left undone, since its list and downloader are gone.
  nextGetDownloadFile_ = nextToDownloadFile_ = false;
}

void FsmUpdateRes::Execute() {
  LUA_METHOD(Execute);
  // Each flag is cleared before its step runs, so a request that arrives during the step is kept
  // for the next Execute.
  if (std::exchange(nextToDownloadPatchManifest_, false)) {
    // The task is kept so that Exit can stop it while it still waits for the server.
    manifestTask_ = TaskManager::CreateTask(DownloadPatchManifest(), none);
  }
  if (std::exchange(nextGetDownloadFile_, false)) {
    TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_DOWNLOAD_FILEPATCH_SUCESS);
    GetDownloadFileList();
  }
  if (std::exchange(nextToDownloadFile_, false)) TaskManager::CreateTask(DownloadFiles(), none);
  // The local reference keeps the downloader alive through Update, even if something in there
  // leads to Exit, which empties the member.
  if (Ref<PatchDownloader> downloader = InternalDownloader) downloader->Update();
}

void FsmUpdateRes::Exit() {
  LUA_METHOD(Exit);
  Listen(false);
  if (auto task = std::exchange(manifestTask_, none)) task->Stop();
  if (auto downloader = std::exchange(InternalDownloader, none)) downloader->Dispose();
  // An update that was begun but not finished also calls for a reload, even where updateRes_ was
  // not set. The task and the downloader have been ended by then.
  if (PatchManager::Instance()->LeaveUnfinishedUpdate()) updateRes_ = true;
  if (std::exchange(updateRes_, false)) ReloadContent();
}

void FsmUpdateRes::ReceiveMsg(const std::string& msg) {
  LUA_METHOD(ReceiveMsg, msg);
  // Cuts at the last "&", so the address may contain others: "a&b&7" gives the address "a&b" and
  // the version "7". Without any "&" the whole text is the address and the version is empty.
  size_t cut = msg.rfind('&');
  remoteCdnUrl_ = msg.substr(0, cut);
  remoteResVersion_ = cut == std::string::npos ? "" : msg.substr(cut + 1);
}

void FsmUpdateRes::GetDownloadFileList() {
  LUA_METHOD(GetDownloadFileList);
  PatchManager::ElementList files = GetDownloadList();
  // A retry comes through here too, so the downloader of the previous try is disposed of before a
  // new one takes its place.
  if (auto downloader = std::exchange(InternalDownloader, none)) downloader->Dispose();
  // From here on, leaving the state reloads the content, whether or not the download succeeds;
  // only OnAppFix takes this back.
  updateRes_ = true;
  // With nothing to fetch, the update is recorded at once, and FinishUpdate has already led to the
  // login when it returns true.
  if (files.empty()) {
    Logger::LogWarning("Found new Patch Element : {0}", {0});
    if (FinishUpdate()) return;
    // On a full phone, say, nothing can be stored, and another try would end in the same way.
    PatchManager::Instance()->LeaveOut(remoteResVersion_);
    BackToLogin();
    return;
  }
  InternalDownloader = New<PatchDownloader>(remoteCdnUrl_, files, false);
  // Summed in 64 bits, as three files of 1 GiB already make 3221225472 bytes, more than a 32-bit
  // int holds.
  int64_t size = 0;
  for (const auto& element : files) size += element->size;
  // Only announces the number and size. The download waits for the BeginingDownloadWebFiles
  // operation.
  PatchEventDispatcher::SendFoundUpdateFilesMsg(static_cast<int>(files.size()), size);
}

PatchManager::ElementList FsmUpdateRes::GetDownloadList() {
  LUA_METHOD(GetDownloadList);
  return PatchManager::Instance()->GetAutoPatchDownloadList();
}

engine::Routine FsmUpdateRes::DownloadPatchManifest() {
  LUA_ROUTINE(DownloadPatchManifest);
  PatchEventDispatcher::SendPatchStepsChangeMsg(EPatchStates::GetWebPatchManifest);
  auto request = New<Download::WebGetRequest>(PatchManager::Instance()->GetWebDownloadURL(
      remoteCdnUrl_, remoteResVersion_,
      ResDefine::GetPatchManifestFileName(AssetSystem::ResQuality, false)));
  request->Persists = true;
  request->Timeout = 5;  // seconds for each attempt, after which the player is asked
  request->DownLoad();
  auto done = [request] { return request->IsDone(); };
  co_await done;
  // An error is reported but doesn't end the routine: without data, saved becomes false and the
  // failure is posted below.
  if (request->HasError()) request->ReportError();
  const std::optional<Bytes> list = request->GetData();
  request->Dispose();
  Ref<PatchManager> patches = PatchManager::Instance();
  // True only if data came, could be unzipped and was stored. An exception on the way counts as a
  // failure like any other.
  bool saved = list && engine::guarded("patch manifest", [&] {
                 auto manifest = Compression::UnzipBytes(list, ResDefine::ZipPwd(), none);
                 if (!manifest) throw engine::Error("The setting \"zipPassword\" doesn't open it");
                 patches->SaveRemotePatchManifest(*manifest);
               });
  const std::string named = std::to_string(AssetBundleManager::Instance()->ResourceVersion);
  // The version is compared as text after saving. If "12" was asked for and the resource version
  // is now 11, the game begins without the update instead of downloading files for the wrong
  // version.
  if (saved && named != remoteResVersion_) {
    PlayAsItIs("names version " + named);
  } else if (saved) {
    nextGetDownloadFile_ = true;
  } else {
    // The state stays as it is until a TryDownloadWebPatchManifest operation sets the flag for
    // another request.
    EventManager::Instance()->PostMessage(EEventType::WebPatchManifestDownloadFailed);
  }
}

engine::Routine FsmUpdateRes::DownloadFiles() {
  LUA_ROUTINE(DownloadFiles);
  // Held by the routine itself, because the member may be emptied or replaced while it waits.
  Ref<PatchDownloader> downloader = InternalDownloader;
  if (!downloader) co_return;
  PatchEventDispatcher::SendPatchStepsChangeMsg(EPatchStates::DownloadWebFiles);
  downloader->OnPatchFileCheckFailedCallback = [](const std::string& name) {
    PatchEventDispatcher::SendWebFileCheckFailedMsg(name);
  };
  downloader->OnPatchFileDownloadFailedCallback =
      [failed = Weak<PatchDownloader>(downloader)](const std::string& name) {
        PatchEventDispatcher::SendWebFileDownloadFailedMsg(name, failed->Failure());
      };
  downloader->OnPatchFileDownloadSucceedCallback =
      &PatchEventDispatcher::SendDownloadFilesProgressMsg;
  // The callbacks are set before this call, so that no result can come too early for them.
  downloader->BeginDownload();
  TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_DOWNLOAD_RES_START);
  Mark(&Bvsdk::BvsdkAPI::logPatchingStart);
  // While this waits, Execute goes on calling the downloader's Update.
  auto done = [downloader] { return downloader->IsDone(); };
  co_await done;
  if (downloader->DownloadStates != EDownloaderStates::Succeed) {
    PatchManager::Instance()->VersionWorks();  // only the line or the disk keeps the next one away
    co_return;
  }
  // On success the change to the login has already been asked for here, so what follows must not
  // rely on this state's members.
  if (!FinishUpdate())
    co_return PatchEventDispatcher::SendWebFileDownloadFailedMsg(remoteResVersion_,
                                                                 "The update can't be recorded");
  TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_DOWNLOAD_RES_END);
  Mark(&Bvsdk::BvsdkAPI::logPatchingEnd);
}

void FsmUpdateRes::OnPatchOperationEventChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnPatchOperationEventChange, msg);
  auto event = refCast<PatchEventMessageDefine::OperationEvent>(msg);
  // A message of another kind gives null and is ignored.
  if (!event) return;
  switch (event->operation) {
    case EPatchOperation::BeginingDownloadWebFiles: nextToDownloadFile_ = true; break;
    // A retry works out the list anew rather than continuing with the old downloader.
    case EPatchOperation::TryDownloadWebFiles: nextGetDownloadFile_ = true; break;
    case EPatchOperation::TryDownloadWebPatchManifest: nextToDownloadPatchManifest_ = true; break;
    case EPatchOperation::TryRequestGameVersion: break;
  }
}

void FsmUpdateRes::OnAppQuitOrPaused(const Ref<IMessage>& msg) {
  LUA_METHOD(OnAppQuitOrPaused, msg);
  if (PatchManager::Instance()->Installing()) return;  // all is loaded, and the login follows
  // Nothing in this class continues a paused download: OnAppResume goes to the login, and Exit
  // disposes of the downloader.
  if (InternalDownloader) InternalDownloader->Pause();
}

void FsmUpdateRes::OnAppResume(const Ref<IMessage>& msg) {
  LUA_METHOD(OnAppResume, msg);
  if (PatchManager::Instance()->Installing()) return;
  updateRes_ = true;  // the login starts the rules again, which needs their bundles afresh
  BackToLogin();
}

void FsmUpdateRes::OnAppFix(const Ref<IMessage>& msg) {
  LUA_METHOD(OnAppFix, msg);
  // Takes back the reload on leaving, though Exit still does one if the patch manager reports an
  // unfinished update.
  updateRes_ = false;
  if (auto downloader = std::exchange(InternalDownloader, none)) downloader->Dispose();
}

void FsmUpdateRes::BackToLogin() {
  LUA_METHOD(BackToLogin);
  FsmManager::Instance()->ChangeState(EFsmStateType::Login);
}

// The one way out of this class that goes straight to the game; the others lead to the login.
void FsmUpdateRes::PlayAsItIs(const std::string& reason) {
  LUA_METHOD(PlayAsItIs, reason);
  Logger::LogError("The list of files for version {0} {1}", {remoteResVersion_, reason});
  manifestTask_ = none;  // the task itself calls this, so leaving the state must not stop it
  FsmManager::Instance()->ChangeState(EFsmStateType::Game);
}

void FsmUpdateRes::Listen(bool on) {
  LUA_METHOD(Listen, on);
  Ref<EventManager> bus = EventManager::Instance();
  // One list of events serves both adding and removing, so Exit takes off exactly what Enter put
  // on.
  auto set = on ? &EventManager::AddListener : &EventManager::RemoveListener;
  auto tell = [&](EEventType event, void (FsmUpdateRes::*method)(const Ref<IMessage>&)) {
    ((*bus).*set)(event, {this, method});
  };
  tell(EEventType::PatchOperationEvent, &FsmUpdateRes::OnPatchOperationEventChange);
  tell(EEventType::OnAppQuit, &FsmUpdateRes::OnAppQuitOrPaused);
  tell(EEventType::OnAppPaused, &FsmUpdateRes::OnAppQuitOrPaused);
  tell(EEventType::OnAppResume, &FsmUpdateRes::OnAppResume);
  tell(EEventType::OnFixApp, &FsmUpdateRes::OnAppFix);
}

bool FsmUpdateRes::FinishUpdate() {
  LUA_METHOD(FinishUpdate);
  // Recording comes before the change of state, because leaving runs Exit, which asks the patch
  // manager whether the update is unfinished.
  bool recorded = engine::guarded("patch manifest",
                                  [] { PatchManager::Instance()->CacheLocalResourceVersion(); });
  if (recorded) BackToLogin();
  return recorded;
}

// Takes down the users of the old content first, then releases the assets, and only then loads the
// shaders, text settings and pipeline asset again. The rules stay down at the end; the next state
// has to start them.
void FsmUpdateRes::ReloadContent() {
  LUA_METHOD(ReloadContent);
  LuaManager::Instance()->DestoryLua(true);
  GameSceneManager::Instance()->UnLoadAllAdditionScenes();  // rules keep scenes for the next visit
  CameraManager::Instance()->End();
  UI::UBuiltinMaterial::UnLoadBuiltinMaterials();
  DOvezu::DynamicAtlasMgr::Instance()->OnDestroy();  // the atlas holds pictures of the old content
  TextSettingLoader::Destroy();
  Ref<ResManager> resources = ResManager::Instance();
  resources->ClearRes();
  AssetSystem::Release();
  AssetSystem::ForceReleaseForHotUpdate();
  resources->loadAllShader();
  TextSettingLoader::LoadAsset();
  resources->LoadPipelineAsset(ResDefine::PipelineAssetPath);
}

}  // namespace client::Vorn::Fsm
