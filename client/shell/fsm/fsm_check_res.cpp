#include "client/shell/fsm/fsm_check_res.h"

#include "client/assets/asset_system.h"
#include "client/assets/patch/dlc_downloader_manager.h"
#include "client/assets/patch/patch_events.h"
#include "client/assets/patch/patch_manager.h"
#include "client/assets/res_manager.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/shell/fsm/fsm_manager.h"
#include "client/shell/sdk/tap_sdk_manager.h"
#include "client/shell/update_res_loading.h"
#include "engine/device/device.h"

namespace client::Vorn::Fsm {

using Res::Patch::EPatchOperation;
using Res::Patch::PatchEventMessageDefine;
using Res::Patch::PatchManager;

namespace {

// The parts of a version "major.minor.resource"; none for any other text.
std::vector<std::string> VersionParts(const std::string& version) {
  std::vector<std::string> parts(1);
  for (char letter : version) {
    if (letter == '.') {
      parts.emplace_back();
    } else {
      parts.back() += letter;
    }
  }
  bool whole = parts.size() == 3 && std::ranges::none_of(parts, &std::string::empty);
  return whole ? parts : std::vector<std::string>();
}

}  // namespace

FsmCheckRes::FsmCheckRes() : FsmState(EFsmStateType::CheckResUpdate) {
  LUA_CONSTRUCTOR(FsmCheckRes);
}

void FsmCheckRes::Enter() {
  LUA_METHOD(Enter);
  BringRulesBack();
  // Removes the last loading panel, which the rules have only hidden.
  engine::destroy(
      engine::findObject("UICanvas(Clone)/UIRoot/UILoading(Clone)", engine::Finding::AlsoHidden));
  EventManager::Instance()->AddListener(EEventType::PatchOperationEvent,
                                        {this, &FsmCheckRes::OnPatchOperationEventChange});
  panelPrepare = nextToDownloadGameversion_ = false;
  loadRef_.Load("UIV2/UIPanel/UILoading", this, &FsmCheckRes::prepareLoadingPanel);
}

void FsmCheckRes::Execute() {
  LUA_METHOD(Execute);
  if (std::exchange(nextToDownloadGameversion_, false)) PrepareToDownloadVersionInfo();
}

void FsmCheckRes::Exit() {
  LUA_METHOD(Exit);
  EventManager::Instance()->RemoveListener(EEventType::PatchOperationEvent,
                                           {this, &FsmCheckRes::OnPatchOperationEventChange});
  loadRef_.Release();  // the panel never came
}

void FsmCheckRes::ReceiveMsg(const std::string& msg) {
  LUA_METHOD(ReceiveMsg, msg);
  bool missing = VersionParts(serverVer_).empty();
  serverVer_ = msg;
  if (panelPrepare && missing) nextToDownloadGameversion_ = true;  // the check waited for a version
}

bool FsmCheckRes::prepareLoadingPanel(const Ref<engine::Template>& panel) {
  LUA_METHOD(prepareLoadingPanel, panel);
  Ref<engine::SceneObject> parent = engine::findObject("UICanvas(Clone)/UIRoot");
  if (panel) {
    Ref<engine::SceneObject> made = engine::copy(panel, parent);
    panelObj = made;
    made->setActive(true);
    auto place = made->transform();
    place->setLocalPosition({});
    place->setLocalScale(engine::Vec3::one);
    if (place->isRect()) {
      place->setOffsetMin({});
      place->setOffsetMax({});
    }
    made->add<UpdateResLoading>()->loadRef = std::move(loadRef_);
  } else {
    // An update that nobody sees still needs somebody who lets it go on.
    engine::createObject("UILoading(Clone)", parent)->add<UpdateResLoading>();
  }
  panelPrepare = true;
  nextToDownloadGameversion_ = true;
  LuaManager::Instance()->CallLuaFunc("Game.ExitLoginState");
  return static_cast<bool>(panel);
}

void FsmCheckRes::PrepareToDownloadVersionInfo() {
  LUA_METHOD(PrepareToDownloadVersionInfo);
  bool check = !ResManager::Instance()->SkipCDN &&
               Res::AssetSystem::LoadMode == Res::EAssetLoadMode::BundleMode;
  if (check) {
    CheckGameVersion();
  } else {
    FsmManager::Instance()->ChangeState(EFsmStateType::Game);
  }
}

void FsmCheckRes::CheckGameVersion() {
  LUA_METHOD(CheckGameVersion);
  std::vector<std::string> parts = VersionParts(serverVer_);
  if (parts.empty()) {
    Logger::LogError("The server's version must have three parts, not \"" + serverVer_ + "\"");
    return;
  }
  Ref<PatchManager> patches = PatchManager::Instance();
  if (!patches->CheckForceInstall(serverVer_)) {
    auto message = New<PatchEventMessageDefine::FoundForceInstallAPP>();
    message->NewVersion = serverVer_;
    message->InstallURL = "market://details?id=" + engine::device().packageId;
    EventManager::Instance()->PostMessage(EEventType::FoundForceInstallAPP, message);
    return;
  }
  const std::string address = patches->GetApplicationURL();
  // The address is needed now, since the rules may ask for more content while an update runs.
  Res::Patch::DLCDownloaderManager::Instance()->SetCdnInfo(address);
  Ref<FsmManager> states = FsmManager::Instance();
  const bool isThere = patches->CompareResVersion(parts[2]);
  if (isThere) patches->ForgetOtherVersion();
  if (isThere || patches->IsLeftOut(parts[2])) {
    serverVer_.clear();  // the next login may find another version on the server
    states->ChangeState(EFsmStateType::Game);
    TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_RES_SAME_VERSION);
  } else {
    states->ChangeState(EFsmStateType::UpdateRes);
    states->SendMesg(address + "&" + parts[2]);
    TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_RES_DIFFERENT_VERSION);
  }
}

void FsmCheckRes::OnPatchOperationEventChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnPatchOperationEventChange, msg);
  auto event = refCast<PatchEventMessageDefine::OperationEvent>(msg);
  if (event && event->operation == EPatchOperation::TryRequestGameVersion) CheckGameVersion();
}

}  // namespace client::Vorn::Fsm
