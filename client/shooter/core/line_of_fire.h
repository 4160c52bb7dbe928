#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// Where somebody aims: a tower turns only its turret.
engine::Quat AimOf(const ChaState& one);

// Whether a wall stands between a place and somebody's skin. He himself may lean against one.
bool IsWalledFrom(engine::Vec3 place, const ChaState& other);

// Whether a wall keeps somebody from the other one for good: who can walk goes around those that leave a way.
bool IsKeptFrom(ChaState& one, const ChaState& other);

// Where it has this bind point, from its own place, once it looks that way.
engine::Vec3 MuzzleTowards(const ChaState& one, const std::string& bindPoint, engine::Vec3 way);

// Whether a wall would catch what this character fires at the other one: before the muzzle, or on the way of a bullet
// that flies straight ahead, beside the line on which the two see each other. Also from another place than its own.
bool IsLineOfFireWalled(const ChaState& one, const ChaState& other);
bool IsLineOfFireWalled(const ChaState& one, const ChaState& other, engine::Vec3 from);

}  // namespace client::Vorn::ShootingGame
