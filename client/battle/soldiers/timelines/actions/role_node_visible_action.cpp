/*
 * Switches a node's visibility while the action plays: first to the opposite of bindBone, then, on
 * both stop and exit, to bSaveChange, whatever it was before.
 */
#include "client/battle/soldiers/timelines/actions/role_node_visible_action.h"

namespace client {

void RoleNodeVisibleAction::EnterAction() {
  LUA_METHOD(EnterAction);
  defaultVisible_ = actionData->bindBone;
}

void RoleNodeVisibleAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  Show(!defaultVisible_);
}

void RoleNodeVisibleAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  Show(actionData->bSaveChange);
}

void RoleNodeVisibleAction::ExitAction() {
  LUA_METHOD(ExitAction);
  RoleNodeAction::ExitAction();
  Show(actionData->bSaveChange);
}

}  // namespace client
