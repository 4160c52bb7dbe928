#pragma once
#include "engine/scene/transform.h"

namespace engine {

// A point of one place as another one sees it. For what lies below that one it also holds while both are
// scaled to nothing, as panels are that grow into view.
Vec3 pointIn(const Transform& view, const Transform& place, const Vec3& point);

// The smallest rectangle of the view's space that holds all of the other one.
Rect boundsIn(const Transform& view, const Transform& place);

}  // namespace engine
