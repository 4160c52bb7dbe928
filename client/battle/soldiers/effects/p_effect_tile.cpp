/*
 * Runs the head of a trail from the shooter to the near rim of the target. OnShowing fixes the end
 * point, direction and end time once, and the results then move only the head. ShowToEnd puts the
 * head at its goal and decides whether a hit is seen.
 */
#include "client/battle/soldiers/effects/p_effect_tile.h"

#include "client/presentation/effects/effect_actor.h"

namespace client::Parallal {

using engine::Vec3;

PEffectTile::PEffectTile(const Ref<EffectDataPtr>& dataptr)
    : PEffect(dataptr, BulletType::tailBullet) {
  LUA_CONSTRUCTOR(PEffectTile, dataptr);
}

void PEffectTile::ResetData(const Ref<BulletItem>& item, float speed, float curTime) {
  LUA_METHOD(ResetData, item, speed, curTime);
  PEffect::ResetData(item, speed, curTime);
  Data().tileData = {SHOW_TIME};
}

bool PEffectTile::CheckEndIsZero() const {
  LUA_METHOD(CheckEndIsZero);
  return GetEndPosSqrt() < 0.5f;
}

void PEffectTile::OnShowing() {
  LUA_METHOD(OnShowing);
  // Has to come first, since it sets the start position and start time that the lines below build
  // on.
  PEffect::OnShowing();
  AffectData& data = Data();
  data.endPos = GetEndOffectPos();
  data.endTime = data.startTime + GetDuration();
  data.rotation = engine::lookRotation(data.endPos - data.startPos);
}

// The seconds of the whole trail. Without speed its head arrives at once.
float PEffectTile::GetDuration() const {
  LUA_METHOD(GetDuration);
  const AffectData& data = Data();
  float speed = bulletItem_->speed * data.speedScale;
  // A way of 10 units at speed 20 takes 0.5 seconds, and with the 0.2 for closing up the trail
  // lasts 0.7.
  return std::max(0.0f, engine::divide(distance(data.startPos, data.endPos), speed)) + SHOW_TIME;
}

void PEffectTile::SetResultData(const AffectRetData& ret) {
  LUA_METHOD(SetResultData, ret);
  Data().position = ret.position;
  sqrEndDist_ = ret.sqrDist;
  if (actor) actor->transAgent->position(ret.position);
}

// Ends the trail. Its head has arrived by then, however long the latest frame was.
void PEffectTile::ShowToEnd() {
  LUA_METHOD(ShowToEnd);
  Data().position = GetEndOffectPos();
  // Measured to the target's centre, though the head stops at its rim. With radius 1, and target
  // and start both at height 0, the head ends 1 unit away and 0.5 up, so the square is 1.25.
  Vec3 way = Hub().enmyPos - Data().position;
  if (HasTarget(Hub()) && dot(way, way) < GetEnmyHitDist()) ShowHitEffect();
  PEffect::ShowToEnd();
}

}  // namespace client::Parallal
