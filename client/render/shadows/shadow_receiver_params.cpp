/*
 * Writes the stored values into a command buffer as shader globals, the four sample offsets only
 * if soft edges are asked for and the box filter is supported.
 */
#include "client/render/shadows/shadow_receiver_params.h"

namespace client::Vorn::Rendering {

void ShadowReceiverParams::Push(engine::CommandBuffer& buffer, bool soft) const {
  buffer.setGlobal("_MainLightShadowmapSize", _ShadowmapSize);
  buffer.setGlobal("_MainLightShadowParams", _ShadowParams);
  if (!soft || !SupportsBoxFilterForShadows) return;
  buffer.setGlobal("_MainLightShadowOffset0", _ShadowOffset0);
  buffer.setGlobal("_MainLightShadowOffset1", _ShadowOffset1);
  buffer.setGlobal("_MainLightShadowOffset2", _ShadowOffset2);
  buffer.setGlobal("_MainLightShadowOffset3", _ShadowOffset3);
}

}  // namespace client::Vorn::Rendering
