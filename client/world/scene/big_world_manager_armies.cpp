#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/rarm.h"
#include "client/world/scene/big_world_manager.h"

namespace client {

engine::Vec3 BigWorldManager::GetArmyClientWorldPos(int64_t uid) {
  LUA_METHOD(GetArmyClientWorldPos, uid);
  Ref<RArm> army = ArmManager::Instance()->GetRArmy(uid);
  return army ? army->Position() : engine::Vec3();
}

}  // namespace client
