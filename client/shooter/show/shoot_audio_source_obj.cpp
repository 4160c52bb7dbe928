/*
 * Gives each pooled loop a scene object with an audio source of its own, and destroys both
 * together.
 */
#include "client/shooter/show/shoot_audio_source_obj.h"

#include "engine/scene/scene.h"

namespace client::Vorn::ShootingGame {

ShootAudioSourceObj::ShootAudioSourceObj() {
  LUA_CONSTRUCTOR(ShootAudioSourceObj);
  auto object = engine::createObject("ShootAudioSource", ShootAudioManager::Instance()->object());
  audioSource = object->add<engine::AudioSource>();
}

// Goes by the loop flag and not by actual playing, so a paused or still loading loop counts too.
bool ShootAudioSourceObj::Sounds() const {
  LUA_METHOD(Sounds);
  return audioSource && audioSource->loop;
}
void ShootAudioSourceObj::Destroy() {
  LUA_METHOD(Destroy);
  if (audioSource) engine::destroy(audioSource->object());
}

}  // namespace client::Vorn::ShootingGame
