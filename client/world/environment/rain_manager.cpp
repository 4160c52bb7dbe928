/*
 * Fades the picture between fine weather and rain, and leaves the drops to one of two states,
 * chosen by the camera's height band. look_ holds how rainy the picture is, from 0 to 1; ShowLook
 * passes it on to the shaders and the colour grading. Run, StopfadeOut, Pause and Resume set the
 * look and the effect on the screen, while Tick picks the state. They also share lastRainState_:
 * once LeaveState has emptied it, the next Tick that gets as far as choosing a state enters it
 * afresh.
 */
#include "client/world/environment/rain_manager.h"

#include <algorithm>
#include <cmath>

#include "client/assets/awaited_assets.h"
#include "client/core/logger.h"
#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/core/threads/task.h"
#include "client/render/features/kcolor_grading_lut_feature.h"
#include "client/render/quality/post_process_manager.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/environment/rain_in_far.h"
#include "client/world/environment/rain_in_near.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/device/device.h"
#include "engine/frame/time.h"
#include "engine/graphics/shader_values.h"
#include "engine/scene/scene.h"

namespace client {
namespace {

using engine::lerp;

constexpr int firstFarBand = 5;  // first band of camera heights without drops

void ShowWet(bool yes) { engine::shaderGlobals().setKeyword("_RAINY", yes); }

}  // namespace

void RainManager::RainState::Enter(const Ref<RainManager>& rain) { LUA_METHOD(Enter, rain); }
void RainManager::RainState::Exit(const Ref<RainManager>& rain) { LUA_METHOD(Exit, rain); }
void RainManager::RainState::Tick(const Ref<RainManager>& rain, float deltaTime) {
  LUA_METHOD(Tick, rain, deltaTime);
}
void RainManager::RainState::OnDistroy() { LUA_METHOD(OnDistroy); }

void RainManager::Init() {
  LUA_METHOD(Init);
  if (isInit_) return;
  __Start();
  isInit_ = true;
  LoadNowOrLater<engine::Template>(screenModel_, "Models/Prefabs/gfx_common_rain_screen", this,
                                   [this](const auto& model) { OnScreenModel(model); });
}

void RainManager::OnScreenModel(const Ref<engine::Template>& model) {
  LUA_METHOD(OnScreenModel, model);
  Ref<engine::SceneObject> effect = engine::copy(model);
  if (!effect) return;
  // The model may come long after Run or Pause, so it takes the visibility that ShowScreenEffect
  // noted last.
  effect->setActive(showsScreen_);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetBigWorldCamera();
  if (camera) effect->transform()->setParent(camera->transform(), false);
  // Clears the offset, turn and scale that the copy brought along, so that it sits exactly at the
  // camera.
  effect->transform()->setLocalPosition({});
  effect->transform()->setLocalRotation(engine::Quat::identity);
  effect->transform()->setLocalScale(engine::Vec3::one);
  rainScreenEffect_ = effect;
}

void RainManager::__Start() {
  LUA_METHOD(__Start);
  nearState_ = New<RainInNear>();
  farState_ = New<RainInFar>();
  // It rains even if the rules don't answer.
  engine::guarded("GlobalConfig.GetWeatherParams", [this] {
    if (auto config = LuaManager::Instance()->GetLuaGlobalTable<LuaTable>("GlobalConfig")) {
      getWeatherParams_ = config.Get<Delegate<std::vector<float>()>>("GetWeatherParams");
    }
    if (getWeatherParams_) ReadLook(getWeatherParams_());
  });
}

void RainManager::ReadLook(const std::vector<float>& params) {
  LUA_METHOD(ReadLook, params);
  // The order is fixed: 0 to 2 are the rainy colour, 3 and 4 its contrast and saturation, 5 to 9
  // the same for fine weather, and 10 the seconds of a fade. A shorter answer changes nothing, and
  // the values from before stay.
  if (params.size() < 11) return Logger::LogError("GetWeatherParams must answer 11 numbers");
  RainyColor = {params[0], params[1], params[2], 1};
  RainyCoRntrastAndSaturation = {params[3], params[4]};
  FineColor = {params[5], params[6], params[7], 1};
  FineContrastAndSaturation = {params[8], params[9]};
  timeOFineToRainy_ = params[10];
}

void RainManager::Destroy() {
  LUA_METHOD(Destroy);
  ShowWet(false);
  screenModel_.Release();
  engine::destroy(rainScreenEffect_.lock());
  for (Ref<RainState>* state : {&nearState_, &farState_}) {
    // Without an earlier Init there are no states, and the check lets Destroy pass over them.
    if (*state) std::exchange(*state, none)->OnDistroy();
  }
  isInit_ = false;
}

// Rain and fine weather

void RainManager::Run() {
  LUA_METHOD(Run);
  ShowWet(true);
  // Must come before Fade, which needs the colours and the duration that Init reads from the
  // rules.
  Init();
  PostProcessManager::Instance()->SetRain(false);
  Fade(false);
  ShowScreenEffect(true);
}

// The drops and the screen effect go at once in both cases; fadeOut only decides whether the
// picture's colours follow slowly or jump to fine weather.
void RainManager::StopfadeOut(bool fadeOut) {
  LUA_METHOD(StopfadeOut, fadeOut);
  ShowWet(false);
  if (fadeOut) {
    Fade(true);
  } else {
    StopFade();
    ShowLook(0);
  }
  LeaveState();
  ShowScreenEffect(false);
}

void RainManager::Pause() {
  LUA_METHOD(Pause);
  // A fade that is under way goes on counting but shows nothing while this is set, so it can't
  // overwrite the fine look below.
  pausePlayRainy_ = true;
  ShowWet(false);
  ShowLook(0);
  LeaveState();
  ShowScreenEffect(false);
}

void RainManager::Resume() {
  LUA_METHOD(Resume);
  // Ends a fade that Pause had silenced and lifts the flag. Full rain then shows at once, even if
  // the pause came in the middle of a fade.
  StopFade();
  ShowWet(true);
  ShowLook(1);
  LeaveState();
  ShowScreenEffect(true);
}

void RainManager::Stop() { LUA_METHOD(Stop); }
void RainManager::Dispose() { LUA_METHOD(Dispose); }

void RainManager::ShowScreenEffect(bool show) {
  LUA_METHOD(ShowScreenEffect, show);
  showsScreen_ = show;
  if (rainScreenEffect_) rainScreenEffect_->setActive(show);
}

void RainManager::LeaveState() {
  LUA_METHOD(LeaveState);
  // Emptied before Exit runs, so a second call finds no state and does nothing.
  if (auto state = std::exchange(lastRainState_, none)) state->Exit(Ref(this));
}

// Look of the picture: 0 is fine, 1 is full rain.

void RainManager::Fade(bool reverse) {
  LUA_METHOD(Fade, reverse);
  StopFade();
  rainyTask_ = TaskManager::CreateTask(PlayRainy(reverse, timeOFineToRainy_), none);
}

void RainManager::StopFade() {
  LUA_METHOD(StopFade);
  // Cleared here because Fade calls this first: a fade begun after a pause would otherwise stay
  // invisible.
  pausePlayRainy_ = false;
  if (rainyTask_) std::exchange(rainyTask_, none)->Stop();
}

// Fades from the present look on, which may be the wanted one already.
engine::Routine RainManager::PlayRainy(bool reverse, float time) {
  LUA_ROUTINE(PlayRainy, reverse, time);
  // Starts at the point where the fade would show the present look. With 4 seconds and look_ at
  // 0.25, a fade to rain starts at 1 and takes 3 more seconds; a reverse one starts at 3, shows 1
  // - 0.75 = 0.25 and takes 1. With a time of 0 the loop is skipped, so nothing is divided by 0.
  for (float passed = time * (reverse ? 1 - look_ : look_); passed < time;) {
    float share = passed / time;
    if (!pausePlayRainy_) ShowLook(reverse ? 1 - share : share);
    passed += engine::Time::delta();
    co_await engine::nextFrame();
  }
  // The loop stops before share reaches 1, so the exact end is set here. RainInNear relies on it:
  // only when "_Rainy" equals 1 do its new squares look as if it had rained there for a while.
  if (!pausePlayRainy_) ShowLook(reverse ? 0 : 1);
}

void RainManager::ShowLook(float rain) {
  LUA_METHOD(ShowLook, rain);
  look_ = rain;
  engine::shaderGlobals().set("_Rainy", rain);
  Ref<PostProcessManager> picture = PostProcessManager::Instance();
  engine::Color filter = lerp(FineColor, RainyColor, rain);
  picture->SetColorAdjustmentsColorFilter(filter.r, filter.g, filter.b, filter.a);
  // x is the contrast and y the saturation, as ReadLook stores them.
  engine::Vec2 both = lerp(FineContrastAndSaturation, RainyCoRntrastAndSaturation, rain);
  picture->SetColorAdjustmentsConstrast(both.x);
  picture->SetColorAdjustmentsSaturation(both.y);
  // Comes after the new values, from which the grading is to be worked out.
  SetColorLutStatic(true);
}

// Has the texture worked out anew by which the world's colours are graded. The flag
// changes nothing.
void RainManager::SetColorLutStatic(bool flag) {
  LUA_METHOD(SetColorLutStatic, flag);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetBigWorldCamera();
  if (!camera || !camera->object()->get<engine::CameraSettings>()) return;
  Vorn::Rendering::KColorGradingLutFeature::K_Params()->immediately = true;
}

// Drops of the rain

void RainManager::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Ref<engine::Camera> camera = CameraManager::Instance()->GetBigWorldCamera();
  if (!isInit_ || !camera) return;
  CaculateNearPlaneDimensions(camera);
  Ref<RainState> state = CheckRainState();
  if (state != lastRainState_) {
    // The old state puts its drops away before the new one lays out its own. On the first Tick
    // there is none to leave.
    LeaveState();
    lastRainState_ = state;
    state->Enter(Ref(this));
  }
  state->Tick(Ref(this), deltaTime);
}

Ref<RainManager::RainState> RainManager::CheckRainState() {
  LUA_METHOD(CheckRainState);
  std::optional<LodData> band = LodManager::Instance()->GetCurLod();
  // Without a known band the camera counts as near the ground, and drops are shown.
  int id = band ? band->Id : 0;
  // Whole-number division makes this a switch: bands 0 to 4 give 0, band 5 gives 1, and band 12
  // gives 2, which is cut to 1. It changes at the same band as the state below.
  PostProcessManager::Instance()->SetRainIndensity(
      static_cast<float>(std::min(id / firstFarBand, 1)));
  return id < firstFarBand ? nearState_ : farState_;
}

// Shaders let the rain fall through a box as wide as what the camera sees farthest away.
void RainManager::CaculateNearPlaneDimensions(const Ref<engine::Camera>& cam) {
  LUA_METHOD(CaculateNearPlaneDimensions, cam);
  cam->setProjectionMatrix(std::nullopt);
  // Height of the view at the far plane. With a field of view of 60 degrees and a far plane at 100
  // it is 2 * 100 * tan(30°), about 115; a ratio of 2 makes the box about 231 wide, half of it on
  // each side of the camera.
  float height = 2 * cam->farPlane * std::tan(cam->fieldOfView / 2 * engine::degreesToRadians);
  float width = height * cam->ratio();
  engine::Mat4 box = engine::orthographic(-width / 2, width / 2, -height / 2, height / 2,
                                          cam->nearPlane, cam->farPlane);
  engine::shaderGlobals().set("_Telm_RainPrejection", engine::deviceProjection(box, true));
}

}  // namespace client

// Creates the members of ManagerBase for RainManager in this translation unit.
template class client::ManagerBase<client::RainManager>;
