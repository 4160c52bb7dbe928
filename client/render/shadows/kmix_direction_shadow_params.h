#pragma once
#include <vector>

#include "client/core/object.h"
#include "client/render/features/imanual_update.h"
#include "client/render/shadows/shadow_receiver_params.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/light.h"
#include "engine/pipeline/draw_context.h"

namespace client::Vorn::Rendering {

class KMixDirectionShadowFeatureRender;

// Draws something of its own once the world's shadow is there.
class IAfterCasterShaodow {
 public:
  virtual ~IAfterCasterShaodow() = default;
  virtual void Execute(const Ref<engine::DrawContext>& context,
                       const Ref<engine::FrameData>& frame) = 0;
  BOOST_DESCRIBE_CLASS(IAfterCasterShaodow, (), (), (), ())
};

// What the shadow of the world's main light needs to know. The still scene is drawn into a map once,
// moving things anew in every frame. A change of the still scene sets `immediately`.
class KMixDirectionShadowParams : public IManualUpdate, public ShadowReceiverParams {
 public:
  Weak<KMixDirectionShadowFeatureRender> feature;  // of the present pipeline asset
  Weak<engine::Camera> mainCamera, shadowCamera;
  Weak<engine::Light> MainLight;     // casts the shadows of the still scene
  Weak<engine::Light> DynamicLight;  // and of what moves
  bool mix = true;                   // both maps; else one for everything
  bool EnableDynamicPass = true;
  bool supportsMainLightShadows = true, supportsSoftShadows = true;
  bool useScreenSpaceShadow = false;
  bool ConfigDynamicPass = false;       // the quality level allows moving casters
  bool ConfigDynamicPassIsOff = false;  // they are drawn all the same, while a building is dragged
  bool UseConfigDynamicPass = false;    // receivers see them
  bool UpdateAll = true;                // the still scene is drawn in this frame
  engine::Vec4 lightDirection, shadowBias;  // of the last casters

  bool Mix() const;
  bool DrawsMoving() const { return ConfigDynamicPassIsOff || ConfigDynamicPass; }
  bool VailidDynamicPass() const;  // moving casters are drawn, and seen
  void Clear() override;

  // They run after the still scene was drawn, with `updateBaseMap`, and for the world's camera in every
  // frame. Each call answers another id, but once is enough.
  int RegisterRender(const Ref<IAfterCasterShaodow>& render);
  void UnRegisterRender(const Ref<IAfterCasterShaodow>& render);
  int NewID();
  void Execute(const Ref<engine::DrawContext>& context, const Ref<engine::FrameData>& frame) const;
  bool updateBaseMap = false;
  std::vector<Ref<IAfterCasterShaodow>> renders;
  int renderID = 1;
  BOOST_DESCRIBE_CLASS(KMixDirectionShadowParams, (IManualUpdate, ShadowReceiverParams),
                       (feature, mainCamera, shadowCamera, MainLight, DynamicLight, mix,
                        EnableDynamicPass, supportsMainLightShadows, supportsSoftShadows,
                        useScreenSpaceShadow, ConfigDynamicPass, ConfigDynamicPassIsOff,
                        UseConfigDynamicPass, UpdateAll, lightDirection, shadowBias, updateBaseMap,
                        renders, renderID),
                       (), ())
};

}  // namespace client::Vorn::Rendering
