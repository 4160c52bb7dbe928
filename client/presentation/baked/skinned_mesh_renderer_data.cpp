/*
 * Makes the bone data known to Lua and the type registry.
 */
#include "client/presentation/baked/skinned_mesh_renderer_data.h"

#include "engine/base/record.h"

namespace client {

LUA_EXPOSE(SkinnedMeshRendererData);
REGISTER_TYPE(SkinnedMeshRendererData);

}  // namespace client
