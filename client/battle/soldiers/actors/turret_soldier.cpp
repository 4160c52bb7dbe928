#include "client/battle/soldiers/actors/turret_soldier.h"

#include "client/battle/armies/fight_manager.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client {
namespace {

using engine::Vec3;

constexpr float turnInFight = 0.1f;   // share of its angle left that the turret turns to an enemy
constexpr float turnInFrame = 0.05f;  // share of its angle left that the turret turns in a frame
constexpr float isThere = 1;          // degrees at which a turn counts as done

}  // namespace

TurretSoldier::TurretSoldier() { LUA_CONSTRUCTOR(TurretSoldier); }
HalfBodySoldier::HalfBodySoldier() { LUA_CONSTRUCTOR(HalfBodySoldier); }
EnginSoldier::EnginSoldier() { LUA_CONSTRUCTOR(EnginSoldier); }

void TurretSoldier::Enable() {
  LUA_METHOD(Enable);
  Soldier::Enable();
  childAnim_ = AnimType::None;
}
void TurretSoldier::Disable() {
  LUA_METHOD(Disable);
  childAnim_ = AnimType::None;
  Soldier::Disable();
  turnToNormal_ = false;
}

void TurretSoldier::ClearRef() {
  LUA_METHOD(ClearRef);
  if (roleController_) {
    roleController_->SetUpAndDownPart(false);
    roleController_->SetChildForward(0);
  }
  turnToNormal_ = false;
  Soldier::ClearRef();
}

void TurretSoldier::LoadEndPlayAnim() {
  LUA_METHOD(LoadEndPlayAnim);
  Soldier::LoadEndPlayAnim();
  if (!fight_.isOn || !roleController_) return;
  if (childAnim_ != AnimType::None) roleController_->ChildToAttack(childAnim_);
  roleController_->SetUpAndDownPart(true);
}

// The body's attack waits in the queue, that of the upper part until it faces the enemy.
void TurretSoldier::PlayAttack() {
  LUA_METHOD(PlayAttack);
  fight_.turnsToAttack = true;
  Soldier::PlayAttack();
}

void TurretSoldier::SetToAttack(int64_t targetUid, int targetGroup) {
  LUA_METHOD(SetToAttack, targetUid, targetGroup);
  if (roleController_) roleController_->SetUpAndDownPart(true);
  Soldier::SetToAttack(targetUid, targetGroup);
  childStartDir_ = fight_.way = armCurDir_;
  SetFrightDir();
  fight_.turnsToAttack = true;
}

void TurretSoldier::SetToEndAttack() {
  LUA_METHOD(SetToEndAttack);
  if (roleController_) {
    roleController_->SetUpAndDownPart(false);
    roleController_->ChildToAttack(roleController_->GetCurrAnimType());
  }
  Soldier::SetToEndAttack();
  turnToNormal_ = true;
}

// Turns to the enemy. The body rests when its enemy falls, until it has the next one.
void TurretSoldier::FightLogicTick() {
  LUA_METHOD(FightLogicTick);
  bool stands = rStage_ == GameDefine::ArmRState::IN_FIGHT;
  if (stands) TurnBody();
  SetFrightDir();
  if (stands && lastPlayType_ == AnimType::Idle && fight_.hasEnemyPlace) PlayAttack();
}

// The body looks where the whole army does, which has turned to its enemy and marches no more.
void TurretSoldier::TurnBody() {
  LUA_METHOD(TurnBody);
  Vec3 ahead = FightManager::Instance()->GetFrightDir(parentUid_);
  if (engine::angle(armCurDir_, ahead) < isThere) return;
  float share = engine::approach(turnInFight, engine::Time::delta());
  UpdateMoveDir(engine::slerp(armCurDir_, ahead, share));
}

bool TurretSoldier::SetFrightDir() {
  LUA_METHOD(SetFrightDir);
  if (!fight_.isOn) return false;
  FindEnmySolider();
  if (!roleController_) return false;
  Vec3 dir = fight_.hasEnemyPlace ? engine::normalized(fight_.enemyPlace - target()->position())
                                  : FightManager::Instance()->GetFrightDir(parentUid_);
  return SetChildToEndDir({dir.x, 0, dir.z}, engine::approach(turnInFight, engine::Time::delta()));
}

bool TurretSoldier::SetChildToEndDir(Vec3 dir, float rate) {
  LUA_METHOD(SetChildToEndDir, dir, rate);
  fight_.way = dir;
  childStartDir_ = engine::slerp(childStartDir_, dir, rate);
  if (roleController_) {
    float angle = engine::signedYaw(armCurDir_, childStartDir_);
    roleController_->SetChildForward(angle);
    roleController_->SetChildForward(childStartDir_, angle);
  }
  return engine::angle(fight_.way, childStartDir_) < isThere;
}

void TurretSoldier::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (SoldierManager::Instance()->IsDreathAnimType(GetCurrRoleAnim())) return;
  Soldier::Tick(deltaTime);
  auto turnsTo = [&](Vec3 dir) {
    return SetChildToEndDir(dir, engine::approach(turnInFrame, deltaTime));
  };
  if (!fight_.isOn) {
    if (!turnToNormal_ || !turnsTo(armCurDir_)) return;
    turnToNormal_ = false;
    if (roleController_) roleController_->CloseChilForward();  // effects follow the body again
    return;
  }
  if (!fight_.turnsToAttack || !turnsTo(fight_.way)) return;
  bool isUp = IsPlayUP() && IsHaveAnim(AnimType::AttackUp);
  AnimType attack = isUp ? AnimType::AttackUp : AnimType::Attack;
  if (roleController_) {
    roleController_->ChildToAttack(attack);
  } else {
    childAnim_ = attack;
  }
}

}  // namespace client
