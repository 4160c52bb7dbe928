/*
 * Flies a bullet along a straight line at constant speed. Both ends and the arrival time are fixed
 * once, when the bullet begins to show; each tick then only finds its place between them from the
 * clock.
 */
#include "client/battle/soldiers/bullets/role_effect_level_bullet.h"

namespace client {

RoleEffectLevelBullet::RoleEffectLevelBullet() : RoleEffectBase(BulletType::levelBullet) {
  LUA_CONSTRUCTOR(RoleEffectLevelBullet);
}

void RoleEffectLevelBullet::DealyToShowing() {
  LUA_METHOD(DealyToShowing);
  if (ChectToEnd()) return;
  RoleEffectBase::DealyToShowing();
  startPos = transAgent->position();
  GetEndTime();
  transAgent->forward(endPos - startPos);
}

void RoleEffectLevelBullet::GetEndTime() {
  LUA_METHOD(GetEndTime);
  CacuEndPos();
  // A way of 20 units at speed 10 ends 2 seconds after the start.
  endTime_ = startTime_ + engine::divide(distance(startPos, endPos), bulletItem_->speed);
}

void RoleEffectLevelBullet::TickUpdate() {
  LUA_METHOD(TickUpdate);
  float way = engine::divide(currTime_ - startTime_, endTime_ - startTime_, 1);
  transAgent->position(lerp(startPos, endPos, way));
}

// Ends the flight at its end point, however long the latest frame was.
void RoleEffectLevelBullet::ShowToEnd() {
  LUA_METHOD(ShowToEnd);
  if (showStage() == ShowStage::Showing) {
    // This comes before the check, because CheckShowAttach may move endPos to the enemy's present
    // edge. So an enemy who has walked off isn't hit.
    transAgent->position(endPos);
    if (CheckShowAttach()) ShowAttach();
  }
  RoleEffectBase::ShowToEnd();
}

}  // namespace client
