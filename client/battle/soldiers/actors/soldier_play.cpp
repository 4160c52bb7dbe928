// What a soldier plays. His model hears of it when its turn in the queue comes.
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/anim/anim_queue_manager.h"
#include "client/core/logger.h"
#include "client/presentation/baked/bake_role_controller.h"

namespace client {
namespace {

using Vorn::Anim::AnimQueueManager;

// Puts a command into the queue under the model's ID. Play is deduced from the command, so each
// may ask for its own interface of the controller. Without a model nothing is queued, and
// lastPlayType_ alone keeps the order for LoadEndPlayAnim.
template <class Play>
void Queue(void (AnimQueueManager::*add)(int, Ref<Play>), const Ref<BakeRoleController>& role) {
  if (role) ((*AnimQueueManager::Instance()).*add)(role->id(), role);
}

}  // namespace

// Makes up for what a new model missed: first the target, then the last animation. A soldier told
// to PlayWalk before his model came has Run in lastPlayType_, and starts with it here; one who was
// told nothing stands idle.
void Soldier::LoadEndPlayAnim() {
  LUA_METHOD(LoadEndPlayAnim);
  if (fight_.isOn) SetEnumPos();
  switch (lastPlayType_) {
    case AnimType::None: return PlayIdle();
    case AnimType::Alert: return PlayAlert();
    case AnimType::Attack: return PlayGuideAttack();  // the soldier had turned to the enemy already
    case AnimType::FollowAttack: return PlayAttackFollow();
    default: return PlayAnim(lastPlayType_);
  }
}

// Each of these animations is remembered, too, for a model that comes later.
#define SOLDIER_PLAYS(Method, clip, Command)            \
  void Soldier::Method() {                              \
    LUA_METHOD(Method);                                 \
    lastPlayType_ = AnimType::clip;                     \
    Queue(&AnimQueueManager::Command, roleController_); \
  }
SOLDIER_PLAYS(PlayIdle, Idle, AddPlayIdle);
SOLDIER_PLAYS(PlayIdleB, IdleB, AddPlayIdleB);
SOLDIER_PLAYS(PlayIdleC, IdleC, AddPlayIdleC);
SOLDIER_PLAYS(PlayAlert, Alert, AddPlayAlert);
SOLDIER_PLAYS(PlayHit, Hit, AddPlayHit);
// The names are shifted: PlayWalk stands for the clip Run, and PlaySlowWalk for Walk. Tests for
// AnimType::Run therefore ask about PlayWalk.
SOLDIER_PLAYS(PlayWalk, Run, AddPlayRun);
SOLDIER_PLAYS(PlaySlowWalk, Walk, AddPlayWalk);
// TurningSoldier overrides this to wait for the turn, so its subclasses name Soldier::PlayAttack
// outright when the clip shall really start.
SOLDIER_PLAYS(PlayAttack, Attack, AddPlayAttack);
SOLDIER_PLAYS(PlayAttackFollow, FollowAttack, AddPlayAttackFollow);
SOLDIER_PLAYS(PlayAttackUp, AttackUp, AddPlayAttackUp);
SOLDIER_PLAYS(PlayFollowAttackUp, FollowAttackUp, AddPlayFollowAttackUp);
SOLDIER_PLAYS(PlayWalkStart, RunStart, AddPlayWalkStart);
SOLDIER_PLAYS(PlayWalkEnd, RunEnd, AddPlayWalkEnd);

// Queues the attack without going through PlayAttack, which in a TurningSoldier would only note it
// and wait for the turn again.
void Soldier::PlayGuideAttack() {
  LUA_METHOD(PlayGuideAttack);
  lastPlayType_ = AnimType::Attack;
  Queue(&AnimQueueManager::AddPlayAttack, roleController_);
  bool isBound = static_cast<bool>(roleController_);
  Logger::Log("攻击设置： {0} , {1} ", {isBound, engine::enumName(lastPlayType_)});
}
void Soldier::PlayMoveAttack() {
  LUA_METHOD(PlayMoveAttack);
  // Goes through PlayWalk so that a BodySoldier can choose a clip that attacks while he moves.
  PlayWalk();
}

// Lets the soldier die. Soldiers and castles that aim at him look for another target,
// but still hear where he moves.
void Soldier::PlayDeath(const Delegate<void()>& callback) {
  LUA_METHOD(PlayDeath, callback);
  lastPlayType_ = AnimType::Death;
  // Told before the list is cleared, as an empty list would reach nobody. This happens with or
  // without a model.
  ExcuteTargetDisable();
  targetDisAble_.Clear();
  // With no clip to wait for, the callback runs at once, before this method returns.
  if (!roleController_) return callback();
  AnimQueueManager::Instance()->AddPlayDeath(roleController_->id(), roleController_, callback);
}

void Soldier::FadeIn(float start, float end, float time, const Delegate<void()>& callback) {
  LUA_METHOD(FadeIn, start, end, time, callback);
  if (!roleController_) return callback();
  // Handed to the queue next to the callback. It disables the soldier only if he still has a model
  // when it runs.
  auto unload = [this] {
    if (roleController_) Disable();
  };
  // Both callbacks run later and refer to this soldier, hence InThisLife, which ties them to his
  // present life.
  AnimQueueManager::Instance()->AddPlayFadeIn(roleController_->id(), ID(), Ref<Soldier>(this),
                                              roleController_, start, end, time,
                                              InThisLife(this, callback), InThisLife(this, unload));
}

void Soldier::ToSetToTransparent(float start, float end, float time,
                                 const Delegate<void()>& callback) {
  LUA_METHOD(ToSetToTransparent, start, end, time, callback);
}

void Soldier::PlayDeathFadeOut(float time) {
  LUA_METHOD(PlayDeathFadeOut, time);
  FadeOut(time, true);
}
void Soldier::DeleteSoldierFadeOut(float time) {
  LUA_METHOD(DeleteSoldierFadeOut, time);
  FadeOut(time, false);
}

// Lets the model fade from 1 to 0 after its soldier is gone. The queue gets the model and its
// holder, and the soldier is deleted at once without waiting for the time to pass.
void Soldier::FadeOut(float time, bool isDeath) {
  LUA_METHOD(FadeOut, time, isDeath);
  if (Ref<BakeRoleController> role = roleController_) {
    // Holder and role are kept in locals because ClearRef empties the members. The soldier must
    // forget the model before DeleteSoldier, so that the deletion doesn't take it from the running
    // fade.
    Ref<engine::Transform> holder = target();
    ClearRef();
    auto fade =
        isDeath ? &AnimQueueManager::PlayDeathFadeOut : &AnimQueueManager::PlayDeleteFadeOut;
    ((*AnimQueueManager::Instance()).*fade)(role->id(), ID(), role, holder, role, 1, 0, time);
    role->TryClearEffect();
  }
  DeleteSoldier();
}

void Soldier::OnlyDeleteSoldier() {
  LUA_METHOD(OnlyDeleteSoldier);
  ClearRef();
  DeleteSoldier();
}

}  // namespace client
