#include "client/battle/armies/arm_manager.h"

#include "client/battle/armies/rarm.h"
#include "client/castles/guide_manager.h"
#include "client/core/manager_bodies.h"

namespace client {

Ref<RArm> ArmManager::GetRArmy(int64_t uid) const {
  LUA_METHOD(GetRArmy, uid);
  const Ref<RArm>* found = _aliveRArm.find(uid);
  return found ? *found : none;
}

engine::Vec3 ArmManager::GetArmPos(int64_t uid) const {
  LUA_METHOD(GetArmPos, uid);
  Ref<RArm> army = GetRArmy(uid);
  return army ? army->Position() : engine::Vec3();
}

bool ArmManager::IsShowAudio() const {
  LUA_METHOD(IsShowAudio);
  return isWorldStage && !GuideManager::Instance()->IsNewGuideAnimation();
}

}  // namespace client

template class client::ManagerBase<client::ArmManager>;
template class client::ModuleManager<client::ArmManager>;
