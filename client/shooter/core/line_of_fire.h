#pragma once
#include "client/core/object.h"

namespace client::Vorn::ShootingGame {

class ChaState;

// Whether a wall would catch what this character fires at the other one. A bullet that flies straight ahead leaves from
// the muzzle, beside the line on which the two see each other.
bool IsLineOfFireWalled(const ChaState& one, const ChaState& other);

}  // namespace client::Vorn::ShootingGame
