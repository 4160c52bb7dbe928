#include "client/battle/armies/rarm.h"

#include "client/battle/soldiers/actors/soldier.h"
#include "engine/math/random.h"

namespace client {

RArmGroup::RArmGroup() { LUA_CONSTRUCTOR(RArmGroup); }

Ref<LiveList<Ref<Soldier>>> RArmGroup::GetSoldier() const {
  LUA_METHOD(GetSoldier);
  return soldier_;
}

RArm::RArm() { LUA_CONSTRUCTOR(RArm); }

engine::Vec3 RArm::Position() const {
  LUA_GET(Position);
  return transAgent->position();
}

Ref<LiveList<Ref<RArmGroup>>> RArm::GetArmGroup() const {
  LUA_METHOD(GetArmGroup);
  return groupList_;
}

int RArm::GetTargetRandomGroupId() const {
  LUA_METHOD(GetTargetRandomGroupId);
  return engine::Random::range(0, static_cast<int>(groupList_->size()) - 1);
}

Ref<Soldier> RArm::IsCanMakeEnmy(int group) const {
  LUA_METHOD(IsCanMakeEnmy, group);
  if (group < 0 || static_cast<size_t>(group) >= groupList_->size()) return none;
  Ref<LiveList<Ref<Soldier>>> soldiers = (*groupList_)[group]->GetSoldier();
  if (soldiers->empty()) return none;
  return (*soldiers)[engine::Random::range(0, static_cast<int>(soldiers->size()))];
}

}  // namespace client
