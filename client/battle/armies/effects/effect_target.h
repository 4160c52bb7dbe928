#pragma once
#include <optional>

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"

namespace client {

// Where the army or castle stands to which an army's effect points. None until the
// target has come, and once it has gone.
inline std::optional<engine::Vec3> PlaceOfTarget(int64_t uid) {
  bool isArm = static_cast<bool>(ArmManager::Instance()->GetRArmy(uid));
  engine::Vec3 place = FightManager::Instance()->GetUidPos(uid, isArm);
  return place == engine::Vec3() ? std::nullopt : std::optional(place);
}

}  // namespace client
