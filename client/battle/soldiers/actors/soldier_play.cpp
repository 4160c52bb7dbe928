// What a soldier plays: its model hears of it when its turn comes.
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/anim/anim_queue_manager.h"
#include "client/core/logger.h"
#include "client/presentation/baked/bake_role_controller.h"

namespace client {
namespace {

using Vorn::Anim::AnimQueueManager;

template <class Play>
void Queue(void (AnimQueueManager::*add)(int, Ref<Play>), const Ref<BakeRoleController>& role) {
  if (role) ((*AnimQueueManager::Instance()).*add)(role->id(), role);
}

}  // namespace

void Soldier::LoadEndPlayAnim() {
  LUA_METHOD(LoadEndPlayAnim);
  if (fight_.isOn) SetEnumPos();
  switch (lastPlayType_) {
    case AnimType::None: return PlayIdle();
    case AnimType::Alert: return PlayAlert();
    case AnimType::Attack: return PlayGuideAttack();  // it has turned already
    case AnimType::FollowAttack: return PlayAttackFollow();
    default: return PlayAnim(lastPlayType_);
  }
}

void Soldier::PlayIdle() {
  LUA_METHOD(PlayIdle);
  lastPlayType_ = AnimType::Idle;
  Queue(&AnimQueueManager::AddPlayIdle, roleController_);
}
void Soldier::PlayIdleB() {
  LUA_METHOD(PlayIdleB);
  lastPlayType_ = AnimType::IdleB;
  Queue(&AnimQueueManager::AddPlayIdleB, roleController_);
}
void Soldier::PlayIdleC() {
  LUA_METHOD(PlayIdleC);
  lastPlayType_ = AnimType::IdleC;
  Queue(&AnimQueueManager::AddPlayIdleC, roleController_);
}
void Soldier::PlayAlert() {
  LUA_METHOD(PlayAlert);
  lastPlayType_ = AnimType::Alert;
  Queue(&AnimQueueManager::AddPlayAlert, roleController_);
}
void Soldier::PlayHit() {
  LUA_METHOD(PlayHit);
  lastPlayType_ = AnimType::Hit;
  Queue(&AnimQueueManager::AddPlayHit, roleController_);
}
void Soldier::PlayWalk() {
  LUA_METHOD(PlayWalk);
  lastPlayType_ = AnimType::Run;
  Queue(&AnimQueueManager::AddPlayRun, roleController_);
}
void Soldier::PlaySlowWalk() {
  LUA_METHOD(PlaySlowWalk);
  lastPlayType_ = AnimType::Walk;
  Queue(&AnimQueueManager::AddPlayWalk, roleController_);
}
void Soldier::PlayAttack() {
  LUA_METHOD(PlayAttack);
  lastPlayType_ = AnimType::Attack;
  Queue(&AnimQueueManager::AddPlayAttack, roleController_);
}
void Soldier::PlayGuideAttack() {
  LUA_METHOD(PlayGuideAttack);
  lastPlayType_ = AnimType::Attack;
  Queue(&AnimQueueManager::AddPlayAttack, roleController_);
  bool isBound = static_cast<bool>(roleController_);
  Logger::Log("攻击设置： {0} , {1} ", {isBound, engine::enumName(lastPlayType_)});
}
void Soldier::PlayAttackFollow() {
  LUA_METHOD(PlayAttackFollow);
  lastPlayType_ = AnimType::FollowAttack;
  Queue(&AnimQueueManager::AddPlayAttackFollow, roleController_);
}
void Soldier::PlayAttackUp() {
  LUA_METHOD(PlayAttackUp);
  lastPlayType_ = AnimType::AttackUp;
  Queue(&AnimQueueManager::AddPlayAttackUp, roleController_);
}
void Soldier::PlayFollowAttackUp() {
  LUA_METHOD(PlayFollowAttackUp);
  lastPlayType_ = AnimType::FollowAttackUp;
  Queue(&AnimQueueManager::AddPlayFollowAttackUp, roleController_);
}
void Soldier::PlayWalkStart() {
  LUA_METHOD(PlayWalkStart);
  lastPlayType_ = AnimType::RunStart;
  Queue(&AnimQueueManager::AddPlayWalkStart, roleController_);
}
void Soldier::PlayWalkEnd() {
  LUA_METHOD(PlayWalkEnd);
  lastPlayType_ = AnimType::RunEnd;
  Queue(&AnimQueueManager::AddPlayWalkEnd, roleController_);
}
void Soldier::PlayMoveAttack() {
  LUA_METHOD(PlayMoveAttack);
  PlayWalk();
}

// Who aims at it, soldiers and castles, looks for another, but still hears where it moves.
void Soldier::PlayDeath(const Delegate<void()>& callback) {
  LUA_METHOD(PlayDeath, callback);
  lastPlayType_ = AnimType::Death;
  if (roleController_) {
    AnimQueueManager::Instance()->AddPlayDeath(roleController_->id(), roleController_, callback);
  } else {
    callback();
  }
  ExcuteTargetDisable();
  targetDisAble_.Clear();
}

void Soldier::FadeIn(float start, float end, float time, const Delegate<void()>& callback) {
  LUA_METHOD(FadeIn, start, end, time, callback);
  if (!roleController_) return callback();
  auto unload = [this] {
    if (roleController_) Disable();
  };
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

void Soldier::FadeOut(float time, bool isDeath) {
  LUA_METHOD(FadeOut, time, isDeath);
  if (Ref<BakeRoleController> role = roleController_) {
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
