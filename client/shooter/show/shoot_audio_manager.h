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

// The sounds of a level. The same sound begins only once in a frame, and plays at most five times
// at once.
class ShootAudioManager : public SceneSingleton<ShootAudioManager> {
 public:
  class ShootAudioSourceObj;  // defined in shoot_audio_source_obj.h

  void DoAwake();
  void DoUpdate(float deltaTime);

  // Plays a sound on the given source, or on the manager's own.
  void PlaySound(const std::string& audioPath, const Ref<engine::AudioSource>& audioSource,
                 bool checkLimit);
  void Prepare(const std::string& audioPath);  // loads a sound, to be heard at once later
  // The sound of a bullet that hits a wall with this tag.
  void PlayBulletHitBoxCollider(const std::string& tag);
  Ref<ShootAudioSourceObj> PlayLoopSound(const std::string& audioPath);
  void StopLoopSound(const Ref<ShootAudioSourceObj>& shootAudioSourceObj);
  // Starts a loop unless it is playing. Whoever needs a loop calls this in each frame, since the
  // level's script may have stopped all loops.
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
  void ChangeMixerSnapshot();  // uses the level's mix until the level ends

  bool CheckAudioPlayLimit(const std::string& audioPath) const;
  void RecordPlayingAudio(const std::string& audioPath, float duration);
  void GetRoarInterval(Out<float> min, Out<float> max);  // seconds between a monster's roars

  static inline std::string MainPlayerMoveForward = "Audio/shoot_role_move_forward";
  static inline std::string MainPlayerMoveBack = "Audio/shoot_role_move_backoff";
  static inline std::string MainPlayerSwitchWeapon = "Audio/shoot_changeweapon";
  static inline std::string BgMusic = "Audio/shooting_game_music";
  float roarIntervalMin = 0, roarIntervalMax = 0;
  // The sounds of walls that a bullet hits, by the wall's tag.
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
  // False if the sound has begun in this frame already.
  bool IsFirstOfFrame(const std::string& audioPath);
  // Plays music, surroundings or a voice that end with the level.
  template <class Play>
  void Own(EAudioLayer layer, Play play);
  template <class Use>
  void WithClip(const std::string& path, Use use);

  Weak<engine::AudioSource> _audioSource;
  Ref<ObjectPoolManager<ShootAudioSourceObj>> audioSourcePool_;
  // Seconds that each play of a sound still lasts, by the sound's path.
  std::unordered_map<std::string, std::vector<float>> _checkAudioDurationDict;
  std::unordered_map<std::string, Ref<AssetAudio>> _clipAssets;  // loaded sounds by path
  std::vector<std::string> _currFramePlaySound;
  int frame_ = 0;                        // the frame to which `_currFramePlaySound` belongs
  std::map<EAudioLayer, int> requests_;  // the level's latest request on each layer
  std::string formerMix_;
  // All sources used since the last StopAllSound.
  std::vector<Weak<engine::AudioSource>> _playingAudioSource;
};

}  // namespace client::Vorn::ShootingGame
