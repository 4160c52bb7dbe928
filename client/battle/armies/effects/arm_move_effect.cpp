/*
 * Fades a model's renderers in and out through one alpha value and turns the model against its
 * army's direction. Showing starts at alpha 0 and tweens to 0.5, after which the stage becomes
 * ShowIng; closing tweens to 0 and then sets WaitReceive. One tween runs at a time, so closing at
 * once, receiving and destroying stop it before the base class does its part.
 */
#include "client/battle/armies/effects/arm_move_effect.h"

#include "client/battle/armies/arm_manager.h"

namespace client {

namespace {

constexpr float shownAlpha = 0.5f;

}  // namespace

void ArmMoveEffect::SetEffectData(int64_t uid, const std::string& path, float scale,
                                  const Args& parms) {
  LUA_METHOD(SetEffectData, uid, path, scale, parms);
  tweenTime_ = parms.empty() ? 0.5f : parms.Get<float>(0);
  ArmEffectBase::SetEffectData(uid, path, scale, parms);
}
void ArmMoveEffect::ResLoadBack() {
  LUA_METHOD(ResLoadBack);
  auto renderers = effectObject_->object()->allInChildren<engine::Renderer>();
  particList_.assign(renderers.begin(), renderers.end());
}

void ArmMoveEffect::ShowArmEffect() {
  LUA_METHOD(ShowArmEffect);
  ArmEffectBase::ShowArmEffect();
  // Fade starts from alpha_, so without this reset the dust would begin at the alpha an earlier
  // fade left.
  ResetColor();
  ShowTween();
}
// Unlike ShowArmEffect this keeps the alpha, so dust at 0.2 rises from 0.2 to 0.5, still over the
// full tweenTime_.
void ArmMoveEffect::ReShowEffectData() {
  LUA_METHOD(ReShowEffectData);
  if (!IsShown()) ShowTween();
}
void ArmMoveEffect::ShowTween() {
  LUA_METHOD(ShowTween);
  currStage = ArmEffectStage::ShowTween;
  Fade(shownAlpha, ArmEffectStage::ShowIng);
}

void ArmMoveEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ArmEffectBase::Tick(deltaTime);
  Ref<LArm> army = ArmManager::Instance()->GetArmy(armId);
  if (effectObject_ && army) effectObject_->setForward(-army->GetCurDir());
}

void ArmMoveEffect::CloseEffect() {
  LUA_METHOD(CloseEffect);
  if (!IsShown()) return;
  // A model that came during the fade would stay hidden.
  if (!effectObject_) return CloseEffectImmediately();
  currStage = ArmEffectStage::CloseTween;
  Fade(0, ArmEffectStage::WaitReceive);
}
void ArmMoveEffect::CloseEffectImmediately() {
  LUA_METHOD(CloseEffectImmediately);
  StopFade();
  ArmEffectBase::CloseEffectImmediately();
}
void ArmMoveEffect::Receive() {
  LUA_METHOD(Receive);
  StopFade();
  ArmEffectBase::Receive();
}
void ArmMoveEffect::Destroy() {
  LUA_METHOD(Destroy);
  StopFade();
  ArmEffectBase::Destroy();
}

void ArmMoveEffect::ResetColor() {
  LUA_METHOD(ResetColor);
  SetAlpha(0);
}
// Remembers the alpha even when no renderer is there, since the next fade starts from it.
void ArmMoveEffect::SetAlpha(float alpha) {
  LUA_METHOD(SetAlpha, alpha);
  alpha_ = alpha;
  for (const Weak<engine::Renderer>& renderer : particList_) {
    Ref<engine::Material> own = renderer ? renderer->material() : none;
    if (own) own->set("_TintColor", engine::Color{1, 1, 1, alpha});
  }
}
void ArmMoveEffect::Fade(float to, ArmEffectStage then) {
  LUA_METHOD(Fade, to, then);
  // Two tweens at once would both write the alpha, and the older one could still set its own final
  // stage.
  StopFade();
  Delegate<void(float)> show{this, &ArmMoveEffect::SetAlpha};
  tweenFide_ = engine::tweenTo<float>([from = alpha_] { return from; }, show, to, tweenTime_)
                   ->onComplete({this, [this, then] { currStage = then; }});
}
void ArmMoveEffect::StopFade() {
  LUA_METHOD(StopFade);
  engine::kill(std::exchange(tweenFide_, none));
}

}  // namespace client
