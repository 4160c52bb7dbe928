/*
 * Makes a component with no behaviour of its own known to Lua and by its type.
 */
#include "client/ui/panels/hud/indicator_area.h"

#include "engine/base/record.h"

namespace client {

LUA_EXPOSE(IndicatorArea);
REGISTER_TYPE(IndicatorArea);

}  // namespace client
