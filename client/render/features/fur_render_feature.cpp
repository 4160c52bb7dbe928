/*
 * Draws the furry renderers once for each shell, with a global shader value that tells the shader
 * how far out the shell lies. The pass copies its numbers and filter from the settings in create,
 * so later changes to those need another create.
 */
#include "client/render/features/fur_render_feature.h"

#include <algorithm>

#include "engine/base/record.h"

namespace client {

class FurRenderFeature::FurRenderPass final : public engine::RenderPass {
 public:
  explicit FurRenderPass(const PassSettings& settings)
      : RenderPass(settings.passTag, settings.PassEvent), shells_(settings.PassLayerNum) {
    const FilterSettings& filter = settings.filterSettings;
    if (!filter.PassNames.empty()) filter_.pass = filter.PassNames.front();
    filter_.queueMin = settings.QueueMin;
    filter_.queueMax = settings.QueueMax;
    filter_.layers = filter.LayerMask;
  }

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override {
    LUA_METHOD(execute, context, frame);
    static const engine::ShaderName furStep = "_FurStep";
    auto buffer = New<engine::CommandBuffer>(name());
    int shells = std::max(shells_, 1);
    for (int i = 0; i < shells; ++i) {
      // The one buffer serves all shells, so the previous step must go before the next is
      // recorded.
      buffer->clear();
      // The step runs from 0 to just below 1: with 20 shells it is 0, 0.05 and so on up to 0.95.
      // It must be executed before the draw that reads it.
      buffer->setGlobal(furStep, static_cast<float>(i) * (1 / static_cast<float>(shells)));
      context->execute(buffer);
      context->draw(frame, filter_);
    }
  }
  BOOST_DESCRIBE_CLASS(FurRenderPass, (engine::RenderPass), (), (), ())

 private:
  int shells_;
  engine::DrawFilter filter_;
};

REGISTER_TYPE(FurRenderFeature);
LUA_EXPOSE(FurRenderFeature::FurRenderPass);

void FurRenderFeature::create(const Ref<engine::PipelineAsset>& asset) {
  LUA_METHOD(create, asset);
  pass_ = New<FurRenderPass>(settings);
}

void FurRenderFeature::addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) {
  LUA_METHOD(addPasses, passes, frame);
  if (frame->settings->shadowProxy || settings.filterSettings.PassNames.empty()) return;
  passes.push_back(pass_);
}

}  // namespace client
