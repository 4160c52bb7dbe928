/*
 * Keeps the enemies of one army or castle and passes changes on to the army itself, which is
 * looked up through ArmManager whenever it is needed. The main enemy stands in its own fields, and
 * adding others leaves it out of the shared map. SetFightData has to come before calls that should
 * reach the army, since the lookup uses Uid and isArm. For a castle the lookup gives none, so only
 * the stored data and the messages change.
 */
#include "client/battle/armies/lfight.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/larm.h"
#include "client/core/game_define.h"

namespace client {

using Event = GameDefine::FightEvent;

LFight::LFight() { LUA_CONSTRUCTOR(LFight); }

void LFight::SetFightData(int64_t uid, bool isArm) {
  LUA_METHOD(SetFightData, uid, isArm);
  Uid = uid;
  this->isArm = isArm;
}
void LFight::SetMainEnmy(int64_t uid, bool isArm) {
  LUA_METHOD(SetMainEnmy, uid, isArm);
  mainEnemyUid = uid;
  mainEnemyIsArm = isArm;
}
int64_t LFight::GetMainEnmyUid() const {
  LUA_METHOD(GetMainEnmyUid);
  return mainEnemyUid;
}
bool LFight::GetMainEnmyIsArm() const {
  LUA_METHOD(GetMainEnmyIsArm);
  return mainEnemyIsArm;
}
Ref<LFight::Enemies> LFight::GetEnemyList() const {
  LUA_METHOD(GetEnemyList);
  return enemyList_;
}

// The army whose fight this is, or none for a castle's fight.
Ref<LArm> LFight::Army() const {
  LUA_METHOD(Army);
  auto armies = ArmManager::InstanceIfAlive();
  return isArm && armies ? armies->GetArmy(Uid) : none;
}

void LFight::StartFight() {
  LUA_METHOD(StartFight);
  // A main enemy of -1 or 0 counts as none, so SetMainEnmy has to come first or the army never
  // hears of the fight.
  if (Ref<LArm> army = mainEnemyUid > 0 ? Army() : none) army->StartFight();
}
void LFight::EndFight() {
  LUA_METHOD(EndFight);
  Ref<LArm> army = Army();
  if (army && army->isInFighting) army->EndFight();
}

void LFight::ChangeMainEnmy(int64_t uid, bool isArm) {
  LUA_METHOD(ChangeMainEnmy, uid, isArm);
  // The new main enemy may have been one of the others. It leaves the map without a word to the
  // army, and the message goes out only after the fields hold the new enemy.
  DeleteOtherEnemy(uid, false);
  int64_t oldUid = mainEnemyUid;
  bool wasArm = mainEnemyIsArm;
  SetMainEnmy(uid, isArm);
  SendMessage(static_cast<int>(Event::CHANGE_MAIN), {oldUid, wasArm});
}

void LFight::AddEnmyGroupList(const Ref<Enemies>& enemies) {
  LUA_METHOD(AddEnmyGroupList, enemies);
  for (const auto& [uid, isArmy] : *enemies) {
    if (uid != mainEnemyUid && !enemyList_->contains(uid)) (*enemyList_)[uid] = isArmy;
  }
  AddEnmyGroupToArm();
}

void LFight::AddEnmyGroupToArm() {
  LUA_METHOD(AddEnmyGroupToArm);
  Ref<LArm> army = Army();
  if (!army) return;
  int left = MostFurther;
  for (const auto& [uid, isArmy] : *enemyList_) {
    // With five others, `left` runs 3, 2, 1 for the first three and is 0 at the fourth, which ends
    // the loop.
    if (left-- == 0) return;
    army->AddOrDeleteFight(true, uid, isArmy);
  }
}

void LFight::AddEnmyGroupByEnemy(int64_t uid, bool isArm) {
  LUA_METHOD(AddEnmyGroupByEnemy, uid, isArm);
  if (uid == mainEnemyUid || enemyList_->contains(uid)) return;
  (*enemyList_)[uid] = isArm;
  // The size already counts the new enemy: the third is still told to the army, the fourth is only
  // stored.
  Ref<LArm> army = enemyList_->size() <= MostFurther ? Army() : none;
  if (army) army->AddOrDeleteFight(true, uid, isArm);
}

void LFight::DeleteOtherEnemy(int64_t uid, bool tellArmy) {
  LUA_METHOD(DeleteOtherEnemy, uid, tellArmy);
  if (!enemyList_->erase(uid) || !tellArmy) return;
  if (Ref<LArm> army = Army()) army->AddOrDeleteFight(false, uid, false);
}

void LFight::SetBuildData(const std::vector<BuildFightData>& data) {
  LUA_METHOD(SetBuildData, data);
  buildFightData = data;
  SendMessage(static_cast<int>(Event::SET_ROTTARGET), {});
}

void LFight::Disable() {
  LUA_METHOD(Disable);
  // This has to come before isArm is cleared, because Army() finds nothing once it is false.
  EndFight();
  LActor::Disable();
  isArm = false;
  SetMainEnmy(-1, false);
  enemyList_->clear();
  buildFightData.clear();
}

}  // namespace client
