/*
 * Keeps the phase of the day and the light that belongs to it. Init stores a TimeFactor for each
 * phase; UpdateEnviroment asks for a gradual change and SetEnvironmentOnce for an immediate one.
 * Both leave their wishes in shared state such as curTime_, nextTime_ and lastDeltaTime_, which
 * Tick turns into light. SetEnviroment with a TimeFactor notes that light in shown_ and passes it
 * on to the sun, the listeners and the bake. Destroy gives the lights back as they were, while the
 * phase, the factors and a pause outlast it for the next Begin.
 */
#include "client/world/environment/enviroment_time_manager.h"

#include <algorithm>
#include <ranges>

#include "client/city/ground/bake_city_road_render.h"
#include "client/core/logger.h"
#include "client/core/manager_bodies.h"
#include "client/core/player_leaves.h"
#include "client/scene/camera_manager.h"
#include "client/world/map/pages/kbig_world_land_bake_render_feature.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/graphics/scene_look.h"
#include "engine/graphics/shader_values.h"

namespace client {
namespace {

using LandBake = Vorn::Rendering::KBigWorldLandBakeRenderFeature;

constexpr int noTime = static_cast<int>(TimeEnum::None);
constexpr int night = static_cast<int>(TimeEnum::Night);

std::string Told(int time) {
  return "EnviromentTimeManager.SetEnviroment" + engine::enumName(static_cast<TimeEnum>(time));
}

void ShowNight(bool yes) { engine::shaderGlobals().setKeyword("_NIGHT_PARAM", yes); }

TimeFactor LightOf(const engine::Light& sun) {
  const engine::SceneLook& look = engine::sceneLook();
  return {.MainLightColor = sun.color,
          .SkyColor = look.skyColor,
          .EquatorColor = look.equatorColor,
          .GroundColor = look.groundColor,
          .MainLightDir = {},
          .MainLightStrength = sun.intensity};
}
void Shine(const Ref<engine::Light>& sun, const TimeFactor& factor) {
  engine::SceneLook& look = engine::sceneLook();
  look.groundColor = factor.GroundColor;
  look.equatorColor = factor.EquatorColor;
  look.skyColor = factor.SkyColor;
  if (!sun) return;  // the sun has gone since
  sun->color = factor.MainLightColor;
  sun->intensity = factor.MainLightStrength;
}

}  // namespace

void EnviromentTimeManager::Init(const Ref<ETParam>& param) {
  LUA_METHOD(Init, param);
  if (isInit_) return;
  for (TimeEnum time : {TimeEnum::Morning, TimeEnum::DayTime, TimeEnum::Dusk, TimeEnum::Night}) {
    factors_[time] = param->GetTFactor(time);
  }
  changeDelay_ = param->ChangeDelay;
  Begin();
}

void EnviromentTimeManager::Begin() {
  LUA_METHOD(Begin);
  if (isInit_ || factors_.empty()) return;
  isInit_ = true;
  isDelaySetOnce_ = false;
  int earlier = std::exchange(curTime_, noTime);  // this world may lack the earlier phase
  // Leaves the light itself to the next Tick; a phase without a factor is logged, and curTime_
  // stays None.
  if (earlier != noTime) SetEnviroment(earlier);
  // A pause that began in another world shows its light here, too.
  if (isPause_ && curTime_ != noTime) SetEnviroment(factors_.at(static_cast<TimeEnum>(curTime_)));
}

void EnviromentTimeManager::Destroy() {
  LUA_METHOD(Destroy);
  listeners_.Clear();
  isInit_ = isDelaySetOnce_ = false;
  lastDeltaTime_ = 0;
  shown_ = began_ = std::nullopt;
  // Each entry also holds the sky's colours from when its sun was first changed. Later entries may
  // hold colours that this class had set, so the oldest goes last and has the final say.
  for (const auto& [sun, before] : std::views::reverse(std::exchange(own_, {}))) {
    Shine(sun.lock(), before);
  }
  ShowNight(false);
  // The next world begins with the phase that the change was leading to, and the pause keys of the
  // bakes are taken back.
  if (std::exchange(isChanging_, false)) {
    curTime_ = nextTime_;
    EnvChangeEnd();
  }
}

const TimeFactor* EnviromentTimeManager::FindFactor(int time) const {
  auto found = factors_.find(static_cast<TimeEnum>(time));
  if (found != factors_.end()) return &found->second;
  Logger::LogError(Told(time) + " not find the key");
  return nullptr;
}

// Phases that the rules ask for

void EnviromentTimeManager::UpdateEnviroment(int nextTime) {
  LUA_METHOD(UpdateEnviroment, nextTime);
  if (nextTime == noTime) return;
  if (!isInit_) {
    curTime_ = nextTime;
    nextTime_ = noTime;
    return;
  }
  if (!FindFactor(nextTime)) return;
  // A pause keeps the start and the passed time of a running change; only its goal moves.
  if (isPause_) {
    nextTime_ = nextTime;
    if (!isChanging_) return;
    UpdateMultiLight(nextTime);  // the light that is changing now leads there
    ShowNight(curTime_ == night || nextTime == night);
    return;
  }
  if (curTime_ == noTime) {
    nextTime_ = nextTime;
    SetEnviroment(nextTime);
  } else if (isChanging_ && nextTime != nextTime_) {
    // The old goal counts as the present phase, though it wasn't reached. The blend still starts
    // from the light that shows: halfway from dusk to night, a call for morning goes on from that
    // half-dark light.
    curTime_ = nextTime_;
    StartChange(nextTime);
  } else if (!isChanging_ && nextTime != curTime_) {
    StartChange(nextTime);
  } else if (!isChanging_ && isStatic_) {
    // The phase is right, but SetStaticEnviroment has covered its light, so it is shown again.
    SetEnvironmentOnce(nextTime);
  }
  ShowNight(curTime_ == night || (isChanging_ && nextTime_ == night));
}

void EnviromentTimeManager::StartChange(int next) {
  LUA_METHOD(StartChange, next);
  nextTime_ = next;
  isChanging_ = true;
  // Zero tells Tick that the change has yet to begin.
  lastDeltaTime_ = 0;
  UpdateMultiLight(next);
}

void EnviromentTimeManager::SetEnviroment(int time) {
  LUA_METHOD(SetEnviroment, time);
  SetEnvironmentOnce(time);
}
void EnviromentTimeManager::Reset(int time) {
  LUA_METHOD(Reset, time);
  SetEnviroment(time);
}

// Changes the phase without a blend. The light follows in the next Tick that isn't paused; a
// running change is dropped, and its pause of the bakes ends with it.
void EnviromentTimeManager::SetEnvironmentOnce(int time) {
  LUA_METHOD(SetEnvironmentOnce, time);
  if (!isInit_) {
    curTime_ = time;  // the next world begins with this phase
    return Logger::LogWarning(Told(time) + " error: not inital");
  }
  if (!FindFactor(time)) return;
  curTime_ = time;
  lastDeltaTime_ = 0;
  isDelaySetOnce_ = true;
  if (std::exchange(isChanging_, false)) EnvChangeEnd();
  ShowNight(time == night);
  UpdateMultiLight(time);
}

void EnviromentTimeManager::SetStaticEnviroment(int time) {
  LUA_METHOD(SetStaticEnviroment, time);
  if (!isInit_) return Logger::LogWarning(Told(time) + " error: not inital");
  const TimeFactor* factor = FindFactor(time);
  if (!factor) return;
  ShowNight(time == night);
  SetEnviroment(*factor);
  // Must follow SetEnviroment, which clears the flag. curTime_ keeps the phase that was there
  // before.
  isStatic_ = true;
  UpdateMultiLight(time);
}

void EnviromentTimeManager::Pause() {
  LUA_METHOD(Pause);
  isPause_ = true;
}
void EnviromentTimeManager::Pause(int time) {
  LUA_METHOD_N(2, Pause, time);
  if (!std::exchange(isPause_, true)) SetEnvironmentOnce(time);
}

void EnviromentTimeManager::Resume() {
  LUA_METHOD(Resume);
  isPause_ = false;
}
void EnviromentTimeManager::Resume(int time) {
  LUA_METHOD_N(2, Resume, time);
  // Cleared first, or UpdateEnviroment would take its paused branch and start no change.
  isPause_ = false;
  UpdateEnviroment(time);
}

int EnviromentTimeManager::GetCurTime() const {
  LUA_METHOD(GetCurTime);
  return curTime_;
}

// Light that shows

void EnviromentTimeManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!isInit_ || isPause_) return;
  if (std::exchange(isDelaySetOnce_, false) && curTime_ != noTime) {
    SetEnviroment(factors_.at(static_cast<TimeEnum>(curTime_)));
  }
  if (!isChanging_) return;
  if (lastDeltaTime_ == 0) {
    began_ = shown_;  // the present light may be on the way to another phase
    EnvChangeBagen();
  }
  // With a changeDelay_ of 2 and frames of 0.5 seconds, the shares are 0, 0.25, 0.5 and 0.75, and
  // the fifth frame ends the change. A delay of 0 skips the blend, so nothing is divided by it.
  if (lastDeltaTime_ < changeDelay_) {
    float passed = lastDeltaTime_;
    lastDeltaTime_ += deltaTime;  // time counts first: the change ends even if a listener fails
    LerpEnviroment(curTime_, nextTime_, passed / changeDelay_);
    return;
  }
  // The state is settled before the listeners hear of the light, so they find the new phase.
  lastDeltaTime_ = 0;
  isChanging_ = false;
  curTime_ = nextTime_;
  ShowNight(curTime_ == night);
  // The last step may not have led all the way to the new phase.
  SetEnviroment(factors_.at(static_cast<TimeEnum>(curTime_)));
  EnvChangeEnd();
}

void EnviromentTimeManager::LerpEnviroment(int src, int dst, float lerp) {
  LUA_METHOD(LerpEnviroment, src, dst, lerp);
  const TimeFactor *from = began_ ? &*began_ : FindFactor(src), *to = FindFactor(dst);
  if (!from || !to) return;
  // Parts that aren't blended, such as MainLightDir, come from the goal.
  TimeFactor factor = *to;
  for (auto part : {&TimeFactor::MainLightColor, &TimeFactor::SkyColor, &TimeFactor::EquatorColor,
                    &TimeFactor::GroundColor}) {
    factor.*part = engine::lerp(from->*part, to->*part, lerp);
  }
  factor.MainLightStrength = engine::lerp(from->MainLightStrength, to->MainLightStrength, lerp);
  SetEnviroment(factor);
}

void EnviromentTimeManager::SetEnviroment(const TimeFactor& factor) {
  LUA_METHOD_N(2, SetEnviroment, factor);
  shown_ = factor;
  isStatic_ = false;
  ChangeShowLight();
}

// Each camera mode has a sun of its own.
void EnviromentTimeManager::ChangeShowLight() {
  LUA_METHOD(ChangeShowLight);
  Ref<engine::Light> sun = CameraManager::Instance()->GetCurSceneMainLight();
  if (shown_ && sun) {
    auto isIt = [&](const auto& known) { return known.first == sun; };
    // Has to come before Shine: the entry for a sun keeps its light as it was before this class
    // changed it.
    if (std::ranges::none_of(own_, isIt)) own_.emplace_back(sun, LightOf(*sun));
    Shine(sun, *shown_);
  }
  listeners_.Tell([](IEnvLightChanged& listener) { listener.OnEnvLightChanged(); });
  LandBake::Bake();
}

void EnviromentTimeManager::RegisterAction(const Ref<IEnvLightChanged>& action) {
  LUA_METHOD(RegisterAction, action);
  listeners_.Add(action);
}
void EnviromentTimeManager::UnregisterAction(const Ref<IEnvLightChanged>& action) {
  LUA_METHOD(UnregisterAction, action);
  listeners_.Remove(action);
}

// The ban on building lights is lifted for night only. In a change this goes by the goal, so it
// switches at the start and not at the end.
void EnviromentTimeManager::UpdateMultiLight(int time) {
  LUA_METHOD(UpdateMultiLight, time);
  BigWorldManager::Instance()->BanGameBuildingLight(time != night);
}

// While a change runs, the light differs from frame to frame, so both bakes get a pause key. Tick,
// SetEnvironmentOnce and Destroy can each end a change and must then call EnvChangeEnd.
void EnviromentTimeManager::EnvChangeBagen() {
  LUA_METHOD(EnvChangeBagen);
  BakeCityRoadRender::Instance()->AddPauseBakeKey(PauseBakeKey::EnvChange);
  LandBake::AddPauseBakeKey(PauseBakeKey::EnvChange);
}
void EnviromentTimeManager::EnvChangeEnd() {
  LUA_METHOD(EnvChangeEnd);
  BakeCityRoadRender::Instance()->RemovePauseBakeKey(PauseBakeKey::EnvChange);
  LandBake::RemovePauseBakeKey(PauseBakeKey::EnvChange);
}

// Doesn't create the manager if there is none. Resume is needed because the new phase shows only
// in a Tick that isn't paused; where no phase has been chosen yet, none is set.
const PlayerLeaves timeOfDay("time of day", [] {
  Ref<EnviromentTimeManager> day = EnviromentTimeManager::InstanceIfAlive();
  if (!day) return;
  day->Resume();
  bool chosen = day->GetCurTime() != static_cast<int>(TimeEnum::None);
  if (chosen) day->Reset(static_cast<int>(TimeEnum::DayTime));
});

}  // namespace client

template class client::ManagerBase<client::EnviromentTimeManager>;
template class client::ModuleManager<client::EnviromentTimeManager>;
