#include "client/shell/game_fps.h"

#include "engine/record.h"
#include "engine/time.h"

namespace client {
namespace {

constexpr double measuredSpan = 0.5;  // seconds

}  // namespace

GameFPS::GameFPS() {
  LUA_CONSTRUCTOR(GameFPS);
  join(engine::Pass::Update);
}

float GameFPS::FPS() const {
  LUA_GET(FPS);
  return _fps;
}

void GameFPS::ExistAnalysis() { LUA_METHOD(ExistAnalysis); }

void GameFPS::start() {
  LUA_METHOD(start);
  _lastInterval = engine::Time::realNow();
  Instance = Weak<GameFPS>(this);
}

void GameFPS::update() {
  LUA_METHOD(update);
  ++_frames;
  double elapsed = engine::Time::realNow() - _lastInterval;
  if (elapsed <= measuredSpan) return;
  _fps = static_cast<float>(_frames / elapsed);
  _frames = 0;
  _lastInterval += elapsed;
}

REGISTER_TYPE(GameFPS);

}  // namespace client
