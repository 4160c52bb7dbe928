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

// Something that draws on its own once the world's shadow is there.
class IAfterCasterShaodow {
 public:
  virtual ~IAfterCasterShaodow() = default;
  virtual void Execute(const Ref<engine::DrawContext>& context,
                       const Ref<engine::FrameData>& frame) = 0;
  BOOST_DESCRIBE_CLASS(IAfterCasterShaodow, (), (), (), ())
};

// What the shadow of the world's main light needs to know. The still scene is drawn into a shadow
// map once, moving things anew in every frame. A change of the still scene sets `immediately`.
class KMixDirectionShadowParams : public IManualUpdate, public ShadowReceiverParams {
 public:
  Weak<KMixDirectionShadowFeatureRender> feature;  // the feature in the present pipeline asset
  Weak<engine::Camera> mainCamera, shadowCamera;
  Weak<engine::Light> MainLight;     // light that casts the still scene's shadows
  Weak<engine::Light> DynamicLight;  // light that casts the shadows of moving things
  bool mix = true;  // whether still and moving things have a map each, or one for all
  bool EnableDynamicPass = true;
  bool supportsMainLightShadows = true, supportsSoftShadows = true;
  bool useScreenSpaceShadow = false;
  bool ConfigDynamicPass = false;  // the quality level lets moving things cast shadows
  // A building is dragged, so moving things cast shadows at any quality level.
  bool ConfigDynamicPassIsOff = false;
  bool UseConfigDynamicPass = false;        // shadows of moving things are seen
  bool UpdateAll = true;                    // the still scene is drawn in this frame
  engine::Vec4 lightDirection, shadowBias;  // values of the last drawn shadow map

  bool Mix() const;
  bool DrawsMoving() const { return ConfigDynamicPassIsOff || ConfigDynamicPass; }
  bool VailidDynamicPass() const;  // moving things cast shadows that are seen
  void Clear() override;

  // Registered objects draw after the still scene's shadow, then with `updateBaseMap` set, and for
  // the world's camera in every frame. Each call answers another id, but an object is registered
  // only once.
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
