/*
 * Turns the events of a running patch into texts, a progress bar and dialogs, and sends the
 * player's choices back as operation events. Waking finds the widgets first and subscribes last;
 * from then on each handler reads one event and either updates the widgets or opens a dialog. The
 * dialogs are shown by Lua, and their callbacks post the retry that the failure calls for. Widgets
 * may be absent, so each use checks them first. The samples for the download speed live on between
 * progress events.
 */
#include "client/shell/update_res_loading.h"

#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"
#include "client/core/text/ustring.h"
#include "client/shell/net/net_manager.h"
#include "client/shell/sdk/sdk_manager.h"
#include "engine/base/record.h"
#include "engine/device/device.h"
#include "engine/frame/time.h"
#include "engine/scene/scene_object.h"

namespace client {

using Vorn::Res::Patch::EPatchOperation;
using Vorn::Res::Patch::EPatchStates;
using Vorn::Res::Patch::PatchEventMessageDefine;

namespace {

std::string Language(const std::string& key) { return LuaManager::Instance()->GetLuaLanguage(key); }

// A text of the rules with values in it. A missing text is empty, since it must not
// stop the update.
std::string Language(const std::string& key, const Rest& args) {
  std::string format = Language(key);
  return format.empty() ? "" : UString::Format(format, args);
}

std::string Megabytes(int64_t bytes) {
  // The cast keeps the fraction: 1572864 bytes give 1.5, where a division of integers would give
  // 1.
  return UString::Format("{0,6:f1}MB", {static_cast<double>(bytes) / (1 << 20)});
}

template <class T>
Ref<T> ChildComponent(const engine::Component& panel, const std::string& path) {
  Ref<engine::Transform> child = panel.transform()->find(path);
  // A path that leads nowhere gives none, so a panel without that child loses one widget and the
  // rest goes on working.
  return child ? child->object()->get<T>() : none;
}

}  // namespace

void UpdateResLoading::wake() {
  LUA_METHOD(wake);
  auto canvas = object()->getOrAdd<engine::Canvas>();
  canvas->ownSorting = true;
  canvas->sortingOrder = 200;
  slider_ = object()->inChildren<Vorn::UI::USlider>(true);
  // A first value for the eye. The next progress event replaces it, even with a lower one.
  if (slider_) slider_->setValue(0.15f);
  tips_ = ChildComponent<engine::TextView>(*this, "loadingPanel/loadtip");
  progress_ = ChildComponent<engine::TextView>(*this, "loadingPanel/percent");
  btn_ = ChildComponent<Vorn::UI::UButton>(*this, "loadingPanel/repaire");
  if (btn_) btn_->AddListener({this, &UpdateResLoading::OnClickFixBtn});
  if (auto shoot = transform()->find("ShootbgImage")) shoot->object()->setActive(false);
  // Needs tips_, so it has to come after the lookups above.
  SetTip(Language("loading_tips_3"));
  // Comes last, so that every widget has been looked up before the first event can arrive.
  Listen();
}

void UpdateResLoading::onDestroy() {
  LUA_METHOD(onDestroy);
  loadRef.Release();
  // While the network state is None the Lua call is left out, and a dialog that is still open
  // stays untouched.
  if (NetManager::Instance()->State() != ENetworkState::None) {
    LuaManager::Instance()->CallLuaFunc("CloseOptionDialog");
  }
}

void UpdateResLoading::Listen() {
  LUA_METHOD(Listen);
  // Binds a method to an event. All handlers need the same signature for this, which is why those
  // that read nothing still take a message.
  auto tell = [&](EEventType event, void (UpdateResLoading::*method)(const Ref<IMessage>&)) {
    EventManager::Instance()->AddListener(event, {this, method});
  };
  tell(EEventType::PatchStatesChange, &UpdateResLoading::OnPatchStatesChange);
  tell(EEventType::DownloadFilesProgress, &UpdateResLoading::OnDownloadFilesProgress);
  tell(EEventType::FoundForceInstallAPP, &UpdateResLoading::OnFoundForceInstallAPP);
  tell(EEventType::FoundUpdateFiles, &UpdateResLoading::OnFoundUpdateFiles);
  tell(EEventType::WebPatchManifestDownloadFailed,
       &UpdateResLoading::OnWebPatchManifestDownloadFailed);
  tell(EEventType::WebFileDownloadFailed, &UpdateResLoading::OnWebFileDownloadFailed);
  tell(EEventType::WebFileCheckFailed, &UpdateResLoading::OnWebFileCheckFailed);
}

// Lua takes these values by position, in the order of the parameters. The cancel callback may be
// none, as OnClickFixBtn shows.
void UpdateResLoading::ShowOptionBox(const Action& confirmCB, const Action& cancelCB,
                                     const std::string& title, const std::string& content,
                                     const std::string& confirmText,
                                     const std::string& cancelText) {
  LUA_METHOD(ShowOptionBox, confirmCB, cancelCB, title, content, confirmText, cancelText);
  LuaManager::Instance()->CallLuaFunc(
      "_ShowOptionDialog", {confirmCB, cancelCB, title, content, confirmText, cancelText});
}

void UpdateResLoading::ShowMessageBox(const std::string& content, const Action& clickCallback,
                                      const Rest& texts) {
  LUA_METHOD(ShowMessageBox, content, clickCallback, texts);
  // The callback goes before the content here, opposite to the parameters. Extra texts follow from
  // the third place on.
  Args arguments{clickCallback, content};
  for (const auto& text : texts) arguments.push_back(text);
  LuaManager::Instance()->CallLuaFunc("showConfirmDialog", arguments);
}

// The way back from this screen to the patch: the handlers and the dialog callbacks ask for the
// next step through it.
void UpdateResLoading::SendOperationEvent(EPatchOperation operation) {
  LUA_METHOD(SendOperationEvent, operation);
  auto message = New<PatchEventMessageDefine::OperationEvent>();
  message->operation = operation;
  EventManager::Instance()->PostMessage(EEventType::PatchOperationEvent, message);
}

void UpdateResLoading::OnClickFixBtn() {
  LUA_METHOD(OnClickFixBtn);
  auto repair = [] {
    // The order matters: listeners hear of the repair while the cache is still there, then the
    // cache is cleared, and quitting comes last since nothing after it can be relied on to run.
    EventManager::Instance()->PostMessage(EEventType::OnFixApp);
    GameUtility::ClearCacheAb();
    SDKManager::Instance()->QuitGame();
  };
  ShowOptionBox({this, repair}, none, "hint", "fixapptip", "confirm", "cancel");
}

void UpdateResLoading::OnPatchStatesChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnPatchStatesChange, msg);
  auto change = refCast<PatchEventMessageDefine::PatchStatesChange>(msg);
  if (!change) return;
  std::string step = engine::enumName(change->CurrentStates);
  // The name of the state doubles as its language key. It must first turn back into a known state;
  // otherwise the tip keeps its last text.
  if (engine::enumValue<EPatchStates>(step)) SetTip(Language(step));
}

void UpdateResLoading::OnFoundUpdateFiles(const Ref<IMessage>& msg) {
  LUA_METHOD(OnFoundUpdateFiles, msg);
  // The download starts at once, without asking the player.
  SendOperationEvent(EPatchOperation::BeginingDownloadWebFiles);
}

void UpdateResLoading::OnDownloadFilesProgress(const Ref<IMessage>& msg) {
  LUA_METHOD(OnDownloadFilesProgress, msg);
  auto progress = refCast<PatchEventMessageDefine::DownloadFilesProgress>(msg);
  if (!progress) return;
  // Unpacking takes no speed sample, so the values kept by TakeSpeed stay as they were.
  if (progress->IsUnzipping) {
    SetTip(Language("Unzipping"));
  } else {
    // Call this once per event: each call shifts the samples, and a second one would measure an
    // empty stretch.
    std::string speed = TakeSpeed(progress->TotalDownloadedSize);
    SetTip(Language("downloading",
                    {speed, Megabytes(progress->TotalDownloadedSize),
                     Megabytes(progress->TotalSize), progress->CurPkgNum, progress->TotalPkgNum}));
  }
  if (progress_) {
    // CurProgress is a fraction, so 0.25 shows as 25%. The bar below takes the fraction as it is.
    progress_->setText(UString::Format("{0}%", {engine::toInt(progress->CurProgress * 100)}));
  }
  if (slider_) slider_->setValue(progress->CurProgress);
}

void UpdateResLoading::OnFoundForceInstallAPP(const Ref<IMessage>& msg) {
  LUA_METHOD(OnFoundForceInstallAPP, msg);
  auto found = refCast<PatchEventMessageDefine::FoundForceInstallAPP>(msg);
  if (!found) return;
  // The address is copied into the callback, because the player may press the button long after
  // this message is gone.
  auto install = [address = found->InstallURL] {
    engine::device().openedAddresses.push_back(address);
  };
  auto quit = [] { SDKManager::Instance()->QuitGame(); };
  // The content is translated here, since the version has to be put into it. The title and the
  // button texts go out as keys.
  ShowOptionBox({this, install}, {this, quit}, "hint",
                Language("foundnewversionapp", {found->NewVersion}), "tip_goto_renew",
                "tip_out_game");
}

void UpdateResLoading::OnWebPatchManifestDownloadFailed(const Ref<IMessage>& msg) {
  LUA_METHOD(OnWebPatchManifestDownloadFailed, msg);
  ShowMessageBox(
      "downloadpatchmanifestfail",
      {this, [this] { SendOperationEvent(EPatchOperation::TryDownloadWebPatchManifest); }});
}

void UpdateResLoading::OnWebFileDownloadFailed(const Ref<IMessage>& msg) {
  LUA_METHOD(OnWebFileDownloadFailed, msg);
  // A message of another type still opens the dialog, with an empty reason, so the player can try
  // again in any case.
  auto failed = refCast<PatchEventMessageDefine::WebFileDownloadFailed>(msg);
  ShowMessageBox("faildownloadfail",
                 {this, [this] { SendOperationEvent(EPatchOperation::TryDownloadWebFiles); }},
                 {failed ? failed->Reason : ""});
}

void UpdateResLoading::OnWebFileCheckFailed(const Ref<IMessage>& msg) {
  LUA_METHOD(OnWebFileCheckFailed, msg);
  // Asks for the same retry as a failed download.
  ShowMessageBox("filecheckinvaildfail",
                 {this, [this] { SendOperationEvent(EPatchOperation::TryDownloadWebFiles); }});
}

void UpdateResLoading::SetTip(const std::string& text) {
  LUA_METHOD(SetTip, text);
  if (tips_) tips_->setText(text);
}

// Takes the running total and changes the stored samples. With a new sample of 300 after 600 and
// 900 it gives 600 KB per second, and then keeps 300 and 600. The samples start at 0, so the first
// two results are lower than the real mean.
std::string UpdateResLoading::TakeSpeed(int64_t downloaded) {
  LUA_METHOD(TakeSpeed, downloaded);
  double now = engine::Time::realNow(), passed = now - lastTime_;
  // A total below the last one means that the count has started again, so all of it is new: 1200
  // after 5000 counts as 1200, not as -3800.
  bool isNextPack = downloaded < lastSize_;
  int64_t fresh = isNextPack ? downloaded : downloaded - lastSize_;
  // Two calls at the same moment would divide by zero, so such a sample counts as 0.
  double sample = passed > 0 ? static_cast<double>(fresh) / 1024 / passed : 0;
  double speed = (sample + lastSpeed_ + thirdSpeed_) / 3;
  thirdSpeed_ = std::exchange(lastSpeed_, sample);
  lastSize_ = downloaded;
  lastTime_ = now;
  // 2048 KB per second shows as 2.0MB/s; exactly 1024 still shows in KB.
  return speed > 1024 ? UString::Format("{0,6:f1}MB/s", {speed / 1024})
                      : UString::Format("{0,5:f1}KB/s", {speed});
}

REGISTER_TYPE(UpdateResLoading);

}  // namespace client
