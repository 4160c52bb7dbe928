#pragma once
#include <map>
#include <string>

#include "client/core/module_manager.h"
#include "client/presentation/sound/asset_audio.h"
#include "engine/media/audio_source.h"

namespace client {

class AssetMixer;

// Plays music, ambience and voices, one clip at a time each, and sounds beside each other,
// all by the path of their clip. Also plays on sources that others own. Every clip that is
// asked for is loaded once and counted; a method that answers an AssetAudio has counted it,
// and who plays on a source of his own gives it back with GiveBack or ReleaseAudioClip.
class AudioManager : public ModuleManager<AudioManager> {
 public:
  class AudioSourceWrapper;
  using ClipCallback = AssetAudio::Callback;

  void Start() override;
  void Tick(float deltaTime) override;
  void Destroy() override;

  // Plays music. The clip asked for last is heard, however long it loads. `finishCb` is
  // called when 4 seconds are left.
  void PlayMusic(const std::string& location, bool loop, const Delegate<void()>& finishCb);
  void PlayAmbient(const std::string& location, bool loop);
  // Plays a voice. The rules hear when voices begin, and when they are over.
  void PlayVoice(const std::string& location);
  void PlaySound(const std::string& location);
  void PlayUISound(const std::string& location);
  // Stops a layer. A clip that still loads doesn't start either.
  void Stop(EAudioLayer layer, bool fade);
  // For those who end only what they have let play, such as a level its music: the
  // number of the latest request for music, ambience or a voice, and a stop that leaves
  // alone what was asked for since then.
  int LatestRequest(EAudioLayer layer) const;
  void StopRequest(EAudioLayer layer, int request, bool fade);
  // Makes what plays on a layer stand still for a while. Clips that are asked for
  // meanwhile are heard.
  void Hold(EAudioLayer layer, bool holds);
  // Ends everything that the rules have let play, and resets volumes and mixers.
  void ForgetPlayer();

  // Plays on the caller's source, which then follows the volume of the layer, or of `Sound`.
  // None when that layer is muted; only looping clips begin all the same, to be heard later.
  Ref<AssetAudio> PlaySound(const Ref<engine::AudioSource>& source, const std::string& location,
                            EAudioLayer soundLayer);
  Ref<AssetAudio> Play(const Ref<engine::AudioSource>& source, const std::string& location);
  Ref<AssetAudio> PlayLoopSound(const Ref<engine::AudioSource>& source,
                                const std::string& location);
  // Stops a source. Clips that still load for it don't start either, nor does it play
  // when its object is seen again.
  void Stop(const Ref<engine::AudioSource>& source);

  // Makes the source as loud as the layer from now on.
  void Follow(const Ref<engine::AudioSource>& source, EAudioLayer layer);

  void Mute(bool isMute);
  void Mute(EAudioLayer layer, bool isMute);
  bool IsMute(EAudioLayer layer);
  void SetAllVolume(float volume);
  void SetVolume(EAudioLayer layer, float volume);  // a volume from 0 to 1
  float GetVolume(EAudioLayer layer);
  void SetRunSpeed(float speed);

  Ref<AssetAudio> Preload(const std::string& location, EAudioLayer layer,
                          const ClipCallback& callback);
  void ReleaseAudioClip(const std::string& location);
  // Gives a counted clip back. Does nothing for none, and for a clip that was released
  // with its layer.
  void GiveBack(const Ref<AssetAudio>& clip);
  void ReleaseLayer(EAudioLayer layer);
  void ReleaseAll();

  // Choose a group of a mixer. A path that fits no group changes nothing.
  void SetLayerMixerGroup(EAudioLayer layer, const std::string& mixerPath,
                          const std::string& groupPath);
  void SetAudioSourceMixerGroup(const Ref<engine::AudioSource>& source,
                                const std::string& mixerPath, const std::string& groupPath);
  void ChangeMixerSnapshot(const std::string& mixerPath, const std::string& snapshotName,
                           float fadeTime);
  std::string GetMixerSnapshot(const std::string& mixerPath);
  // Tells the rules that voices are heard, now and when they are over.
  void TryToChangeLayerSnapshot(EAudioLayer layer);
  // Tells the rules of each voice that begins, and when the last one is over. The
  // speaker is any object that stands for this voice alone.
  void TellOfVoice(const Ref<Object>& speaker, bool speaks);
  BOOST_DESCRIBE_CLASS(AudioManager, (ModuleManager<AudioManager>), (), (), ())

 private:
  enum class OnSource { OneShot, Clip, Loop };
  struct Awaited {
    int request;
    Weak<engine::AudioSource> source;
    OnSource way;
  };

  Ref<AssetAudio> PlayOn(const Ref<engine::AudioSource>& source, const std::string& location,
                         EAudioLayer layer, OnSource way);
  Ref<AudioSourceWrapper> Layer(EAudioLayer layer) const;
  Ref<AssetAudio> ClipOf(const std::string& location, EAudioLayer layer);
  Ref<AssetMixer> MixerOf(const std::string& mixerPath);
  void PlayAudioClip(EAudioLayer layer, const std::string& location, bool isLoop,
                     const Delegate<void()>& playFinishCb);
  void PlayAudioClipInternal(EAudioLayer layer, const Ref<engine::AudioClip>& clip, bool isLoop,
                             const Ref<AssetAudio>& asset, const Delegate<void()>& playFinishCb);

  Weak<engine::SceneObject> root_;
  std::map<EAudioLayer, Ref<AudioSourceWrapper>> audioSourceWrappers_;
  std::map<std::string, Ref<AssetAudio>> clipAssets_;   // clips by their location
  std::map<std::string, Ref<AssetMixer>> auidoMixers_;  // mixers by their path
  std::vector<Weak<Object>> speakers_;
  std::vector<Awaited> awaited_;  // clips that sources of others will play once they are loaded
  int lastAwaited_ = 0;
};

}  // namespace client
