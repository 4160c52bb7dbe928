/*
 * Hands the engine's frame passes on to the game: update ticks the game, the resolution and the
 * timers and then checks the settings, lateUpdate steps the cameras, and follow runs the game's
 * late update.
 */
#include "client/shell/game_frames.h"

#include <limits>

#include "client/core/timers/timer_system.h"
#include "client/render/quality/dynamic_resolution.h"
#include "client/scene/camera_manager.h"
#include "client/shell/game.h"
#include "client/shell/game_settings.h"
#include "engine/frame/time.h"

namespace client {

GameFrames::GameFrames() {
  LUA_CONSTRUCTOR(GameFrames);
  join(engine::Pass::Update);
  join(engine::Pass::LateUpdate);
  join(engine::Pass::Follow);
  // The largest order there is puts this component behind the others in each pass it has joined.
  setOrder(std::numeric_limits<int>::max());
}

void GameFrames::update() {
  LUA_METHOD(update);
  float delta = engine::Time::delta();
  Game::Instance()->Tick(delta);
  Game::Instance()->Update();
  Vorn::Quality::DynamicResolution::Instance()->Tick(delta);
  TimerSystem::Instance()->Tick(delta);
  GameSettings::CheckHighFrameRate();
  GameSettings::CheckDragIdle();
}

void GameFrames::lateUpdate() {
  LUA_METHOD(lateUpdate);
  // Without a living camera manager the step is left out.
  if (auto cameras = CameraManager::InstanceIfAlive()) cameras->Step(engine::Time::delta());
}

void GameFrames::follow() {
  LUA_METHOD(follow);
  Game::Instance()->LateUpdate(engine::Time::delta());
}

}  // namespace client
