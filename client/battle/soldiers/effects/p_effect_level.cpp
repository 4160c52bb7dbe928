#include "client/battle/soldiers/effects/p_effect_level.h"

#include "client/presentation/effects/effect_actor.h"

namespace client::Parallal {

using engine::Vec3;

PEffectLevel::PEffectLevel(const Ref<EffectDataPtr>& dataptr)
    : PEffect(dataptr, BulletType::levelBullet) {
  LUA_CONSTRUCTOR(PEffectLevel, dataptr);
}

bool PEffectLevel::CheckEndIsZero() const {
  LUA_METHOD(CheckEndIsZero);
  return Data().initScale * 0.5f > GetEndPosSqrt();
}

void PEffectLevel::OnShowing() {
  LUA_METHOD(OnShowing);
  PEffect::OnShowing();
  Data().rotation = engine::lookRotation(Data().endPos - Data().startPos);
  Data().endTime = GetEndTime();
}

// When the flight is over, on the effect's clock. Without speed it is over at once.
float PEffectLevel::GetEndTime() const {
  LUA_METHOD(GetEndTime);
  const AffectData& data = Data();
  float speed = bulletItem_->speed * data.speedScale;
  return data.currTime +
         std::max(0.0f, engine::divide(distance(data.position, data.endPos), speed));
}

void PEffectLevel::SetResultData(const AffectRetData& ret) {
  LUA_METHOD(SetResultData, ret);
  Data().position = ret.position;
  sqrEndDist_ = ret.sqrDist;
  if (actor) actor->transAgent->position(ret.position);
}

bool PEffectLevel::IsArrive() const {
  LUA_METHOD(IsArrive);
  return sqrEndDist_ < Hub().enmyRadius * Hub().enmyRadius;
}
bool PEffectLevel::IsArriveEndTime() const {
  LUA_METHOD(IsArriveEndTime);
  return PEffect::IsArriveEndTime() || IsArrive();
}

// Ends the flight. When its time is over the effect has arrived, however long the latest frame was.
void PEffectLevel::ShowToEnd() {
  LUA_METHOD(ShowToEnd);
  if (PEffect::IsArriveEndTime()) Data().position = Data().endPos;
  Vec3 way = GetEndPos() - Data().position;
  if (HasTarget(Hub()) && dot(way, way) < GetEnmyHitDist()) ShowHitEffect();
  PEffect::ShowToEnd();
}

}  // namespace client::Parallal
