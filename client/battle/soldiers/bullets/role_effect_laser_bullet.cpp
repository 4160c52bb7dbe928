#include "client/battle/soldiers/bullets/role_effect_laser_bullet.h"

#include "client/battle/armies/attach_obj.h"

namespace client {

using engine::Vec3;

RoleEffectLaserBullet::RoleEffectLaserBullet() : RoleEffectBase(BulletType::laserBullet) {
  LUA_CONSTRUCTOR(RoleEffectLaserBullet);
}

void RoleEffectLaserBullet::DealyToShowing() {
  LUA_METHOD(DealyToShowing);
  isShowAttach_ = false;
  if (ChectToEnd()) return;
  RoleEffectBase::DealyToShowing();
  SetEnmyForward();
}

// Lays the model along the beam. The model looks back to the shooter, and is as long as the beam.
void RoleEffectLaserBullet::SetEnmyForward() {
  LUA_METHOD(SetEnmyForward);
  CacuEndPos();
  Vec3 back = transAgent->position() - endPos;
  transAgent->localScale({1, 1, length(back)});
  transAgent->forward(back);
}
Vec3 RoleEffectLaserBullet::FarEnd() const {
  LUA_METHOD(FarEnd);
  return transAgent->position() - transAgent->forward() * transAgent->localScale().z;
}

void RoleEffectLaserBullet::TickUpdate() {
  LUA_METHOD(TickUpdate);
  TryPlayAttachEffect();
  if (bulletItem_->maxTime > 0) return;
  CaculateCurrPos();
  SetEnmyForward();
  UpdateAttachEffectPos();
}

void RoleEffectLaserBullet::UpdateAttachEffectPos() {
  LUA_METHOD(UpdateAttachEffectPos);
  if (attachEffect_) attachEffect_->transAgent->position(FarEnd());
}

// Shows the hit effect once the beam has reached the enemy. For beams `speed` is the
// time which that takes.
void RoleEffectLaserBullet::TryPlayAttachEffect() {
  LUA_METHOD(TryPlayAttachEffect);
  if (isShowAttach_ || currTime_ <= startTime_ + bulletItem_->speed) return;
  Ref<AttachObj> hit = GetAttach();
  if (!hit || hit->attachEffect.empty()) return;
  isShowAttach_ = true;
  if (hit->attachTime == 0.01f) return;
  auto effect = effectC_->AddEndEffect(hit->attachEffect, FarEnd(), hit->attachTime, hit->attachQua,
                                       hit->attachScle);
  if (hit->attachTime <= 0.01f) attachEffect_ = effect;
}

void RoleEffectLaserBullet::Receive() {
  LUA_METHOD(Receive);
  RoleEffectBase::Receive();
  if (attachEffect_) attachEffect_->ShowToEnd();
  attachEffect_ = none;
}

}  // namespace client
