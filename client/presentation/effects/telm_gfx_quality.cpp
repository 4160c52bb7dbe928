/*
 * Makes the quality mark known to scripts and the type registry.
 */
#include "client/presentation/effects/telm_gfx_quality.h"

#include "engine/base/record.h"

namespace client::TelmToolkit {

LUA_EXPOSE(TelmGFXQuality);
REGISTER_TYPE(TelmGFXQuality);

}  // namespace client::TelmToolkit
