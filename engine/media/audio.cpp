#include "engine/media/audio.h"

#include "engine/assets/hand_written.h"

namespace engine {
namespace {

const AuthorCheck<AudioClip> soundCheck([](const AudioClip& clip) -> std::string {
  return clip.length > 0 ? "" : "a sound needs a length";
});

}  // namespace

REGISTER_TYPE(AudioClip);
REGISTER_TYPE(AudioListener);

}  // namespace engine
