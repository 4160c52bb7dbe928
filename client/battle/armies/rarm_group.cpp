#include "client/battle/armies/rarm_group.h"

#include <algorithm>

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/tracks/track_manager.h"
#include "client/castles/guide_manager.h"
#include "client/core/threads/thread_task_master.h"
#include "engine/frame/frame_rate.h"
#include "engine/frame/time.h"

namespace client {

using engine::Vec3;
using Stage = GameDefine::ArmRState;

RArmGroup::RArmGroup() { LUA_CONSTRUCTOR(RArmGroup); }

template <class Act>
void RArmGroup::ForSoldiers(Act act) {
  for (Ref<Soldier> soldier : *soldier_) act(*soldier);  // a soldier may go during his turn
}

void RArmGroup::Init(const Ref<RArm>& rarm, const std::optional<FormationNewData>& formatData,
                     int groupId, int allCount, int heroCount) {
  LUA_METHOD(Init, rarm, formatData, groupId, allCount, heroCount);
  rarm_ = rarm;
  formatData_ = formatData;
  groupId_ = groupId;
  this->allCount = allCount;
  heroCount_ = heroCount;
  fightTargetUId_ = -1;
  needTickFight_ = turns_ = false;
}

void RArmGroup::SetInitPos(Vec3 armPos, float offsetX, float offsetY) {
  LUA_METHOD(SetInitPos, armPos, offsetX, offsetY);
  offectPos = {offsetX, 0, offsetY};
  currPos = armPos + offectPos;
  moveDir = rarm_->GetDir();
  isUpdatePos = isFollow = false;
}

void RArmGroup::InitFollowPos(Vec3 armPos) {
  LUA_METHOD(InitFollowPos, armPos);
  offectPos = Vec3();
  moveDir = rarm_->GetDir();
  isUpdatePos = false;
  isFollow = true;
  currPos = armPos + moveDir * static_cast<float>(delay);
}

void RArmGroup::SetMoveParentPos(Vec3 armPos) {
  LUA_METHOD(SetMoveParentPos, armPos);
  if (isFollow) {
    SetFollowPos(armPos, false);
  } else {
    currPos = armPos + offectPos;
  }
  isUpdatePos = true;
}

// Moves a weapon behind its army, unless the army has turned round. A weapon that falls back
// hurries, and one whose army was put elsewhere is there at once.
void RArmGroup::SetFollowPos(Vec3 armPos, bool force) {
  LUA_METHOD(SetFollowPos, armPos, force);
  constexpr float closeEnough = 0.2f;  // squared distance at which a weapon stays where it is
  // The angle beyond which the army has turned round, in degrees, and the share of its way that a
  // weapon goes in a frame.
  constexpr float widestTurn = 100, share = 0.01f;
  constexpr float farthest = 2;  // how far a weapon falls back before it hurries
  constexpr float hurry = 2;     // times as fast as its army, also where the rules carry that
  const float armyWay = engine::distance(armPos, std::exchange(followed_, armPos));
  Vec3 ahead = rarm_->GetDir();
  Vec3 goal = armPos + ahead * static_cast<float>(delay), way = goal - currPos;
  float left = engine::length(way);
  // Only a jump of the army leaves its weapon so far behind.
  bool isLeftBehind = left > 2 * (std::abs(delay) + farthest);
  bool isFighting = rarm_->_curRState == Stage::IN_FIGHT;
  if (isLeftBehind || (force && !isFighting)) return InitFollowPos(armPos);
  if (isFighting || left * left < closeEnough || engine::angle(way, ahead) > widestTurn) return;
  const float seconds = engine::Time::delta();
  const float fast = hurry * std::max(rarm_->GetSpeed() * seconds, armyWay);
  const float step =
      std::max(left * engine::approach(share, seconds), std::min(left - farthest, fast));
  currPos += way * (step / left);
  moveDir = engine::normalized(way);
}

void RArmGroup::SetDir(Vec3 dir) {
  LUA_METHOD(SetDir, dir);
  if (dir != moveDir) turns_ = true;
  moveDir = dir;
}

Vec3 RArmGroup::GetCurrPos() const {
  LUA_METHOD(GetCurrPos);
  return currPos;
}
Vec3 RArmGroup::GetMidDir() const {
  LUA_METHOD(GetMidDir);
  return rarm_->SeverPos() + offectPos - currPos;
}

void RArmGroup::SetFightTick() {
  LUA_METHOD(SetFightTick);
  needTickFight_ = true;
}

void RArmGroup::Tick(float deltaTime) {
  LUA_METHOD(Tick, deltaTime);
  if (!ThreadTaskMaster::isUSE_SLAVE) TickSoldier(deltaTime);
}

// Moves and turns the soldiers, and costs next to nothing while nothing has changed.
// Soldiers whose army stops still end their turn, also from the enemies of a fight.
void RArmGroup::TickSoldier(float deltaTime) {
  LUA_METHOD(TickSoldier, deltaTime);
  constexpr float turn = 0.1f, slowTurn = 0.04f;  // share of the turn made in a frame
  constexpr float isThere = 0.5f;                 // degrees at which a turn counts as done
  Ref<RArm> army = rarm_;
  Stage stage = army->_curRState;
  bool marches = stage == Stage::WALK || stage == Stage::FightMove || stage == Stage::IDLETrun;
  if (marches || stage == Stage::IN_FIGHT) turns_ = true;
  bool hasNewScale = army->IsChangeSoldierScale();
  bool rolls = isFollow && isUpdatePos;
  bool endsTurn = stage == Stage::IDLE && std::exchange(turns_, false);
  bool turns = rolls || endsTurn || marches;
  bool isSlow = rolls || (turns && GuideManager::Instance()->IsNewGuideAnimation());
  bool changes = needTickFight_ || hasNewScale || isUpdatePos || turns;
  float share = turns ? engine::approach(isSlow ? slowTurn : turn, deltaTime) : 0;
  ForSoldiers([&](Soldier& soldier) {
    soldier.Tick(deltaTime);
    if (!changes) return;
    if (needTickFight_) soldier.FightLogicTick();
    if (hasNewScale) soldier.SetNormalScaleNoInit(Vec3::one * army->GetSoldierScale());
    if (stage == Stage::WALK) soldier.UpdateTrack(deltaTime);
    if (isUpdatePos) soldier.SetRootPos(currPos);
    if (turns) {
      const Vec3 before = soldier.GetDir(), dir = engine::slerp(before, moveDir, share);
      endsTurn ? soldier.UpdateDir(dir) : soldier.UpdateMoveDir(dir);
      const bool neverTurns = share > 0 && soldier.GetDir() == before;  // such as a camp
      if (endsTurn && !neverTurns && engine::angle(dir, moveDir) > isThere) turns_ = true;
    }
    soldier.Update();
  });
  needTickFight_ = isUpdatePos = false;
}

void RArmGroup::PlayAnimByStage() {
  LUA_METHOD(PlayAnimByStage);
  Stage stage = rarm_->_curRState;
  bool isMonster = rarm_->GetArmType() == ArmType::MONSTER;
  float speed = rarm_->GetSpeed();
  ForSoldiers([&](Soldier& soldier) {
    switch (stage) {
      case Stage::WALK:
        isMonster ? soldier.PlaySlowWalk() : soldier.PlayWalk();
        soldier.SetMoveSpeed(speed);
        break;
      case Stage::IN_FIGHT: soldier.PlayAttack(); break;
      case Stage::FightMove: soldier.PlayMoveAttack(); break;
      default: soldier.PlayIdle();
    }
    soldier.SetSoldierStage(stage);
  });
}

#define GROUP_PLAYS(Method, Play)                          \
  void RArmGroup::Method() {                               \
    LUA_METHOD(Method);                                    \
    ForSoldiers([](Soldier& soldier) { soldier.Play(); }); \
  }
GROUP_PLAYS(PlayArmyAlert, PlayAlert);
GROUP_PLAYS(PlayArmyHit, PlayHit);
GROUP_PLAYS(PlayArmyIdle, PlayIdle);
GROUP_PLAYS(PlayArmyIdleB, PlayIdleB);
GROUP_PLAYS(PlayArmyIdleC, PlayIdleC);
GROUP_PLAYS(PlayArmyAttack, PlayGuideAttack);

void RArmGroup::PlayArmyWalk() {
  LUA_METHOD(PlayArmyWalk);
  float speed = rarm_->GetSpeed();
  ForSoldiers([speed](Soldier& soldier) {
    soldier.PlayWalk();
    soldier.SetMoveSpeed(speed);
  });
}

void RArmGroup::SetFightEnemyUid(int64_t uid, bool changeSoldier) {
  LUA_METHOD(SetFightEnemyUid, uid, changeSoldier);
  fightTargetUId_ = uid;
  if (!changeSoldier) return;
  int group = FightManager::Instance()->GetTargetGroupID(rarm_->ArmId(), uid, currPos);
  ForSoldiers([&](Soldier& soldier) { soldier.ChangeAttackTarget(uid, group); });
}

void RArmGroup::SetToAttack(bool attack) {
  LUA_METHOD(SetToAttack, attack);
  Ref<FightManager> fights = FightManager::Instance();
  int64_t army = rarm_->ArmId();
  ForSoldiers([&](Soldier& soldier) {
    if (!attack) return soldier.SetToEndAttack();
    soldier.SetToAttack(fightTargetUId_, fights->GetTargetGroupIDRandom(army, fightTargetUId_));
  });
  if (attack || soldier_->empty()) return;
  fightTargetUId_ = -1;
  needTickFight_ = false;
}

void RArmGroup::SetToFollow(bool follow) {
  LUA_METHOD(SetToFollow, follow);
  Ref<FightManager> fights = FightManager::Instance();
  int64_t enemy = fights->GetEnemyUid(rarm_->ArmId());
  ForSoldiers([follow](Soldier& soldier) { soldier.SetFollow(follow); });
  if (follow && enemy != fightTargetUId_) SetFightEnemyUid(enemy, true);
}

int64_t RArmGroup::GetTargetEnemyUid() const {
  LUA_METHOD(GetTargetEnemyUid);
  return fightTargetUId_;
}

Ref<LiveList<Ref<Soldier>>> RArmGroup::GetSoldier() const {
  LUA_METHOD(GetSoldier);
  return soldier_;
}

bool RArmGroup::CheckHaveSoldierType(int type) const {
  LUA_METHOD(CheckHaveSoldierType, type);
  for (const Ref<Soldier>& soldier : *soldier_) {
    if (soldier->Type == type) return true;
  }
  return false;
}

float RArmGroup::GetFormatRadius() const {
  LUA_METHOD(GetFormatRadius);
  constexpr float smallest = 0.1f, usual = 1.2f;
  if (!formatData_) return 0;
  float radius = formatData_->selectOutSize;
  return std::abs(radius) < smallest ? usual : radius;
}

void RArmGroup::OnGameQualityChange(const Ref<IMessage>& msg) {
  LUA_METHOD(OnGameQualityChange, msg);
  Ref<TrackManager> tracks = TrackManager::Instance();
  ForSoldiers([&](Soldier& soldier) {
    soldier.TrackSpwanDelay = tracks->GetSpwanTrackDelay(soldier.Type);
    soldier.CurTrackType = tracks->GetTrackTypeBySoldierType(soldier.Type);
  });
}

// Gives the group back to its pool. It leaves its army first, even when the rules end
// it, since it may belong to another army at once.
void RArmGroup::Disable(float time) {
  LUA_METHOD(Disable, time);
  if (Ref<RArm> army = rarm_) army->GetArmGroup()->remove(Ref(this));
  fightTargetUId_ = -1;
  needTickFight_ = false;
  DeleteSoldierTime(time);
  if (auto armies = ArmManager::InstanceIfAlive()) armies->ReceiveRarmGroup(Ref(this));
}

void RArmGroup::Destroy() { LUA_METHOD(Destroy); }

void RArmGroup::Update() { LUA_METHOD(Update); }
void RArmGroup::OnChangeSoldierLod(int level, int roleId) {
  LUA_METHOD(OnChangeSoldierLod, level, roleId);
}
void RArmGroup::TestHot2(int value, Out<int> result) {
  LUA_METHOD(TestHot2, value, result);
  result = 1;
}

}  // namespace client
