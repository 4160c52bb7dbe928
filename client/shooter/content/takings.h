#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/shooter/core/cha_life.h"
#include "client/shooter/events/shoot_audio_source_obj.h"

namespace client::Vorn::ShootingGame {

class EffectEntity;

// What a skill, a buff or a level has taken for a while: effects, sounds, characters that it holds, settings of the
// game. All of it goes back when that ends, however it does.
class Takings {
 public:
  Takings() = default;
  Takings(const Takings&) = delete;
  Takings& operator=(const Takings&) = delete;

  Ref<EffectEntity> Effect(const Ref<EffectEntity>& effect);  // may be none
  Ref<ShootAudioSourceObj> Loop(const std::string& audioPath);
  void StopLoops();
  // It can't be hurt.
  void Immunity(const Ref<ChaState>& character);
  // It stands still and does nothing.
  void Hold(const Ref<ChaState>& character);
  void Hide(const Ref<ChaState>& character);
  // It faces there, in degrees, whatever else it does. 0 leaves it as it is.
  void Turn(const Ref<ChaState>& character, float heading);
  // Nobody aims at it.
  void Cover(const Ref<ChaState>& character);
  // Anything else: how to give it back. A character that has gone by then is left out.
  void Take(std::function<void()> giveBack) { giveBack_.push_back(std::move(giveBack)); }
  void Take(const Ref<ChaState>& character, std::function<void(ChaState&)> giveBack);
  void GiveBack();

 private:
  std::vector<std::function<void()>> giveBack_, loops_;
};

}  // namespace client::Vorn::ShootingGame
