/*
 * Holds an Effect for each path and brings it to life in two steps. Play marks an effect as wanted
 * and due to begin; Show then puts its model on and begins it in the first pass that finds the
 * model present and active. A model may come later than the Show that asked for it, so its arrival
 * marks the effect again and shows the castle once more. Stop takes the marks back and halts a
 * player that is already running.
 */
#include "client/castles/castle_effects.h"

#include "client/castles/rcastle.h"
#include "client/presentation/effects/telm_gfx_player.h"

namespace client {

using engine::SceneObject;
using engine::Vec3;

void CastleEffects::Play(const std::string& path, const Manner& manner) {
  Ref<Effect>& effect = all_[path];
  if (!effect) effect = New<Effect>();
  effect->manner = manner;
  effect->isOn = effect->begins = true;
}

void CastleEffects::Stop(const std::string& path) {
  Ref<Effect>* known = all_.find(path);
  if (!known) return;
  Effect& effect = **known;
  effect.isOn = effect.begins = false;
  Ref<SceneObject> model = effect.model.Model();
  auto player = model ? model->get<TelmToolkit::TelmGFXPlayer>() : none;
  if (player) player->Stop();
}

// Each effect is held while it begins, as what it performs may end them all.
void CastleEffects::Show(bool hasBody, const Ref<engine::Transform>& below, RCastle& castle) {
  for (const auto& [path, known] : all_) {
    Ref<Effect> effect = known;
    bool shows = effect->isOn && (hasBody || effect->manner.skill);
    // The callback gets a plain pointer, as a Ref in it would let the effect keep itself alive
    // through its own model.
    effect->model.Wear(shows ? path : "", below, &castle, [it = effect.get(), &castle] {
      it->begins = true;
      castle.Show();
    });
    Ref<SceneObject> model = effect->model.Model();
    // An effect that is passed over here keeps begins set, so a later Show can still start it.
    if (!effect->begins || !model || !model->activeInHierarchy()) continue;
    // Cleared before Begin, so that a Show which the performance sets off does not begin the
    // effect a second time.
    effect->begins = false;
    Begin(*effect);
  }
}

// Needs an effect whose model is there, which Show has just checked. The manner counts relative to
// the model's parent, and a scale of 2 becomes (2, 2, 2). An effect with a skill is left to its
// action manager, and its TelmGFXPlayer is not started here.
void CastleEffects::Begin(const Effect& effect) {
  const Manner& manner = effect.manner;
  Ref<SceneObject> model = effect.model.Model();
  model->transform()->setLocalPosition(manner.position);
  model->transform()->setLocalRotation(manner.rotation);
  model->transform()->setLocalScale(Vec3::one * manner.scale);
  if (manner.skill) {
    auto actions = model->get<ParticleSkillActionMgr>();
    if (actions) {
      actions->PlayModelSkill(static_cast<int>(*manner.skill), none, none, false, none);
    }
  } else if (auto player = model->get<TelmToolkit::TelmGFXPlayer>()) {
    player->Init();
    player->Play();
  }
}

}  // namespace client
