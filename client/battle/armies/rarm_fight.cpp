// Whom the groups of an army fight.
#include "client/battle/armies/fight_manager.h"
#include "client/battle/armies/lfight.h"
#include "client/battle/armies/rarm.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/core/game_utility/game_utility.h"
#include "engine/math/random.h"

namespace client {

using engine::Vec3;

// Needs an army, which OnReceiveMsg has checked. All groups start on the main enemy;
// AddOrDeleteEnemy later sends some of them elsewhere.
void RArm::SetToAttack() {
  LUA_METHOD(SetToAttack);
  constexpr float halfOfThem = 0.5f, atLeast = 0.06f;
  int64_t enemy = FightManager::Instance()->GetEnemyUid(ArmId());
  for (Ref<RArmGroup> group : *groupList_) {
    group->SetFightEnemyUid(enemy, false);
    group->SetToAttack(true);
  }
  ShowInNextFrame();
  tickStart_ = -0.1f;
  // Two steps of this width go from -0.1 to just past the count. With four entries and four groups
  // the width is 2.06: the first window ends at 1.96 and takes groups 0 and 1, the second ends at
  // 4.02 and takes 2 and 3. As 4.02 is more than 4, ChangeTickFight then starts over.
  tickAdd_ = _lArm()->allIDCount.size() * halfOfThem + atLeast;
}

void RArm::SetToEndAttack() {
  LUA_METHOD(SetToEndAttack);
  for (Ref<RArmGroup> group : *groupList_) group->SetToAttack(false);
  ShowInNextFrame();
}

void RArm::ChangeMainEnemy(int64_t oldUid, int64_t newUid) {
  LUA_METHOD(ChangeMainEnemy, oldUid, newUid);
  for (Ref<RArmGroup> group : *groupList_) {
    // Groups that fight someone else keep their enemy.
    if (group->GetTargetEnemyUid() == oldUid) group->SetFightEnemyUid(newUid, true);
  }
  ShowInNextFrame();  // the army may be marching onto its new enemy
}

// Lets one group turn to a further enemy: the nearest of several that fight the main enemy.
void RArm::AddOrDeleteEnemy(bool isAdd, int64_t uid, bool isArm) {
  LUA_METHOD(AddOrDeleteEnemy, isAdd, uid, isArm);
  Ref<FightManager> fights = FightManager::Instance();
  int64_t mainEnemy = fights->GetEnemyUid(ArmId());
  // Groups that fought the enemy who leaves go back to the main one.
  if (!isAdd) return ChangeMainEnemy(uid, mainEnemy);
  Vec3 place = fights->GetUidPos(uid, isArm);
  Ref<RArmGroup> nearest;
  int onMainEnemy = 0;
  for (Ref<RArmGroup> group : *groupList_) {
    if (group->GetTargetEnemyUid() != mainEnemy) continue;
    ++onMainEnemy;
    float distance = GameUtility::SqrDistance(group->GetCurrPos(), place);
    if (!nearest || distance < GameUtility::SqrDistance(nearest->GetCurrPos(), place)) {
      nearest = group;
    }
  }
  // At least one group stays on the main enemy. Of three groups, two can be sent to newcomers, and
  // a third newcomer gets none.
  if (onMainEnemy > 1) nearest->SetFightEnemyUid(uid, true);
}

void RArm::RushTargetToOther() {
  LUA_METHOD(RushTargetToOther);
  Ref<LFight> fight;
  if (FightManager::Instance()->GetFight(ArmId(), fight)) fight->AddEnmyGroupToArm();
}

void RArm::ChangeTickFight() {
  LUA_METHOD(ChangeTickFight);
  if (!GetArmIsFighting() || groupList_->empty()) return;
  tickStart_ += tickAdd_;
  if (tickStart_ > groupList_->size()) tickStart_ = -0.1f;
}

// Gives 0 for an army without groups, so the result isn't proof that the group exists. On equal
// distances the lower index wins.
int RArm::GetTargetGroupId(Vec3 pos) const {
  LUA_METHOD(GetTargetGroupId, pos);
  size_t nearest = 0;
  for (size_t i = 1; i < groupList_->size(); ++i) {
    float distance = GameUtility::SqrDistance((*groupList_)[i]->GetCurrPos(), pos);
    if (distance < GameUtility::SqrDistance((*groupList_)[nearest]->GetCurrPos(), pos)) nearest = i;
  }
  return static_cast<int>(nearest);
}

// A random formation of the army. The last one is never chosen, unless it is the only one.
int RArm::GetTargetRandomGroupId() const {
  LUA_METHOD(GetTargetRandomGroupId);
  Ref<LArm> army = _lArm();
  return army && army->armGroupNum() > 1 ? engine::Random::range(0, army->armGroupNum() - 1) : 0;
}

Ref<Soldier> RArm::IsCanMakeEnmy(int group) const {
  LUA_METHOD(IsCanMakeEnmy, group);
  // Takes an index that no longer fits the list, or a negative one, and answers none.
  if (group < 0 || static_cast<size_t>(group) >= groupList_->size()) return none;
  Ref<LiveList<Ref<Soldier>>> soldiers = (*groupList_)[group]->GetSoldier();
  if (soldiers->empty()) return none;
  return (*soldiers)[engine::Random::range(0, static_cast<int>(soldiers->size()))];
}

}  // namespace client
