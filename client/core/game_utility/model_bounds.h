#pragma once
#include "engine/math/math.h"
#include "engine/scene/scene_object.h"

namespace client {

// Around all that the object and what is below it draw, and around their middle: the sum of the renderers'
// centres, divided by the number of children.
engine::Box ModelBounds(const engine::Ref<engine::SceneObject>& go);

}  // namespace client
