#include "client/battle/armies/effects/arm_not_follow_effect.h"

#include "client/battle/armies/effects/hide_with_army.h"

namespace client {

// Takes the seconds and the place. Without a point, which the rules read as zero, the
// effect is put where the army stands by now.
void ArmNotFollowEffect::TakeValues(const Args& parms) {
  LUA_METHOD(TakeValues, parms);
  allTime_ = parms.empty() ? -1 : parms.Get<float>(0);
  startPos_ = GetArmPos();
  auto point = parms.size() < 2 ? engine::Vec2() : parms.Get<engine::Vec2>(1);
  if (point != engine::Vec2()) startPos_ = {point.x, startPos_.y, point.y};
  currTime_ = 0;
  isHidden_ = false;
  HideWithArmy();  // the army may be gone when the model comes
}
void ArmNotFollowEffect::ReShowEffectData() {
  LUA_METHOD(ReShowEffectData);
  ShowArmEffect();
}

void ArmNotFollowEffect::ResLoadBack() {
  LUA_METHOD(ResLoadBack);
  effectObject_->setPosition(startPos_);
}
void ArmNotFollowEffect::ShowArmEffect() {
  LUA_METHOD(ShowArmEffect);
  ArmEffectBase::ShowArmEffect();
  currStage = ArmEffectStage::ShowIng;
  if (!effectObject_) return;
  effectObject_->setPosition(startPos_);
  HideWithArmy();
}

// Hides the effect while fog or stealth hide its army. When the army goes, an effect
// that was seen stays.
void ArmNotFollowEffect::HideWithArmy() {
  LUA_METHOD(HideWithArmy);
  Ref<LArm> army = ArmManager::Instance()->GetArmy(armId);
  if (army) isHidden_ = army->isStealth() || army->IsArmInFog();
  if (effectObject_) Hide(effectObject_->object(), isHidden_);
}

void ArmNotFollowEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (isHidden_) HideWithArmy();
  if (allTime_ <= 0) return;
  currTime_ += deltaTime;
  if (allTime_ < currTime_) CloseEffect();
}

}  // namespace client
