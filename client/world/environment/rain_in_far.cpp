/*
 * Exposes RainInFar to Lua; its behaviour is inherited from RainState.
 */
#include "client/world/environment/rain_in_far.h"

namespace client {

LUA_EXPOSE(RainInFar);

}  // namespace client
