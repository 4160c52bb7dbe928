#include "client/shell/devtools/debug_gizmos.h"

#include "engine/base/record.h"

namespace client {

REGISTER_TYPE(DebugGizmos);
LUA_EXPOSE(DebugGizmos);

}  // namespace client
