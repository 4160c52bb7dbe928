#include "engine/audio.h"

namespace engine {

REGISTER_TYPE(AudioClip);

}  // namespace engine
