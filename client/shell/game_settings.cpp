/*
 * Sets the device's rotation, frame rate and background behaviour, and holds back the baking of
 * the world's land while the camera moves. A request for the high rate or a camera move stores the
 * game time and raises a flag; CheckHighFrameRate and CheckDragIdle compare that time with the
 * present one every frame and undo the change when it's old enough. The state is static, so all
 * callers share one rate, one lock and one camera state.
 */
#include "client/shell/game_settings.h"

#include <algorithm>
#include <utility>

#include "client/core/game_define.h"
#include "client/core/player_leaves.h"
#include "client/scene/uinput.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "engine/device/device.h"
#include "engine/frame/time.h"

namespace client {

using Vorn::Rendering::KBigWorldLandBakeRenderFeature;

int GameSettings::GetScreenWidth() {
  LUA_STATIC(GameSettings, GetScreenWidth);
  // A device that reports 1080 x 1920 gives a width of 1920 here and a height of 1080 below.
  return std::max(engine::device().screen.x, engine::device().screen.y);
}

int GameSettings::GetScreenHeight() {
  LUA_STATIC(GameSettings, GetScreenHeight);
  return std::min(engine::device().screen.x, engine::device().screen.y);
}

engine::Vec2 GameSettings::ScreenSize() {
  LUA_STATIC(GameSettings, ScreenSize);
  return {static_cast<float>(GetScreenWidth()), static_cast<float>(GetScreenHeight())};
}

void GameSettings::InitDevice() {
  LUA_STATIC(GameSettings, InitDevice);
  engine::device().sleepTimeout = -1;
  SetRotation();
}

void GameSettings::InitApplication() {
  LUA_STATIC(GameSettings, InitApplication);
  engine::device().runInBackground = true;
  engine::device().loadingPriority = engine::LoadingPriority::High;
}

void GameSettings::SetRotation() {
  LUA_STATIC(GameSettings, SetRotation);
  engine::device().rotations = {engine::Orientation::LandscapeLeft,
                                engine::Orientation::LandscapeRight};
}

void GameSettings::OnAppResume() {
  LUA_STATIC(GameSettings, OnAppResume);
  SetRotation();
}

void GameSettings::SetDefualtFrameRate(int normal, int high) {
  LUA_STATIC(GameSettings, SetDefualtFrameRate, normal, high);
  normalFrameRate = normal;
  highFrameRate = high;
  SetFrameRate(normal);
}

void GameSettings::SetFrameRate(int rate) {
  LUA_STATIC(GameSettings, SetFrameRate, rate);
  if (rate == frameCount_) return;
  // The wanted rate is noted even under a lock, so that CancelLock can apply it later.
  frameCount_ = rate;
  if (!isLockFrame_) InnerSetGameFrameRate(rate);
}

int GameSettings::CurFrameCount() { LUA_STATIC_GET(GameSettings, CurFrameCount, frameCount_); }

void GameSettings::InnerSetGameFrameRate(int rate) {
  LUA_STATIC(GameSettings, InnerSetGameFrameRate, rate);
  engine::device().verticalSync = 0;
  engine::device().targetFrameRate = rate;
}

void GameSettings::UseHighFrameRate(bool enable, bool isForce) {
  LUA_STATIC(GameSettings, UseHighFrameRate, enable, isForce);
  // Without force, a request to end the high rate is ignored, and CheckHighFrameRate lets it run
  // out. Under a lock a request is dropped altogether, not noted for later.
  if (isLockFrame_ || (!enable && !isForce)) return;
  // Each request starts the time anew: asked at 10 s and again at 11.5 s, the high rate lasts
  // until 13.5 s.
  lastUseHighTime_ = engine::Time::now();
  SetFrameRate(enable ? highFrameRate : normalFrameRate);
  useHighFrameRate_ = enable;
  UseDynamicShadow();
}

void GameSettings::EnableDynamicFrameRate(bool enable) {
  LUA_STATIC(GameSettings, EnableDynamicFrameRate, enable);
  enableDynamicFrameRate_ = enable;
}

// Both methods do nothing until the rules replace them.
void GameSettings::UseDynamicShadow() { LUA_STATIC(GameSettings, UseDynamicShadow); }
void GameSettings::UseMixShadow() { LUA_STATIC(GameSettings, UseMixShadow); }

void GameSettings::LockFrameRate(int rate) {
  LUA_STATIC(GameSettings, LockFrameRate, rate);
  // Goes past SetFrameRate, so that frameCount_ still holds the rate to return to.
  InnerSetGameFrameRate(rate);
  isLockFrame_ = true;
}

void GameSettings::CancelLock() {
  LUA_STATIC(GameSettings, CancelLock);
  // Only a call that finds the lock set touches the device; a second one does nothing.
  if (std::exchange(isLockFrame_, false)) InnerSetGameFrameRate(frameCount_);
}

void GameSettings::CheckHighFrameRate() {
  LUA_STATIC(GameSettings, CheckHighFrameRate);
  // A lock leaves useHighFrameRate_ as it is, so a high rate that has run out meanwhile falls back
  // at the first check after CancelLock.
  if (isLockFrame_ || !useHighFrameRate_ || !enableDynamicFrameRate_) return;
  if (engine::Time::now() < lastUseHighTime_ + HighFrameRateTimeDuration) return;
  SetFrameRate(normalFrameRate);
  useHighFrameRate_ = false;
  UseMixShadow();
}

void GameSettings::BigWorldHighFrameRate(bool enable, bool isForce) {
  LUA_STATIC(GameSettings, BigWorldHighFrameRate, enable, isForce);
  UseHighFrameRate(enable, isForce);
  OnWorldCameraMove();
}

void GameSettings::OnWorldCameraMove() {
  LUA_STATIC(GameSettings, OnWorldCameraMove);
  BigworldFogManager::Instance()->UpdateSoftMask();
  SetBigWorldLandBakeEnable(false);
  isCameraMove_ = true;
  dragCameraTime_ = engine::Time::now();
}

void GameSettings::OnCameraIdle() {
  LUA_STATIC(GameSettings, OnCameraIdle);
  SetBigWorldLandBakeEnable(true);
}

void GameSettings::SetBigWorldLandBakeEnable(bool enable) {
  LUA_STATIC(GameSettings, SetBigWorldLandBakeEnable, enable);
  KBigWorldLandBakeRenderFeature::Enable(enable);
}

void GameSettings::RebakeBigWorldLand() {
  LUA_STATIC(GameSettings, RebakeBigWorldLand);
  KBigWorldLandBakeRenderFeature::Bake();
}

void GameSettings::CheckDragIdle() {
  LUA_STATIC(GameSettings, CheckDragIdle);
  float now = engine::Time::now();
  // A drag counts as movement even if the camera stands still. With the last move at 5 s and a
  // drag until 7 s, the land is baked again only after 8 s.
  if (UInput::Instance()->isDrag()) dragCameraTime_ = now;
  if (!isCameraMove_ || now - dragCameraTime_ <= _dragCameraIdleTime) return;
  OnCameraIdle();
  // Cleared so that OnCameraIdle runs once for a movement and not in every frame after it.
  isCameraMove_ = false;
}

const PlayerLeaves rates("frame rates", [] {
  bool isChosen = GameSettings::CurFrameCount() > 0;
  // A count of 0 means that no rate was ever set, so there is nothing to put back. Otherwise the
  // defaults go through SetFrameRate, which leaves a lock in force.
  if (!isChosen) return;
  GameSettings::SetDefualtFrameRate(GameDefine::TARGET_FRAME_RATE, GameDefine::HIGH_FRAME_RATE);
});

}  // namespace client
