/*
 * Switches the node when the action plays and again when it stops, with the setting for the first
 * switch read on entering.
 */
#include "client/presentation/timelines/actions/role_node_visible_action.h"

namespace client {

void RoleNodeVisibleAction::EnterAction() {
  LUA_METHOD(EnterAction);
  defaultVisible_ = actionData->bindBone;
}

void RoleNodeVisibleAction::PlayActionImmediate(bool bCross) {
  LUA_METHOD(PlayActionImmediate, bCross);
  if (node_) Take(node_.lock());
  Show(!defaultVisible_);
}

void RoleNodeVisibleAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  // If another action has taken the node since, its visibility is left to that one.
  if (node_ && Leave(node_.lock())) Show(actionData->bSaveChange);
}

}  // namespace client
