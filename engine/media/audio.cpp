#include "engine/media/audio.h"

namespace engine {

REGISTER_TYPE(AudioClip);

}  // namespace engine
