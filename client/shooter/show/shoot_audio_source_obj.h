#pragma once
#include "client/core/pools/pool_element.h"
#include "client/shooter/show/shoot_audio_manager.h"

namespace client::Vorn::ShootingGame {

// A sound that goes on until its holder gives it back to ShootAudioManager.
class ShootAudioManager::ShootAudioSourceObj : public IPoolElement {
 public:
  ShootAudioSourceObj();
  void Destroy() override;
  // True until somebody stops the sound, even while it is paused or waits for its clip.
  bool Sounds() const;

  Weak<engine::AudioSource> audioSource;
  int life = 0;  // grows each time that the pooled source is used again
  BOOST_DESCRIBE_CLASS(ShootAudioSourceObj, (IPoolElement), (audioSource, life), (), ())
};
using ShootAudioSourceObj = ShootAudioManager::ShootAudioSourceObj;

}  // namespace client::Vorn::ShootingGame
