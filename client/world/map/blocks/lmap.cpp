/*
 * Holds just LMap's constructor; LMap adds no state to LActor.
 */
#include "client/world/map/blocks/lmap.h"

namespace client {

LMap::LMap() { LUA_CONSTRUCTOR(LMap); }

}  // namespace client
