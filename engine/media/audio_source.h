#pragma once
#include <string>
#include <vector>

#include "engine/media/audio.h"
#include "engine/media/mixer.h"

namespace engine {

// Plays sounds at its object's place: one clip of its own, and any number of one-shots beside it.
// Sound follows unscaled time.
class AudioSource final : public Component {
 public:
  AudioSource() { join(Pass::Animation); }

  // Plays the source's clip from its start, also when it plays already. A source that is switched
  // off stays silent.
  void play();
  // Plays a sound once beside the source's own clip.
  void playOneShot(const Ref<AudioClip>& sound);
  // Ends the source's clip and all one-shots.
  void stop();
  void pause();  // one-shots that come later are heard, and wake nothing else
  void resume();
  // Whether the clip or a one-shot still plays, also when nobody hears it.
  bool playing() const;

  // Where in its clip the source is, in seconds; 0 when that doesn't play.
  float position() const;
  void setPosition(float seconds);
  // How loud the source is: its volume through its mixer group, 0 when muted.
  float loudness() const;

  Ref<AudioClip> clip;  // when the clip is exchanged, the earlier one falls silent
  bool loop = false;
  float volume = 1;
  float pitch = 1;  // a higher pitch also plays the sound faster
  bool mute = false;
  MixerGroup group;
  bool playsAutomatically = true;  // plays whenever the source is switched on
  static constexpr Limit limits[] = {{"volume", 0, 1}, {"pitch", aboveZero}};
  BOOST_DESCRIBE_CLASS(AudioSource, (Component),
                       (clip, loop, volume, pitch, mute, group, playsAutomatically), (), ())

 protected:
  void onEnable() override;
  void onDisable() override { stop(); }
  void animate() override;

 private:
  struct Sound {
    int number;
    Ref<AudioClip> clip;  // reads as none once the clip was unloaded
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
