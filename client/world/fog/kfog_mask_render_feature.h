#pragma once
#include "client/core/object.h"
#include "engine/graphics/texture.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

// Frees cameras that draw something else than the world from its fog and shadow. Both are gone for
// all cameras then, until the fog manager sets its mask again.
class KFogMaskRenderFeature final : public engine::RenderFeature {
 public:
  struct Settings {
    Ref<engine::Texture> defaultFogMask, defaultShadowMap;
    engine::DrawEvent renderPassEvent = engine::DrawEvent::BeforeOpaques;
    BOOST_DESCRIBE_CLASS(Settings, (), (defaultFogMask, defaultShadowMap, renderPassEvent), (), ())
  };

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;

  class KFogMaskRenderPass;

  Settings m_Settings;
  BOOST_DESCRIBE_CLASS(KFogMaskRenderFeature, (engine::RenderFeature), (m_Settings), (), ())

 private:
  Ref<engine::RenderPass> pass_;
};

}  // namespace client::Vorn::Rendering
