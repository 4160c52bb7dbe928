#pragma once
#include <map>
#include <unordered_map>
#include <vector>

#include "client/core/collections/live_map.h"
#include "client/core/pools/object_pool_manager.h"
#include "client/core/scene_singleton.h"
#include "client/presentation/sound/audio_layer.h"
#include "engine/media/audio_source.h"

namespace client {
class AssetAudio;
}

namespace client::Vorn::ShootingGame {

// The sounds of a level. The same one plays once a frame, and five times at once.
class ShootAudioManager : public SceneSingleton<ShootAudioManager> {
 public:
  class ShootAudioSourceObj;  // shoot_audio_source_obj.h

  void DoAwake();
  void DoUpdate(float deltaTime);

  // On the manager's own source, or on that of an object.
  void PlaySound(const std::string& audioPath, const Ref<engine::AudioSource>& audioSource,
                 bool checkLimit);
  void Prepare(const std::string& audioPath);             // it can be heard at once
  void PlayBulletHitBoxCollider(const std::string& tag);  // what a wall of this kind sounds like
  Ref<ShootAudioSourceObj> PlayLoopSound(const std::string& audioPath);
  void StopLoopSound(const Ref<ShootAudioSourceObj>& shootAudioSourceObj);
  // For whoever needs a loop in this frame, too: the level's script may have stopped it with all
  // others. Does nothing while it goes on.
  void KeepLoop(Ref<ShootAudioSourceObj>& loop, const std::string& audioPath);
  void EndLoop(Ref<ShootAudioSourceObj>& loop);
  void StopAllLoopSound();
  void StopAllSound();
  void PauseAllSound();
  void ResumeAllSound();

  void PlayMusic(const std::string& location, bool loop, const Delegate<void()>& finishCb);
  void PlayAmbient(const std::string& location, bool loop);
  void PlayVoice(const std::string& location);
  void StopAmbient();
  void ChangeMixerSnapshot();  // for as long as this lives

  bool CheckAudioPlayLimit(const std::string& audioPath) const;
  void RecordPlayingAudio(const std::string& audioPath, float duration);
  void GetRoarInterval(Out<float> min, Out<float> max);  // seconds between a monster's roars

  static inline std::string MainPlayerMoveForward = "Audio/shoot_role_move_forward";
  static inline std::string MainPlayerMoveBack = "Audio/shoot_role_move_backoff";
  static inline std::string MainPlayerSwitchWeapon = "Audio/shoot_changeweapon";
  static inline std::string BgMusic = "Audio/shooting_game_music";
  float roarIntervalMin = 0, roarIntervalMax = 0;
  // What a wall sounds like when a bullet hits it, by its tag.
  using WallSounds = LiveMap<std::string, std::string>;
  Ref<WallSounds> _bulletHitColliderAudioPath = New<WallSounds>(
      std::initializer_list<WallSounds::value_type>{{"ShootIron", "Audio/shoot_ambient_hit_1"},
                                                    {"ShootStone", "Audio/shoot_ambient_hit_2"},
                                                    {"ShootWall", "Audio/shoot_ambient_hit_3"}});
  BOOST_DESCRIBE_CLASS(ShootAudioManager, (SceneSingleton<ShootAudioManager>),
                       (MainPlayerMoveForward, MainPlayerMoveBack, MainPlayerSwitchWeapon, BgMusic,
                        roarIntervalMin, roarIntervalMax, _bulletHitColliderAudioPath, _audioSource,
                        _checkAudioDurationDict, _clipAssets, _currFramePlaySound,
                        _playingAudioSource),
                       (), ())

 protected:
  void onDestroy() override;

 private:
  Ref<engine::AudioSource> OwnSource();
  void Remember(const Ref<engine::AudioSource>& source);
  bool IsFirstOfFrame(const std::string& audioPath);  // the same one plays once in each
  template <class Play>
  void Own(EAudioLayer layer, Play play);  // it ends with the level
  template <class Use>
  void WithClip(const std::string& path, Use use);

  Weak<engine::AudioSource> _audioSource;
  Ref<ObjectPoolManager<ShootAudioSourceObj>> audioSourcePool_;
  std::unordered_map<std::string, std::vector<float>>
      _checkAudioDurationDict;                                   // seconds left, by path
  std::unordered_map<std::string, Ref<AssetAudio>> _clipAssets;  // by path
  std::vector<std::string> _currFramePlaySound;
  int frame_ = 0;                        // of those
  std::map<EAudioLayer, int> requests_;  // the level's latest ones
  std::string formerMix_;
  std::vector<Weak<engine::AudioSource>> _playingAudioSource;  // all since the last StopAllSound
};

}  // namespace client::Vorn::ShootingGame
