/*
 * Plays a role's commands as clips and keeps its effect hub in step with them. Init finds the clip
 * player and comes first; InitRoleAnim then fetches a hub from EffectMngr. Most commands pass
 * through PlayClip, which turns dead roles away, to PlayAnim, which records the clip, starts it
 * and tells the hub. ChildToAttack is the separate way for the child part. The recorded clip
 * decides whether the role is dead, and Tick starts a new idle clip when the timer set by the last
 * one runs out. Disable clears this state before another role takes the model.
 */
#include "client/presentation/baked/bake_role_controller.h"

#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/effects/p_effect_hub.h"
#include "client/battle/soldiers/soldier_manager.h"
#include "client/core/logger.h"
#include "client/presentation/baked/sprite_baker_anim_controller.h"
#include "client/presentation/effects/effect_mngr.h"
#include "engine/base/record.h"
#include "engine/math/random.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

constexpr int startRate = 3;         // clips may start in the first third
constexpr int firstEffectId = -100;  // roles with ids below this have no effects

}  // namespace

// How roles take the model

bool BakeRoleController::Init(int roleId, int renderQueue) {
  LUA_METHOD(Init, roleId, renderQueue);
  roleID_ = roleId;
  scale_ = 1;
  // The old player is dropped first, so a model without a child or a player doesn't go on using
  // the one from an earlier Init.
  player_ = none;
  if (transform()->childCount() > 0) {
    Ref<engine::Transform> model = transform()->child(0);
    player_ = model->object()->get<SpriteBakerAnimController>();
    if (player_) {
      player_->renderquque = renderQueue;
      player_->Init();
      SpriteBakerAnimReset();  // the player may be told to play a clip that it lacks
    }
    // Only x is read, so the model is taken to be scaled evenly. Without a child the scale stays
    // 1.
    scale_ = model->localScale().x;
  }
  isRandomAnim_ = SkillConfigManager::Instance()->IsRoleAnimRandom(roleID_);
  // The answer is true even when no player was found; the commands test player_ themselves.
  return true;
}

void BakeRoleController::InitRoleAnim(const Ref<TransAgent>& trans) {
  LUA_METHOD(InitRoleAnim, trans);
  // Id -100 still gets a hub, -101 doesn't. Without a hub the effect calls are skipped, as each of
  // them tests effectHub_ first.
  if (roleID_ >= firstEffectId) InitEffectHub(trans);
}

void BakeRoleController::InitEffectHub(const Ref<TransAgent>& trans) {
  LUA_METHOD(InitEffectHub, trans);
  bool isThere = effectHub_ && effectHub_->dataptr;  // the emitter ends with the effect module
  if (!isThere) effectHub_ = EffectMngr::Instance()->SpawnEffectHub();
  if (!effectHub_) return;  // there are too many emitters
  effectHub_->InitSoldier(trans, transform(), scale_);
  effectHub_->InitRoleId(roleID_);
  effectHub_->SetArmScale(armScale_);
  // The enemy may have been named before this hub was there, so the remembered one is passed on
  // again.
  if (isPosValid_) SetEnmyPos(enmyUid_, enmyIsArm_, enmyPos_, target_, offect_);
}

void BakeRoleController::RoleAnimEffectUid(int64_t uid) {
  LUA_METHOD(RoleAnimEffectUid, uid);
  // The uid isn't kept here, so it is lost if this is called before InitRoleAnim has fetched a
  // hub.
  if (effectHub_) effectHub_->InitArmId(uid);
}

void BakeRoleController::SetModelUid(int uid) {
  LUA_METHOD(SetModelUid, uid);
  modelUID_ = uid;
}
int BakeRoleController::GetModelUID() const {
  LUA_METHOD(GetModelUID);
  return modelUID_;
}
void BakeRoleController::SetMySelf(bool isMyself) {
  LUA_METHOD(SetMySelf, isMyself);
  isMyself_ = isMyself;
}
bool BakeRoleController::IsMySelf() const {
  LUA_METHOD(IsMySelf);
  return isMyself_;
}
float BakeRoleController::scale() const { LUA_GET(scale, scale_); }

// The role's effects.

void BakeRoleController::SetEnmyPos(int64_t uid, bool isArm, engine::Vec3 position, int target,
                                    float offect) {
  LUA_METHOD(SetEnmyPos, uid, isArm, position, target, offect);
  // The enemy is remembered even without a hub, for InitEffectHub to hand on later. Disable makes
  // it invalid again.
  isPosValid_ = true;
  enmyUid_ = uid;
  enmyIsArm_ = isArm;
  enmyPos_ = position;
  target_ = target;
  offect_ = offect;
  if (effectHub_) effectHub_->OnEnmyChange(uid, isArm, position, target, offect);
}

void BakeRoleController::SetLayer(int layer) {
  LUA_METHOD(SetLayer, layer);
  // Like the uid, the layer reaches only a hub that is already there.
  if (effectHub_) effectHub_->currLayer(layer);
}

void BakeRoleController::SetSoldierScale(float armScale) {
  LUA_METHOD(SetSoldierScale, armScale);
  armScale_ = armScale;
  if (effectHub_) effectHub_->SetArmScale(armScale);
}

void BakeRoleController::SetSoldierSpeed(float speed) {
  LUA_METHOD(SetSoldierSpeed, speed);
  currAnimSpeed_ = speed;
  // The speed is also kept for later clips, since PlayAnim passes currAnimSpeed_ to the player
  // each time.
  ReSetSpeed();
}

void BakeRoleController::ReSetSpeed() {
  LUA_METHOD(ReSetSpeed);
  if (player_) {
    player_->SetSpeed(currAnimSpeed_, AnimLayer::Layer1);
    player_->SetSpeed(currAnimSpeed_, AnimLayer::Layer2);
  }
  if (effectHub_) effectHub_->SetAnimSpeed(currAnimSpeed_);
}

void BakeRoleController::TryClearEffect() {
  LUA_METHOD(TryClearEffect);
  DeleteEffectHub();
}

void BakeRoleController::DeleteEffectHub() {
  LUA_METHOD(DeleteEffectHub);
  // The field is emptied before the hub is given back, so a second call finds nothing to return.
  // This matters because both Disable and onDestroy come here.
  Ref<Parallal::PEffectHub> hub = std::exchange(effectHub_, none);
  // Asks only for a manager that is still alive; if there is none, the reference to the hub is
  // simply dropped.
  auto effects = EffectMngr::InstanceIfAlive();
  if (hub && effects) effects->Retrieve(hub);
}

// Commands to the role.

void BakeRoleController::Idle(bool isOffect, bool playEffect) {
  LUA_METHOD(Idle, isOffect, playEffect);
  PlayRoleClip(AnimType::Idle, isOffect, playEffect);
}
void BakeRoleController::IdleA(bool isOffect, bool playEffect) {
  LUA_METHOD(IdleA, isOffect, playEffect);
  PlayRoleClip(AnimType::IdleA, isOffect, playEffect);
}
void BakeRoleController::IdleB() {
  LUA_METHOD(IdleB);
  // PlayClip would turn a dead role away as well, but the log line below would still be written.
  if (IsDead()) return;
  PlayRoleClip(AnimType::IdleB, true, true);
  Logger::Log("PlayAnimBBB {0} {1}", {roleID_, engine::enumName(currPlayType_)});
}
void BakeRoleController::IdleC() {
  LUA_METHOD(IdleC);
  if (IsDead()) return;
  PlayRoleClip(AnimType::IdleC, true, true);
  Logger::Log("PlayAnimBBBCCC {0} {1}", {roleID_, engine::enumName(currPlayType_)});
}
void BakeRoleController::Alert() {
  LUA_METHOD(Alert);
  PlayRoleClip(AnimType::Alert, true, true);
}
void BakeRoleController::Hit() {
  LUA_METHOD(Hit);
  PlayRoleClip(AnimType::Hit, true, true);
}
void BakeRoleController::Run() {
  LUA_METHOD(Run);
  PlayClip(AnimType::Run, true, CurPart(), true);
}
void BakeRoleController::PlayRunStart() {
  LUA_METHOD(PlayRunStart);
  // Starts at frame 0 and on the whole model, even while it is split, unlike Run, which keeps to
  // CurPart.
  PlayClip(AnimType::RunStart, false, AnimLayer::Layer0, true);
}
void BakeRoleController::PlayRunEnd() {
  LUA_METHOD(PlayRunEnd);
  PlayClip(AnimType::RunEnd, false, AnimLayer::Layer0, true);
}
void BakeRoleController::Walk(bool playEffect) {
  LUA_METHOD(Walk, playEffect);
  // Models without a walking clip run instead.
  AnimType type = IsAnimAvailable(AnimType::Walk) ? AnimType::Walk : AnimType::Run;
  PlayClip(type, true, CurPart(), playEffect);
}
void BakeRoleController::SlowWalk() {
  LUA_METHOD(SlowWalk);
  Walk(true);
}
void BakeRoleController::Attack() {
  LUA_METHOD(Attack);
  PlayRoleClip(AnimType::Attack, true, true);
}
void BakeRoleController::AttackFollow() {
  LUA_METHOD(AttackFollow);
  PlayClip(AnimType::FollowAttack, true, AnimLayer::Layer0, true);
}
void BakeRoleController::PlayAttackUp() {
  LUA_METHOD(PlayAttackUp);
  PlayClip(AnimType::AttackUp, true, AnimLayer::Layer0, true);
}
void BakeRoleController::PlayFollowAttackUp() {
  LUA_METHOD(PlayFollowAttackUp);
  PlayClip(AnimType::FollowAttackUp, true, AnimLayer::Layer0, true);
}
void BakeRoleController::NewGuidePlayAnim(AnimType type) {
  LUA_METHOD(NewGuidePlayAnim, type);
  // Going straight to PlayAnim passes by the death test in PlayClip. A living clip played this way
  // also ends the role's death, since IsDead looks only at the clip recorded last.
  PlayAnim(type, GetAnimRandomOffset(type, startRate), CurPart(), true);
}

// Plays one of the variants that the role has for a clip.
void BakeRoleController::PlayRoleClip(AnimType type, bool isOffect, bool playEffect) {
  LUA_METHOD(PlayRoleClip, type, isOffect, playEffect);
  // The configuration may swap the clip for another one, so the type recorded by PlayAnim can
  // differ from the one asked for here.
  AnimType clip = ArmConfigManager::Instance()->GetAnimByRole(roleID_, type);
  PlayClip(clip, isOffect, CurPart(), playEffect);
}

void BakeRoleController::PlayClip(AnimType type, bool isOffect, AnimLayer layer, bool playEffect) {
  LUA_METHOD(PlayClip, type, isOffect, layer, playEffect);
  if (IsDead()) return;
  PlayAnim(type, isOffect ? GetAnimRandomOffset(type, startRate) : 0, layer, playEffect);
}

void BakeRoleController::PlayAnim(AnimType type, int offset, AnimLayer layer, bool playEffect) {
  LUA_METHOD(PlayAnim, type, offset, layer, playEffect);
  if (!player_) return;
  // Recorded before the player is asked, so IsDead and GetCurrAnimType go by this clip even if the
  // player refuses it.
  currPlayType_ = type;
  // A clip on the whole model counts for the child part too, so ChildToAttack compares its next
  // clip with this one.
  if (layer == AnimLayer::Layer0) currChildPlayType_ = type;
  // After a refusal a running idle timer goes on, and no effects start.
  if (!player_->Play(type, offset, currAnimSpeed_, layer)) return;
  timeChangeAnim_ = -1;  // no other idle clip is due while this clip plays
  // This must follow the reset of the timer, because an idle clip sets it anew in there. While the
  // model is split, its body fires no effects; ChildToAttack fires those of the child part.
  if (playEffect && !isUpandDownPart_) PlayRoleAnimEffect(type, offset, currAnimSpeed_);
}

void BakeRoleController::PlayRoleAnimEffect(AnimType type, int offset, float speed) {
  LUA_METHOD(PlayRoleAnimEffect, type, offset, speed);
  float allTime = player_->GetPlayTime(type), clipSpeed = player_->GetSpeed(type);
  // Turns the start frame into seconds: at 30 frames per second, frame 15 would be 0.5.
  float begin = static_cast<float>(offset) / SpriteBakerAnimController::framesPerSecond;
  // The rules are asked about the effects, and may take the soldier away.
  if (Ref<Parallal::PEffectHub> hub = effectHub_)
    hub->ChangeAnim(type, allTime, begin, clipSpeed, speed);
  // From here on only the idle timer is concerned. Other clips, and roles that the configuration
  // doesn't pick out, leave without setting it.
  if (!SoldierManager::Instance()->IsIdleAnimType(type)) return;
  if (!ArmConfigManager::Instance()->IsHaveRatAnim(roleID_, AnimType::Idle)) return;
  currTime_ = 0;
  // What is left of the clip after its late start: with a play time of 4, a begin of 0.5 and a
  // clip speed of 2, that is 4 - 0.5 * 2 = 3.
  timeChangeAnim_ = allTime - begin * clipSpeed;
}

void BakeRoleController::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  // Covers both -1, when no idle clip is timed, and a clip with no time left.
  if (timeChangeAnim_ <= 0) return;
  currTime_ += deltaTime;
  if (currTime_ < timeChangeAnim_) return;
  currTime_ = 0;
  // Idle chooses through PlayRoleClip again, and PlayAnim sets the next timer. With 3 seconds to
  // wait and ticks of 0.5, this happens on the sixth tick. The new clip starts at frame 0.
  Idle(false, true);
}

int BakeRoleController::GetAnimRandomOffset(AnimType type, int rate) const {
  LUA_METHOD(GetAnimRandomOffset, type, rate);
  if (!isRandomAnim_ || !player_) return 0;
  // A clip of 30 frames with a rate of 3 gives 30 / 3 = 10 as the upper bound, so a crowd doesn't
  // move in step.
  return engine::Random::range(0, engine::divide(player_->GetFrameCount(type), rate));
}

bool BakeRoleController::IsDead() const {
  LUA_METHOD(IsDead);
  // Death has no flag of its own; it follows from the clip recorded last, so each call of PlayAnim
  // with a player decides it anew.
  return SoldierManager::Instance()->IsDreathAnimType(currPlayType_);
}

AnimLayer BakeRoleController::CurPart() const {
  LUA_METHOD(CurPart);
  return isUpandDownPart_ ? AnimLayer::Layer1 : AnimLayer::Layer0;
}

AnimType BakeRoleController::GetCurrAnimType() const {
  LUA_METHOD(GetCurrAnimType);
  return currPlayType_;
}
bool BakeRoleController::IsAnimAvailable(AnimType type) const {
  LUA_METHOD(IsAnimAvailable, type);
  return player_ && player_->IsAnimAvailable(type);
}
float BakeRoleController::GetPlayTime(AnimType type) const {
  LUA_METHOD(GetPlayTime, type);
  return player_ ? player_->GetPlayTime(type) : 0;
}
void BakeRoleController::SetRoleAnimEndLock() {
  LUA_METHOD(SetRoleAnimEndLock);
  if (effectHub_) effectHub_->LoseTarget();
}

// Models that are split into a body and a child part.

void BakeRoleController::SetUpAndDownPart(bool isUpAndDown) {
  LUA_METHOD(SetUpAndDownPart, isUpAndDown);
  isUpandDownPart_ = isUpAndDown;
  // EndFade is called only when the model is split, not when its parts are joined again.
  if (isUpAndDown) EndFade();
}

bool BakeRoleController::ChildToAttack(AnimType type) {
  LUA_METHOD(ChildToAttack, type);
  // A clip that the child part already has isn't started again, so repeated calls don't throw it
  // back to its beginning.
  if (!player_ || type == currChildPlayType_) return false;
  int offset = GetAnimRandomOffset(type, startRate);
  // Only the child's clip is recorded. currPlayType_ stays as it was, so an attack by the child
  // part has no influence on IsDead.
  currChildPlayType_ = type;
  // The child's clip starts at speed 1, whatever SetSoldierSpeed was told, and its effects get the
  // same speed.
  if (!player_->Play(type, offset, 1, AnimLayer::Layer2)) return false;
  PlayRoleAnimEffect(type, offset, 1);
  return true;
}

void BakeRoleController::SetChildForward(float angle) {
  LUA_METHOD(SetChildForward, angle);
  if (player_) player_->Rotate(engine::angleAxis(angle, engine::Vec3::up));
}
void BakeRoleController::SetChildForward(engine::Vec3 forward, float angle) {
  LUA_METHOD_N(2, SetChildForward, forward, angle);
  if (effectHub_) effectHub_->SetSoldierDir(forward, angle);
}
void BakeRoleController::CloseChilForward() {
  LUA_METHOD(CloseChilForward);
  if (effectHub_) effectHub_->CloseSoldierDir();
}

// How the model looks.

void BakeRoleController::SetSelectEffect(bool isSelect) {
  LUA_METHOD(SetSelectEffect, isSelect);
  if (player_) player_->SetSelectEffect(isSelect);
}
void BakeRoleController::SetBulletTimeEffect(bool isBulletTime) {
  LUA_METHOD(SetBulletTimeEffect, isBulletTime);
  if (player_) player_->SetBulletTimeEffect(isBulletTime);
}
void BakeRoleController::SetCustomBakeShadow(bool isUse) {
  LUA_METHOD(SetCustomBakeShadow, isUse);
  if (player_) player_->SetCustomBakeShadow(isUse);
}

// The end of a role.

void BakeRoleController::Disable() {
  LUA_METHOD(Disable);
  // Forgets the old role's clips, so that a death clip among them doesn't block the commands of
  // the next role.
  currPlayType_ = currChildPlayType_ = AnimType::None;
  timeChangeAnim_ = -1;
  currAnimSpeed_ = armScale_ = 1;  // the next role has its own speed and scale, and another enemy
  isUpandDownPart_ = isPosValid_ = false;
  if (player_) {
    // The idle clip is put on while the player is still enabled, so the old role's last clip isn't
    // left on the model.
    SpriteBakerAnimReset();
    player_->Disable();
  }
  DeleteEffectHub();
}

void BakeRoleController::SpriteBakerAnimReset() {
  LUA_METHOD(SpriteBakerAnimReset);
  // Goes to the player directly and leaves currPlayType_ and the timer alone, so the None set by
  // Disable stays.
  if (player_) player_->CrossPlay(AnimType::Idle, 0, 0);
}

void BakeRoleController::onDisable() { LUA_METHOD(onDisable); }

void BakeRoleController::onDestroy() {
  LUA_METHOD(onDestroy);
  // A role may be destroyed without Disable, and then its hub still has to go back to EffectMngr.
  // After Disable this does nothing.
  DeleteEffectHub();
  if (player_) player_->Destroy();
  // With no player left, a late command ends at the test in PlayAnim.
  player_ = none;
}

REGISTER_TYPE(BakeRoleController);

}  // namespace client
