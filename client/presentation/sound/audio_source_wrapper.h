#pragma once
#include <map>
#include <string>

#include "client/presentation/sound/audio_manager.h"
#include "client/presentation/sound/audio_task.h"
#include "engine/frame/routine.h"
#include "engine/scene/transform.h"

namespace client {

// Plays one layer: a clip that takes the place of the one before, or one-shots that overlap.
// Fades and the wait for a clip's end are routines of the layer's task, one at a time.
class AudioManager::AudioSourceWrapper : public Object {
 public:
  AudioSourceWrapper(const std::string& name, const Ref<engine::Transform>& parent);

  // Plays a clip. A fade lowers the volume, changes the clip and raises the volume
  // again. `playFinishCb` is called shortly before the clip ends.
  void Play(const Ref<engine::AudioClip>& clip, bool isLoop, bool bFade,
            const Delegate<void()>& playFinishCb);
  // Plays a one-shot. They are gathered until the next tick, which plays each clip once.
  void PlayOneShot(const Ref<engine::AudioClip>& clip);
  void PlayOneShotAction(const Ref<engine::AudioClip>& clip);
  void PauseAction();
  void Stop(bool fade);
  // Holds the layer, and also clips that still load, until it plays a newer one or stops.
  void Hold(bool holds);
  void Tick();
  // Sets what is called when the layer falls silent or is stopped; at once when it is silent.
  void AddPlayFinishAction(const Delegate<void()>& action);
  void SetOutPutGroup(const engine::MixerGroup& group);

  // The layer's volume. A running fade goes on from a new one.
  float volume() const;
  void volume(float volume);
  bool mute() const;
  void mute(bool mute);
  void Speed(float speed);
  // Let another source follow the layer's volume and mute, or no longer.
  void Guide(const Ref<engine::AudioSource>& source);
  void Unguide(const Ref<engine::AudioSource>& source);

  Ref<AssetAudio> curPlaySound;  // the clip that the layer counts as its own
  int request = 0;               // counts the clips and stops that overtake what still loads
  BOOST_DESCRIBE_CLASS(AudioSourceWrapper, (Object), (curPlaySound, request), (), (playFinishCb_))

 private:
  bool IsHeld() const;
  void Silence();
  void StopRoutines();
  void Fade(float share);
  engine::Routine MuiscFadeInFadeOut(bool bFade, Ref<engine::AudioClip> nextClip,
                                     Delegate<void()> finishCb);
  engine::Routine MusicFadeChange(float start, float end, float duration);
  engine::Routine FadeOut();
  engine::Routine CheckPlayFinish();

  Weak<engine::AudioSource> source_;
  std::vector<Weak<engine::AudioSource>> guided_;
  Weak<AudioTask> changeTask_;
  float volume_ = 1;
  float share_ = 1;       // share of the volume during a fade
  int heldRequest_ = -1;  // the latest request when the layer was held
  Delegate<void()> playFinishCb_;
  bool isListenerAuidoState_ = false;  // whether CheckPlayFinish runs
  // One-shots gathered until the next tick, by their clips' names.
  std::map<std::string, Ref<engine::AudioClip>> playOneShotPath_;
};

}  // namespace client
