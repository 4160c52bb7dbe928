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
  void StopSound(const std::string& soundPath);  // whatever plays
  Ref<engine::AudioSource> AudioSource() const;

  // As its author has set them.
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
  // Counted clips: what it plays, and what it has loaded ahead.
  Ref<AssetAudio> playing_, preloaded_;
};

}  // namespace client
