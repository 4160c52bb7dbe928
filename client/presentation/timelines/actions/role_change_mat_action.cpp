#include "client/presentation/timelines/actions/role_change_mat_action.h"

namespace client {

void RoleChangeMatAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  for (const Part& part : parts_) {
    // The rules may have exchanged a renderer's material, too, before this action began.
    if (part.look) part.look->isExchanged = true;
  }
  RoleReplaceWithAction::StopPlayAction();
}

}  // namespace client
