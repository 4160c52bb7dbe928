/*
 * Exposes the camera's message types to Lua scripts.
 */
#include "client/scene/camera_messages.h"

namespace client {

LUA_EXPOSE(LodIdChange);
LUA_EXPOSE(LodChangeMessage);
LUA_EXPOSE(LodDiveMsg);
LUA_EXPOSE(LongMovMsg);
LUA_EXPOSE(AdditiveSceneCameraVisible);

}  // namespace client
