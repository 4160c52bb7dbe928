// Whom a soldier fights, and who aims at it.
#include <algorithm>

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/armies/skill_config_manager.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/castles/castle_manager.h"
#include "client/castles/rcastle.h"
#include "client/presentation/baked/bake_role_controller.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client {
namespace {

using engine::Vec3;

constexpr int noSoldier = -1;      // its type, when the army or castle itself is the target
constexpr float facesEnemy = 3;    // degrees
constexpr float turnRate = 0.15f;  // of the angle that is left, in a frame
constexpr float shortClip = 0.1f;  // seconds: it counts as none

}  // namespace

void Soldier::SetToAttack(int64_t targetUid, int targetGroup) {
  LUA_METHOD(SetToAttack, targetUid, targetGroup);
  UnResignAction();
  targetUid_ = targetUid;
  targetGroup_ = targetGroup;
  Ref<FightManager> fights = FightManager::Instance();
  fightTargetIsArm_ = fights->GetEnemyIsArm(parentUid_, targetUid);
  enmyPos_ = fights->GetUidPos(targetUid, fightTargetIsArm_);
  isInFrighting_ = true;
  SetEnumPos();
  targetType_ = SkillConfigManager::Instance()->GetTargetType(ID());
}

void Soldier::ChangeAttackTarget(int64_t uid, int groupId) {
  LUA_METHOD(ChangeAttackTarget, uid, groupId);
  targetUid_ = uid;
  targetGroup_ = groupId;
  Ref<FightManager> fights = FightManager::Instance();
  fightTargetIsArm_ = fights->GetEnemyIsArm(parentUid_, uid);
  ChangeEnemy();
  Vec3 place = fights->GetUidPos(uid, fightTargetIsArm_);
  if (!(place == Vec3())) enmyPos_ = place;
  SetEnumPos();
}

void Soldier::SetToEndAttack() {
  LUA_METHOD(SetToEndAttack);
  isInFrighting_ = false;
  UnResignAction();
  fightTargetIsArm_ = turnToAttack_ = isPlayFollow_ = false;
  AimAtNobody();
}

void Soldier::SetFollow(bool follow) {
  LUA_METHOD(SetFollow, follow);
  isPlayFollow_ = follow;
}

void Soldier::FightLogicTick() { LUA_METHOD(FightLogicTick); }

// Its target

void Soldier::FindEnmySolider() {
  LUA_METHOD(FindEnmySolider);
  if (enmyObj_.identity()) return;  // it tells when it is lost
  isHaveEnmyPos_ = false;
  fightTargetIsArm_ ? AimAtArmy() : AimAtCastle();
  if (!isHaveEnmyPos_) AimAtNobody();  // it hasn't come yet, or has gone
}
void Soldier::AimAtNobody() {
  LUA_METHOD(AimAtNobody);
  enmyPos_ = {};
  SetEnumPos();
  isHaveEnmyPos_ = false;
}

void Soldier::AimAtArmy() {
  LUA_METHOD(AimAtArmy);
  Ref<RArm> army = ArmManager::Instance()->GetRArmy(targetUid_);
  boxSize_ = 0;
  if (!army) return;
  enmyPos_ = army->Position();
  Ref<Soldier> enemy = targetType_ == 0 ? army->IsCanMakeEnmy(targetGroup_) : none;
  if (!enemy || !enemy->IsEnable()) {  // one without a model stands nowhere
    soldierType_ = noSoldier;
    return SetEnumPos();
  }
  enmyObj_ = enemy;
  enmyPos_ = enemy->GetPosition();
  soldierType_ = enemy->Type;
  enemy->ResignDisAbleAndChangeAction(Ref<Soldier>(this), Ref<Soldier>(this));
  SetEnumPos();
}

void Soldier::AimAtCastle() {
  LUA_METHOD(AimAtCastle);
  Ref<RCastle> castle = CastleManager::Instance()->GetRCastle(targetUid_);
  if (!castle) return;
  enmyObj_ = castle;
  enmyPos_ = castle->transAgent->position();
  boxSize_ = FightManager::Instance()->GetCityAttackDis(targetUid_);
  castle->ResignDiableTarget(Ref<Soldier>(this));
  SetEnumPos();
}

void Soldier::SetEnumPos() {
  LUA_METHOD(SetEnumPos);
  isHaveEnmyPos_ = true;
  if (!roleController_) return;
  int type = fightTargetIsArm_ ? soldierType_ : noSoldier;
  roleController_->SetEnmyPos(targetUid_, fightTargetIsArm_, enmyPos_, type, boxSize_);
}

void Soldier::UnResignAction() {
  LUA_METHOD(UnResignAction);
  Ref<Actor> enemy = std::exchange(enmyObj_, none);
  if (auto soldier = refCast<Soldier>(enemy)) {
    soldier->UnResignDisAbleAndChangeAction(Ref<Soldier>(this), Ref<Soldier>(this));
  } else if (auto castle = refCast<RCastle>(enemy)) {
    castle->UnResignDiableTarget(Ref<Soldier>(this));
  }
}

void Soldier::ChangeEnemy() {
  LUA_METHOD(ChangeEnemy);
  UnResignAction();
  ChangeEnemyLose();
  rStage_ == GameDefine::ArmRState::FightMove ? PlayMoveAttack() : PlayAttack();
}

void Soldier::ChangeEnemyLose() {
  LUA_METHOD(ChangeEnemyLose);
  enmyObj_ = none;
  isHaveEnmyPos_ = false;
  if (roleController_) roleController_->SetRoleAnimEndLock();
  if (rStage_ != GameDefine::ArmRState::IN_FIGHT) return;
  PlayIdle();
  turnToAttack_ = true;
}

bool Soldier::SetFrightDir() {
  LUA_METHOD(SetFrightDir);
  if (!isInFrighting_ || !isHaveEnmyPos_) return false;
  sldierEndDir_ = enmyPos_ - GetPosition();
  sldierEndDir_.y = 0;
  Vec3 forward = transAgent->forward();
  if (engine::angle(forward, sldierEndDir_) <= facesEnemy) return true;
  UpdateDir(
      engine::slerp(forward, sldierEndDir_, engine::approach(turnRate, engine::Time::delta())));
  return false;
}

bool Soldier::IsPlayUP() const {
  LUA_METHOD(IsPlayUP);
  return fightTargetIsArm_ && soldierType_ == static_cast<int>(SoldierType::Aircraft) && enmyObj_;
}
bool Soldier::IsHaveAnim(AnimType anim) const {
  LUA_METHOD(IsHaveAnim, anim);
  return roleController_ && roleController_->GetPlayTime(anim) > shortClip;
}

// Who aims at it

void Soldier::ResignDisAbleAndChangeAction(const Ref<ITargetDisAble>& lost,
                                           const Ref<ITargetPosChange>& moved) {
  LUA_METHOD(ResignDisAbleAndChangeAction, lost, moved);
  targetDisAble_.Add(lost);
  targetPosChanges_.Add(moved);
}
void Soldier::UnResignDisAbleAndChangeAction(const Ref<ITargetDisAble>& lost,
                                             const Ref<ITargetPosChange>& moved) {
  LUA_METHOD(UnResignDisAbleAndChangeAction, lost, moved);
  targetDisAble_.Remove(lost);
  targetPosChanges_.Remove(moved);
}

void Soldier::ExcuteTargetChangePos(Vec3 pos) {
  LUA_METHOD(ExcuteTargetChangePos, pos);
  targetPosChanges_.Tell([&](ITargetPosChange& listener) { listener.TargetPosChange(pos); });
}
void Soldier::ExcuteTargetDisable() {
  LUA_METHOD(ExcuteTargetDisable);
  targetDisAble_.Tell([](ITargetDisAble& listener) { listener.TargetDisAble(); });
}

void Soldier::TargetDisAble() {
  LUA_METHOD(TargetDisAble);
  ChangeEnemyLose();
}
void Soldier::TargetPosChange(Vec3 pos) {
  LUA_METHOD(TargetPosChange, pos);
  enmyPos_ = pos;
  SetEnumPos();
}

void Soldier::DropFight() {
  LUA_METHOD(DropFight);
  UnResignAction();
  turnToAttack_ = isInFrighting_ = false;
  ExcuteTargetDisable();
  targetDisAble_.Clear();
  targetPosChanges_.Clear();
  isPlayFollow_ = false;
  enmyPos_ = {};
}

}  // namespace client
