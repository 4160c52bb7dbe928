/*
 * Plays the sounds, loops, music and voices of a level through AudioManager, and ends them with
 * the level. Single sounds and loops get their clips from WithClip, which holds them back during a
 * pause. Their sources go through Remember into one list, by which they are paused, resumed and
 * stopped together. PlaySound lets a sound begin once in a frame and, if asked, limits its plays
 * at once by the times that DoUpdate counts down. Music, surroundings and voices go through Own,
 * which notes the requests that onDestroy has to stop.
 */
#include "client/shooter/show/shoot_audio_manager.h"

#include <algorithm>

#include "client/core/lua_manager.h"
#include "client/core/scene_singleton_bodies.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/shooter/level/game_define.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/shooter/show/shoot_audio_source_obj.h"
#include "engine/frame/routine.h"
#include "engine/frame/time.h"

namespace client::Vorn::ShootingGame {

using engine::AudioClip;
using engine::AudioSource;

namespace {

constexpr int samePlays = 5;
constexpr const char* mixer = "audio/mixer/master";
constexpr const char* levelMix = "Shoot_music";
constexpr float mixFade = 1;  // seconds that the change to another mix takes

auto Sounds() { return AudioManager::Instance(); }

// Whether the level is paused. With `isOfBattle` also whether only its battle is: sounds that the
// level's script plays are still heard then.
bool IsPaused(bool isOfBattle) {
  // Without a living ShootGameManager nothing counts as paused.
  auto level = ShootGameManager::InstanceIfAlive();
  return level && (level->IsPause() || (isOfBattle && level->IsPauseBattle()));
}
// Both arguments are taken by value, because the coroutine goes on after the call that started it
// has returned.
engine::Routine AfterPause(bool isOfBattle, std::function<void()> act) {
  auto isOver = [isOfBattle] { return !IsPaused(isOfBattle); };
  co_await isOver;
  act();
}

}  // namespace

void ShootAudioManager::DoAwake() {
  LUA_METHOD(DoAwake);
  Remember(OwnSource());  // loads the mixer with the level, and not with the first shot
  ChangeMixerSnapshot();
  for (const std::string& path : {MainPlayerMoveForward, MainPlayerMoveBack, MainPlayerSwitchWeapon,
                                  GameDefine::SHOOT_POWER_AUDIO})
    Prepare(path);
  for (const auto& [tag, path] : *_bulletHitColliderAudioPath) Prepare(path);
}

Ref<AudioSource> ShootAudioManager::OwnSource() {
  LUA_METHOD(OwnSource);
  // `_audioSource` is weak, so a source that was destroyed is replaced at the next use.
  if (!_audioSource) _audioSource = object()->add<AudioSource>();
  return _audioSource;
}

void ShootAudioManager::DoUpdate(float deltaTime) {
  LUA_METHOD(DoUpdate, deltaTime);
  // Real seconds, since sounds keep their own pace in bullet time.
  float seconds = engine::divide(deltaTime, engine::Time::scale());
  for (auto& [path, plays] : _checkAudioDurationDict) {
    // Each entry is one play. A `deltaTime` of 0.01 at a time scale of 0.5 takes 0.02 seconds off
    // it.
    for (float& left : plays) left -= seconds;
    std::erase_if(plays, [](float left) { return left <= 0; });
  }
  std::erase_if(_playingAudioSource, [](const auto& source) { return !source; });
}

// Sounds that play once

void ShootAudioManager::PlaySound(const std::string& audioPath, const Ref<AudioSource>& audioSource,
                                  bool checkLimit) {
  LUA_METHOD(PlaySound, audioPath, audioSource, checkLimit);
  if (audioPath.empty()) return;
  Ref<AudioSource> source = audioSource ? audioSource : OwnSource();
  Remember(source);
  // A single sound asked for while muted is dropped for good, unlike a loop, which starts silently
  // and can be heard later.
  if (Sounds()->IsMute(EAudioLayer::Sound)) return;
  WithClip(audioPath, [this, audioPath, checkLimit,
                       source = Weak<AudioSource>(source)](const Ref<AudioClip>& clip) {
    // The limit is checked only now, since many plays may have waited for the same clip.
    if (!clip || !source || (checkLimit && !CheckAudioPlayLimit(audioPath))) return;
    // Comes after the limit, because it notes the sound as begun: a play that the limit refuses
    // must not use up the sound's turn in this frame.
    if (!IsFirstOfFrame(audioPath)) return;
    // Plays that did not ask for the limit are recorded too, and so count against those that do.
    RecordPlayingAudio(audioPath, clip->length);
    source->playOneShot(clip);
  });
}

bool ShootAudioManager::IsFirstOfFrame(const std::string& audioPath) {
  LUA_METHOD(IsFirstOfFrame, audioPath);
  int now = engine::Time::frame();
  // The exchange stores the new frame and returns the old one, so the list is emptied at the first
  // question of each frame.
  if (std::exchange(frame_, now) != now) _currFramePlaySound.clear();
  if (std::ranges::count(_currFramePlaySound, audioPath)) return false;
  _currFramePlaySound.push_back(audioPath);
  return true;
}

void ShootAudioManager::Prepare(const std::string& audioPath) {
  LUA_METHOD(Prepare, audioPath);
  // The empty callback is enough, since WithClip keeps the asset in `_clipAssets` until the level
  // ends.
  if (!audioPath.empty()) WithClip(audioPath, [](const Ref<AudioClip>&) {});
}

void ShootAudioManager::PlayBulletHitBoxCollider(const std::string& tag) {
  LUA_METHOD(PlayBulletHitBoxCollider, tag);
  // A tag without an entry makes no sound.
  if (const std::string* path = _bulletHitColliderAudioPath->find(tag))
    PlaySound(*path, none, true);
}

bool ShootAudioManager::CheckAudioPlayLimit(const std::string& audioPath) const {
  LUA_METHOD(CheckAudioPlayLimit, audioPath);
  auto plays = _checkAudioDurationDict.find(audioPath);
  // With 4 plays still running a fifth may begin; with 5 the next is refused.
  return plays == _checkAudioDurationDict.end() || plays->second.size() < samePlays;
}
void ShootAudioManager::RecordPlayingAudio(const std::string& audioPath, float duration) {
  LUA_METHOD(RecordPlayingAudio, audioPath, duration);
  _checkAudioDurationDict[audioPath].push_back(duration);
}

// Calls `use` with the clip of this path, at once or later. The callbacks that play something have
// to check for a null clip, and hold their sources weakly because these may be gone by then.
template <class Use>
void ShootAudioManager::WithClip(const std::string& path, Use use) {
  Ref<AssetAudio>& clip = _clipAssets[path];
  if (!clip) clip = New<AssetAudio>(path, EAudioLayer::Sound);
  // If a pause has begun before the clip arrives, the sound is heard after the pause.
  bool isOfBattle = !IsPaused(true);
  // The copy of the Ref keeps the asset alive during Load, even if its entry in the map should go
  // meanwhile.
  Ref<AssetAudio>(clip)->Load({this, [this, use, isOfBattle](const Ref<AudioClip>& sound) {
                                 // A sound asked for while only the battle is paused has
                                 // `isOfBattle` false, and waits for a pause of the whole level
                                 // alone. One asked for in running play waits for either pause to
                                 // end.
                                 if (!IsPaused(isOfBattle)) return use(sound);
                                 engine::start(
                                     *this, AfterPause(isOfBattle, [use, sound] { use(sound); }));
                               }});
}

// Lists a source to be paused and stopped with the others, and keeps it as loud as the player wants
// sounds.
void ShootAudioManager::Remember(const Ref<AudioSource>& source) {
  LUA_METHOD(Remember, source);
  // A listed source already has its mixer group and volume. Once StopAllSound has emptied the
  // list, the next use sets both again.
  if (std::ranges::count(_playingAudioSource, Weak<AudioSource>(source))) return;
  _playingAudioSource.push_back(source);
  Sounds()->SetAudioSourceMixerGroup(source, "Audio/mixer/Sound", "Battle");
  Sounds()->Follow(source, EAudioLayer::Sound);
}

// Sounds that go on

Ref<ShootAudioSourceObj> ShootAudioManager::PlayLoopSound(const std::string& audioPath) {
  LUA_METHOD(PlayLoopSound, audioPath);
  if (audioPath.empty()) return none;
  if (!audioSourcePool_) audioSourcePool_ = New<ObjectPoolManager<ShootAudioSourceObj>>(20);
  Ref<ShootAudioSourceObj> loop;
  audioSourcePool_->Spwan(loop);
  Ref<AudioSource> source = loop->audioSource;
  Remember(source);  // a loop that begins while sounds are muted is heard afterwards
  // Tells the uses of a pooled object apart: if the clip was asked for in life 3 and the object
  // now plays for life 4, the callback gives up.
  int life = ++loop->life;
  // Set before the clip arrives, so that KeepLoop takes a loop that still waits for its clip as
  // playing and does not start a second one.
  source->loop = true;
  WithClip(audioPath, [loop = Weak<ShootAudioSourceObj>(loop), life](const Ref<AudioClip>& clip) {
    // The loop may have been stopped meanwhile, and its source may play another sound by now.
    if (!clip || !loop || !loop->IsInUse || loop->life != life) return;
    Ref<AudioSource> source = loop->audioSource;
    // StopAllLoopSound clears the flag without closing the pooled object, so `IsInUse` and `life`
    // alone would not show that the loop was stopped.
    if (!source || !source->loop) return;
    source->clip = clip;
    source->play();
  });
  return loop;
}

void ShootAudioManager::StopLoopSound(const Ref<ShootAudioSourceObj>& shootAudioSourceObj) {
  LUA_METHOD(StopLoopSound, shootAudioSourceObj);
  // A loop that is already back in the pool is not closed a second time.
  if (!shootAudioSourceObj || !shootAudioSourceObj->IsInUse) return;
  if (shootAudioSourceObj->audioSource) shootAudioSourceObj->audioSource->stop();
  audioSourcePool_->Close(shootAudioSourceObj);
}

void ShootAudioManager::KeepLoop(Ref<ShootAudioSourceObj>& loop, const std::string& audioPath) {
  LUA_METHOD(KeepLoop, loop, audioPath);
  if (audioPath.empty() || (loop && loop->Sounds())) return;
  // After StopAllLoopSound the old object is silent but still in use; it has to go back to the
  // pool before another takes its place.
  EndLoop(loop);
  loop = PlayLoopSound(audioPath);
}
void ShootAudioManager::EndLoop(Ref<ShootAudioSourceObj>& loop) {
  LUA_METHOD(EndLoop, loop);
  // Empties the caller's Ref as well, so that he cannot later stop an object that the pool has
  // given to somebody else.
  StopLoopSound(std::exchange(loop, none));
}

// Stops all loops, also those that are paused or still wait for their clips.
void ShootAudioManager::StopAllLoopSound() {
  LUA_METHOD(StopAllLoopSound);
  std::erase_if(_playingAudioSource, [](const Weak<AudioSource>& source) {
    if (!source || !source->loop) return false;
    source->stop();
    // Besides ending a waiting loop, this makes Sounds() false, by which KeepLoop sees that it has
    // to start the loop again.
    source->loop = false;
    return true;
  });
}
void ShootAudioManager::StopAllSound() {
  LUA_METHOD(StopAllSound);
  StopAllLoopSound();
  // The list is emptied here; a source comes back to it through Remember when it is next used.
  for (const auto& source : std::exchange(_playingAudioSource, {})) {
    if (source) source->stop();
  }
}
void ShootAudioManager::PauseAllSound() {
  LUA_METHOD(PauseAllSound);
  for (const auto& source : _playingAudioSource) {
    if (source && source->playing()) source->pause();
  }
}
void ShootAudioManager::ResumeAllSound() {
  LUA_METHOD(ResumeAllSound);
  for (const auto& source : _playingAudioSource) {
    if (source) source->resume();
  }
}

// Music, surroundings and voices

template <class Play>
void ShootAudioManager::Own(EAudioLayer layer, Play play) {
  // Shows whether play() made a new request. If the number goes from 7 to 8, 8 is noted; if it
  // stays 7, that request is not the level's doing and must not be stopped with it.
  int former = Sounds()->LatestRequest(layer);
  play();
  int latest = Sounds()->LatestRequest(layer);
  if (latest != former) requests_[layer] = latest;
}
void ShootAudioManager::PlayMusic(const std::string& location, bool loop,
                                  const Delegate<void()>& finishCb) {
  LUA_METHOD(PlayMusic, location, loop, finishCb);
  Own(EAudioLayer::Music, [&] { Sounds()->PlayMusic(location, loop, finishCb); });
}
void ShootAudioManager::PlayAmbient(const std::string& location, bool loop) {
  LUA_METHOD(PlayAmbient, location, loop);
  Own(EAudioLayer::Ambient, [&] { Sounds()->PlayAmbient(location, loop); });
}
void ShootAudioManager::PlayVoice(const std::string& location) {
  LUA_METHOD(PlayVoice, location);
  Own(EAudioLayer::Voice, [&] { Sounds()->PlayVoice(location); });
}
void ShootAudioManager::StopAmbient() {
  LUA_METHOD(StopAmbient);
  Sounds()->Stop(EAudioLayer::Ambient, false);
}
void ShootAudioManager::ChangeMixerSnapshot() {
  LUA_METHOD(ChangeMixerSnapshot);
  std::string before = Sounds()->GetMixerSnapshot(mixer);
  // A second call must not note the level's own mix as the former one, or onDestroy could not go
  // back to the mix before.
  if (before == levelMix) return;
  Sounds()->ChangeMixerSnapshot(mixer, levelMix, mixFade);
  formerMix_ = before;
}

void ShootAudioManager::GetRoarInterval(Out<float> min, Out<float> max) {
  LUA_METHOD(GetRoarInterval, min, max);
  // Lua is asked only until both values are above 0; after that the stored ones serve.
  if (roarIntervalMin <= 0 || roarIntervalMax <= 0) {
    roarIntervalMin = LuaManager::Instance()->CallLuaFloatFunc("GetAudioRoarIntervalMin");
    roarIntervalMax = LuaManager::Instance()->CallLuaFloatFunc("GetAudioRoarIntervalMax");
  }
  *min = roarIntervalMin;
  *max = roarIntervalMax;
}

void ShootAudioManager::onDestroy() {
  LUA_METHOD(onDestroy);
  for (const auto& [path, clip] : std::exchange(_clipAssets, {})) clip->UnLoad();
  // AudioManager may be gone before the level when the program ends; then there is nothing left to
  // stop.
  auto sounds = AudioManager::InstanceIfAlive();
  if (!sounds) return;
  for (auto [layer, request] : requests_)
    sounds->StopRequest(layer, request, layer == EAudioLayer::Music);
  // A mix that somebody else has chosen meanwhile stays.
  if (sounds->GetMixerSnapshot(mixer) == levelMix)
    sounds->ChangeMixerSnapshot(mixer, formerMix_, mixFade);
}

}  // namespace client::Vorn::ShootingGame

// Explicit instantiations: they create the members of these templates here, for other files to
// link to.
template class client::SceneSingleton<client::Vorn::ShootingGame::ShootAudioManager>;
template class client::CallablePool<client::Vorn::ShootingGame::ShootAudioSourceObj>;
template class client::ObjectPoolManager<client::Vorn::ShootingGame::ShootAudioSourceObj>;
