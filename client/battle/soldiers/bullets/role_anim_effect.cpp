/*
 * Holds what an emitter's effects ask about both sides of a shot: the shooter's transform, facing
 * and scale, and the enemy's position, type and radius. InitTrans sets the base scale that
 * SetArmScale multiplies, so it has to come first. SetSoldierDir replaces the shooter's own
 * rotation until CloseSoldierDir, and CollectEffectData copies the current state into a record.
 */
#include "client/battle/soldiers/bullets/role_anim_effect.h"

#include "client/battle/soldiers/effects/role_action.h"

// What an emitter knows of its shooter and of the enemy. What it fires is in
// role_anim_effect_bullets.cpp.

namespace client {

using engine::Vec3;

RoleAnimEffect::RoleAnimEffect() { LUA_CONSTRUCTOR(RoleAnimEffect); }

// The role that shoots.

void RoleAnimEffect::InitTrans(const Ref<TransAgent>& agent, float scale) {
  LUA_METHOD(InitTrans, agent, scale);
  soldier_ = agent;
  initScale_ = effectScale_ = scale;
  // A zero position means no enemy, so the target of an earlier use can't linger.
  enmyPos_ = {};
}
void RoleAnimEffect::InitRoleId(int id) {
  LUA_METHOD(InitRoleId, id);
  roleID = id;
}
void RoleAnimEffect::InitArmId(int64_t uid) {
  LUA_METHOD(InitArmId, uid);
  armId_ = uid;
  // An emitter that was told to stop and is used again would otherwise be ended by a later Tick.
  isWaitToDisAble_ = false;
  enmyPos_ = {};
}
int64_t RoleAnimEffect::GetArmId() const {
  LUA_METHOD(GetArmId);
  return armId_;
}
Ref<TransAgent> RoleAnimEffect::GetSoldierTrans() const {
  LUA_METHOD(GetSoldierTrans);
  return soldier_;
}

void RoleAnimEffect::SetSoldierDir(Vec3 direction, float angle) {
  LUA_METHOD(SetSoldierDir, direction, angle);
  forward_ = direction;
  this->angle = angle;
  useChildForward_ = true;
}
void RoleAnimEffect::CloseSoldierDir() {
  LUA_METHOD(CloseSoldierDir);
  useChildForward_ = false;
}
bool RoleAnimEffect::IsSoldierReDir() const {
  LUA_METHOD(IsSoldierReDir);
  return useChildForward_;
}

engine::Quat RoleAnimEffect::GetSoldierDir() {
  LUA_METHOD(GetSoldierDir);
  if (!useChildForward_) {
    if (soldier_) soldierRot_ = soldier_->rotation();
  } else if (forward_ != Vec3()) {
    soldierRot_ = engine::lookRotation(-forward_);
  }
  return soldierRot_;
}

void RoleAnimEffect::SetArmScale(float scale) {
  LUA_METHOD(SetArmScale, scale);
  // Starts from the base scale, so calls don't add up: with a base of 2, factors 1.5 and then 0.5
  // give 3 and then 1.
  effectScale_ = initScale_ * scale;
}
void RoleAnimEffect::SetRoleAnimSpeed(float playSpeed) {
  LUA_METHOD(SetRoleAnimSpeed, playSpeed);
  animSpeed = playSpeed;
}
float RoleAnimEffect::GetEffectScale() const {
  LUA_METHOD(GetEffectScale);
  return effectScale_;
}
float RoleAnimEffect::GetInitScale() const {
  LUA_METHOD(GetInitScale);
  return initScale_;
}

void RoleAnimEffect::CollectEffectData(EffectData& data) {
  LUA_METHOD(CollectEffectData, data);
  // Without a shooter, the rotation and matrix in data stay as the caller left them.
  if (soldier_) {
    data.soldierRot = GetSoldierDir();
    data.soldierMat = soldier_->localToWorldMatrix();
  }
  data.enmyRadius = enmyRadius_;
  data.angle = angle;
  data.initScale = initScale_;
  data.isReDir = useChildForward_;
}

// The enemy that is shot at.

void RoleAnimEffect::SetEnmyPos(Vec3 position, int type, float radius) {
  LUA_METHOD(SetEnmyPos, position, type, radius);
  if (position == Vec3()) return;
  enmyPos_ = position;
  enmyType_ = type;
  enmyRadius_ = radius;
}
Vec3 RoleAnimEffect::GetEnmyPos() const {
  LUA_METHOD(GetEnmyPos);
  return enmyPos_;
}
int RoleAnimEffect::GetTargetType() const {
  LUA_METHOD(GetTargetType);
  return enmyType_;
}
float RoleAnimEffect::GetEnmyPosOffect() const {
  LUA_METHOD(GetEnmyPosOffect);
  return enmyRadius_;
}

int16_t RoleAnimEffect::index() const { LUA_GET(index, index_); }
void RoleAnimEffect::index(int16_t slot) {
  LUA_SET(index, slot);
  index_ = slot;
}

// The end of an emitter.

void RoleAnimEffect::Disable() {
  LUA_METHOD(Disable);
  // Leaves itemList_ alone; Tick calls this only once that list is empty, and then gives the
  // emitter back.
  DynamicActor::Disable();
  soldier_ = none;
  enmyPos_ = {};
  currRoleAction_ = none;
}

}  // namespace client
