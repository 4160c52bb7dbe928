#pragma once
#include "engine/base/describe.h"

namespace client {

// The layers of sound. The player sets the volume of each.
BOOST_DEFINE_ENUM_CLASS(EAudioLayer, Music, Ambient, Voice, Sound, UI)

}  // namespace client
