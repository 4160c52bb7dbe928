#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// Where somebody aims: a tower turns only its turret.
engine::Quat AimOf(const ChaState& one);

// Whether a wall stands on that way.
bool MeetsWall(engine::Vec3 from, engine::Vec3 way, float reach);

// Whether what one fires from that place at the other comes as far as his skin. No wall may stand before the muzzle,
// between it and him, or on the way of a bullet that flies straight ahead, beside the line of sight. He himself may
// lean against one.
bool CanHit(ChaState& one, const ChaState& other, engine::Vec3 from);

// Whether a wall keeps somebody from the other one for good: who can walk goes around those that leave a way.
bool IsKeptFrom(ChaState& one, const ChaState& other);

}  // namespace client::Vorn::ShootingGame
