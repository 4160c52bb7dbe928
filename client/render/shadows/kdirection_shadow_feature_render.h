#pragma once
#include "client/core/object.h"
#include "client/render/features/imanual_update.h"
#include "engine/math/math.h"
#include "engine/pipeline/render_feature.h"

namespace client::Vorn::Rendering {

class KDirectionShadowCasterPass;

struct KDirectionShadowParams : IManualUpdate {};

// Draws the main light's shadow for cameras that see one piece of ground. The simple choice for scenes
// without a shadow camera: an asset has this feature or KMixDirectionShadowFeatureRender, not both.
class KDirectionShadowFeatureRender final : public engine::RenderFeature {
 public:
  static KDirectionShadowParams& K_Params();

  KDirectionShadowFeatureRender();
  ~KDirectionShadowFeatureRender() override;
  void create(const Ref<engine::PipelineAsset>& asset) override;
  void addPasses(engine::PassList& passes, const Ref<engine::FrameData>& frame) override;
  void dispose() override;

  struct LightFarPlane {
    engine::Vec3 normal = engine::Vec3::up, pos{};
    BOOST_DESCRIBE_CLASS(LightFarPlane, (), (normal, pos), (), ())
  };

  engine::DrawEvent renderPassEvent = engine::DrawEvent::BeforeShadows;
  LightFarPlane plane;  // the ground
  UpdateFeatureMode updateMode = UpdateFeatureMode::PerFrame;
  engine::Vec3 offset{0.1f, 0.1f,
                      0.1f};  // room around the ground that is seen; x widens y, and y x
  BOOST_DESCRIBE_CLASS(KDirectionShadowFeatureRender, (engine::RenderFeature),
                       (renderPassEvent, plane, updateMode, offset), (), ())

 private:
  Ref<KDirectionShadowCasterPass> casterPass_;
};

}  // namespace client::Vorn::Rendering
