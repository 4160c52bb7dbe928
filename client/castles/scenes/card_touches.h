#pragma once
#include <functional>

#include "client/core/object.h"
#include "engine/graphics/camera.h"

namespace client {

// What the fingers do where cards are played: the rules hear of touches with the ground and the object under
// them, and a pinch moves the camera. Each input keeps the two notes from frame to frame, and has rays of its
// own.
using CardUnder =
    std::function<Ref<engine::SceneObject>(const Ref<engine::Camera>& camera, engine::Vec2 place)>;
void TickCardTouches(float deltaTime, bool& pressInUI, bool& cameraNeedUpdate,
                     const CardUnder& cardUnder);

}  // namespace client
