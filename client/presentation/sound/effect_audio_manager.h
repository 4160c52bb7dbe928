#pragma once
#include <map>
#include <string>
#include <vector>

#include "client/assets/held_asset.h"
#include "client/core/collections/live_map.h"
#include "client/core/module_manager.h"
#include "client/presentation/sound/effect_audio_actor.h"
#include "engine/frame/interval.h"

namespace client {

BOOST_DEFINE_ENUM_CLASS(AudioGroup, March, War, Skill)

// The sounds of battles on the world map, kept few enough to be heard. Of the requests for
// one clip one plays in a frame, in its own place and group, and those that are too many
// are dropped. All sounds of a square tile of the world share the tile's source. Persistent
// sounds have a source of their own, which their owner moves, until he releases them.
class EffectAudioManager : public ModuleManager<EffectAudioManager> {
 public:
  // Seconds between two looks for sounds and sources that nobody needs any more.
  static constexpr float CHECK_TIME = 3;

  void Start() override;
  void Tick(float deltaTime) override;
  void Destroy() override;

  void SpwanEffectAudio(AudioGroup audioGroup, const std::string& audioPath, bool isLoop,
                        float delay, engine::Vec3 pos);
  // Makes a persistent sound. With a negative delay it never plays.
  Ref<EffectAudioActor> SpwanPersistentEffectAudio(AudioGroup audioGroup,
                                                   const std::string& audioPath, float delay,
                                                   const Ref<AudioSourceActor>& audioSourceActor,
                                                   bool isLoop);
  void ReleasePersistentEffectAudio(const Ref<EffectAudioActor>& effectAudioActor,
                                    bool isReleaseAudioSource);
  void ProcessLastFrameEffectAudio();

  Ref<AudioSourceActor> SpwanAudioSource(engine::Vec3 pos, const std::string& audioMixerPath);
  Ref<AudioSourceActor> SpwanPersistentAudioSource(const std::string& audioMixerPath);
  int ConvertToAudioTileId(engine::Vec3 pos, Out<engine::Vec3> tileCenter) const;
  void ProcessAudioDismiss();

  // The sources of tiles, by the tile's number.
  Ref<LiveMap<int, Ref<AudioSourceActor>>> TileAudioSource =
      New<LiveMap<int, Ref<AudioSourceActor>>>();
  // The source that all others are clones of, and its asset.
  Ref<Vorn::Res::AssetReference> AudioAR() const;
  Weak<engine::AudioSource> AudioSrc;
  bool IsAudioSrcReady() const;
  BOOST_DESCRIBE_CLASS(EffectAudioManager, (ModuleManager<EffectAudioManager>),
                       (CHECK_TIME, TileAudioSource, AudioSrc), (), ())

 private:
  struct Request {
    AudioGroup group;
    bool isLoop;
    float delay;
    engine::Vec3 pos;
  };
  struct Sound {
    Ref<EffectAudioActor> actor;    // the sound with the clip, set up for one request after another
    std::vector<Request> requests;  // requests that haven't played yet
  };
  void LetGoOfTemplate();
  void Settle(const Ref<EffectAudioActor>& sound, AudioGroup group, bool isLoop, float delay) const;
  void Place(const Ref<EffectAudioActor>& sound, AudioGroup group, bool isLoop, float delay,
             engine::Vec3 pos);
  void PlayRequests(const std::string& path);

  HeldAsset template_;
  Weak<engine::Transform> root_;  // the parent of the tiles' sources
  float audioTileSize_ = 100;
  std::map<AudioGroup, std::string> mixerPaths_, groupNames_;

  OrderedMap<std::string, Sound> sounds_;  // sounds by the path of their clip
  // Persistent sounds by the path of their clip.
  std::map<std::string, std::vector<Ref<EffectAudioActor>>> persistent_;
  // Persistent sounds that wait for clip and source.
  std::vector<Ref<EffectAudioActor>> persistentWaiting_;
  std::vector<Ref<AudioSourceActor>> persistentSources_;
  engine::Interval timeOuts_{CHECK_TIME};
};

}  // namespace client
