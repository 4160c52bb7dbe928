// Whom a soldier fights, and who aims at him.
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

constexpr int noSoldier = -1;           // type of the target when it is a whole army or a castle
constexpr float facesEnemy = 0.99863f;  // cosine of the 3 degrees within which an enemy is faced
constexpr float turnRate = 0.15f;       // share of the angle left that a soldier turns in a frame
constexpr float shortClip = 0.1f;       // clips shorter than these seconds count as missing

}  // namespace

void Soldier::SetToAttack(int64_t targetUid, int targetGroup) {
  LUA_METHOD(SetToAttack, targetUid, targetGroup);
  // Must come before enemyUid and the rest change: the former enemy still has this soldier among
  // his listeners. Afterwards fight_.enemy is empty, so FindEnmySolider can pick a new one.
  UnResignAction();
  fight_.enemyUid = targetUid;
  fight_.enemyGroup = targetGroup;
  Ref<FightManager> fights = FightManager::Instance();
  fight_.isWithArmy = fights->GetEnemyIsArm(parentUid_, targetUid);
  fight_.enemyPlace = fights->GetUidPos(targetUid, fight_.isWithArmy);
  fight_.isOn = true;
  SetEnumPos();
  fight_.area = SkillConfigManager::Instance()->GetTargetType(ID());
}

void Soldier::ChangeAttackTarget(int64_t uid, int groupId) {
  LUA_METHOD(ChangeAttackTarget, uid, groupId);
  fight_.enemyUid = uid;
  fight_.enemyGroup = groupId;
  Ref<FightManager> fights = FightManager::Instance();
  fight_.isWithArmy = fights->GetEnemyIsArm(parentUid_, uid);
  ChangeEnemy();
  Vec3 place = fights->GetUidPos(uid, fight_.isWithArmy);
  // A place of zero counts as unknown, and the soldier keeps the place he had.
  if (!(place == Vec3())) fight_.enemyPlace = place;
  // Comes after ChangeEnemy, which lowers hasEnemyPlace; this raises it again and passes the new
  // place on.
  SetEnumPos();
}

void Soldier::SetToEndAttack() {
  LUA_METHOD(SetToEndAttack);
  UnResignAction();
  // With isWithArmy off, AimAtNobody reports the type noSoldier to the model. The model has to
  // hear of the end before fight_ is reset, as the reset itself tells it nothing.
  fight_.isWithArmy = false;
  AimAtNobody();
  fight_ = {};
}

void Soldier::SetFollow(bool follow) {
  LUA_METHOD(SetFollow, follow);
  fight_.follows = follow;
}

void Soldier::FightLogicTick() { LUA_METHOD(FightLogicTick); }

// The soldier's target.

void Soldier::FindEnmySolider() {
  LUA_METHOD(FindEnmySolider);
  if (fight_.enemy.identity()) return;  // a lost enemy tells so, and is forgotten then
  // The flag serves as the result of the search: AimAtArmy and AimAtCastle raise it through
  // SetEnumPos, and leave it down when the army or castle isn't found.
  fight_.hasEnemyPlace = false;
  fight_.isWithArmy ? AimAtArmy() : AimAtCastle();
  if (!fight_.hasEnemyPlace) AimAtNobody();  // the enemy hasn't come yet, or has gone
}
void Soldier::AimAtNobody() {
  LUA_METHOD(AimAtNobody);
  fight_.enemyPlace = {};
  SetEnumPos();
  // SetEnumPos has just raised this flag, so it can only be lowered after that call.
  fight_.hasEnemyPlace = false;
}

void Soldier::AimAtArmy() {
  LUA_METHOD(AimAtArmy);
  Ref<RArm> army = ArmManager::Instance()->GetRArmy(fight_.enemyUid);
  fight_.enemySize = 0;
  if (!army) return;
  // The army's own place stands in until one of its soldiers is found. In that case fight_.enemy
  // stays empty, and the next FindEnmySolider searches again.
  fight_.enemyPlace = army->Position();
  Ref<Soldier> enemy = fight_.area == 0 ? army->IsCanMakeEnmy(fight_.enemyGroup) : none;
  if (!enemy || !enemy->IsEnable()) {  // a soldier who is out of use stands nowhere
    fight_.enemyType = noSoldier;
    return SetEnumPos();
  }
  fight_.enemy = enemy;
  fight_.enemyPlace = enemy->GetPosition();
  fight_.enemyType = enemy->Type;
  // The same soldier is entered twice, once to hear of the loss and once to hear of moves.
  // UnResignAction takes both entries back, so fight_.enemy must be set whenever they are made.
  enemy->ResignDisAbleAndChangeAction(Ref<Soldier>(this), Ref<Soldier>(this));
  SetEnumPos();
}

void Soldier::AimAtCastle() {
  LUA_METHOD(AimAtCastle);
  Ref<RCastle> castle = CastleManager::Instance()->GetRCastle(fight_.enemyUid);
  if (!castle) return;
  fight_.enemy = castle;
  fight_.enemyPlace = castle->transAgent->position();
  fight_.enemySize = FightManager::Instance()->GetCityAttackDis(fight_.enemyUid);
  castle->ResignDiableTarget(Ref<Soldier>(this));
  SetEnumPos();
}

void Soldier::SetEnumPos() {
  LUA_METHOD(SetEnumPos);
  // Raised even without a model. LoadEndPlayAnim calls this method again once a model is there,
  // which then gets the place it missed.
  fight_.hasEnemyPlace = true;
  if (!roleController_) return;
  int type = fight_.isWithArmy ? fight_.enemyType : noSoldier;
  roleController_->SetEnmyPos(fight_.enemyUid, fight_.isWithArmy, fight_.enemyPlace, type,
                              fight_.enemySize);
}

void Soldier::UnResignAction() {
  LUA_METHOD(UnResignAction);
  // The enemy is forgotten before he is told, so a second call finds nobody and does nothing.
  Ref<Actor> enemy = std::exchange(fight_.enemy, none);
  if (auto soldier = refCast<Soldier>(enemy)) {
    soldier->UnResignDisAbleAndChangeAction(Ref<Soldier>(this), Ref<Soldier>(this));
  } else if (auto castle = refCast<RCastle>(enemy)) {
    castle->UnResignDiableTarget(Ref<Soldier>(this));
  }
}

void Soldier::ChangeEnemy() {
  LUA_METHOD(ChangeEnemy);
  // ChangeEnemyLose drops the enemy without taking this soldier off his lists, so that has to
  // happen first.
  UnResignAction();
  ChangeEnemyLose();
  rStage_ == GameDefine::ArmRState::FightMove ? PlayMoveAttack() : PlayAttack();
}

void Soldier::ChangeEnemyLose() {
  LUA_METHOD(ChangeEnemyLose);
  fight_.enemy = none;
  fight_.hasEnemyPlace = false;
  if (roleController_) roleController_->SetRoleAnimEndLock();
  // Only a soldier in the standing fight goes idle and asks for a new attack; in other stages he
  // goes on with what he plays.
  if (rStage_ != GameDefine::ArmRState::IN_FIGHT) return;
  PlayIdle();
  fight_.turnsToAttack = true;
}

// Turns the soldier one step towards his enemy and tells whether he faces him. Height is left out:
// an enemy 3 to the side, 5 up and 4 ahead gives the way (0.6, 0, 0.8). Against a forward of (0,
// 0, 1) the dot product is 0.8, below facesEnemy, so the soldier turns and the answer is false.
bool Soldier::SetFrightDir() {
  LUA_METHOD(SetFrightDir);
  if (!fight_.isOn || !fight_.hasEnemyPlace) return false;
  Vec3 way = fight_.enemyPlace - GetPosition();
  fight_.way = engine::normalized(Vec3{way.x, 0, way.z});
  Vec3 forward = transAgent->forward();
  bool isThere = fight_.way == Vec3();  // whether the soldier stands right in his enemy's place
  if (isThere || engine::dot(forward, fight_.way) >= facesEnemy) return true;
  // Each step covers a share of the angle left, so the turn slows down as it nears the enemy. The
  // tolerance of facesEnemy is what lets it end.
  UpdateDir(engine::slerp(forward, fight_.way, engine::approach(turnRate, engine::Time::delta())));
  return false;
}

bool Soldier::IsPlayUP() const {
  LUA_METHOD(IsPlayUP);
  // enemyType keeps its value when an enemy is lost, so the enemy himself is checked as well.
  return fight_.isWithArmy && fight_.enemyType == static_cast<int>(SoldierType::Aircraft) &&
         fight_.enemy;
}
// Also false without a model, so callers that get true may use roleController_.
bool Soldier::IsHaveAnim(AnimType anim) const {
  LUA_METHOD(IsHaveAnim, anim);
  return roleController_ && roleController_->GetPlayTime(anim) > shortClip;
}

// Enemies who aim at this soldier.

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
  fight_.enemyPlace = pos;
  SetEnumPos();
}

// Ends the fight from both sides: the soldier leaves his own enemy, and those who aim at him lose
// their target. Unlike PlayDeath, it clears the listeners for moves too.
void Soldier::DropFight() {
  LUA_METHOD(DropFight);
  // Needs fight_.enemy, which the next line wipes.
  UnResignAction();
  fight_ = {};
  // The listeners must be told before the lists are cleared, or they would go on aiming at this
  // soldier.
  ExcuteTargetDisable();
  targetDisAble_.Clear();
  targetPosChanges_.Clear();
}

}  // namespace client
