/*
 * Keeps a lasting note of which armies and castles have come or were refused, and on an arrival
 * starts the newcomer's own fight and turns armies already fighting it towards it.
 */
#include "client/battle/armies/arrival.h"

#include <set>

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "engine/frame/loop.h"

namespace client {
namespace {

// The kind is part of the key, so an army and a castle with the same uid count apart.
std::set<std::pair<int64_t, bool>>& Known() {
  static auto& all = engine::Loop::untilEnd<std::set<std::pair<int64_t, bool>>>();
  return all;
}

}  // namespace

bool HasBeenThere(int64_t uid, bool isArm) { return Known().contains({uid, isArm}); }

void Refuse(int64_t uid) { Known().emplace(uid, true); }

void Arrive(int64_t uid, bool isArm) {
  // Noted before the managers are looked for, so the arrival counts even when one of them is gone.
  Known().emplace(uid, isArm);
  Ref<ArmManager> armies = ArmManager::InstanceIfAlive();
  Ref<FightManager> fights = FightManager::InstanceIfAlive();
  if (!armies || !fights) return;
  Ref<LFight> fight;
  if (fights->GetFight(uid, fight)) fight->StartFight();
  for (auto* all : {&armies->_aliveMyLArm, &armies->_aliveLArm}) {
    for (const auto& [unit, army] : *all) {
      if (!army->isInFighting || !fights->GetFight(unit, fight)) continue;
      bool isEnemy = fight->mainEnemyUid == uid || fight->GetEnemyList()->contains(uid);
      if (isEnemy) army->ChangeMainFight(uid, uid);  // the army has had no enemy to aim at yet
    }
  }
}

}  // namespace client
