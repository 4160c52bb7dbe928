/*
 * Loads one clip and plays it through the AudioSourceActor that was assigned to it. Start asks the
 * AudioManager for the clip and OnLoaded keeps it; until both clip and source are there, a play
 * returns without effect. A play passes on the loop flag, mixer and group, then renews DeadLine,
 * after which a sound that does not loop may be dropped.
 */
#include "client/presentation/sound/effect_audio_actor.h"

#include "client/core/game_define.h"
#include "client/presentation/sound/audio_manager.h"
#include "engine/frame/time.h"

namespace client {

EffectAudioActor::EffectAudioActor() { LUA_CONSTRUCTOR(EffectAudioActor); }

void EffectAudioActor::Start() {
  LUA_METHOD(Start);
  Actor::Start();
  if (ResPath.empty()) return;
  // A second Start with the clip at hand plays it at once, without Delay.
  if (audioClip_) return PlayOneShot(0);
  Ref<AudioManager> sounds = AudioManager::Instance();
  Ref<AssetAudio> counted = sounds->Preload(
      ResPath, EAudioLayer::Sound,
      {this, [this, path = ResPath](const Ref<engine::AudioClip>& clip) { OnLoaded(path, clip); }});
  // The new asset is taken before the old one is given back, so a reload of the same clip does not
  // drop its count in between.
  sounds->GiveBack(std::exchange(counted_, counted));
}

void EffectAudioActor::OnLoaded(const std::string& path, const Ref<engine::AudioClip>& clip) {
  LUA_METHOD(OnLoaded, path, clip);
  // The load may end after the actor was destroyed, switched off or given another path.
  if (!clip || IsDestroyed() || !IsEnable() || path != ResPath) return;
  audioClip_ = clip;
  if (IsAutoPlay) PlayOneShot(Delay);
}

void EffectAudioActor::PlayOneShot(float delay) {
  LUA_METHOD(PlayOneShot, delay);
  if (!IsAudioReady()) return;
  // Several sounds may share the place, so its flag is set right before the play.
  ArmyAudioSource->IsLoop = IsLoop;
  ArmyAudioSource->PlayOneShot(ResPath, delay, AudioMixerPath, GroupName());
  Played();
}

void EffectAudioActor::Play(float delay) {
  LUA_METHOD(Play, delay);
  if (!IsAudioReady()) return;
  ArmyAudioSource->IsLoop = IsLoop;
  ArmyAudioSource->Play(ResPath, delay, AudioMixerPath, GroupName());
  Played();
}

// Reads the clip when no group is set, so callers check IsAudioReady first.
std::string EffectAudioActor::GroupName() const {
  LUA_METHOD(GroupName);
  return MixerGroupName.empty() ? audioClip_->name() : MixerGroupName;
}

void EffectAudioActor::Played() {
  LUA_METHOD(Played);
  DeadLine = engine::Time::now() + GameDefine::MAX_AUDIO_SOURCE_LIFE_TIME;
}

void EffectAudioActor::Destroy() {
  LUA_METHOD(Destroy);
  audioClip_ = none;
  Ref<AssetAudio> counted = std::exchange(counted_, none);
  // At shutdown the manager may already be gone.
  if (Ref<AudioManager> sounds = AudioManager::InstanceIfAlive()) sounds->GiveBack(counted);
  ResPath.clear();
  PlayBeginTime = 0;
  IsAutoPlay = false;
  Actor::Destroy();
}

bool EffectAudioActor::IsAudioReady() const {
  LUA_GET(IsAudioReady);
  return audioClip_ && ArmyAudioSource;
}

bool EffectAudioActor::IsTimeOut(float time) const {
  LUA_METHOD(IsTimeOut, time);
  return !IsLoop && time >= DeadLine;
}

}  // namespace client
