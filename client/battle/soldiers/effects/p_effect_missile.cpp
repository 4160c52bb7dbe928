/*
 * Flies a homing missile whose course is worked out elsewhere and handed back step by step.
 * ResetData packs the item's tuning numbers into the effect data, and SetResultData stores each
 * result there, along with the squared distance that IsArrive tests. Arrival or the base class's
 * time limit ends the flight, and ShowToEnd then decides whether a hit is seen.
 */
#include "client/battle/soldiers/effects/p_effect_missile.h"

#include <cmath>

#include "client/battle/soldiers/bullets/homing.h"
#include "client/presentation/effects/effect_actor.h"

namespace client::Parallal {

PEffectMissile::PEffectMissile(const Ref<EffectDataPtr>& dataptr)
    : PEffect(dataptr, BulletType::missileBullet) {
  LUA_CONSTRUCTOR(PEffectMissile, dataptr);
}

void PEffectMissile::ResetData(const Ref<BulletItem>& item, float speed, float curTime) {
  LUA_METHOD(ResetData, item, speed, curTime);
  PEffect::ResetData(item, speed, curTime);
  const Otherparm& parm = item->otherParm;
  // The item's speed is multiplied by the caller's factor, so 10 with a factor of 2 starts at 20.
  // The turn rate never starts below 0.1, even if the asset leaves it at 0.
  Data().missileData = {.turnTime = parm.otherParm1,
                        .rotationRat = std::max(0.1f, parm.otherParm2),
                        .turnAddSpeed1 = parm.otherParm3,
                        .turnAddSpeed2 = parm.otherParm4,
                        .acceleratedVeocity = parm.otherParm5,
                        .speed = item->speed * speed};
}

bool PEffectMissile::CheckEndIsZero() const {
  LUA_METHOD(CheckEndIsZero);
  // This is the target's squared distance from the world's origin, so an end within about 0.71
  // units of it counts as zero.
  return GetEndPosSqrt() < 0.5f;
}

void PEffectMissile::OnShowing() {
  LUA_METHOD(OnShowing);
  PEffect::OnShowing();
  Data().rotation = Hub().soldierRot * engine::fromEuler(bulletItem_->initQua);
}

void PEffectMissile::SetResultData(const AffectRetData& ret) {
  LUA_METHOD(SetResultData, ret);
  AffectData& data = Data();
  // Reads the old position before replacing it. GetEnmyHitDist answers a square, hence the root.
  data.position = Homing::fly(data.position, ret.position, ret.endPos, std::sqrt(GetEnmyHitDist()));
  data.rotation = ret.rotation;
  data.endPos = ret.endPos;
  // The turn rate and speed change in flight, so they are written back for the next step to go on
  // from.
  data.missileData.rotationRat = ret.rotationRat;
  data.missileData.speed = ret.speed;
  // PEffect::OnShowing sets this to infinity, so IsArrive stays false until the first result.
  sqrEndDist_ = ret.sqrDist;
  if (!actor) return;
  actor->transAgent->position(data.position);
  actor->transAgent->rotation(ret.rotation);
}

float PEffectMissile::GetEnmyHitDist() const {
  LUA_METHOD(GetEnmyHitDist);
  Ref<PEffectHub> hub = hub_;
  // A target of radius 1 gives 1.5, squared 2.25; one of radius 0.1 is raised to 0.3 and gives
  // 0.8, squared 0.64. Without an emitter the radius counts as 1.
  float reach = std::max(0.3f, hub ? hub->GetEnmyRadius() : 1) + 0.5f;
  return reach * reach;
}

bool PEffectMissile::IsArrive() const {
  LUA_METHOD(IsArrive);
  return sqrEndDist_ < GetEnmyHitDist();
}
bool PEffectMissile::IsArriveEndTime() const {
  LUA_METHOD(IsArriveEndTime);
  return PEffect::IsArriveEndTime() || IsArrive();
}
// Whether a missile without its emitter may end. An endless one ends when its shooter
// has gone, since it might circle around its target for good.
bool PEffectMissile::IsCanRetrieve() const {
  LUA_METHOD(IsCanRetrieve);
  return curStage() != Stage::Showing || IsArrive() || (Data().endTime < 0 && IsShooterGone());
}

void PEffectMissile::ShowToEnd() {
  LUA_METHOD(ShowToEnd);
  // A missile that merely runs out of time shows no hit.
  if (IsArrive()) ShowHitEffect();
  PEffect::ShowToEnd();
}

}  // namespace client::Parallal
