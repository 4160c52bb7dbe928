#pragma once
#include <functional>
#include <string>
#include <vector>

#include "client/shooter/characters/cha_life.h"
#include "client/shooter/show/shoot_audio_source_obj.h"

namespace client::Vorn::ShootingGame {

class EffectEntity;

// What a skill, a buff or a level has taken for a while: effects, sounds, characters that it holds,
// settings of the game. When that ends, however it does, everything goes back.
class Takings {
 public:
  Takings() = default;
  Takings(const Takings&) = delete;
  Takings& operator=(const Takings&) = delete;

  Ref<EffectEntity> Effect(const Ref<EffectEntity>& effect);  // the effect may be none
  // Plays a sound as long as `isHeard` is true. Whoever calls this in each frame hears the sound
  // again after the level's script has stopped all sounds.
  Ref<ShootAudioSourceObj> Loop(const std::string& audioPath, bool isHeard = true);
  // The character can't be hurt.
  void Immunity(const Ref<ChaState>& character);
  // The character stands still and does nothing.
  void Hold(const Ref<ChaState>& character);
  void Hide(const Ref<ChaState>& character);
  // Nobody aims at the character.
  void Cover(const Ref<ChaState>& character);
  // Anything else is taken with a function that gives it back. It isn't called for a character that
  // has gone by then.
  void Take(std::function<void()> giveBack) { giveBack_.push_back(std::move(giveBack)); }
  void Take(const Ref<ChaState>& character, std::function<void(ChaState&)> giveBack);
  void GiveBack();

 private:
  struct Sound {
    void Stop() const;

    std::string path;
    Ref<ShootAudioSourceObj> source;  // the sound's source; none when the rules play it themselves
    int life;                         // use of the source that belongs to this sound
  };
  std::vector<std::function<void()>> giveBack_;
  std::vector<Sound> loops_;
};

}  // namespace client::Vorn::ShootingGame
