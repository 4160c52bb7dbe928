#pragma once
#include "client/render/shadows/kmix_direction_shadow_params.h"
#include "engine/base/describe.h"
#include "engine/graphics/shader.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

class KMixDirectionShadowCasterPass;
class ShadowParamsSettingPass;

// Draws the shadow of the world's main light. A camera made for it draws the shadow map
// (ShadowMananger moves it); the world's camera only reads the map.
class KMixDirectionShadowFeatureRender final : public engine::RenderFeature {
 public:
  struct Settings {
    engine::DrawEvent renderPassEvent = engine::DrawEvent::BeforeShadows;
    UpdateFeatureMode updateFeatureMode = UpdateFeatureMode::Manual;
    bool mix = false;  // moving things have a shadow map of their own
    // Rendering layers, counted from 1, of still and of moving things that cast shadows.
    int StaticShadowLayer = 1, DynamicShadowLayer = 2;
    Ref<engine::Shader> CopyDepthShader;
    bool useScreenSpaceShadow = false;  // shaders find the shadow by its place on the screen
    BOOST_DESCRIBE_CLASS(Settings, (),
                         (renderPassEvent, updateFeatureMode, mix, StaticShadowLayer,
                          DynamicShadowLayer, CopyDepthShader, useScreenSpaceShadow),
                         (), ())
  };

  static Ref<KMixDirectionShadowParams> K_Params();

  KMixDirectionShadowFeatureRender();
  ~KMixDirectionShadowFeatureRender() override;
  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  void dispose() override;
  void Cleanup();  // releases the shadow maps

  DEFINE_NESTED_ENUM(EnumShadowPassType, None, Mix, Static)

  Settings m_Settings;
  BOOST_DESCRIBE_CLASS(KMixDirectionShadowFeatureRender, (engine::RenderFeature), (m_Settings), (),
                       ())

 private:
  // Whether this frame draws a shadow map.
  bool NeedsMap(const Ref<engine::FrameData>& frame);
  EnumShadowPassType ChooseType() const;

  Ref<KMixDirectionShadowCasterPass> casterPass_;
  Ref<ShadowParamsSettingPass> settingPass_;
  EnumShadowPassType lastType_ = EnumShadowPassType::None;
};

}  // namespace client::Vorn::Rendering
