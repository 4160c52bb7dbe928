#pragma once
#include <string>

#include "client/presentation/sound/asset_audio.h"
#include "client/presentation/sound/audio_source_actor.h"

namespace client {

// A sound of a battle: its clip, which it counts, and the place from which it comes.
class EffectAudioActor : public Actor {
 public:
  EffectAudioActor();

  void Start() override;  // loads the clip
  void PlayOneShot(float delay);
  void Play(float delay);  // plays the clip, in a loop if `IsLoop`
  // Ends the sound. The source at its place is left to whoever made it.
  void Destroy() override;
  bool IsAudioReady() const;
  bool IsTimeOut(float time) const;

  std::string MixerGroupName;  // "" for the group that is named after the clip
  std::string AudioMixerPath;
  std::string MixerPath;  // read by the rules alone
  bool IsLoop = false;
  float Delay = 0;  // seconds before the sound
  std::string ResPath;
  engine::Vec3 Pos;         // the place of the latest request
  bool IsAutoPlay = false;  // plays as soon as the clip is there
  bool IsPersistent = false;
  float PlayBeginTime = 0;  // game time of a request with a delay
  Ref<AudioSourceActor> ArmyAudioSource;
  BOOST_DESCRIBE_CLASS(EffectAudioActor, (Actor),
                       (MixerGroupName, AudioMixerPath, MixerPath, IsLoop, Delay, ResPath, Pos,
                        IsAutoPlay, IsPersistent, PlayBeginTime, ArmyAudioSource),
                       (), ())

 private:
  void OnLoaded(const std::string& path, const Ref<engine::AudioClip>& clip);
  std::string GroupName() const;
  void Played();

  Ref<AssetAudio> counted_;
  Ref<engine::AudioClip> audioClip_;
};

}  // namespace client
