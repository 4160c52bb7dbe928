/*
 * Plays a mark's opening clip and loop when it is shown, and one of two closing clips when it
 * goes. CloseEffect and CloseEffectImmediately start a closing clip, and Tick counts its seconds
 * until TweenHideBack sets WaitReceive. A negative allTime_ means that no closing clip is being
 * timed. Tick also resizes the mark when the army's soldiers come or go.
 */
#include "client/battle/armies/effects/arm_pre_effect.h"

#include "client/battle/armies/arm_manager.h"

namespace client {

using engine::Vec3;

void ArmPreEffect::ReShowEffectData() {
  LUA_METHOD(ReShowEffectData);
  if (!IsShown()) ShowArmEffect();
}
void ArmPreEffect::ResLoadBack() {
  LUA_METHOD(ResLoadBack);
  preAnim_ = effectObject_->object()->get<engine::ClipPlayer>();
}

void ArmPreEffect::ShowArmEffect() {
  LUA_METHOD(ShowArmEffect);
  ArmEffectBase::ShowArmEffect();
  currStage = ArmEffectStage::ShowTween;
  ShowStage(currStage);
  FitArmy();
}

// Whether the army shows soldiers. From afar, or hidden, it has none.
bool ArmPreEffect::HasMen() const {
  LUA_METHOD(HasMen);
  Ref<RArm> army = ArmManager::Instance()->GetRArmy(armId);
  return army && !army->GetArmGroup()->empty();
}
void ArmPreEffect::FitArmy() {
  LUA_METHOD(FitArmy);
  constexpr float ofNoMen = 0.5f;
  fitsMen_ = HasMen();
  if (effectObject_) effectObject_->setLocalScale(Vec3::one * (fitsMen_ ? 1 : ofNoMen));
}

void ArmPreEffect::CloseEffect() {
  LUA_METHOD(CloseEffect);
  if (!IsShown()) return;
  currStage = ArmEffectStage::CloseTween;
  ShowStage(ArmEffectStage::CloseTween);
}
void ArmPreEffect::CloseEffectImmediately() {
  // Sets the same stage as CloseEffect but has ShowStage play the fade clip. IsShown isn't asked,
  // so a mark that is already closing changes to the fade clip, timed from zero.
  LUA_METHOD(CloseEffectImmediately);
  currStage = ArmEffectStage::CloseTween;
  ShowStage(ArmEffectStage::CloseIng);
}

void ArmPreEffect::InitTime() {
  LUA_METHOD(InitTime);
  currTime_ = 0;
  allTime_ = -1;
}
void ArmPreEffect::ShowStage(ArmEffectStage stage) {
  LUA_METHOD(ShowStage, stage);
  // Drops the count of an earlier close. Otherwise a mark shown again during its closing clip
  // would be taken away by Tick.
  InitTime();
  if (stage == ArmEffectStage::ShowTween && preAnim_) {
    preAnim_->play("a_ui_armSelMove_start");
    preAnim_->queue("a_ui_armSelMove_loop");
  }
  if (stage != ArmEffectStage::CloseTween && stage != ArmEffectStage::CloseIng) return;
  const char* clip =
      stage == ArmEffectStage::CloseTween ? "a_ui_armSelMove_end" : "a_ui_armSelMove_fade";
  // Without a clip the mark goes at once, also while its model loads.
  if (!preAnim_ || !preAnim_->play(clip)) return TweenHideBack();
  allTime_ = preAnim_->length(clip);
}

void ArmPreEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ArmEffectBase::Tick(deltaTime);
  if (HasMen() != fitsMen_) FitArmy();
  if (allTime_ < 0) return;
  currTime_ += deltaTime;
  if (allTime_ < currTime_) TweenHideBack();
}
void ArmPreEffect::TweenHideBack() {
  LUA_METHOD(TweenHideBack);
  currStage = ArmEffectStage::WaitReceive;
  InitTime();
}

}  // namespace client
