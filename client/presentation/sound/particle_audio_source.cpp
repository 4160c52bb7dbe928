/*
 * Plays an effect's clip on the audio source of its own object, at once or after a delay that
 * passes sooner when the effect runs faster. Play starts a task for each delayed sound, so several
 * can wait side by side. Stop silences the source and ends the waiting tasks, and disabling the
 * component does the same.
 */
#include "client/presentation/sound/particle_audio_source.h"

#include "client/core/threads/task.h"
#include "client/presentation/sound/audio_manager.h"
#include "engine/base/record.h"
#include "engine/scene/pace.h"
#include "engine/scene/scene_object.h"

namespace client {

LUA_EXPOSE(Particle2DAudioSource);
LUA_EXPOSE(Particle3DAudioSource);

void ParticleAudioSource::Play() {
  LUA_METHOD(Play);
  if (AudioManager::Instance()->IsMute(EAudioLayer::Sound)) return;
  if (!(delayTime > 0)) return PlayOnImmediate();
  // References whose task is gone are dropped here, or the list would grow with every delayed
  // play.
  std::erase_if(tasks_, [](const Weak<Task>& task) { return !task; });
  curRunTask_ = TaskManager::CreateTask(PlayLater(), none);
  tasks_.push_back(curRunTask_);
}

// Waits for the delay, and as long as the effect stands still.
engine::Routine ParticleAudioSource::PlayLater() {
  LUA_ROUTINE(PlayLater);
  // The speed is read anew in each frame, so SetRunSpeed also reaches sounds that wait: a delay of
  // 1 second takes half a second at speed 2, and doesn't end at speed 0.
  for (float left = delayTime; left > 0; left -= engine::deltaOf(*this) * runSpeed_) {
    co_await engine::nextFrame();
  }
  // The layer may have been muted during the wait, and PlayOnImmediate itself doesn't ask.
  if (!AudioManager::Instance()->IsMute(EAudioLayer::Sound)) PlayOnImmediate();
}

void ParticleAudioSource::PlayOnImmediate() {
  LUA_METHOD(PlayOnImmediate);
  Ref<engine::AudioSource> source = Source();
  if (!source) return;
  AudioManager::Instance()->Follow(source, EAudioLayer::Sound);
  source->playOneShot(_audioClip);
}

void ParticleAudioSource::Stop() {
  LUA_METHOD(Stop);
  if (Ref<engine::AudioSource> source = Source()) source->stop();
  for (const Ref<Task> task : std::exchange(tasks_, {})) {
    if (task) task->Stop();
  }
  curRunTask_ = none;
}

void ParticleAudioSource::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  runSpeed_ = speed;
  if (Ref<engine::AudioSource> source = Source()) source->pitch = speed;
}

void ParticleAudioSource::onDisable() {
  LUA_METHOD(onDisable);
  Stop();
}

Ref<engine::AudioSource> ParticleAudioSource::Source() const {
  LUA_METHOD(Source);
  return object() ? object()->get<engine::AudioSource>() : none;
}

REGISTER_TYPE(ParticleAudioSource);
REGISTER_TYPE(Particle2DAudioSource);
REGISTER_TYPE(Particle3DAudioSource);

}  // namespace client
