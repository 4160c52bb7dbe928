// All soldiers of an army play the same.
#include "client/battle/armies/rarm.h"
#include "client/battle/soldiers/soldier_manager.h"

namespace client {

// Without soldiers it waits for them, and while the army stands, those who come in their place go on with it.
// Only walking doesn't wait: it is what the army's state says.
void RArm::PlayGroups(AnimType type) {
  LUA_METHOD(PlayGroups, type);
  if (!isInitSoldier_ && type == AnimType::Walk) return;
  lastAnimType_ = type;
  if (!isInitSoldier_) return;
  bool isGesture = type == AnimType::Hit || SoldierManager::Instance()->IsIdleAnimType(type);
  if (isGesture || _curRState != Stage::IDLE) lastAnimType_ = AnimType::None;  // it is seen once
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

void RArm::PlayGroupAlert() {
  LUA_METHOD(PlayGroupAlert);
  PlayGroups(AnimType::Alert);
}
void RArm::PlayGroupHit() {
  LUA_METHOD(PlayGroupHit);
  PlayGroups(AnimType::Hit);
}
void RArm::PlayGroupIdle() {
  LUA_METHOD(PlayGroupIdle);
  PlayGroups(AnimType::Idle);
}
void RArm::PlayGroupIdleB() {
  LUA_METHOD(PlayGroupIdleB);
  PlayGroups(AnimType::IdleB);
}
void RArm::PlayGroupIdleC() {
  LUA_METHOD(PlayGroupIdleC);
  PlayGroups(AnimType::IdleC);
}
void RArm::PlayGroupAttack() {
  LUA_METHOD(PlayGroupAttack);
  PlayGroups(AnimType::Attack);
}
void RArm::PlayGroupWalk() {
  LUA_METHOD(PlayGroupWalk);
  PlayGroups(AnimType::Walk);
}

void RArm::SetGroupAnimType() {
  LUA_METHOD(SetGroupAnimType);
  PlayGroups(lastAnimType_);
}

}  // namespace client
