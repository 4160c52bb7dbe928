/*
 * Keeps account of what a skill or buff has taken for a time: effects, looping sounds and changes
 * to characters. Whatever is taken takes hold at once and leaves behind a call that undoes it;
 * loops have a list of their own, since they can also stop early. GiveBack undoes what is still on
 * both lists.
 */
#include "client/shooter/content/takings.h"

#include <algorithm>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "engine/base/log.h"

namespace client::Vorn::ShootingGame {

namespace {

// Changes something about a character that several skills may want at once: it goes back when the
// last of them ends.
template <class Change>
void TakeShared(Takings& taken, const Ref<ChaState>& character, Change change) {
  // The changes are counters, not flags. Two skills that hold a character bring holders to 2; when
  // one ends, 1 is left and he is still held.
  change(*character, 1);
  taken.Take(character, [change](ChaState& one) { change(one, -1); });
}
template <auto Attribute>
void Raise(ChaState& one, int by) {
  (*one._baseProp).*Attribute += by;
  // The base attributes have just changed, so the character has to work out his attributes again,
  // both on taking and on giving back.
  one.AttrRecheck();
}

}  // namespace

Ref<EffectEntity> Takings::Effect(const Ref<EffectEntity>& effect) {
  if (effect) Take([effect] { effect->LetGo(); });
  return effect;
}

Ref<ShootAudioSourceObj> Takings::Loop(const std::string& audioPath, bool isHeard) {
  auto own = std::ranges::find(loops_, audioPath, &Sound::path);
  // Meant to be called again and again with the present state: the first call that is heard starts
  // the loop, later ones keep it going, and an unheard one stops and forgets it.
  if (audioPath.empty() || !isHeard) {
    if (own == loops_.end()) return none;
    own->Stop();
    loops_.erase(own);
    return none;
  }
  auto sounds = ShootAudioManager::Instance();
  if (own == loops_.end()) {
    own = loops_.insert(own, {audioPath, sounds->PlayLoopSound(audioPath), 0});
  } else if (own->source) {
    // The source may play another sound by now, and isn't ours then.
    if (own->source->life != own->life) own->source = none;
    sounds->KeepLoop(own->source, audioPath);
  }
  // Noted after both branches, so that the number belongs to the source held now. Stop compares it
  // and leaves a source alone that has gone on to another sound.
  if (own->source) own->life = own->source->life;
  return own->source;
}
void Takings::Sound::Stop() const {
  auto sounds = ShootAudioManager::InstanceIfAlive();
  if (sounds && source && source->life == life) sounds->StopLoopSound(source);
}

void Takings::Immunity(const Ref<ChaState>& character) {
  TakeShared(*this, character, Raise<&PropertyInfo::immune>);
}
void Takings::Hold(const Ref<ChaState>& character) {
  TakeShared(*this, character, [](ChaState& one, int by) { one.holders += by; });
}
void Takings::Hide(const Ref<ChaState>& character) {
  TakeShared(*this, character, [](ChaState& one, int by) { one.Hide(by); });
}
void Takings::Cover(const Ref<ChaState>& character) {
  TakeShared(*this, character, Raise<&PropertyInfo::cannotBeSelected>);
}
void Takings::Take(const Ref<ChaState>& character, std::function<void(ChaState&)> giveBack) {
  // The handle may turn out empty later, and then there is nobody to give anything back to.
  Take([life = ChaLife(character), giveBack = std::move(giveBack)] {
    if (Ref<ChaState> one = life) giveBack(*one);
  });
}

void Takings::GiveBack() {
  // The lists are emptied before their entries run, so a second call finds nothing to undo twice.
  for (const Sound& loop : std::exchange(loops_, {})) loop.Stop();
  for (const auto& call : std::exchange(giveBack_, {})) engine::guarded("what was taken", call);
}

}  // namespace client::Vorn::ShootingGame
