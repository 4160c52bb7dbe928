/*
 * Shows the logo for a limited time while the client starts behind it, then tells the others that
 * it has gone. The ways to its end meet in WaitImageHideAction, where logoIsHide lets the end
 * happen once. EndLogo then sets the shared LogoIsEnd and posts OnLogoHide, for which the opening
 * video waits.
 */
#include "client/ui/panels/ui_logo.h"

#include "client/core/event_manager.h"
#include "client/render/quality/game_quality.h"
#include "client/shell/fsm/fsm_cg_video.h"
#include "client/shell/fsm/fsm_manager.h"
#include "client/shell/game_settings.h"
#include "client/shell/game_starter.h"
#include "engine/assets/builtin.h"
#include "engine/base/record.h"
#include "engine/frame/time.h"
#include "engine/motion/tween.h"

namespace client {

void UILogo::start() {
  LUA_METHOD(start);
  Instance = Weak<UILogo>(this);
  GameSettings::InitDevice();
  GameSettings::InitApplication();
  if (IsShowLogo) {
    StartLogo();
    PreloadCGVideo();
  } else {
    WaitImageHideAction();
  }
  // Comes last, so the settings are ready and LogoIsEnd is already false when the client starts.
  if (gameStarter) gameStarter->setEnabled(true);
}

// Ends the logo also when it is taken away, since the opening video waits for its end.
void UILogo::onDisable() {
  LUA_METHOD(onDisable);
  if (!LogoIsEnd) WaitImageHideAction();
}

void UILogo::StartLogo() {
  LUA_METHOD(StartLogo);
  LogoIsEnd = false;
  if (logoCamera) logoCamera->depth = 20;
  if (imageBg) imageBg->object()->setActive(true);
  engine::start(*this, StartLogoAnim(), "StartLogoAnim");
}

engine::Routine UILogo::StartLogoAnim() {
  LUA_ROUTINE(StartLogoAnim);
  co_await engine::nextFrame();
  co_await engine::seconds(logoMinDuration);
  // With 0.8 and 5 seconds, the logo waits up to 4.2 seconds more for the client, then goes even
  // if the client isn't ready.
  for (float shown = logoMinDuration; shown < logoMaxDuration && !CheckGameInit();) {
    co_await engine::nextFrame();
    shown += engine::Time::delta();
  }
  LogoHideAction();
}

void UILogo::PreloadCGVideo() {
  LUA_METHOD(PreloadCGVideo);
  if (!Vorn::Fsm::FsmCGVideo::NeedShowPlayVideo()) return;
  bool isLow = GameQuality::Instance()->GetDefaultQuality() == static_cast<int>(QualityLevel::Low);
  engine::Builtin::loadLater(isLow ? UIGameStartVideo::VIDEO_PATH1_LOW
                                   : UIGameStartVideo::VIDEO_PATH1);
  engine::Builtin::loadLater(UIGameStartVideo::Subtitles_PATH1);
}

bool UILogo::CheckGameInit() const {
  LUA_METHOD(CheckGameInit);
  return Vorn::Fsm::FsmManager::Instance()->RunStateType() > 0;
}

void UILogo::LogoHideAction() {
  LUA_METHOD(LogoHideAction);
  if (logoIsHide) return;
  // The end is told before the fade, so a prepared video may begin while the logo still fades.
  WaitImageHideAction();
  if (Ref<engine::CanvasGroup> group = imageBg) engine::fadeTo(group, 0, logoHideActionDuration);
}

void UILogo::WaitImageHideAction() {
  LUA_METHOD(WaitImageHideAction);
  if (logoIsHide) return;
  engine::stopAll(*this);
  logoIsHide = true;
  EndLogo();
}

void UILogo::EndLogo() {
  LUA_METHOD(EndLogo);
  if (logoCamera) logoCamera->depth = 1;
  // Must come before the message, since the video's listener reads it.
  LogoIsEnd = true;
  // The event manager may already be gone when onDisable leads here.
  if (auto events = EventManager::InstanceIfAlive()) events->PostMessage(EEventType::OnLogoHide);
}

REGISTER_TYPE(UILogo);

}  // namespace client
