/*
 * Makes the message's type known to Lua, under its own name.
 */
#include "client/scene/additive_scene_camera_visible.h"

namespace client {

LUA_EXPOSE(AdditiveSceneCameraVisible);

}  // namespace client
