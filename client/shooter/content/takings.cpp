#include "client/shooter/content/takings.h"

#include "client/shooter/core/cha_state.h"
#include "client/shooter/events/effect_entity.h"
#include "client/shooter/events/shoot_audio_manager.h"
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

Ref<ShootAudioSourceObj> Takings::Loop(const std::string& audioPath) {
  auto loop = ShootAudioManager::Instance()->PlayLoopSound(audioPath);
  if (!loop) return none;
  loops_.push_back({loop, loop->life});
  return loop;
}
void Takings::Taken::Stop() const {
  auto sounds = ShootAudioManager::InstanceIfAlive();
  if (sounds && loop->life == life) sounds->StopLoopSound(loop);
}
void Takings::StopLoops() {
  for (const Taken& taken : std::exchange(loops_, {})) taken.Stop();
}
void Takings::KeepLoop(Ref<ShootAudioSourceObj>& loop, const std::string& audioPath) {
  if (audioPath.empty() || (loop && loop->Sounds())) return;
  EndLoop(loop);
  loop = Loop(audioPath);
}
void Takings::EndLoop(Ref<ShootAudioSourceObj>& loop) {
  std::erase_if(loops_, [&](const Taken& taken) {
    if (taken.loop == loop) taken.Stop();
    return taken.loop == loop;
  });
  loop = none;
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
}
void Takings::Turn(const Ref<ChaState>& character, float heading) {
  character->OrderSkillRotateTo(heading);
  Take(character, [](ChaState& one) { one.ClearSkillRotateTo(); });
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
  StopLoops();
  for (const auto& call : std::exchange(giveBack_, {})) engine::guarded("what was taken", call);
}

}  // namespace client::Vorn::ShootingGame
