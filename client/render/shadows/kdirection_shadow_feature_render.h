#pragma once
#include "client/core/object.h"
#include "client/render/features/imanual_update.h"
#include "engine/math/math.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

class KDirectionShadowCasterPass;

class KDirectionShadowFeatureRender;

class KDirectionShadowParams : public IManualUpdate {
 public:
  void Clear() override;

  Weak<KDirectionShadowFeatureRender> feature;  // the feature in the present pipeline asset
  BOOST_DESCRIBE_CLASS(KDirectionShadowParams, (IManualUpdate), (feature), (), ())
};

// Draws the main light's shadow for cameras that see one piece of ground. This is the simple choice
// for scenes without a shadow camera: a pipeline asset has this feature or
// KMixDirectionShadowFeatureRender, not both.
class KDirectionShadowFeatureRender final : public engine::RenderFeature {
 public:
  struct LightFarPlane {
    engine::Vec3 normal = engine::Vec3::up, pos{};
    BOOST_DESCRIBE_CLASS(LightFarPlane, (), (normal, pos), (), ())
  };
  struct Settings {
    engine::DrawEvent renderPassEvent = engine::DrawEvent::BeforeShadows;
    LightFarPlane plane;  // the ground on which the shadow falls
    UpdateFeatureMode updateMode = UpdateFeatureMode::PerFrame;
    // Room in the shadow map around the visible ground. The axes are swapped: x widens the map
    // along the light's y, and y along its x.
    engine::Vec3 offset{0.1f, 0.1f, 0.1f};
    BOOST_DESCRIBE_CLASS(Settings, (), (renderPassEvent, plane, updateMode, offset), (), ())
  };

  static Ref<KDirectionShadowParams> K_Params();

  KDirectionShadowFeatureRender();
  ~KDirectionShadowFeatureRender() override;
  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  void dispose() override;
  void Cleanup();  // releases the shadow map

  Settings m_Settings;
  BOOST_DESCRIBE_CLASS(KDirectionShadowFeatureRender, (engine::RenderFeature), (m_Settings), (), ())

 private:
  Ref<KDirectionShadowCasterPass> casterPass_;
};

}  // namespace client::Vorn::Rendering
