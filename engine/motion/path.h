#pragma once
#include "engine/motion/tween.h"

namespace engine {

// Along straight lines like `moveAlong`, but it looks at the point where it will be after a further share of the
// whole way.
Ref<Tween> moveLookingAhead(const Ref<Transform>& what, std::vector<Vec3> points, float duration,
                            float ahead);

}  // namespace engine
