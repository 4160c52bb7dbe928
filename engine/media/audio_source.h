#pragma once
#include <string>
#include <vector>

#include "engine/media/audio.h"
#include "engine/media/mixer.h"

namespace engine {

// Plays sounds at its object's place: one clip of its own, and any number of one-shots beside it. Sound
// follows unscaled time.
class AudioSource final : public Component {
 public:
  AudioSource() { join(Pass::Animation); }

  // The clip from its start, also when it plays already. A source that is switched off stays silent.
  void play();
  // Leaves `clip` alone, and never loops.
  void playOneShot(const Ref<AudioClip>& sound);
  // With the one-shots.
  void stop();
  void pause();  // a one-shot that comes later is heard, and wakes nothing else
  void resume();
  // Until the clip and all one-shots have run out, also when nobody hears them.
  bool playing() const;

  // In the clip, in seconds; 0 when it doesn't play.
  float position() const;
  void setPosition(float seconds);
  // What comes out of it: its volume through its mixer group, 0 when muted.
  float loudness() const;

  Ref<AudioClip> clip;  // when it is exchanged, the earlier one falls silent
  bool loop = false;
  float volume = 1;
  float pitch = 1;  // also its speed
  bool mute = false;
  MixerGroup group;
  bool playsAutomatically = true;  // whenever it is switched on
  BOOST_DESCRIBE_CLASS(AudioSource, (Component),
                       (clip, loop, volume, pitch, mute, group, playsAutomatically), (), ())

 protected:
  void onEnable() override;
  void onDisable() override { stop(); }
  void animate() override;

 private:
  struct Sound {
    int number;
    Ref<AudioClip> clip;  // reads as none once it was unloaded
    std::string name;
    bool isOneShot;
    int firstFrame;
    float time = 0;
    bool isPaused = false;
  };
  void start(const Ref<AudioClip>& sound, bool isOneShot);
  const Sound* ownSound() const;
  bool advance(Sound& sound) const;
  template <class Test>
  void end(Test isOver);
  void tell(const Sound& sound, bool starts) const;

  std::vector<Sound> sounds_;
};

}  // namespace engine
