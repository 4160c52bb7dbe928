#include "client/render/features/fur_render_feature.h"

#include <algorithm>

#include "engine/base/record.h"

namespace client {
namespace {

class FurRenderPass final : public engine::RenderPass {
 public:
  explicit FurRenderPass(const FurRenderFeature::PassSettings& settings)
      : RenderPass(settings.passTag, settings.PassEvent), shells_(settings.PassLayerNum) {
    const FurRenderFeature::FilterSettings& filter = settings.filterSettings;
    if (!filter.PassNames.empty()) filter_.pass = filter.PassNames.front();
    filter_.queueMin = settings.QueueMin;
    filter_.queueMax = settings.QueueMax;
    filter_.layers = filter.LayerMask;
  }

  void execute(const Ref<engine::DrawContext>& context,
               const Ref<engine::FrameData>& frame) override {
    static const engine::ShaderName furStep = "_FurStep";
    auto buffer = New<engine::CommandBuffer>(name());
    int shells = std::max(shells_, 1);
    for (int i = 0; i < shells; ++i) {
      buffer->clear();
      buffer->setGlobal(furStep, static_cast<float>(i) * (1 / static_cast<float>(shells)));
      context->execute(buffer);
      context->draw(frame, filter_);
    }
  }

 private:
  int shells_;
  engine::DrawFilter filter_;
};

}  // namespace

REGISTER_TYPE(FurRenderFeature);
LUA_EXPOSE(FurRenderFeature);

void FurRenderFeature::create(const Ref<engine::PipelineAsset>&) {
  pass_ = New<FurRenderPass>(settings);
}

void FurRenderFeature::addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) {
  if (frame->settings->shadowProxy || settings.filterSettings.PassNames.empty()) return;
  passes.push_back(pass_);
}

}  // namespace client
