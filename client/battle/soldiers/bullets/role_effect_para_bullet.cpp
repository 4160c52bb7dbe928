#include "client/battle/soldiers/bullets/role_effect_para_bullet.h"

#include "engine/frame/time.h"

namespace client {

using engine::Vec3;

RoleEffectParaBullet::RoleEffectParaBullet() { LUA_CONSTRUCTOR(RoleEffectParaBullet); }
BulletType RoleEffectParaBullet::showType() const {
  LUA_GET(showType);
  return BulletType::paraBullet;
}

void RoleEffectParaBullet::DealyToShowing() {
  LUA_METHOD(DealyToShowing);
  if (ChectToEnd()) return;
  RoleEffectBase::DealyToShowing();
  startPos = transAgent->position();
  CacuEndPos();
  speed_ = bulletItem_->speed;
  arc_ = Arc(startPos, endPos, 0);
  arc_.height = arc_.total / 2;
  transAgent->eulerAngles({-45, arc_.heading, transAgent->eulerAngles().z});
}

void RoleEffectParaBullet::TickUpdate() {
  LUA_METHOD(TickUpdate);
  arc_.step(speed_ * engine::Time::delta());
  if (arc_.isSecondHalf()) speed_ += bulletItem_->otherParm.otherParm3;
  transAgent->forward(arc_.place - transAgent->position());
  transAgent->position(arc_.place);
  if (!arc_.isOver()) return;
  ShowAttach();
  ShowToEnd();
}

}  // namespace client
