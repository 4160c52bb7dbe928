#pragma once
#include "client/core/module_manager.h"

namespace client {

// Plays music, voices and sounds.
class AudioManager : public ModuleManager<AudioManager> {
 public:
  BOOST_DESCRIBE_CLASS(AudioManager, (ModuleManager<AudioManager>), (), (), ())
};

}  // namespace client
