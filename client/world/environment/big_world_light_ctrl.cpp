/*
 * Plays a list of light changes on one light and on the scene's ambient light. Play and PlayBack
 * set the direction, the first index and zeroed clocks through Begin; each update while playing
 * then adds the frame's time, moves to the stretch that this time falls in and writes its blended
 * values. Playing ends once the index leaves the list at either end.
 */
#include "client/world/environment/big_world_light_ctrl.h"

#include "engine/base/record.h"
#include "engine/frame/time.h"
#include "engine/graphics/scene_look.h"
#include "engine/scene/scene_object.h"

namespace client {

BigWorldLightCtrl::BigWorldLightCtrl() {
  LUA_CONSTRUCTOR(BigWorldLightCtrl);
  join(engine::Pass::Update);
}

// Takes the light on the same object, whatever MainLight held before. With none there, the ambient
// light isn't changed either.
void BigWorldLightCtrl::start() {
  LUA_METHOD(start);
  MainLight = object()->get<engine::Light>();
}

void BigWorldLightCtrl::Play() {
  LUA_METHOD(Play);
  Begin(PlayType::Forward, 0);
}
void BigWorldLightCtrl::PlayBack() {
  LUA_METHOD(PlayBack);
  Begin(PlayType::Backward, static_cast<int>(CLDatas.size()) - 1);
}
void BigWorldLightCtrl::Begin(PlayType direction, int first) {
  LUA_METHOD(Begin, direction, first);
  isPlaying_ = true;
  playType_ = direction;
  lerpIdx_ = first;
  lastTime_ = passTotalClipLength_ = 0;
}

void BigWorldLightCtrl::update() {
  LUA_METHOD(update);
  if (!isPlaying_) return;
  lastTime_ += engine::Time::delta();
  UpdateLerpIdx(lastTime_);
  UpdateWorldLightColor();
}

const ColorLerpData* BigWorldLightCtrl::Current() const {
  return lerpIdx_ >= 0 && lerpIdx_ < std::ssize(CLDatas) ? &CLDatas[lerpIdx_] : nullptr;
}

void BigWorldLightCtrl::UpdateLerpIdx(float totalTime) {
  LUA_METHOD(UpdateLerpIdx, totalTime);
  const ColorLerpData* current = Current();
  // A long frame may pass several stretches. With lengths 2 and 3, a time of 2.5 leads to index 1
  // with 2 seconds passed, so 0.5 seconds count for the second stretch.
  while (current && totalTime - passTotalClipLength_ > current->Length) {
    passTotalClipLength_ += current->Length;
    lerpIdx_ += playType_ == PlayType::Forward ? 1 : -1;
    current = Current();
  }
  if (!current) isPlaying_ = false;
}

void BigWorldLightCtrl::UpdateWorldLightColor() {
  LUA_METHOD(UpdateWorldLightColor);
  const ColorLerpData* current = Current();
  Ref<engine::Light> light = MainLight;
  if (!light || !current) return;
  float passed = engine::divide(lastTime_ - passTotalClipLength_, current->Length, 1);
  // Backwards, the curve is read from its end: a quarter of the way in it is taken at 0.75, so the
  // light goes from the To values back to the From values.
  float share = current->AnimCurve.evaluate(playType_ == PlayType::Forward ? passed : 1 - passed);
  light->color = engine::lerp(current->LightColorFrom, current->LightColorTo, share);
  light->intensity = engine::lerp(current->LightIntensityFrom, current->LightIntensityTo, share);
  engine::sceneLook().ambientLight =
      engine::lerp(current->AmbientColorFrom, current->AmbientColorTo, share);
}

void BigWorldLightCtrl::Make() {
  LUA_METHOD(Make);
  InitAnimCurve();
}
void BigWorldLightCtrl::InitAnimCurve() {
  LUA_METHOD(InitAnimCurve);
  for (ColorLerpData& stretch : CLDatas) {
    stretch.AnimCurve.add(0, 0);
    stretch.AnimCurve.add(1, 1);
  }
}

REGISTER_TYPE(BigWorldLightCtrl);

}  // namespace client
