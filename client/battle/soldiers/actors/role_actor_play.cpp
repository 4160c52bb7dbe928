// The animations that a role is asked to play.
#include "client/battle/soldiers/actors/role_actor.h"
#include "client/presentation/baked/bake_role_controller.h"

namespace client {

// Turns a clip's type into the virtual method for it, so each kind of role can play it in its own
// way. LoadEndPlayAnim takes this path to replay a remembered clip. A type without a case is
// ignored.
void RoleActor::PlayAnim(AnimType type) {
  LUA_METHOD(PlayAnim, type);
  switch (type) {
    case AnimType::Idle: return PlayIdle();
    case AnimType::Run: return PlayWalk();
    case AnimType::Attack: return PlayAttack();
    // A death asked for by type brings no callback, so the role gives itself back once PlayDeath
    // reports the end. InThisLife ties this to the role's present life, as a pooled role may live
    // again by then.
    case AnimType::Death: return PlayDeath(InThisLife(this, [this] { DeleteSoldier(); }));
    case AnimType::FollowAttack: return PlayFollowAttackUp();
    case AnimType::RunEnd: return PlayWalkEnd();
    case AnimType::RunStart: return PlayWalkEnd();
    case AnimType::AttackUp: return PlayAttackUp();
    case AnimType::FollowAttackUp: return PlayFollowAttackUp();
    case AnimType::DownAttack: return PlayDownAttack();
    case AnimType::IdleB: return PlayIdleB();
    case AnimType::Walk: return PlaySlowWalk();
    case AnimType::training: return PlayTraining();
    case AnimType::Hit: return PlayHit();
    case AnimType::TrainingA: return PlayTrainingA();
    case AnimType::IdleC: return PlayIdleC();
    default: return;
  }
}

void RoleActor::LoadEndPlayAnim() {
  LUA_METHOD(LoadEndPlayAnim);
  if (lastPlayType_ != AnimType::None) PlayAnim(lastPlayType_);
  // Cleared after the call, not before it, because the methods here write lastPlayType_
  // themselves. With Hit remembered, PlayNow stores Hit once more, and this line keeps it from
  // being replayed later.
  lastPlayType_ = AnimType::None;
}

bool RoleActor::CheckNeedCachePlay(AnimType type) {
  LUA_METHOD(CheckNeedCachePlay, type);
  if (!roleController_) return false;
  lastPlayType_ = type;
  return true;
}

AnimType RoleActor::GetCurrRoleAnim() const {
  LUA_METHOD(GetCurrRoleAnim);
  // None is also the answer while the model has not come, even if a clip is remembered in
  // lastPlayType_.
  return roleController_ ? roleController_->GetCurrAnimType() : AnimType::None;
}

// These animations are only remembered here. Each kind of role plays them in its own way.
#define ROLE_REMEMBERS(Method, clip) \
  void RoleActor::Method() {         \
    LUA_METHOD(Method);              \
    lastPlayType_ = AnimType::clip;  \
  }
ROLE_REMEMBERS(PlayIdle, Idle);
ROLE_REMEMBERS(PlayIdleB, IdleB);
ROLE_REMEMBERS(PlayIdleC, IdleC);
ROLE_REMEMBERS(PlayAlert, Alert);
ROLE_REMEMBERS(PlayWalk, Run);
ROLE_REMEMBERS(PlaySlowWalk, Walk);
ROLE_REMEMBERS(PlayAttack, Attack);
ROLE_REMEMBERS(PlayAttackFollow, FollowAttack);
ROLE_REMEMBERS(PlayWalkEnd, RunEnd);
ROLE_REMEMBERS(PlayWalkStart, RunStart);
ROLE_REMEMBERS(PlayAttackUp, AttackUp);
ROLE_REMEMBERS(PlayFollowAttackUp, FollowAttackUp);
ROLE_REMEMBERS(PlayDownAttack, DownAttack);

void RoleActor::PlayDeath(const Delegate<void()>& callback) {
  LUA_METHOD(PlayDeath, callback);
  lastPlayType_ = AnimType::Death;
  // No clip is waited for, so the callback runs before PlayDeath returns. It may give the role
  // back to its pool, so no member is touched after it.
  callback();
}

// These animations are played by all roles alike.
void RoleActor::PlayTraining() {
  LUA_METHOD(PlayTraining);
  PlayNow(AnimType::training);
}
void RoleActor::PlayHit() {
  LUA_METHOD(PlayHit);
  PlayNow(AnimType::Hit);
}
void RoleActor::PlayTrainingA() {
  LUA_METHOD(PlayTrainingA);
  PlayNow(AnimType::TrainingA);
}
void RoleActor::PlayNow(AnimType type) {
  LUA_METHOD(PlayNow, type);
  // Stored first, so a role without a controller keeps the request for LoadEndPlayAnim.
  lastPlayType_ = type;
  if (roleController_) roleController_->PlayAnim(type, 0, AnimLayer::Layer0, true);
}

void RoleActor::ToSetToTransparent(float start, float end, float time,
                                   const Delegate<void()>& callback) {
  LUA_METHOD(ToSetToTransparent, start, end, time, callback);
  // Nothing fades here, but a caller who waits for the end still has to hear of it.
  callback();
}
void RoleActor::ResetAlpha() {
  LUA_METHOD(ResetAlpha);
  if (roleController_) roleController_->ResetAlpha();
}

}  // namespace client
