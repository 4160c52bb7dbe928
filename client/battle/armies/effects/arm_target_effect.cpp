#include "client/battle/armies/effects/arm_target_effect.h"

namespace client {

using engine::Vec3;

// Some callers pass seconds, which name nobody.
void ArmTargetEffect::SetEffectData(int64_t uid, const std::string& path, float scale,
                                    const Args& parms) {
  LUA_METHOD(SetEffectData, uid, path, scale, parms);
  bool hasTarget =
      !parms.empty() && !parms[0].IsNone() && parms[0].type()->kind == lua::Kind::Integer;
  target_ =
      EffectTarget(hasTarget ? parms.Get<int64_t>(0) : FightManager::Instance()->GetEnemyUid(uid));
  ArmEffectBase::SetEffectData(uid, path, scale, parms);
  Tick(0);
}

void ArmTargetEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  ArmEffectBase::Tick(deltaTime);
  std::optional<Vec3> target = effectObject_ ? target_.Place() : std::nullopt;
  if (!target) return;
  Vec3 away = effectObject_->position() - *target;
  effectObject_->setForward({away.x, 0, away.z});
}

}  // namespace client
