#include "client/ui/panels/over_mask_ui_camera.h"

#include "engine/base/record.h"

namespace client {

REGISTER_TYPE(OverMaskUICamera);
LUA_EXPOSE(OverMaskUICamera);

}  // namespace client
