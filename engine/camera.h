#pragma once
#include "engine/component.h"

namespace engine {

// A view onto the scene.
class Camera : public Component {};

}  // namespace engine
