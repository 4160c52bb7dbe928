/*
 * Flies a bullet along an arc whose ends are fixed when it begins to show. Each tick steps the arc
 * by speed and frame time and moves the bullet there. Once the arc is over, the hit effect shows
 * without a distance check and the bullet ends.
 */
#include "client/battle/soldiers/bullets/role_effect_para_bullet.h"

#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client {

using engine::Vec3;

RoleEffectParaBullet::RoleEffectParaBullet() : RoleEffectBase(BulletType::paraBullet) {
  LUA_CONSTRUCTOR(RoleEffectParaBullet);
}

void RoleEffectParaBullet::DealyToShowing() {
  LUA_METHOD(DealyToShowing);
  if (ChectToEnd()) return;
  RoleEffectBase::DealyToShowing();
  startPos = transAgent->position();
  CacuEndPos();
  speed_ = bulletItem_->speed;
  arc_ = Arc(startPos, endPos, 0);
  arc_.heading = GetAngleToStop(startPos, endPos);
  // The total is known only once the arc exists, so the height follows here: a total of 10 gives a
  // height of 5.
  arc_.height = arc_.total / 2;
  transAgent->eulerAngles({-45, arc_.heading, transAgent->eulerAngles().z});
}

float RoleEffectParaBullet::GetAngleToStop(Vec3 start, Vec3 stop) const {
  LUA_METHOD(GetAngleToStop, start, stop);
  return Arc::headingTo(start, stop);
}

void RoleEffectParaBullet::SetNextStep() {
  LUA_METHOD(SetNextStep);
  float seconds = engine::Time::delta();
  arc_.step(speed_ * seconds);
  if (arc_.isSecondHalf()) {
    speed_ += bulletItem_->otherParm.otherParm3 * engine::tunedFrames(seconds);
  }
  // Must come before the move: afterwards both places are the same and give no direction.
  transAgent->forward(arc_.place - transAgent->position());
  transAgent->position(arc_.place);
}

bool RoleEffectParaBullet::IsArrived() const {
  LUA_METHOD(IsArrived);
  return arc_.isOver();
}

void RoleEffectParaBullet::TickUpdate() {
  LUA_METHOD(TickUpdate);
  SetNextStep();
  if (!IsArrived()) return;
  ShowAttach();
  ShowToEnd();
}

}  // namespace client
