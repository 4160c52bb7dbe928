#pragma once
#include "client/core/module_manager.h"

namespace client {

// Hears for the player, at the place of the camera.
class AudioListenerManager : public ModuleManager<AudioListenerManager> {
 public:
  BOOST_DESCRIBE_CLASS(AudioListenerManager, (ModuleManager<AudioListenerManager>), (), (), ())
};

}  // namespace client
