/*
 * Looks the node up once, at construction, and holds it weakly, so that showing or hiding does
 * nothing once it is gone.
 */
#include "client/presentation/timelines/actions/role_node_action.h"

namespace client {

RoleNodeAction::RoleNodeAction(const Ref<engine::Component>& owner,
                               const Ref<skillActionData>& data, float duration)
    : RoleBaseSkillAction(owner, data, duration), node_(Node()) {
  LUA_CONSTRUCTOR(RoleNodeAction, owner, data, duration);
}

void RoleNodeAction::PreLoadRes() {
  LUA_METHOD(PreLoadRes);
  // There is nothing to load, so the action is ready at once.
  bResOk = true;
}

void RoleNodeAction::Show(bool visible) {
  LUA_METHOD(Show, visible);
  if (node_) node_->object()->setActive(visible);
}

}  // namespace client
