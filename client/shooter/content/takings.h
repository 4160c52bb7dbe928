#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/shooter/characters/cha_life.h"
#include "client/shooter/show/shoot_audio_source_obj.h"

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
  // A sound that goes on for as long as it is heard. Who tells so in each frame hears it again after the level's script
  // has stopped all of them.
  Ref<ShootAudioSourceObj> Loop(const std::string& audioPath, bool isHeard = true);
  // It can't be hurt.
  void Immunity(const Ref<ChaState>& character);
  // It stands still and does nothing.
  void Hold(const Ref<ChaState>& character);
  void Hide(const Ref<ChaState>& character);
  // Nobody aims at it.
  void Cover(const Ref<ChaState>& character);
  // Anything else: how to give it back. A character that has gone by then is left out.
  void Take(std::function<void()> giveBack) { giveBack_.push_back(std::move(giveBack)); }
  void Take(const Ref<ChaState>& character, std::function<void(ChaState&)> giveBack);
  void GiveBack();

 private:
  struct Sound {
    void Stop() const;

    std::string path;
    Ref<ShootAudioSourceObj> source;  // none when the rules play it themselves
    int life;                         // of the source
  };
  std::vector<std::function<void()>> giveBack_;
  std::vector<Sound> loops_;
};

}  // namespace client::Vorn::ShootingGame
