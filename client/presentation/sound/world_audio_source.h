#pragma once
#include <string>

#include "client/presentation/sound/asset_audio.h"
#include "engine/media/audio_source.h"

namespace client {

// Gives an object of the world its sound, on the object's own source.
class WorldAudioSource : public engine::Component {
 public:
  ~WorldAudioSource() override;

  void PreLoadSound(const std::string& soundPath, const AssetAudio::Callback& callback);
  void PlayDefaultSound();
  void PlaySound(const std::string& soundPath);
  void StopSound(const std::string& soundPath);  // stops whatever plays
  Ref<engine::AudioSource> AudioSource() const;

  // Settings of the object's author.
  bool bPreLoadAudio = false;
  bool bPlayOnAwake = false;
  bool bLoop = false;
  std::string clipPath;
  BOOST_DESCRIBE_CLASS(WorldAudioSource, (engine::Component),
                       (bPreLoadAudio, bPlayOnAwake, bLoop, clipPath), (), ())

 protected:
  void wake() override;
  void onDestroy() override;

 private:
  // Clips that this counts: the one that plays, and the one loaded ahead.
  Ref<AssetAudio> playing_, preloaded_;
};

}  // namespace client
