#include "client/castles/castle_manager.h"
#include "client/city/buildings/rbuilding_view.h"
#include "client/core/threads/task_manager.h"
#include "engine/frame/time.h"

namespace client {

using engine::Renderer;
using engine::ShaderValues;

namespace {

const engine::ShaderName night = "_Night";

}  // namespace

void RBuildingView::TickBuilding(float deltaTime) {
  LUA_METHOD(TickBuilding, deltaTime);
  UpdateBuildingProcess(deltaTime);
  TickHitEffect();
}

void RBuildingView::OnHitEffect(float hitLeftTime, bool closeEmssion) {
  LUA_METHOD(OnHitEffect, hitLeftTime, closeEmssion);
  flash_.Begin(hitLeftTime, closeEmssion);
  flash_.Show(parts_);
}
void RBuildingView::TickHitEffect() {
  LUA_METHOD(TickHitEffect);
  if (!flash_.isOn()) return;
  flash_.Tick(parts_);
  ShowRim();
}
void RBuildingView::ResetFromHit(bool Immediate) {
  LUA_METHOD(ResetFromHit, Immediate);
  flash_.End(parts_, Immediate);
  ShowRim();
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
  lamps_.Switch(on && shown_);
  OpenEmission(on, 1);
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
  parts_.ChangeValues([&](Renderer&, ShaderValues& values) { values.set(night, value); });
}

}  // namespace client
