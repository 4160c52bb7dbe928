#include "client/castles/castle_manager.h"
#include "client/city/buildings/rbuilding_view.h"
#include "client/core/game_define.h"
#include "client/core/threads/task_manager.h"
#include "engine/frame/time.h"

namespace client {

using engine::Color;
using engine::Renderer;
using engine::ShaderValues;
using engine::Vec4;

namespace {

const engine::ShaderName rim = "_Fresnel", rimColor = "_FresnelColor", rimPower = "_FresnelPower",
                         emission = "_EmissionColor", night = "_Night";

}  // namespace

void RBuildingView::TickBuilding(float deltaTime) {
  LUA_METHOD(TickBuilding, deltaTime);
  UpdateBuildingProcess(deltaTime);
  TickHitEffect();
}

// The flash of a hit: it comes and goes, and begins at its strongest.

void RBuildingView::OnHitEffect(float hitLeftTime, bool closeEmssion) {
  LUA_METHOD(OnHitEffect, hitLeftTime, closeEmssion);
  hit_.on = true;
  hit_.darkens |= closeEmssion;
  hit_.since = engine::Time::realNow();
  hit_.seconds = hitLeftTime;
  ShowHit();
}

void RBuildingView::ShowHit() {
  LUA_METHOD(ShowHit);
  constexpr float power = 4;
  ChangeValues([&](Renderer& renderer, ShaderValues& values) {
    values.set(rim, 1);
    values.set(rimColor, GameDefine::CITY_HIT_COLOR);
    values.set(rimPower, power);
    if (!hit_.darkens) return;
    Ref<engine::Material> material = renderer.sharedMaterial();
    hit_.emission = material ? material->get<Vec4>(emission) : Vec4();
    values.set(emission, Vec4());
  });
}

void RBuildingView::TickHitEffect() {
  LUA_METHOD(TickHitEffect);
  constexpr float speed = 4, weakest = 0.001f;
  if (!hit_.on || parts_.empty()) return;
  auto passed = static_cast<float>(engine::Time::realNow() - hit_.since);
  float strength = 0.5f + 0.5f * std::cos(passed * speed);
  if (hit_.ending && strength < weakest) return ResetFromHit(true);
  if (!hit_.ending && hit_.seconds > 0 && passed > hit_.seconds) return ResetFromHit(false);
  ChangeValues([&](Renderer&, ShaderValues& values) {
    Color color = values.get<Color>(rimColor);
    color.a = strength;
    values.set(rimColor, color);
  });
}

void RBuildingView::ResetFromHit(bool Immediate) {
  LUA_METHOD(ResetFromHit, Immediate);
  if (!Immediate) {
    hit_.ending = hit_.on;
    return;
  }
  auto hit = std::exchange(hit_, {});
  if (!hit.on) return;
  ChangeValues([&](Renderer&, ShaderValues& values) {
    values.set(rim, 0);
    values.set(rimPower, 1);
    if (hit.darkens) values.set(emission, hit.emission);
  });
}

// Its lights at night

void RBuildingView::ControlBuildingLight(bool bShow, float delayTime) {
  LUA_METHOD(ControlBuildingLight, bShow, delayTime);
  ++lightWishes_;
  if (bShow == emissionEnable_) return;
  TaskManager::CreateTask(OnShowBuildingLight(bShow, delayTime), none);
}

engine::Routine RBuildingView::OnShowBuildingLight(bool show, float delayTime) {
  LUA_ROUTINE(OnShowBuildingLight, show, delayTime);
  int wish = lightWishes_;
  co_await engine::seconds(delayTime);
  if (wish != lightWishes_ || !model_) co_return;
  bool on = bInit && show && !CastleManager::Instance()->bBanBuildingLight;
  SwitchLights(on);
  OpenEmission(on, 1);
}

void RBuildingView::SwitchLights(bool on) {
  LUA_METHOD(SwitchLights, on);
  constexpr int firstLayer = 1;
  for (const auto& light : lights_) {
    if (light) light->layers = on ? firstLayer : 0;
  }
}

void RBuildingView::OpenEmission(bool enable, float duration) {
  LUA_METHOD(OpenEmission, enable, duration);
  if (std::exchange(emissionEnable_, enable) == enable) return;
  float end = enable ? 1 : 0;
  StopNight();
  if (building_ && building_->isShowing) {
    nightTask_ = TaskManager::CreateTask(PlayNight(1, 1 - end, end), none);
  } else {
    UpDateBuildNightValue(end, end, end);
  }
}

engine::Routine RBuildingView::PlayNight(float time, float startVal, float endVal) {
  LUA_ROUTINE(PlayNight, time, startVal, endVal);
  for (float passed = 0; passed <= time && !parts_.empty() && bInit;) {
    passed += engine::Time::delta();
    UpDateBuildNightValue(startVal, endVal, engine::divide(passed, time, 1.f));
    co_await engine::nextFrame();
  }
}

void RBuildingView::StopNight() {
  LUA_METHOD(StopNight);
  if (nightTask_) std::exchange(nightTask_, none)->Stop();
}

void RBuildingView::UpDateBuildNightValue(float startVal, float endVal, float process) {
  LUA_METHOD(UpDateBuildNightValue, startVal, endVal, process);
  float value = engine::lerp(startVal, endVal, process);
  ChangeValues([&](Renderer&, ShaderValues& values) { values.set(night, value); });
}

}  // namespace client
