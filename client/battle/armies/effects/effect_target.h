#pragma once
#include <optional>

#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"

namespace client {

// The army or castle that an army's effect points to.
struct EffectTarget {
  EffectTarget() = default;
  explicit EffectTarget(int64_t uid)
      : uid(uid), isArm(static_cast<bool>(ArmManager::Instance()->GetRArmy(uid))) {}

  // None once it has gone.
  std::optional<engine::Vec3> Place() const {
    engine::Vec3 place = FightManager::Instance()->GetUidPos(uid, isArm);
    return place == engine::Vec3() ? std::nullopt : std::optional(place);
  }

  int64_t uid = -1;
  bool isArm = false;  // otherwise a castle
};

}  // namespace client
