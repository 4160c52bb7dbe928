/*
 * Keeps the record through which an emitter tells its effects about shooter and target. Attached
 * effects share that record, so a write here reaches them all. When effects are let go, the
 * emitter moves to a copy and leaves them the old record unchanged. Therefore effects must be
 * detached before the record is exchanged, and the exchange must come before new values are
 * written.
 */
#include "client/battle/soldiers/effects/p_effect_hub.h"

#include "client/battle/soldiers/effects/p_effect.h"
#include "client/presentation/effects/effect_actor.h"
#include "client/presentation/effects/effect_mngr.h"

// What an emitter knows of its shooter and of the target. What it fires is in
// p_effect_hub_effects.cpp.

namespace client::Parallal {

PHubData::PHubData(const Ref<HubDataPtr>& dataptr) : dataptr(dataptr) {
  LUA_CONSTRUCTOR(PHubData, dataptr);
  InitData();
}

void PHubData::InitData() {
  LUA_METHOD(InitData);
  dataptr->dataptr() = {};  // clears what the slot's last owner wrote
  dataptr->dataptr().effectScale = 1;
}

void PHubData::Destroy() {
  LUA_METHOD(Destroy);
  PObject::Destroy();
  // Unregisters while the pointer is still there, so that the record no longer calls an emitter
  // that has ended.
  if (dataptr) dataptr->UnregHandle({this, &PHubData::OnIndexChange});
  dataptr = none;
}

void PHubData::OnIndexChange(const Ref<HubDataPtr>& newPtr) { LUA_METHOD(OnIndexChange, newPtr); }

// Registers for later moves, then reports the present change itself; PEffectHub's override passes
// the new record on to the effects still attached. The caller must have unregistered from the old
// record.
void PHubData::SetDataPtr(const Ref<HubDataPtr>& newPtr) {
  LUA_METHOD(SetDataPtr, newPtr);
  dataptr = newPtr;
  newPtr->RegHandle({this, &PHubData::OnIndexChange});
  OnIndexChange(newPtr);
}

// Copies only when the record is shared: with a count of 1 the emitter keeps it, with 3 it moves
// to a copy. If no record can be had, it goes on with the shared one.
void PHubData::UseNewDataBlock() {
  LUA_METHOD(UseNewDataBlock);
  Ref<HubDataPtr> old = dataptr;
  if (!old || old->nRef <= 1) return;  // nobody else reads the record
  Ref<EffectMngr> effects = EffectMngr::Instance();
  Ref<HubDataPtr> fresh = effects->SpawnHubDataPtr();
  if (!fresh) return;
  fresh->dataptr() = old->dataptr();
  old->UnregHandle({this, &PHubData::OnIndexChange});
  effects->Retrieve(old);
  SetDataPtr(fresh);
}

PEffectHub::PEffectHub(const Ref<HubDataPtr>& dataptr) : PHubData(dataptr) {
  LUA_CONSTRUCTOR(PEffectHub, dataptr);
}

void PEffectHub::Enable() {
  LUA_METHOD(Enable);
  // Without a record the emitter stays disabled, and ChangeAnim and Attach then start nothing.
  if (dataptr) PHubData::Enable();
}
void PEffectHub::Disable() {
  LUA_METHOD(Disable);
  DetachAll();
  currRoleAction_ = none;
  // ChangeAnim ignores the clip that is already set, so this reset lets the same clip start again
  // after the next Enable.
  animType = AnimType::AnimEnd;
  trans_ = none;
  PObject::Disable();
}

void PEffectHub::Destroy() {
  LUA_METHOD(Destroy);
  Ref<EffectMngr> effects = EffectMngr::InstanceIfAlive();
  // The effect manager ends the emitter, and gets its record back.
  if (index() >= 0 && effects) return effects->Retrieve(Ref<PEffectHub>(this));
  // Reached when the emitter has no index or the manager is gone; then it lets go of its record
  // itself.
  PHubData::Destroy();
}

// The shooter of the emitter's effects.

void PEffectHub::InitSoldier(const Ref<TransAgent>& agent, const Ref<engine::Transform>& model,
                             float scale) {
  LUA_METHOD(InitSoldier, agent, model, scale);
  InitTrans(agent, scale);
  trans_ = model;
}

void PEffectHub::InitTrans(const Ref<TransAgent>& agent, float scale) {
  LUA_METHOD(InitTrans, agent, scale);
  soldierTrans_ = agent;
  if (!dataptr) return;
  HubData& data = dataptr->dataptr();
  data.enmyPos = {};
  // initScale keeps the base value for SetArmScale, while effectScale is the one that changes.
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
  // Multiplies the base, so calls do not add up: with a base of 2, a scale of 1.5 gives 3, and a
  // later 1 gives 2 again.
  data.effectScale = data.initScale * scale;
}

void PEffectHub::SetAnimSpeed(float playSpeed) {
  LUA_METHOD(SetAnimSpeed, playSpeed);
  animSpeed = playSpeed;
}

Ref<TransAgent> PEffectHub::GetSoldierTrans() const {
  LUA_METHOD(GetSoldierTrans);
  return soldierTrans_;
}

void PEffectHub::SetSoldierDir(engine::Vec3 forward, float angle) {
  LUA_METHOD(SetSoldierDir, forward, angle);
  childForward = forward;
  if (!dataptr) return;
  HubData& data = dataptr->dataptr();
  data.isReDir = 1;
  data.angle = angle;
  // Looks against `forward`, with the same sign as in FollowSoldier, which repeats this in later
  // frames while isReDir is set.
  data.soldierRot = engine::lookRotation(-forward);
}

void PEffectHub::CloseSoldierDir() {
  LUA_METHOD(CloseSoldierDir);
  if (!dataptr) return;
  HubData& data = dataptr->dataptr();
  data.isReDir = 0;
  if (soldierTrans_) data.soldierRot = soldierTrans_->rotation();
}

// Needs both a record and soldierTrans_, which Tick checks before it calls.
void PEffectHub::FollowSoldier() {
  LUA_METHOD(FollowSoldier);
  HubData& data = dataptr->dataptr();
  data.soldierMat = soldierTrans_->localToWorldMatrix();
  if (data.isReDir < 1) {
    Ref<engine::Transform> model = trans_;
    // The model's own rotation comes first; the agent's serves when the model is gone.
    data.soldierRot = model ? model->rotation() : soldierTrans_->rotation();
    return;
  }
  // A zero vector gives no direction to look in, so the last rotation stays.
  if (childForward != engine::Vec3()) data.soldierRot = engine::lookRotation(-childForward);
  data.tangePos = soldierTrans_->position();
}

// Sets the target. A place at the world's origin means that there is none any more.

void PEffectHub::OnEnmyChange(int64_t uid, bool isArm, engine::Vec3 position, int type,
                              float radius) {
  LUA_METHOD(OnEnmyChange, uid, isArm, position, type, radius);
  if (!dataptr) return;
  // Must run before the new values are written. If the target was at (5, 0, 3), flying effects
  // keep that place in the old record while the emitter's copy gets the zero.
  if (position == engine::Vec3() && HasTarget(dataptr->dataptr())) LoseTarget();
  enmyType_ = type;
  // Fetched only now, because LoseTarget may have put another record behind dataptr.
  HubData& data = dataptr->dataptr();
  data.enemyUid = uid;
  data.enemyIsArm = isArm;
  data.enmyPos = position;
  data.enmyRadius = radius;
}

void PEffectHub::LoseTarget() {
  LUA_METHOD(LoseTarget);
  // Detaching comes first, or these effects would be moved to the new record as well. Lasting
  // effects stay attached and do move.
  DetachAllCommon();
  UseNewDataBlock();
  // Makes StartNewEffect treat the next cycle with a target as a first one, so that endless
  // effects are fired again.
  lacksTarget_ = true;
}

engine::Vec3 PEffectHub::GetEnmyPos() const {
  LUA_METHOD(GetEnmyPos);
  return dataptr ? dataptr->dataptr().enmyPos : engine::Vec3();
}
float PEffectHub::GetEnmyRadius() const {
  LUA_METHOD(GetEnmyRadius);
  return dataptr ? dataptr->dataptr().enmyRadius : 0;
}
int PEffectHub::enmyType() const { LUA_GET(enmyType, enmyType_); }

// Time and layer of the emitter's effects.

float PEffectHub::scaleTime() const { LUA_GET(scaleTime, scaleTime_); }
int PEffectHub::currLayer() const { LUA_GET(currLayer, currLayer_); }
void PEffectHub::currLayer(int layer) {
  LUA_SET(currLayer, layer);
  currLayer_ = layer;
  // Goes through a copy of the list, so that a change to relatedList_ during the calls does not
  // disturb the loop.
  for (const Ref<PEffect>& effect : Effects(relatedList_)) {
    if (effect->curStage() == PEffect::Stage::Showing && effect->actor) {
      effect->actor->SetCurrLayer(layer);
    }
  }
}

}  // namespace client::Parallal
