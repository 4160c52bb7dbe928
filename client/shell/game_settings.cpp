#include "client/shell/game_settings.h"

#include <algorithm>

#include "engine/device.h"
#include "engine/time.h"

namespace client {

int GameSettings::GetScreenWidth() {
  LUA_STATIC(GameSettings, GetScreenWidth);
  return std::max(engine::device().screen.x, engine::device().screen.y);
}

int GameSettings::GetScreenHeight() {
  LUA_STATIC(GameSettings, GetScreenHeight);
  return std::min(engine::device().screen.x, engine::device().screen.y);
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
  if (rate == frameCount) return;
  frameCount = rate;
  InnerSetGameFrameRate(rate);
}

int GameSettings::CurFrameCount() {
  LUA_STATIC_GET(GameSettings, CurFrameCount);
  return frameCount;
}

void GameSettings::InnerSetGameFrameRate(int rate) {
  LUA_STATIC(GameSettings, InnerSetGameFrameRate, rate);
  engine::device().verticalSync = 0;
  engine::device().targetFrameRate = rate;
}

void GameSettings::UseHighFrameRate(bool enable, bool isForce) {
  LUA_STATIC(GameSettings, UseHighFrameRate, enable, isForce);
  if (_isLockFrame || (!enable && !isForce)) return;
  _lastUseHighTime = engine::Time::now();
  SetFrameRate(enable ? highFrameRate : normalFrameRate);
  _bUseHighFrameRate = enable;
  UseDynamicShadow();
}

void GameSettings::EnableDynamicFrameRate(bool enable) {
  LUA_STATIC(GameSettings, EnableDynamicFrameRate, enable);
  b_EnableDynamicFrameRate = enable;
}

// Both are there for the rules to fill.
void GameSettings::UseDynamicShadow() { LUA_STATIC(GameSettings, UseDynamicShadow); }
void GameSettings::UseMixShadow() { LUA_STATIC(GameSettings, UseMixShadow); }

void GameSettings::LockFrameRate(int rate) {
  LUA_STATIC(GameSettings, LockFrameRate, rate);
  InnerSetGameFrameRate(rate);
  _isLockFrame = true;
}

void GameSettings::CancelLock() {
  LUA_STATIC(GameSettings, CancelLock);
  InnerSetGameFrameRate(frameCount);
  _isLockFrame = false;
}

void GameSettings::CheckHighFrameRate() {
  LUA_STATIC(GameSettings, CheckHighFrameRate);
  if (_isLockFrame || !_bUseHighFrameRate || !b_EnableDynamicFrameRate) return;
  if (engine::Time::now() < _lastUseHighTime + HighFrameRateTimeDuration) return;
  SetFrameRate(normalFrameRate);
  _bUseHighFrameRate = false;
  UseMixShadow();
}

// The land is baked only while the world's camera stands still. There is no such camera yet.
void GameSettings::CheckDragIdle() { LUA_STATIC(GameSettings, CheckDragIdle); }

}  // namespace client
