/*
 * Drives what changes on a building over time: the progress of its site and the flash of a hit on
 * each tick, and its night light through two tasks. A wish for light enters at
 * ControlBuildingLight, waits out its delay in OnShowBuildingLight and reaches OpenEmission, which
 * starts a fade only if the state differs. The fade keeps its value in look_.night, where the next
 * fade picks it up.
 */
#include "client/castles/castle_manager.h"
#include "client/city/buildings/rbuilding_view.h"
#include "client/core/threads/task_manager.h"
#include "engine/frame/time.h"

namespace client {

namespace {

const engine::ShaderName night = "_Night";

void End(Ref<Task>& task) {
  if (task) std::exchange(task, none)->Stop();
}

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
  // ShowRim does nothing while the flash is on, so the rim comes back in the tick that finds the
  // flash over.
  ShowRim();
}
void RBuildingView::ResetFromHit(bool Immediate) {
  LUA_METHOD(ResetFromHit, Immediate);
  flash_.End(parts_, Immediate);
  ShowRim();
}

// Lights of the building at night

void RBuildingView::ControlBuildingLight(bool bShow, float delayTime) {
  LUA_METHOD(ControlBuildingLight, bShow, delayTime);
  // A new wish cancels the one still waiting, even if the light already is as wanted: "on" with a
  // delay of 2, then "off" a second later, leaves a seen building dark.
  End(lightTask_);
  if (bShow == emissionEnable_) return;
  lightTask_ = TaskManager::CreateTask(OnShowBuildingLight(bShow, delayTime), none);
}

engine::Routine RBuildingView::OnShowBuildingLight(bool show, float delayTime) {
  LUA_ROUTINE(OnShowBuildingLight, show, delayTime);
  if (IsSeen()) co_await engine::seconds(delayTime);
  // Without a model emissionEnable_ stays as it was, so the same wish isn't taken for a repeat
  // later.
  if (!model_) co_return;
  bool on = bInit && show && !CastleManager::Instance()->bBanBuildingLight;
  lamps_.Switch(on && shown_);
  OpenEmission(on, 1);
}

void RBuildingView::OpenEmission(bool enable, float duration) {
  LUA_METHOD(OpenEmission, enable, duration);
  if (std::exchange(emissionEnable_, enable) != enable) FadeNight();
}

// Lights of a building that nobody sees change at once: the player may come back to a castle
// that was hidden.
bool RBuildingView::IsSeen() const {
  LUA_METHOD(IsSeen);
  Ref<engine::Transform> root = modelRoot_;
  return building_ && building_->isShowing && root && root->object()->activeInHierarchy();
}

// Fades the windows from how they are lit now, as the last change may not be over.
void RBuildingView::FadeNight() {
  LUA_METHOD(FadeNight);
  float end = emissionEnable_ ? 1 : 0;
  StopNight();
  if (IsSeen()) {
    // A fade broken off at 0.4 goes on from 0.4; without any earlier value, lighting up starts at
    // 0.
    float start = look_.night.value_or(1 - end);
    nightTask_ = TaskManager::CreateTask(PlayNight(1, start, end), none);
  } else {
    UpDateBuildNightValue(end, end, end);
  }
}

engine::Routine RBuildingView::PlayNight(float time, float startVal, float endVal) {
  LUA_ROUTINE(PlayNight, time, startVal, endVal);
  // The time is added before the value is set, so the last step lies beyond the end: steps of 0.4
  // give 0.4, 0.8 and 1.2, and the fade doesn't stop short at 0.8.
  for (float passed = 0; passed <= time && bInit;) {
    passed += engine::Time::delta();
    UpDateBuildNightValue(startVal, endVal, engine::divide(passed, time, 1.f));
    co_await engine::nextFrame();
  }
}

void RBuildingView::StopNight() {
  LUA_METHOD(StopNight);
  End(nightTask_);
}

void RBuildingView::UpDateBuildNightValue(float startVal, float endVal, float process) {
  LUA_METHOD(UpDateBuildNightValue, startVal, endVal, process);
  look_.night = engine::lerp(startVal, endVal, process);
  ShowNight();
}
void RBuildingView::ShowNight() {
  LUA_METHOD(ShowNight);
  if (look_.night) parts_.Set(night, *look_.night);
}

void RBuildingView::LightLike(const Ref<RBuildingView>& other) {
  LUA_METHOD(LightLike, other);
  emissionEnable_ = other->emissionEnable_;
  look_.night = other->look_.night;
  if (emissionEnable_ || look_.night) FadeNight();
}

}  // namespace client
