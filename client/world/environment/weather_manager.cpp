#include "client/world/environment/weather_manager.h"

#include "client/core/manager_bodies.h"
#include "client/render/quality/post_process_manager.h"
#include "client/world/environment/rain_manager.h"

namespace client {

LUA_EXPOSE(WeatherEnum);

void WeatherManager::Init() {
  LUA_METHOD(Init);
  isInit_ = true;
}

void WeatherManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (isRun_ && IsRain()) RainManager::Instance()->Tick(deltaTime);
}

void WeatherManager::Run() {
  LUA_METHOD(Run);
  if (isInit_) isRun_ = true;
}
void WeatherManager::Stop() {
  LUA_METHOD(Stop);
  isRun_ = false;
}

void WeatherManager::Pause(int wEum) {
  LUA_METHOD(Pause, wEum);
  isRun_ = false;
  if (IsRain()) RainManager::Instance()->Pause();
}

void WeatherManager::Resume() {
  LUA_METHOD(Resume);
  if (!isInit_) return;
  isRun_ = true;
  IsRain() ? RainManager::Instance()->Resume() : SetFine(false);
}
void WeatherManager::Resume(bool fine) {
  LUA_METHOD_N(2, Resume, fine);
  if (!isInit_) return;
  isRun_ = true;
  curEum_ = static_cast<int>(WeatherEnum::Fine);
  SetFine(false);
}

void WeatherManager::ChangeWeather(int wEum) {
  LUA_METHOD(ChangeWeather, wEum);
  if (!isInit_) return;
  curEum_ = wEum;
  if (!isRun_) return;
  if (IsRain()) SetRain();
  if (wEum == static_cast<int>(WeatherEnum::Fine)) SetFine(true);
}

bool WeatherManager::IsRain() const {
  LUA_METHOD(IsRain);
  return curEum_ == static_cast<int>(WeatherEnum::Rain);
}
int WeatherManager::GetCurWeather() const {
  LUA_METHOD(GetCurWeather);
  return curEum_;
}

void WeatherManager::SetFine(bool fadeOut) {
  LUA_METHOD(SetFine, fadeOut);
  if (!isInit_) return;
  RainManager::Instance()->StopfadeOut(fadeOut);
  PostProcessManager::Instance()->SetRain(false);
}
void WeatherManager::SetRain() {
  LUA_METHOD(SetRain);
  if (isInit_) RainManager::Instance()->Run();
}

}  // namespace client

template class client::ManagerBase<client::WeatherManager>;
