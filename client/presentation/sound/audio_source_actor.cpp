/*
 * Plays sounds at one place through clones of a template source, which are made on demand and
 * found again by key. Create has to supply the template before the first play; a play then looks
 * up or clones its source, and PlayOn hands it to the AudioManager at once or after a delay.
 * SetRoot and SetWorldPosition move the clones that exist and keep the values for later ones. A
 * play also moves DeadLine on, which IsTimeOut weighs together with whether a clone still sounds.
 */
#include "client/presentation/sound/audio_source_actor.h"

#include <algorithm>

#include "client/core/game_define.h"
#include "client/core/logger.h"
#include "client/core/threads/loom.h"
#include "client/presentation/sound/audio_manager.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"

namespace client {

using engine::AudioSource;
using engine::Transform;

AudioSourceActor::AudioSourceActor() { LUA_CONSTRUCTOR(AudioSourceActor); }

// Serves both the first setup and later cloning: InnerSpwanAudioSrc calls it again with the kept
// template and name. A none result without a logged error means that the path was empty and only
// the template was stored.
Ref<AudioSource> AudioSourceActor::Create(const Ref<AudioSource>& srcSource,
                                          const std::string& name,
                                          const std::string& audioMixerPath) {
  LUA_METHOD(Create, srcSource, name, audioMixerPath);
  if (!srcSource) {
    Logger::LogError("AudioSourceActor.Create failed: srcSource is null");
    return none;
  }
  srcAudioSource_ = srcSource;
  name_ = name;
  if (audioMixerPath.empty()) return none;
  Ref<engine::SceneObject> clone =
      engine::copy(srcSource->object(), parent_ ? parent_->object() : none);
  // Scale, rotation and position are set anew, so that the clone does not depend on where the
  // template stands.
  clone->transform()->setLocalScale(engine::Vec3::one);
  clone->transform()->setRotation(engine::Quat::identity);
  clone->transform()->setLocalPosition(localPosition_);
  Ref<AudioSource> source = clone->get<AudioSource>();
  // Replaces an entry whose source has gone, since the map refers to clones weakly.
  audioSrcDic_[audioMixerPath] = source;
  Start();
  return source;
}

void AudioSourceActor::CheckSpwanAudioSrc(const std::string& audioMixerPath) {
  LUA_METHOD(CheckSpwanAudioSrc, audioMixerPath);
  InnerSpwanAudioSrc(audioMixerPath);
}

// Reuses a source only while it is alive. An empty key yields none, because Create does not clone
// without one.
Ref<AudioSource> AudioSourceActor::InnerSpwanAudioSrc(const std::string& key) {
  LUA_METHOD(InnerSpwanAudioSrc, key);
  auto found = audioSrcDic_.find(key);
  if (found != audioSrcDic_.end() && found->second) return found->second.lock();
  return Create(srcAudioSource_.lock(), name_, key);
}

void AudioSourceActor::PlayOneShot(const std::string& audioClipPath, float delay,
                                   const std::string& audioMixerPath,
                                   const std::string& mixerGroup) {
  LUA_METHOD(PlayOneShot, audioClipPath, delay, audioMixerPath, mixerGroup);
  // The rules may know no mixer, so the group's name is used then.
  Ref<AudioSource> source =
      InnerSpwanAudioSrc(audioMixerPath.empty() ? mixerGroup : audioMixerPath);
  if (!source) {
    Logger::LogError("AudioSourceActor.PlayOneShot MixerGroupName:" + audioMixerPath +
                     ", MixerGroup:" + mixerGroup + "Failed");
    return;
  }
  PlayOn(source, audioClipPath, delay, audioMixerPath, mixerGroup, true);
}

// Keyed by the group and not by the mixer, so clips of different groups do not share a source.
void AudioSourceActor::Play(const std::string& audioClipPath, float delay,
                            const std::string& audioMixerPath, const std::string& groupName) {
  LUA_METHOD(Play, audioClipPath, delay, audioMixerPath, groupName);
  Ref<AudioSource> source = InnerSpwanAudioSrc(groupName);
  if (source) PlayOn(source, audioClipPath, delay, audioMixerPath, groupName, false);
}

void AudioSourceActor::PlayOneShot(const std::string& audioClipName,
                                   const std::string& audioClipPath, float delay,
                                   const std::string& audioMixerPath) {
  LUA_METHOD_N(2, PlayOneShot, audioClipName, audioClipPath, delay, audioMixerPath);
  PlayOneShot(audioClipPath, delay, audioMixerPath, audioClipName);
}

void AudioSourceActor::Play(const std::string& audioClipName, const std::string& audioClipPath,
                            float delay, const std::string& audioMixerPath) {
  LUA_METHOD_N(2, Play, audioClipName, audioClipPath, delay, audioMixerPath);
  Play(audioClipPath, delay, audioMixerPath, audioClipName);
}

void AudioSourceActor::PlayOn(const Ref<AudioSource>& source, const std::string& clipPath,
                              float delay, const std::string& mixerPath, const std::string& group,
                              bool isOneShot) {
  LUA_METHOD(PlayOn, source, clipPath, delay, mixerPath, group, isOneShot);
  source->loop = IsLoop;
  // Copies the strings and holds the source weakly, because the caller's references may be gone
  // when a delayed play comes due.
  auto play = [=, place = Weak<AudioSource>(source)] {
    Ref<AudioSource> here = place.lock();
    Ref<AudioManager> sounds = AudioManager::InstanceIfAlive();
    if (!here || !sounds) return;
    // Set for each play, as one-shots of several groups share the source of their mixer.
    sounds->SetAudioSourceMixerGroup(here, mixerPath, group);
    if (isOneShot) {
      sounds->PlaySound(here, clipPath, EAudioLayer::Sound);
    } else if (here->loop) {
      sounds->PlayLoopSound(here, clipPath);
    } else {
      sounds->Play(here, clipPath);
    }
  };
  // The actor may have been switched off during the delay.
  auto playLater = [this, play] {
    if (IsEnable()) play();
  };
  if (delay > 0) {
    Loom::QueueOnMainThread({this, playLater}, delay);
  } else {
    play();
  }
  // At time 100 a delay of 2 gives 102 plus the life time. A negative delay counts as 0.
  DeadLine = engine::Time::now() + std::max(delay, 0.0f) + GameDefine::MAX_AUDIO_SOURCE_LIFE_TIME;
}

// A loop that still plays keeps the actor past its DeadLine. Sources that are gone count as
// silent.
bool AudioSourceActor::IsTimeOut(float time) const {
  LUA_METHOD(IsTimeOut, time);
  return time >= DeadLine && std::ranges::none_of(audioSrcDic_, [](const auto& one) {
           return one.second && one.second->playing();
         });
}

void AudioSourceActor::SetRoot(const Ref<Transform>& parent, engine::Vec3 localPosition) {
  LUA_METHOD(SetRoot, parent, localPosition);
  parent_ = parent;
  localPosition_ = localPosition;
  for (const auto& [key, source] : audioSrcDic_) {
    if (!source) continue;
    source->transform()->setParent(parent, false);
    source->transform()->setLocalPosition(localPosition);
  }
}

void AudioSourceActor::SetWorldPosition(engine::Vec3 worldPosition) {
  LUA_METHOD(SetWorldPosition, worldPosition);
  // Depends on the parent, so SetRoot comes first. Under an unturned, unscaled parent at (100, 0,
  // 0), the point (150, 0, 50) becomes (50, 0, 50).
  localPosition_ = parent_ ? parent_->toLocal(worldPosition) : worldPosition;
  for (const auto& [key, source] : audioSrcDic_) {
    if (source) source->transform()->setLocalPosition(localPosition_);
  }
}

void AudioSourceActor::Destroy() {
  LUA_METHOD(Destroy);
  for (const auto& [key, source] : std::exchange(audioSrcDic_, {})) {
    if (source) engine::destroy(source->object());
  }
  // The template is only let go and not destroyed, as other places clone from it.
  srcAudioSource_ = none;
  parent_ = none;
  IsLoop = false;
  name_.clear();
  DeadLine = 0;
  Actor::Destroy();
}

}  // namespace client
