/*
 * Lets game code name renderers whose depth is drawn after the opaque ones. The list lives in the
 * shared parameters, not in the feature, so it survives a new create and can be filled before
 * there is a feature. The pass reads it at each execution, so additions and removals show without
 * any redraw request.
 */
#include "client/render/features/kwrite_depth_render_feature.h"

#include <algorithm>

#include "engine/base/record.h"

namespace client::Vorn::Rendering {

using engine::CameraSettings;

class KWriteDepthRenderFeature::KWriteDepthRenderPass final : public engine::RenderPass {
 public:
  KWriteDepthRenderPass() : RenderPass("Write Depth", engine::DrawEvent::AfterOpaques) {}

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override {
    LUA_METHOD(execute, context, frame);
    auto& queue = KWriteDepthRenderFeature::K_Params()->depthObjectQueue;
    // The list holds weak references, which read as none once their renderer is gone. Removing
    // them here keeps the loop below from drawing with none, and spares callers a Remove before
    // they destroy a renderer.
    std::erase(queue, none);  // forget destroyed renderers
    if (queue.empty()) return;
    auto buffer = New<engine::CommandBuffer>(name());
    // Each weak reference becomes a strong one for the length of its step, so the renderer stays
    // valid while it is recorded.
    for (const Ref<engine::Renderer> renderer : queue) {
      // Passes count from 0, so the final 1 is the second pass.
      buffer->draw(renderer, renderer->material(), 0, 1);
    }
    context->execute(buffer);
  }
  BOOST_DESCRIBE_CLASS(KWriteDepthRenderPass, (engine::RenderPass), (), (), ())
};

REGISTER_TYPE(KWriteDepthRenderFeature);

void KWriteDepthRenderFeature::KWriteDepthRenderFeatureParams::Add(
    const Ref<engine::Renderer>& renderer) {
  LUA_METHOD(Add, renderer);
  if (renderer) depthObjectQueue.push_back(renderer);
}

void KWriteDepthRenderFeature::KWriteDepthRenderFeatureParams::Remove(
    const Ref<engine::Renderer>& renderer) {
  LUA_METHOD(Remove, renderer);
  auto found = std::find(depthObjectQueue.begin(), depthObjectQueue.end(), renderer);
  // Each Add needs its own Remove: after two of the first and one of the second, the renderer is
  // still drawn. A renderer that isn't listed is ignored.
  if (found != depthObjectQueue.end()) depthObjectQueue.erase(found);
}

Ref<KWriteDepthRenderFeature::KWriteDepthRenderFeatureParams> KWriteDepthRenderFeature::K_Params() {
  LUA_STATIC_GET(KWriteDepthRenderFeature, K_Params);
  return IManualUpdate::Only<KWriteDepthRenderFeatureParams>();
}

void KWriteDepthRenderFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  pass_ = New<KWriteDepthRenderPass>();
}

void KWriteDepthRenderFeature::addPasses(engine::PassList& passes,
                                         const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  const CameraSettings& camera = *frame->settings;
  if (camera.kind == CameraSettings::Kind::Base && !camera.shadowProxy) passes.push_back(pass_);
}

}  // namespace client::Vorn::Rendering
