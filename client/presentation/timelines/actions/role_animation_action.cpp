/*
 * Adds the loaded clip to a clip player under the clip's own name, plays it by that name and
 * removes it on unloading. Take and Leave of the base class keep this action from stopping a clip
 * that a later action has started on the same player.
 */
#include "client/presentation/timelines/actions/role_animation_action.h"

namespace client {

void RoleAnimationAction::OnResPrepare(const Ref<engine::Entity>& asset) {
  LUA_METHOD(OnResPrepare, asset);
  auto clip = Usable<engine::AnimationClip>(asset);
  if (!clip || !animation) return;
  clipName_ = clip->name();
  animation->add(clipName_, clip);
  // A record speed of 2 and a run speed of 1.5 set before loading give 3. A SetRunSpeed after
  // loading replaces this product.
  clipSpeed_ = actionData->speed * runSpeed;
}

void RoleAnimationAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  if (!clipName_.empty() && animation) animation->remove(clipName_);
  clipName_.clear();
  RoleBaseSkillAction::DestoryRes();
}

void RoleAnimationAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  if (clipName_.empty() || !animation) return;
  SetAnimationSpeed(clipName_, clipSpeed_);  // another timeline may have changed the clip's speed
  Take(animation.lock());
  animation->play(clipName_);
}

void RoleAnimationAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  if (animation && Leave(animation.lock())) animation->stop();
}

void RoleAnimationAction::SetRunSpeed(float speed) {
  LUA_METHOD(SetRunSpeed, speed);
  RoleBaseSkillAction::SetRunSpeed(speed);
  if (clipName_.empty()) return;
  clipSpeed_ = speed;
  SetAnimationSpeed(clipName_, speed);
}

void RoleAnimationAction::SetAnimationSpeed(const std::string& name, float speed) {
  LUA_METHOD(SetAnimationSpeed, name, speed);
  if (animation) animation->setSpeed(name, speed);
}

}  // namespace client
