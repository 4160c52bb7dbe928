#include "client/battle/armies/effects/arm_target_effect.h"

#include "client/battle/armies/effects/effect_target.h"

namespace client {

using engine::Vec3;

// Takes the uid of the target. Some callers pass seconds there, which are nobody's uid.
void ArmTargetEffect::TakeValues(const Args& parms) {
  LUA_METHOD(TakeValues, parms);
  bool hasTarget =
      !parms.empty() && !parms[0].IsNone() && parms[0].type()->kind == lua::Kind::Integer;
  target_ = hasTarget ? std::optional(parms.Get<int64_t>(0)) : std::nullopt;
}

void ArmTargetEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ArmEffectBase::Tick(deltaTime);
  if (!effectObject_) return;
  auto target = PlaceOfTarget(target_ ? *target_ : FightManager::Instance()->GetEnemyUid(armId));
  if (!target) return;
  Vec3 away = effectObject_->position() - *target;
  effectObject_->setForward({away.x, 0, away.z});
}

}  // namespace client
