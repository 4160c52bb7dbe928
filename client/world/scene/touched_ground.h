#pragma once
#include "engine/math/math.h"

namespace client {

// The ground under the player's only finger. Zero beside the ground, for more fingers and without a
// camera.
engine::Vec3 TouchedGround();

}  // namespace client
