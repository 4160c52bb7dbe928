/*
 * Lets rain fall only while three things agree: the weather runs, it is shown, and the chosen
 * weather is rain. Run, Stop and Show note what Rains() says before they alter their flag and hand
 * that to FollowRain, which starts or ends the rain only if the answer has changed. RainManager
 * plays the rain itself; frames, pauses and fades are passed on to it from here.
 */
#include "client/world/environment/weather_manager.h"

#include "client/core/manager_bodies.h"
#include "client/core/player_leaves.h"
#include "client/core/slips.h"
#include "client/render/quality/post_process_manager.h"
#include "client/world/environment/rain_manager.h"

namespace client {

LUA_EXPOSE(WeatherEnum);

void WeatherManager::Init() {
  LUA_METHOD(Init);
  Show(true);
}

void WeatherManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (Rains()) RainManager::Instance()->Tick(deltaTime);
}

void WeatherManager::Show(bool shows) {
  LUA_METHOD(Show, shows);
  bool rained = Rains();
  isShown_ = shows;
  FollowRain(rained);
}

void WeatherManager::Run() {
  LUA_METHOD(Run);
  bool rained = Rains();
  isRun_ = true;
  FollowRain(rained);
}
void WeatherManager::Stop() {
  LUA_METHOD(Stop);
  bool rained = Rains();
  isRun_ = false;
  FollowRain(rained);
}

// Begins or ends the rain when the weather itself stays as it is, but begins or ceases to run or to
// show.
void WeatherManager::FollowRain(bool rained) {
  LUA_METHOD(FollowRain, rained);
  if (Rains() == rained) return;
  rained ? EndRain(false) : SetRain();
}

void WeatherManager::Pause(int wEum) {
  LUA_METHOD(Pause, wEum);
  // Asked before isRun_ falls, since Rains() would be false afterwards and the rain would never
  // hear of the pause.
  if (Rains()) RainManager::Instance()->Pause();
  isRun_ = false;
}

void WeatherManager::Resume() {
  LUA_METHOD(Resume);
  isRun_ = true;
  // Hidden weather only takes the flag; a later Show(true) then starts the rain through
  // FollowRain.
  if (isShown_) IsRain() ? RainManager::Instance()->Resume() : SetFine(false);
}
void WeatherManager::Resume(bool fine) {
  LUA_METHOD_N(2, Resume, fine);
  isRun_ = true;
  curEum_ = static_cast<int>(WeatherEnum::Fine);
  SetFine(false);
}

void WeatherManager::ChangeWeather(int wEum) {
  LUA_METHOD(ChangeWeather, wEum);
  bool rained = Rains();
  // None is -1, Fine 0 and Rain 1, so -1 to 1 pass, while 2, which is Max, is told as a slip.
  if (wEum < static_cast<int>(WeatherEnum::None) || wEum >= static_cast<int>(WeatherEnum::Max))
    TellSlip("There is no weather " + std::to_string(wEum));
  curEum_ = wEum;
  if (!isRun_ || !isShown_) return;
  if (IsRain()) return SetRain();
  // None ends the rain only if it was raining, whereas Fine asks for it each time, even from fine
  // to fine.
  if (rained || wEum == static_cast<int>(WeatherEnum::Fine)) SetFine(true);
}

bool WeatherManager::Rains() const {
  LUA_METHOD(Rains);
  return isRun_ && isShown_ && IsRain();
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
  if (isShown_) EndRain(fadeOut);
}
void WeatherManager::EndRain(bool fadeOut) {
  LUA_METHOD(EndRain, fadeOut);
  RainManager::Instance()->StopfadeOut(fadeOut);
  PostProcessManager::Instance()->SetRain(false);
}
void WeatherManager::SetRain() {
  LUA_METHOD(SetRain);
  if (isShown_) RainManager::Instance()->Run();
}

const PlayerLeaves weather("weather", [] {
  Ref<WeatherManager> weather = WeatherManager::InstanceIfAlive();
  if (!weather) return;
  // Stop comes before Dispose, so that rain still falling ends at once, without a fade.
  weather->Stop();
  weather->Dispose();
});

}  // namespace client

template class client::ManagerBase<client::WeatherManager>;
