#include "client/battle/soldiers/bullets/role_effect_missile_bullet.h"

#include "client/battle/soldiers/bullets/homing.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client {

using engine::Vec3;

RoleEffectMissileBullet::RoleEffectMissileBullet() : RoleEffectBase(BulletType::missileBullet) {
  LUA_CONSTRUCTOR(RoleEffectMissileBullet);
}

void RoleEffectMissileBullet::DealyToShowing() {
  LUA_METHOD(DealyToShowing);
  if (ChectToEnd()) return;  // the next tick ends the missile
  RoleEffectBase::DealyToShowing();
  speed_ = bulletItem_->speed;
  rotationRat_ = std::min(0.1f, bulletItem_->otherParm.otherParm2);
}

void RoleEffectMissileBullet::TickUpdate() {
  LUA_METHOD(TickUpdate);
  if (ChectToEnd()) {
    ShowAttach();
    return ShowToEnd();
  }
  // Numbers of a missile: the time of its slow turns, the gains of the turn rate before and after
  // that, and its gain of speed.
  const Otherparm& parm = bulletItem_->otherParm;
  Vec3 direction = normalized(endPos - transAgent->position());
  float rate = rotationRat_, seconds = engine::Time::delta(), frames = engine::tunedFrames(seconds);
  bool turnsFast = currTime_ - startTime_ > parm.otherParm1;
  rotationRat_ += (turnsFast ? parm.otherParm4 : parm.otherParm3) * frames;
  if (angle(transAgent->forward(), direction) < Homing::ahead) speed_ += parm.otherParm5 * frames;
  Vec3 forward = Homing::turn(transAgent->forward(), direction, rate * seconds);
  transAgent->forward(forward);
  Vec3 place = transAgent->position();
  transAgent->position(Homing::fly(place, place + forward * (speed_ * seconds), endPos, Reach()));
}

// How near the missile has to come. A single soldier has no radius, nor has a lost
// enemy, so there is a least reach: otherwise the missile would circle around them.
float RoleEffectMissileBullet::Reach() const {
  LUA_METHOD(Reach);
  return std::clamp(GetEnmyRadius(), 0.3f, 0.8f);
}

bool RoleEffectMissileBullet::ChectToEnd() {
  LUA_METHOD(ChectToEnd);
  endPos = GetEnmyPos();
  if (length(endPos) < 0.1f) return true;  // there is no enemy
  float far = distance(endPos, transAgent->position());
  if (far <= Reach()) return true;
  if (far * far < 0.9f) rotationRat_ = Homing::atOnce;
  return false;
}

}  // namespace client
