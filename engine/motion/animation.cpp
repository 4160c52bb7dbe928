#include "engine/motion/animation.h"

namespace engine {

REGISTER_TYPE(AnimationClip);

}  // namespace engine
