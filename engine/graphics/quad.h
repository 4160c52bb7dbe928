#pragma once
#include "engine/scene/scene_object.h"

namespace engine {

// A square of side 1 around its object's place, which faces backward. It has a renderer without a
// material, and a collider.
Ref<SceneObject> createQuad(const std::string& name);

}  // namespace engine
