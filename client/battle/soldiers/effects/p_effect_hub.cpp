#include "client/battle/soldiers/effects/p_effect_hub.h"

namespace client::Parallal {

PHubData::PHubData(const Ref<HubDataPtr>& dataptr) : dataptr(dataptr) {
  LUA_CONSTRUCTOR(PHubData, dataptr);
  InitData();
}

void PHubData::InitData() {
  LUA_METHOD(InitData);
  dataptr->dataptr().effectScale = 1;
  dataptr->dataptr().isReDir = 0;
}

void PHubData::Destroy() {
  LUA_METHOD(Destroy);
  PObject::Destroy();
  dataptr = none;
}

PEffectHub::PEffectHub(const Ref<HubDataPtr>& dataptr) : PHubData(dataptr) {
  LUA_CONSTRUCTOR(PEffectHub, dataptr);
}

void PEffectHub::Disable() {
  LUA_METHOD(Disable);
  animType = AnimType::AnimEnd;
  trans_ = none;
  PObject::Disable();
}

void PEffectHub::InitSoldier(const Ref<TransAgent>& agent, const Ref<engine::Transform>& model,
                             float scale) {
  LUA_METHOD(InitSoldier, agent, model, scale);
  soldierTrans_ = agent;
  trans_ = model;
  if (!dataptr) return;
  HubData& data = dataptr->dataptr();
  data.enmyPos = {};
  data.initScale = data.effectScale = scale;
  data.soldierMat = agent->localToWorldMatrix();
  data.soldierRot = agent->rotation();
  data.tangePos = agent->position();
}

void PEffectHub::InitRoleId(int id) {
  LUA_METHOD(InitRoleId, id);
  roleId = id;
}
void PEffectHub::InitArmId(int64_t uid) { LUA_METHOD(InitArmId, uid); }

void PEffectHub::SetArmScale(float scale) {
  LUA_METHOD(SetArmScale, scale);
  if (!dataptr) return;
  HubData& data = dataptr->dataptr();
  data.effectScale = data.initScale * scale;
}

void PEffectHub::SetAnimSpeed(float playSpeed) {
  LUA_METHOD(SetAnimSpeed, playSpeed);
  animSpeed = playSpeed;
}

void PEffectHub::SetSoldierDir(engine::Vec3 forward, float angle) {
  LUA_METHOD(SetSoldierDir, forward, angle);
  childForward = forward;
  if (!dataptr) return;
  HubData& data = dataptr->dataptr();
  data.isReDir = 1;
  data.angle = angle;
  data.soldierRot = engine::lookRotation(-forward);
}

void PEffectHub::CloseSoldierDir() {
  LUA_METHOD(CloseSoldierDir);
  if (!dataptr) return;
  HubData& data = dataptr->dataptr();
  data.isReDir = 0;
  if (soldierTrans_) data.soldierRot = soldierTrans_->rotation();
}

void PEffectHub::OnEnmyChange(int64_t uid, bool isArm, engine::Vec3 position, int type,
                              float radius) {
  LUA_METHOD(OnEnmyChange, uid, isArm, position, type, radius);
  if (!dataptr) return;
  enmyType_ = type;
  HubData& data = dataptr->dataptr();
  data.enemyUid = uid;
  data.enemyIsArm = isArm;
  data.enmyPos = position;
  data.enmyRadius = radius;
}

void PEffectHub::ChangeAnim(AnimType type, float length, float offset, float clipSpeed,
                            float playSpeed) {
  LUA_METHOD(ChangeAnim, type, length, offset, clipSpeed, playSpeed);
  if (type == animType) return;
  animType = type;
  allTime = length;
  currTime = offset;
  speed = clipSpeed;
  animSpeed = playSpeed;
}

int PEffectHub::enmyType() const {
  LUA_GET(enmyType);
  return enmyType_;
}
int PEffectHub::currLayer() const {
  LUA_GET(currLayer);
  return currLayer_;
}
void PEffectHub::currLayer(int layer) {
  LUA_SET(currLayer, layer);
  currLayer_ = layer;
}

PCityEffectHub::PCityEffectHub(const Ref<HubDataPtr>& dataptr) : PEffectHub(dataptr) {
  LUA_CONSTRUCTOR(PCityEffectHub, dataptr);
}

}  // namespace client::Parallal
