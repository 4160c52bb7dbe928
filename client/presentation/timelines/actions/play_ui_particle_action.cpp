/*
 * Places a node of the user interface by its anchored position, shows it and plays the particles
 * on it. Leaving the action stops them.
 */
#include "client/presentation/timelines/actions/play_ui_particle_action.h"

namespace client {

PlayUIParticleAction::PlayUIParticleAction(const Ref<engine::Component>& owner,
                                           const Ref<skillActionData>& data, float duration)
    : RoleNodeAction(owner, data, duration) {
  LUA_CONSTRUCTOR(PlayUIParticleAction, owner, data, duration);
  // An anchored position needs a rectangle, so another kind of node is dropped and
  // PlayActionImmediate returns early.
  if (node_ && !node_->isRect()) node_ = none;
  if (node_) uiParticle_ = node_->object()->get<engine::UiParticles>();
}

void PlayUIParticleAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  if (!node_) return;
  Show(true);
  node_->setAnchoredPosition({actionData->vec3Param1.x, actionData->vec3Param1.y});
  if (uiParticle_) uiParticle_->play();
}

void PlayUIParticleAction::ExitAction() {
  LUA_METHOD(ExitAction);
  RoleNodeAction::ExitAction();
  if (uiParticle_) uiParticle_->stop();
  if (actionData->bindBone) Show(false);
}

}  // namespace client
