#include "client/battle/armies/arrival.h"

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"

namespace client {

void JoinFights(int64_t uid) {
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
