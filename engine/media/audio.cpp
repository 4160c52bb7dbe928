/*
 * Registers the sound clip and the scene's listener as types.
 */
#include "engine/media/audio.h"

namespace engine {

REGISTER_TYPE(AudioClip);
REGISTER_TYPE(AudioListener);

}  // namespace engine
