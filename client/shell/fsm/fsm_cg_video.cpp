#include "client/shell/fsm/fsm_cg_video.h"

#include "client/core/uplayer_prefs.h"
#include "client/shell/fsm/builtin_screen.h"
#include "client/shell/fsm/fsm_manager.h"
#include "client/shell/sdk/tap_sdk_manager.h"

namespace client::Vorn::Fsm {
namespace {

constexpr const char* shownKey = "CGVideoShow";

}  // namespace

FsmCGVideo::FsmCGVideo() : FsmState(EFsmStateType::CGVideo) { LUA_CONSTRUCTOR(FsmCGVideo); }

void FsmCGVideo::Enter() {
  LUA_METHOD(Enter);
  Ref<engine::SceneObject> screen = ShowBuiltinScreen(PATH);
  screen_ = screen;
  video_ = screen ? screen->inChildren<UIGameStartVideo>(true) : none;
}

void FsmCGVideo::Execute() {
  LUA_METHOD(Execute);
  if (video_ && !video_->VideoEnd) return;  // a missing video counts as over
  TapSDKManager::TrackEvent(TapSDKManager::EVENT_KEY_START_CG_END);
  FsmManager::Instance()->ChangeState(EFsmStateType::Login);
}

void FsmCGVideo::Exit() {
  LUA_METHOD(Exit);
  engine::destroy(screen_.lock());
  screen_ = none;
  video_ = none;
}

bool FsmCGVideo::NeedShowPlayVideo() {
  LUA_STATIC(FsmCGVideo, NeedShowPlayVideo);
  return UPlayerPrefs::GetInt(shownKey) == 0;
}

void FsmCGVideo::VideoIsShow() {
  LUA_STATIC(FsmCGVideo, VideoIsShow);
  UPlayerPrefs::SetInt(shownKey, 1);
}

}  // namespace client::Vorn::Fsm
