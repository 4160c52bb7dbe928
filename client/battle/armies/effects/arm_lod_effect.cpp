/*
 * Tints the model by whether the army is the player's own and keeps its size at the manager's LOD
 * scale, which is applied on showing and checked again in each tick.
 */
#include "client/battle/armies/effects/arm_lod_effect.h"

#include "client/battle/armies/arm_manager.h"
#include "engine/graphics/renderer.h"

namespace client {

using engine::Vec3;

void ArmLodEffect::ShowArmEffect() {
  LUA_METHOD(ShowArmEffect);
  ArmCommonEffect::ShowArmEffect();
  if (!effectObject_) return;
  Ref<LArm> army = ArmManager::Instance()->GetArmy(armId);
  auto renderer = effectObject_->object()->get<engine::MeshRenderer>();
  if (army && renderer) {
    renderer->setValue("_BaseColor", ArmManager::Instance()->GetLodModelColor(army->IsMyself));
  }
  SetScale();
}
void ArmLodEffect::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  constexpr float visible = 0.01f;
  ArmCommonEffect::Tick(deltaTime);
  // Compared with the scale last applied, so slow changes add up until they pass 0.01 and SetScale
  // runs.
  bool isChanged = std::abs(lastScale_ - ArmManager::Instance()->lodScale()) > visible;
  if (effectObject_ && isChanged) SetScale();
}
void ArmLodEffect::SetScale() {
  LUA_METHOD(SetScale);
  lastScale_ = ArmManager::Instance()->lodScale();
  effectObject_->setLocalScale(Vec3::one * lastScale_);
}

}  // namespace client
