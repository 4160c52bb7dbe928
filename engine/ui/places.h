#pragma once
#include "engine/scene/transform.h"

namespace engine {

// Converts a point from the space of one transform to that of another. When `place` lies below
// `view`, this works even while both are scaled to nothing, as panels are that grow into view.
Vec3 pointIn(const Transform& view, const Transform& place, const Vec3& point);

// The smallest rectangle in the space of `view` that holds all of the other rectangle.
Rect boundsIn(const Transform& view, const Transform& place);

}  // namespace engine
