#pragma once
#include <string>

#include "client/core/object.h"
#include "client/render/features/imanual_update.h"
#include "engine/graphics/shader.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

class KColorGradingLutPass;

class KColorGradingLutFeature;

class KColorGradingLutParams : public IManualUpdate {
 public:
  void Clear() override;

  Weak<KColorGradingLutFeature> feature;  // the feature in the present pipeline asset
  BOOST_DESCRIBE_CLASS(KColorGradingLutParams, (IManualUpdate), (feature), (), ())
};

// Works out the texture by which the picture's colours are graded, for cameras that want it. Stored
// as:
//   {"class": "KColorGradingLutFeature", "m_Settings": {"updateMode": "Manual", ...}}
class KColorGradingLutFeature final : public engine::RenderFeature {
 public:
  struct Settings {
    // Shaders for normal and for high-range colours.
    Ref<engine::Shader> lutBuilderLdrPS, lutBuilderHdrPS;
    engine::DrawEvent renderPassEvent = engine::DrawEvent::BeforeDepth;
    std::string InternalGradingLut = "_InternalGradingLut";  // name of the texture
    UpdateFeatureMode updateMode = UpdateFeatureMode::PerFrame;
    BOOST_DESCRIBE_CLASS(Settings, (),
                         (lutBuilderLdrPS, lutBuilderHdrPS, renderPassEvent, InternalGradingLut,
                          updateMode),
                         (), ())
  };

  KColorGradingLutFeature();
  ~KColorGradingLutFeature() override;
  static Ref<KColorGradingLutParams> K_Params();

  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  void dispose() override;
  void Cleanup();  // releases the colour texture

  Settings m_Settings;
  BOOST_DESCRIBE_CLASS(KColorGradingLutFeature, (engine::RenderFeature), (m_Settings), (), ())

 private:
  Ref<KColorGradingLutPass> pass_;
};

}  // namespace client::Vorn::Rendering
