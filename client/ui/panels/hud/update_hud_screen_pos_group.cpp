#include "client/ui/panels/hud/update_hud_screen_pos_group.h"

namespace client {

void UpdateHUDScreenPosGroup::Destroy() { LUA_METHOD(Destroy); }

}  // namespace client
