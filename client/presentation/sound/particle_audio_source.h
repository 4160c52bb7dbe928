#pragma once
#include "client/core/object.h"
#include "engine/frame/routine.h"
#include "engine/media/audio_source.h"

namespace client {

class Task;

// The sound of an effect, on the effect object's own source. A faster effect sounds
// higher, and sooner.
class ParticleAudioSource : public engine::Component {
 public:
  // Plays after the delay, if there is one. Does nothing while the layer `Sound` is muted.
  void Play();
  void PlayOnImmediate();
  void Stop();
  void SetRunSpeed(float speed);

  float delayTime = 0;  // seconds before the sound
  Ref<engine::AudioClip> _audioClip;
  BOOST_DESCRIBE_CLASS(ParticleAudioSource, (engine::Component), (delayTime, _audioClip), (), ())

 protected:
  // Ends the sound, so that an object that comes back from a pool brings none along.
  void onDisable() override;

 private:
  engine::Routine PlayLater();
  Ref<engine::AudioSource> Source() const;

  Weak<Task> curRunTask_;          // the latest delayed play
  std::vector<Weak<Task>> tasks_;  // all delayed plays that wait
  float runSpeed_ = 1;
};

class Particle2DAudioSource : public ParticleAudioSource {
 public:
  BOOST_DESCRIBE_CLASS(Particle2DAudioSource, (ParticleAudioSource), (), (), ())
};

class Particle3DAudioSource : public ParticleAudioSource {
 public:
  BOOST_DESCRIBE_CLASS(Particle3DAudioSource, (ParticleAudioSource), (), (), ())
};

}  // namespace client
