#pragma once
#include "engine/base/describe.h"

namespace client {

// What the player sets the volume of.
enum class EAudioLayer { Music = 0, Ambient = 1, Voice = 2, Sound = 3, UI = 4 };
BOOST_DESCRIBE_ENUM(EAudioLayer, Music, Ambient, Voice, Sound, UI)

}  // namespace client
