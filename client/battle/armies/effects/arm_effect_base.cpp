/*
 * Carries an effect from request to pool and back. SetEffectData stores the request and shows the
 * model, or loads it first, in which case OnModel shows it later. While it lives, Tick moves it to
 * its army. Closing only sets the stage to WaitReceive; Receive then hides the model but keeps it,
 * so the next request needs no loading, and Destroy gives it up.
 */
#include "client/battle/armies/effects/arm_effect_base.h"

#include "client/battle/armies/arm_effect_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/effects/hide_with_army.h"
#include "client/presentation/effects/telm_gfx_player.h"

namespace client {

using engine::Vec3;

void ArmEffectBase::SetEffectData(int64_t uid, const std::string& path, float scale,
                                  const Args& parms) {
  LUA_METHOD(SetEffectData, uid, path, scale, parms);
  armId = uid;
  effectPath_ = path;
  effectScale = scale;
  // Set before loading, because OnModel reads the stage to decide whether the model shows or stays
  // hidden.
  currStage = ArmEffectStage::ShowIng;
  TakeValues(parms);
  effectObject_ ? ShowArmEffect() : LoadRes();
}
void ArmEffectBase::ReShowEffectData() {
  LUA_METHOD(ReShowEffectData);
  currStage = ArmEffectStage::ShowIng;
}
void ArmEffectBase::TakeValues(const Args& parms) { LUA_METHOD(TakeValues, parms); }

// Loads the model. One that is missing isn't asked for again, one that went with its scene is.
void ArmEffectBase::LoadRes() {
  LUA_METHOD(LoadRes);
  model_.Wear(effectPath_, ArmEffectManager::Instance()->GetRoot(), this, &ArmEffectBase::OnModel);
}

// The model has come. By now the effect may have ended, or wait in its pool.
void ArmEffectBase::OnModel() {
  LUA_METHOD(OnModel);
  effectObject_ = model_.Model()->transform();
  // Runs once `effectObject_` is set and before the effect is shown, so a kind can read from the
  // model here what its ShowArmEffect or Tick needs.
  ResLoadBack();
  gfxPlayer_ = effectObject_->object()->get<TelmToolkit::TelmGFXPlayer>();
  if (gfxPlayer_) gfxPlayer_->Init();
  IsShown() ? ShowArmEffect() : SetEffectShow(false);
}
void ArmEffectBase::ResLoadBack() { LUA_METHOD(ResLoadBack); }

void ArmEffectBase::ShowArmEffect() {
  LUA_METHOD(ShowArmEffect);
  SetEffectShow(true);
  Tick(0);  // puts the effect into its place before its first picture
}
void ArmEffectBase::SetEffectShow(bool isShow) {
  LUA_METHOD(SetEffectShow, isShow);
  // Before the model has come there is nothing to switch. OnModel makes up for it by the stage of
  // that moment.
  if (!effectObject_) return;
  effectObject_->object()->setActive(isShow);
  if (!gfxPlayer_) return;
  // Stopped even when it is about to play, so that a used model starts from its beginning.
  gfxPlayer_->Stop();
  if (isShow) gfxPlayer_->Play();
}
bool ArmEffectBase::IsShown() const {
  LUA_METHOD(IsShown);
  // CloseTween doesn't count, so a model that comes during it stays hidden.
  return currStage == ArmEffectStage::ShowTween || currStage == ArmEffectStage::ShowIng;
}

void ArmEffectBase::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  Actor::Tick(deltaTime);
  SetPos();
  if (effectObject_ && IsShown()) HideWithArmy(effectObject_->object(), armId);
}
void ArmEffectBase::SetPos() {
  LUA_METHOD(SetPos);
  if (effectObject_) effectObject_->setPosition(GetArmPos());
}
Vec3 ArmEffectBase::GetArmPos() const {
  LUA_METHOD(GetArmPos);
  Ref<RArm> army = ArmManager::Instance()->GetRArmy(armId);
  // Without a view of the army the effect goes to the origin.
  return army ? army->Position() : Vec3();
}
std::string ArmEffectBase::GetPath() const {
  LUA_METHOD(GetPath);
  return effectPath_;
}

void ArmEffectBase::CloseEffect() {
  LUA_METHOD(CloseEffect);
  // Only marks the effect. The model stays visible until Receive hides it.
  currStage = ArmEffectStage::WaitReceive;
}
void ArmEffectBase::CloseEffectImmediately() {
  LUA_METHOD(CloseEffectImmediately);
  currStage = ArmEffectStage::WaitReceive;
}
bool ArmEffectBase::IsWaitReceive() const {
  LUA_METHOD(IsWaitReceive);
  return currStage == ArmEffectStage::WaitReceive;
}

bool ArmEffectBase::IsModelComing() const {
  LUA_METHOD(IsModelComing);
  return model_.IsComing();
}

void ArmEffectBase::Receive() {
  LUA_METHOD(Receive);
  if (effectObject_) effectObject_->setLocalPosition(Vec3());
  SetEffectShow(false);
  currStage = ArmEffectStage::CloseIng;
}
void ArmEffectBase::Destroy() {
  LUA_METHOD(Destroy);
  Actor::Destroy();
  model_.TakeOff();
}

}  // namespace client
