/*
 * Gives an army's effect a turn and an optional end: SetEffectData takes both, ShowArmEffect turns
 * the model, and Tick marks the effect for taking back when its time is up.
 */
#include "client/battle/armies/effects/arm_common_effect.h"

namespace client {

using engine::Vec3;

void ArmCommonEffect::SetEffectData(int64_t uid, const std::string& path, float scale,
                                    const Args& parms) {
  LUA_METHOD(SetEffectData, uid, path, scale, parms);
  closeTime_ = parms.empty() ? -1 : parms.Get<float>(0);
  angleY_ = parms.size() > 1 ? parms.Get<float>(1) : 0;
  currTime_ = 0;
  // Comes last, since it may show the effect at once, which already needs the new angle.
  ArmEffectBase::SetEffectData(uid, path, scale, parms);
}
void ArmCommonEffect::ReShowEffectData() {
  LUA_METHOD(ReShowEffectData);
  ArmEffectBase::ReShowEffectData();
  if (effectObject_) ShowArmEffect();
}
void ArmCommonEffect::ResLoadBack() {
  LUA_METHOD(ResLoadBack);
  rest_ = effectObject_->localEulerAngles();
}

// Turns the model anew, since it may have served another army before.
void ArmCommonEffect::ShowArmEffect() {
  LUA_METHOD(ShowArmEffect);
  // Adds to the rotation noted at loading, not to the present one, or two requests of 90 degrees
  // would add up to 180.
  if (effectObject_) effectObject_->setLocalEulerAngles(rest_ + Vec3{0, angleY_, 0});
  ArmEffectBase::ShowArmEffect();
}

void ArmCommonEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ArmEffectBase::Tick(deltaTime);
  if (closeTime_ < 0) return;
  currTime_ += deltaTime;
  if (closeTime_ <= currTime_) currStage = ArmEffectStage::WaitReceive;
}

}  // namespace client
