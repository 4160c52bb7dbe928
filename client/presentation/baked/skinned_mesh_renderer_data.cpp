#include "client/presentation/baked/skinned_mesh_renderer_data.h"

#include "engine/base/record.h"

namespace client {

REGISTER_TYPE(SkinnedMeshRendererData);

}  // namespace client
