#include "engine/media/audio_source.h"

#include <algorithm>
#include <cmath>

#include "engine/frame/loop.h"
#include "engine/frame/time.h"
#include "engine/media/sounds.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/transform.h"

namespace engine {
namespace {

struct LastNumber {
  int value = 0;
};

int nextNumber() {
  static auto& last = Loop::untilEnd<LastNumber>();
  return ++last.value;
}

// Sounds pause while their object stands still, as in a pause of the game.
bool standsStill(const AudioSource& source) { return paceOf(source.object()) == 0; }

}  // namespace

REGISTER_TYPE(AudioSource);

void AudioSource::play() {
  resume();
  end([](const Sound& sound) { return !sound.isOneShot; });
  start(clip, false);
}

void AudioSource::playOneShot(const Ref<AudioClip>& sound) { start(sound, true); }

void AudioSource::stop() {
  end([](const Sound&) { return true; });
}

void AudioSource::pause() {
  for (Sound& sound : sounds_) sound.isPaused = true;
}

void AudioSource::resume() {
  for (Sound& sound : sounds_) sound.isPaused = false;
}

bool AudioSource::playing() const {
  return !standsStill(*this) &&
         std::ranges::any_of(sounds_, [](const Sound& sound) { return !sound.isPaused; });
}

float AudioSource::position() const {
  const Sound* own = ownSound();
  return own ? own->time : 0;
}

void AudioSource::setPosition(float seconds) {
  for (Sound& sound : sounds_) {
    if (!sound.isOneShot) sound.time = std::max(seconds, 0.0f);
  }
}

float AudioSource::loudness() const {
  if (mute) return 0;
  return group.mixer ? volume * group.mixer->volume(group.path) : volume;
}

void AudioSource::onEnable() {
  if (playsAutomatically && !ownSound()) play();
}

void AudioSource::animate() {
  if (standsStill(*this)) return;
  end([this](Sound& sound) { return !sound.isPaused && !advance(sound); });
}

void AudioSource::start(const Ref<AudioClip>& sound, bool isOneShot) {
  // Other components may play the source while its object wakes, before the source has woken.
  if (!sound || !enabled() || !object() || !object()->activeInHierarchy()) return;
  sounds_.push_back({nextNumber(), sound, sound->name(), isOneShot, Time::frame()});
  tell(Sound(sounds_.back()), true);
}

const AudioSource::Sound* AudioSource::ownSound() const {
  auto own = std::ranges::find(sounds_, false, &Sound::isOneShot);
  return own == sounds_.end() ? nullptr : &*own;
}

// Moves a sound on by a frame. False when it is over.
bool AudioSource::advance(Sound& sound) const {
  if (!sound.clip || (!sound.isOneShot && sound.clip != clip)) return false;
  if (sound.firstFrame == Time::frame()) return true;  // a sound begins with the next frame
  sound.time += Time::unscaledDelta() * std::max(pitch, 0.0f);
  float length = sound.clip->length;
  if (loop && !sound.isOneShot && length > 0) sound.time = std::fmod(sound.time, length);
  return sound.time < length;
}

// Ends the sounds for which the test is true. Listeners are told last, since they may play or stop
// something here.
template <class Test>
void AudioSource::end(Test isOver) {
  std::vector<Sound> over;
  std::erase_if(sounds_, [&](Sound& sound) {
    bool ends = isOver(sound);
    if (ends) over.push_back(sound);
    return ends;
  });
  for (const Sound& sound : over) tell(sound, false);
}

void AudioSource::tell(const Sound& sound, bool starts) const {
  if (!Sounds::anyoneListens()) return;
  Sounds::tell({sound.number, starts, sound.name, name(), group.mixer ? group.path : "",
                transform() ? transform()->position() : Vec3()});
}

}  // namespace engine
