#include "client/battle/soldiers/timelines/actions/role_replace_action.h"

namespace client {

using engine::Renderer;

RoleReplaceAction::RoleReplaceAction(const Ref<engine::Component>& owner,
                                     const Ref<skillActionData>& data, float duration)
    : RoleBaseSkillAction(owner, data, duration) {
  LUA_CONSTRUCTOR(RoleReplaceAction, owner, data, duration);
  FindParts();
}

void RoleReplaceAction::FindParts() {
  LUA_METHOD(FindParts);
  for (const Ref<Renderer>& renderer : Renderers<Renderer>())
    parts_.push_back({renderer, none, none});
}

void RoleReplaceAction::DestoryRes() {
  LUA_METHOD(DestoryRes);
  parts_.clear();
  RoleBaseSkillAction::DestoryRes();
}

void RoleReplaceAction::EnterAction() {
  LUA_METHOD(EnterAction);
  if (parts_.empty()) FindParts();  // forgotten, or hidden until now
  for (Part& part : parts_) {
    part.material = part.renderer ? part.renderer->sharedMaterial() : none;
    part.shader = part.material ? part.material->shader() : none;
  }
}

}  // namespace client
