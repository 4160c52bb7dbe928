#pragma once
#include "client/core/object.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

// Draws the rings on the water into a texture of their own, from which the water's shaders take
// them as "_WaveRingMap".
class KWaterRingRenderFeature final : public engine::RenderFeature {
 public:
  struct Settings {
    engine::DrawEvent renderPassEvent = engine::DrawEvent::BeforeOpaques;
    int LayerMask = 0;  // layers on which the rings lie
    BOOST_DESCRIBE_CLASS(Settings, (), (renderPassEvent, LayerMask), (), ())
  };

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;

  class KWaterRingRenderPass;

  Settings m_Settings;
  BOOST_DESCRIBE_CLASS(KWaterRingRenderFeature, (engine::RenderFeature), (m_Settings), (), ())

 private:
  Ref<engine::RenderPass> pass_;
};

}  // namespace client::Vorn::Rendering
