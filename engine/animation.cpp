#include "engine/animation.h"

namespace engine {

REGISTER_TYPE(AnimationClip);

}  // namespace engine
