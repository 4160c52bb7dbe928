/*
 * Plays clips by path on the source of the component's object, and holds on to the clip that plays
 * and the one loaded ahead until each is replaced or the object ends. On waking it can preload the
 * default clip, play it, or both. AudioManager hands out the clips, and each one taken is given
 * back to it once.
 */
#include "client/presentation/sound/world_audio_source.h"

#include "client/presentation/sound/audio_manager.h"
#include "engine/base/record.h"
#include "engine/scene/scene_object.h"

namespace client {
namespace {

// At shutdown the manager may be gone before this object; then there is nobody to give the clip
// to, and the reference stays as it is.
void LetGo(Ref<AssetAudio>& clip) {
  if (Ref<AudioManager> sounds = AudioManager::InstanceIfAlive()) {
    sounds->GiveBack(std::exchange(clip, none));
  }
}

}  // namespace

void WorldAudioSource::wake() {
  LUA_METHOD(wake);
  if (clipPath.empty()) return;
  if (bPreLoadAudio) PreLoadSound(clipPath, none);
  if (bPlayOnAwake) PlayDefaultSound();
}

void WorldAudioSource::PreLoadSound(const std::string& soundPath,
                                    const AssetAudio::Callback& callback) {
  LUA_METHOD(PreLoadSound, soundPath, callback);
  Ref<AudioManager> sounds = AudioManager::Instance();
  Ref<AssetAudio> next = sounds->Preload(soundPath, EAudioLayer::Sound, callback);
  // The new clip is taken before the old one is given back, so a clip that is preloaded twice
  // stays held throughout.
  sounds->GiveBack(std::exchange(preloaded_, next));
}

void WorldAudioSource::PlayDefaultSound() {
  LUA_METHOD(PlayDefaultSound);
  if (!clipPath.empty()) PlaySound(clipPath);
}

void WorldAudioSource::PlaySound(const std::string& soundPath) {
  LUA_METHOD(PlaySound, soundPath);
  Ref<AudioManager> sounds = AudioManager::Instance();
  Ref<AssetAudio> next = bLoop ? sounds->PlayLoopSound(AudioSource(), soundPath)
                               : sounds->PlaySound(AudioSource(), soundPath, EAudioLayer::Sound);
  if (!next) return;  // without a next sound, the present one may go on
  sounds->GiveBack(std::exchange(playing_, next));
  // The preloaded clip has done its duty once a sound plays, even one from another path. If it is
  // the same clip, playing_ already holds it.
  sounds->GiveBack(std::exchange(preloaded_, none));
}

void WorldAudioSource::StopSound(const std::string& soundPath) {
  LUA_METHOD(StopSound, soundPath);
  AudioManager::Instance()->Stop(AudioSource());
}

Ref<engine::AudioSource> WorldAudioSource::AudioSource() const {
  LUA_GET(AudioSource);
  return object() ? object()->get<engine::AudioSource>() : none;
}

void WorldAudioSource::onDestroy() {
  LUA_METHOD(onDestroy);
  // The source lets go of the clip before the manager gets it back.
  if (Ref<engine::AudioSource> source = AudioSource()) source->clip = none;
  LetGo(playing_);
  LetGo(preloaded_);
}

// Gives the clips back, too, since an object that never woke isn't told of its end.
WorldAudioSource::~WorldAudioSource() {
  // After onDestroy has given the clips back, both are none and nothing is returned twice.
  LetGo(playing_);
  LetGo(preloaded_);
}

REGISTER_TYPE(WorldAudioSource);

}  // namespace client
