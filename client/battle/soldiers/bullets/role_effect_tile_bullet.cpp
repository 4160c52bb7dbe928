/*
 * Runs the head of a trail along a straight line, then keeps the effect alive while the trail
 * fades. endTime_ includes the fading, so the head arrives showTime earlier. Arrive is called from
 * the tick or from ShowToEnd, and isStop_ keeps it to one call in each flight.
 */
#include "client/battle/soldiers/bullets/role_effect_tile_bullet.h"

namespace client {

RoleEffectTileBullet::RoleEffectTileBullet() : RoleEffectBase(BulletType::tailBullet) {
  LUA_CONSTRUCTOR(RoleEffectTileBullet);
}

void RoleEffectTileBullet::DealyToShowing() {
  LUA_METHOD(DealyToShowing);
  // Effects are used again, so the stop of the last flight is undone first.
  isStop_ = false;
  if (ChectToEnd()) return;
  RoleEffectBase::DealyToShowing();
  startPos = transAgent->position();
  GetEndTime();
  transAgent->forward(endPos - startPos);
}

void RoleEffectTileBullet::GetEndTime() {
  LUA_METHOD(GetEndTime);
  CacuEndPos();
  float flight = engine::divide(distance(startPos, endPos), bulletItem_->speed);
  // A way of 10 units at speed 20 arrives after 0.5 seconds and ends after 0.7.
  endTime_ = startTime_ + flight + showTime;
}

void RoleEffectTileBullet::TickUpdate() {
  LUA_METHOD(TickUpdate);
  if (isStop_) return;
  transAgent->forward(endPos - transAgent->position());
  float arrival = endTime_ - showTime;
  float way = engine::divide(currTime_ - startTime_, arrival - startTime_, 1);
  transAgent->position(lerp(startPos, endPos, way));
  if (currTime_ > arrival) Arrive();
}

void RoleEffectTileBullet::Arrive() {
  LUA_METHOD(Arrive);
  isStop_ = true;
  transAgent->position(endPos);
  if (CheckShowAttach()) ShowAttach();
  SetTargetShow(false, false);
}

// Ends the trail. A long frame may have skipped its arrival, which then comes first.
void RoleEffectTileBullet::ShowToEnd() {
  LUA_METHOD(ShowToEnd);
  if (showStage() == ShowStage::Showing && !isStop_) Arrive();
  RoleEffectBase::ShowToEnd();
}

}  // namespace client
