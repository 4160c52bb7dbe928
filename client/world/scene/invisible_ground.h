#pragma once
#include <string>

#include "client/core/object.h"
#include "engine/scene/physics.h"

namespace client {

// Ground that only rays find, for a camera mode that places and in the end destroys it. It survives
// changes of scenes.
Ref<engine::BoxCollider> InvisibleGround(const std::string& name);

}  // namespace client
