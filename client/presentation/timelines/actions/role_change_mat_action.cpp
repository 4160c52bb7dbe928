#include "client/presentation/timelines/actions/role_change_mat_action.h"

namespace client {

void RoleChangeMatAction::StopPlayAction() {
  LUA_METHOD(StopPlayAction);
  for (const Part& part : parts_) {
    if (part.look) part.look->isExchanged = true;  // also by the rules, before this has begun
  }
  RoleReplaceWithAction::StopPlayAction();
}

}  // namespace client
