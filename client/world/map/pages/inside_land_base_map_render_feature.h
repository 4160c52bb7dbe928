#pragma once
#include <vector>

#include "client/core/object.h"
#include "client/render/features/imanual_update.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

struct InsideLandBaseMapParams : IManualUpdate {
  std::vector<Weak<engine::Renderer>> objectRenders, RoadsRenderers;
};

// Draws chosen renderers into a texture of its own, after the opaque ones. Nobody has chosen any so far.
class InsideLandBaseMapRenderFeature final : public engine::RenderFeature {
 public:
  static InsideLandBaseMapParams& k_Params();

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  void dispose() override;
  BOOST_DESCRIBE_CLASS(InsideLandBaseMapRenderFeature, (engine::RenderFeature), (), (), ())

 private:
  Ref<engine::RenderPass> pass_;
};

}  // namespace client::Vorn::Rendering
