#include "client/render/features/kwrite_depth_render_feature.h"

#include <algorithm>

#include "engine/base/record.h"
#include "engine/frame/loop.h"

namespace client::Vorn::Rendering {
namespace {

using engine::CameraSettings;

class KWriteDepthRenderPass final : public engine::RenderPass {
 public:
  KWriteDepthRenderPass() : RenderPass("Write Depth", engine::DrawEvent::AfterOpaques) {}

  void execute(const Ref<engine::DrawContext>& context, const Ref<engine::FrameData>&) override {
    auto& queue = KWriteDepthRenderFeature::K_Params()->depthObjectQueue;
    std::erase(queue, none);  // those that were destroyed
    if (queue.empty()) return;
    auto buffer = New<engine::CommandBuffer>(name());
    for (const Ref<engine::Renderer> renderer : queue) {
      buffer->draw(renderer, renderer->material(), 0, 1);
    }
    context->execute(buffer);
  }
};

}  // namespace

REGISTER_TYPE(KWriteDepthRenderFeature);
LUA_EXPOSE(KWriteDepthRenderFeature);

void KWriteDepthRenderFeature::KWriteDepthRenderFeatureParams::Add(
    const Ref<engine::Renderer>& renderer) {
  LUA_METHOD(Add, renderer);
  if (renderer) depthObjectQueue.push_back(renderer);
}

void KWriteDepthRenderFeature::KWriteDepthRenderFeatureParams::Remove(
    const Ref<engine::Renderer>& renderer) {
  LUA_METHOD(Remove, renderer);
  auto found = std::find(depthObjectQueue.begin(), depthObjectQueue.end(), renderer);
  if (found != depthObjectQueue.end()) depthObjectQueue.erase(found);
}

Ref<KWriteDepthRenderFeature::KWriteDepthRenderFeatureParams> KWriteDepthRenderFeature::K_Params() {
  LUA_STATIC_GET(KWriteDepthRenderFeature, K_Params);
  static auto& params = engine::Loop::untilEnd<Ref<KWriteDepthRenderFeatureParams>>();
  if (!params) params = New<KWriteDepthRenderFeatureParams>();
  return params;
}

void KWriteDepthRenderFeature::create(const Ref<engine::PipelineAsset>&) {
  pass_ = New<KWriteDepthRenderPass>();
}

void KWriteDepthRenderFeature::addPasses(engine::PassList& passes,
                                         const Ref<engine::FrameData>& frame) {
  const CameraSettings& camera = *frame->settings;
  if (camera.kind == CameraSettings::Kind::Base && !camera.shadowProxy) passes.push_back(pass_);
}

}  // namespace client::Vorn::Rendering
