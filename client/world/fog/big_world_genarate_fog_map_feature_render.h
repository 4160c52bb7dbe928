#pragma once
#include "client/core/object.h"
#include "client/render/features/imanual_update.h"
#include "engine/graphics/renderer.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

// The fog over the world, while it is to be drawn.
class KBigWorldFogParams : public IManualUpdate {
 public:
  void Clear() override;  // draws no fog from now on

  Weak<engine::MeshRenderer> fogRender;
  bool enable = false;
  BOOST_DESCRIBE_CLASS(KBigWorldFogParams, (IManualUpdate), (fogRender, enable), (), ())
};

// Draws the fog into a small picture, by which the world's camera then darkens what lies under it.
class BigWorldGenarateFogMapFeatureRender final : public engine::RenderFeature {
 public:
  struct Settins {
    Ref<engine::Material> fogMaterial;
    engine::DrawEvent PassEvent = engine::DrawEvent::AfterTransparents;
    BOOST_DESCRIBE_CLASS(Settins, (), (fogMaterial, PassEvent), (), ())
  };
  static Ref<KBigWorldFogParams> K_Params();

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;

  class FogMapPass;

  Settins m_Settins;
  BOOST_DESCRIBE_CLASS(BigWorldGenarateFogMapFeatureRender, (engine::RenderFeature), (m_Settins),
                       (), ())

 private:
  Ref<engine::RenderPass> pass_;
};

}  // namespace client::Vorn::Rendering
