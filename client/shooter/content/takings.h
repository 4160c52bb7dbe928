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
  // For whoever needs a loop in this frame, too, as ShootAudioManager does it.
  void KeepLoop(Ref<ShootAudioSourceObj>& loop, const std::string& audioPath);
  void EndLoop(Ref<ShootAudioSourceObj>& loop);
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
  struct Taken {
    Ref<ShootAudioSourceObj> loop;
    int life;
    void Stop() const;
  };
  std::vector<std::function<void()>> giveBack_;
  std::vector<Taken> loops_;
};

}  // namespace client::Vorn::ShootingGame
