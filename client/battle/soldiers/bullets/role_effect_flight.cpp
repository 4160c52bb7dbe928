/*
 * Places the effects and aims them. The shooter's side comes from the emitter and the item and
 * gives position, rotation and scale; the enemy's side gives an end point at his near edge.
 * ChectToEnd tells whether there is a target at all, CacuEndPos then fixes endPos, and
 * CheckShowAttach measures against it again on arrival. endPos is also what GetEnmyPos falls back
 * on once the emitter is gone.
 */
#include "client/battle/armies/attach_obj.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/bullets/role_effect_base.h"

// Where a bullet starts, where its enemy is, and which hit effect it leaves there.

namespace client {

using engine::Vec3;

void RoleEffectBase::InitStartPos() {
  LUA_METHOD(InitStartPos);
  Ref<TransAgent> soldier = effectC_->GetSoldierTrans();
  if (!soldier) return;
  startPos = soldier->TransformPoint(bulletItem_->initOffect);
  transAgent->position(startPos);
}

// The check stands here because CaculateRotation and CaculateCurrScale use the emitter and the
// item without one. A hit effect has no item, and an effect can outlive its emitter.
void RoleEffectBase::CaculateTransData() {
  LUA_METHOD(CaculateTransData);
  if (!effectC_ || !bulletItem_) return;
  CaculateRotation();
  CaculateCurrScale();
  CaculateCurrPos();
}
void RoleEffectBase::CaculateRotation() {
  LUA_METHOD(CaculateRotation);
  transAgent->rotation(effectC_->GetSoldierDir() * engine::fromEuler(bulletItem_->initQua));
}
void RoleEffectBase::CaculateCurrScale() {
  LUA_METHOD(CaculateCurrScale);
  transAgent->localScale(Vec3::one * (bulletItem_->scale * effectC_->GetEffectScale()));
}

void RoleEffectBase::CaculateCurrPos() {
  LUA_METHOD(CaculateCurrPos);
  Ref<RoleAnimEffect> effect = effectC_;
  Ref<TransAgent> soldier = effect ? effect->GetSoldierTrans() : none;
  if (!soldier) return;
  Vec3 offset = bulletItem_->initOffect * effect->GetEffectScale();
  // For a redirected soldier the offset turns about the vertical axis only, by the emitter's
  // angle; otherwise it goes through the soldier's whole transform.
  transAgent->position(effect->IsSoldierReDir()
                           ? soldier->position() +
                                 engine::angleAxis(effect->angle, Vec3::up) * offset
                           : soldier->TransformPoint(offset));
}

Vec3 RoleEffectBase::GetEnmyPos() const {
  LUA_METHOD(GetEnmyPos);
  Ref<RoleAnimEffect> effect = effectC_;
  return effect ? effect->GetEnmyPos() : endPos;
}
float RoleEffectBase::GetEnmyRadius() const {
  LUA_METHOD(GetEnmyRadius);
  Ref<RoleAnimEffect> effect = effectC_;
  return effect ? effect->GetEnmyPosOffect() : 0;
}

bool RoleEffectBase::ChectToEnd() {
  LUA_METHOD(ChectToEnd);
  Vec3 enemy = GetEnmyPos();
  // An enemy position near the world's origin means that there is no enemy. The length is squared:
  // (0.3, 0, 0.2) gives 0.13 and ends the effect.
  if (dot(enemy, enemy) > 0.15f) return false;
  End();
  return true;
}

void RoleEffectBase::CacuEndPos() {
  LUA_METHOD(CacuEndPos);
  if (IsLocked()) return;
  Vec3 enemy = GetEnmyPos();
  // One radius from the enemy toward the effect: with the enemy at (10, 2, 0), radius 2 and the
  // effect at (0, 2, 0) this is (8, 2, 0).
  endPos = enemy + normalized(transAgent->position() - enemy) * GetEnmyRadius();
  if (endPos.y >= -0.1f && endPos.y < 0.5f) endPos.y = 0.5f;
}

bool RoleEffectBase::CheckShowAttach() {
  LUA_METHOD(CheckShowAttach);
  CacuEndPos();
  // endPos already lies one radius out, so with radius 2 the effect may be up to 2.3 units from
  // that edge.
  return distance(transAgent->position(), endPos) < GetEnmyRadius() + 0.3f;
}

Ref<AttachObj> RoleEffectBase::GetAttach() const {
  LUA_METHOD(GetAttach);
  Ref<RoleAnimEffect> effect = effectC_;
  if (!effect || !bulletItem_) return none;
  return SkillConfigManager::Instance()->GetAttachTargetAnim(bulletItem_->attachId,
                                                             effect->GetTargetType());
}

void RoleEffectBase::ShowAttach() {
  LUA_METHOD(ShowAttach);
  Ref<AttachObj> hit = GetAttach();
  // GetAttach answers none without an emitter, so effectC_ can be used below. Nothing here keeps
  // the hit effect to end it later, so one without a real duration isn't added.
  if (!hit || hit->attachEffect.empty() || hit->attachTime <= 0.01f) return;
  effectC_->AddEndEffect(hit->attachEffect, transAgent->position(), hit->attachTime, hit->attachQua,
                         hit->attachScle);
}

}  // namespace client
