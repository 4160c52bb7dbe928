// Animations that all soldiers of an army play together.
#include "client/battle/armies/rarm.h"
#include "client/battle/soldiers/soldier_manager.h"

namespace client {

// Lets all soldiers play a clip. When there are none yet, those who come will play it;
// so will those who come later while the army stands. Walking isn't remembered, since
// the army's state tells of it.
void RArm::PlayGroups(AnimType type) {
  LUA_METHOD(PlayGroups, type);
  if (!isInitSoldier_ && type == AnimType::Walk) return;
  lastAnimType_ = type;
  if (!isInitSoldier_) return;
  bool isGesture = type == AnimType::Hit || SoldierManager::Instance()->IsIdleAnimType(type);
  // Gestures, and clips of an army that moves or fights, are played only once.
  if (isGesture || _curRState != Stage::IDLE) lastAnimType_ = AnimType::None;
  for (Ref<RArmGroup> group : *groupList_) {
    switch (type) {
      case AnimType::Alert: group->PlayArmyAlert(); break;
      case AnimType::Hit: group->PlayArmyHit(); break;
      case AnimType::Idle: group->PlayArmyIdle(); break;
      case AnimType::IdleB: group->PlayArmyIdleB(); break;
      case AnimType::IdleC: group->PlayArmyIdleC(); break;
      case AnimType::Attack: group->PlayArmyAttack(); break;
      case AnimType::Walk: group->PlayArmyWalk(); break;
      default: return;
    }
  }
}

#define ARMY_PLAYS(Method, clip) \
  void RArm::Method() {          \
    LUA_METHOD(Method);          \
    PlayGroups(AnimType::clip);  \
  }
ARMY_PLAYS(PlayGroupAlert, Alert);
ARMY_PLAYS(PlayGroupHit, Hit);
ARMY_PLAYS(PlayGroupIdle, Idle);
ARMY_PLAYS(PlayGroupIdleB, IdleB);
ARMY_PLAYS(PlayGroupIdleC, IdleC);
ARMY_PLAYS(PlayGroupAttack, Attack);
ARMY_PLAYS(PlayGroupWalk, Walk);

void RArm::SetGroupAnimType() {
  LUA_METHOD(SetGroupAnimType);
  PlayGroups(lastAnimType_);
}

}  // namespace client
