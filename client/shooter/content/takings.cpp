#include "client/shooter/content/takings.h"

#include <algorithm>

#include "client/shooter/characters/cha_state.h"
#include "client/shooter/show/effect_entity.h"
#include "client/shooter/show/shoot_audio_manager.h"
#include "engine/base/log.h"
#include "engine/graphics/renderer.h"

namespace client::Vorn::ShootingGame {

namespace {

constexpr float forLong = 9999;  // seconds

}  // namespace

Ref<EffectEntity> Takings::Effect(const Ref<EffectEntity>& effect) {
  if (effect) Take([effect] { effect->LetGo(); });
  return effect;
}

Ref<ShootAudioSourceObj> Takings::Loop(const std::string& audioPath, bool isHeard) {
  auto own = std::ranges::find(loops_, audioPath, &Sound::path);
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
    if (own->source->life != own->life) own->source = none;  // it plays for others by now
    sounds->KeepLoop(own->source, audioPath);
  }
  if (own->source) own->life = own->source->life;
  return own->source;
}
void Takings::Sound::Stop() const {
  auto sounds = ShootAudioManager::InstanceIfAlive();
  if (sounds && source && source->life == life) sounds->StopLoopSound(source);
}

void Takings::Immunity(const Ref<ChaState>& character) {
  character->immuneTime(forLong);
  Take(character, [](ChaState& one) { one.immuneTime(0); });
}
void Takings::Hold(const Ref<ChaState>& character) {
  character->timelineControlState = ChaControlState::stun;
  Take(character, [](ChaState& one) { one.timelineControlState = ChaControlState::origin; });
}
void Takings::Hide(const Ref<ChaState>& character) {
  // With what it holds.
  for (const auto& part : character->transform->object()->allInChildren<engine::Renderer>(true)) {
    if (!part->enabled() || refCast<engine::ParticleRenderer>(part)) continue;
    part->setEnabled(false);
    // Also when another character wears it by then.
    Take([part = Weak<engine::Renderer>(part)] {
      if (part) part->setEnabled(true);
    });
  }
  // A second pistol that it has drawn meanwhile is a copy of the hidden first one.
  Take(character, [](ChaState& one) { one.CheckTwoGun(); });
}
void Takings::Cover(const Ref<ChaState>& character) {
  auto change = [](ChaState& one, int by) {
    one._baseProp->cannotBeSelected += by;
    one.AttrRecheck();
  };
  change(*character, 1);
  Take(character, [change](ChaState& one) { change(one, -1); });
}
void Takings::Take(const Ref<ChaState>& character, std::function<void(ChaState&)> giveBack) {
  Take([life = ChaLife(character), giveBack = std::move(giveBack)] {
    if (Ref<ChaState> one = life) giveBack(*one);
  });
}

void Takings::GiveBack() {
  for (const Sound& loop : std::exchange(loops_, {})) loop.Stop();
  for (const auto& call : std::exchange(giveBack_, {})) engine::guarded("what was taken", call);
}

}  // namespace client::Vorn::ShootingGame
