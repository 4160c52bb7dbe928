#pragma once
#include "engine/scene/scene_object.h"

namespace engine {

// Makes an object that is a square of side 1, facing backward. It has a renderer without a
// material, and a collider.
Ref<SceneObject> createQuad(const std::string& name);

}  // namespace engine
