/*
 * Gives passes empty steps to override, and keeps the target and clear colour that drawInto sets
 * for CameraDrawing.
 */
#include "engine/pipeline/render_pass.h"

namespace engine {

void RenderPass::configure(const Ref<CommandBuffer>& /*buffer*/,
                           const RenderTexture::Description& /*camera*/) {}
void RenderPass::frameCleanup(const Ref<CommandBuffer>& /*buffer*/) {}

void RenderPass::drawInto(const DrawTarget& target, std::optional<Color> clear) {
  target_ = target;
  clear_ = clear;
}

}  // namespace engine
