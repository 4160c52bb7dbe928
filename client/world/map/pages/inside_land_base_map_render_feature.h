/*
 * Declares a render feature that gives the pipeline a pass of its own, together with the shared
 * parameters that list the renderers for it. Code outside reaches those parameters through the
 * static getter, without needing the feature object.
 */
#pragma once
#include <vector>

#include "client/core/object.h"
#include "client/render/features/imanual_update.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

class InsideLandBaseMapParams : public IManualUpdate {
 public:
  // Held weakly, so listing a renderer doesn't keep it alive, and an entry may be empty by the
  // time it is read.
  std::vector<Weak<engine::Renderer>> objectRenders, RoadsRenderers;
  BOOST_DESCRIBE_CLASS(InsideLandBaseMapParams, (IManualUpdate), (objectRenders, RoadsRenderers),
                       (), ())
};

// Draws chosen renderers into a texture of its own, after the opaque ones. The rules choose them.
class InsideLandBaseMapRenderFeature final : public engine::RenderFeature {
 public:
  static Ref<InsideLandBaseMapParams> k_Params();

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  void dispose() override;

  class InsideLandBaseMapRenderPass;

  BOOST_DESCRIBE_CLASS(InsideLandBaseMapRenderFeature, (engine::RenderFeature), (), (), ())

 private:
  Ref<engine::RenderPass> pass_;
};

}  // namespace client::Vorn::Rendering
