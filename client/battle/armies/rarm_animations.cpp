// All soldiers of an army play the same.
#include "client/battle/armies/rarm.h"

namespace client {

// Without soldiers it waits for them, unless it is `None`.
void RArm::PlayGroups(AnimType type, void (RArmGroup::*play)()) {
  if (!isInitSoldier_) {
    if (type != AnimType::None) lastAnimType_ = type;
    return;
  }
  for (Ref<RArmGroup> group : *groupList_) ((*group).*play)();
}

void RArm::PlayGroupAlert() {
  LUA_METHOD(PlayGroupAlert);
  PlayGroups(AnimType::Alert, &RArmGroup::PlayArmyAlert);
}
void RArm::PlayGroupHit() {
  LUA_METHOD(PlayGroupHit);
  PlayGroups(AnimType::Hit, &RArmGroup::PlayArmyHit);
}
void RArm::PlayGroupIdle() {
  LUA_METHOD(PlayGroupIdle);
  PlayGroups(AnimType::Idle, &RArmGroup::PlayArmyIdle);
}
void RArm::PlayGroupIdleB() {
  LUA_METHOD(PlayGroupIdleB);
  PlayGroups(AnimType::IdleB, &RArmGroup::PlayArmyIdleB);
}
void RArm::PlayGroupIdleC() {
  LUA_METHOD(PlayGroupIdleC);
  PlayGroups(AnimType::IdleC, &RArmGroup::PlayArmyIdleC);
}
void RArm::PlayGroupAttack() {
  LUA_METHOD(PlayGroupAttack);
  PlayGroups(AnimType::Attack, &RArmGroup::PlayArmyAttack);
}
void RArm::PlayGroupWalk() {
  LUA_METHOD(PlayGroupWalk);
  PlayGroups(AnimType::None, &RArmGroup::PlayArmyWalk);
}

void RArm::SetGroupAnimType() {
  LUA_METHOD(SetGroupAnimType);
  switch (std::exchange(lastAnimType_, AnimType::None)) {
    case AnimType::Alert: return PlayGroupAlert();
    case AnimType::Hit: return PlayGroupHit();
    case AnimType::Idle: return PlayGroupIdle();
    case AnimType::IdleB: return PlayGroupIdleB();
    case AnimType::IdleC: return PlayGroupIdleC();
    case AnimType::Attack: return PlayGroupAttack();
    default: return;
  }
}

}  // namespace client
