#pragma once
#include "engine/base/describe.h"

namespace client {

// What the player sets the volume of.
BOOST_DEFINE_ENUM_CLASS(EAudioLayer, Music, Ambient, Voice, Sound, UI)

}  // namespace client
