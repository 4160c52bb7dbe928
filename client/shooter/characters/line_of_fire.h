#pragma once
#include "client/core/object.h"
#include "engine/math/math.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// The direction in which a character aims: a tower turns only its turret.
engine::Quat AimOf(const ChaState& one);

// Whether a wall stands within `reach` on the way from a place.
bool MeetsWall(engine::Vec3 from, engine::Vec3 way, float reach);

// Whether a character's shots from this place would hit the other one. No wall may stand before the
// muzzle, between the muzzle and the other one, or on the way of a bullet that flies straight
// ahead, beside the line of sight. The other one himself may lean against a wall.
bool CanHit(ChaState& one, const ChaState& other, engine::Vec3 from);

// Whether a wall keeps a character from the other one for good: whoever can walk goes around walls
// that leave a way.
bool IsKeptFrom(ChaState& one, const ChaState& other);

}  // namespace client::Vorn::ShootingGame
