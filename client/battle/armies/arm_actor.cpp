/*
 * Watches each frame for edits to a soldier's place and passes them on through two callbacks.
 * SetInit notes the starting values as already told, so update calls back only for what differs
 * from them later.
 */
#include "client/battle/armies/arm_actor.h"

#include "client/battle/armies/formations.h"
#include "engine/base/record.h"
#include "engine/scene/transform.h"

namespace client {

using engine::Vec3;

ArmActor::ArmActor() {
  LUA_CONSTRUCTOR(ArmActor);
  join(engine::Pass::Update);
}

void ArmActor::SetInit(int death, float initScale) {
  LUA_METHOD(SetInit, death, initScale);
  lastPosition_ = transform()->position();
  deathIndex_ = DeathIndex = death;
  scale_ = Scale = initScale;
  transform()->setLocalScale(Vec3::one * initScale);
}
void ArmActor::SetOtherData(const PositionData& data) {
  LUA_METHOD(SetOtherData, data);
  ExchangeId = data.RoleId;
  ExchangeTypeId = data.TypeId;
  ExchangeDeathIndex = data.DeathId;
  ExchangeScale = data.Scale;
}

void ArmActor::update() {
  LUA_METHOD(update);
  constexpr float visible = 0.01f;
  Vec3 position = transform()->position();
  if (std::exchange(lastPosition_, position) != position) OnTransformChanged();
  if (std::exchange(deathIndex_, DeathIndex) != DeathIndex) OnDeathIndexChanged();
  // Scale is measured against the value told last, so small steps add up: from 1, 1.005 waits, but
  // 1.02 is applied and told.
  if (std::abs(Scale - scale_) <= visible) return;
  transform()->setLocalScale(Vec3::one * Scale);
  scale_ = Scale;
  OnDeathIndexChanged();
}

REGISTER_TYPE(ArmActor);

}  // namespace client
