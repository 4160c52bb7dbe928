#pragma once
#include "client/render/features/imanual_update.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/light.h"

namespace client::Vorn::Rendering {

// What the shadow of the world's main light needs to know. The still scene is drawn into a map once,
// moving things anew in every frame; whoever changes the still scene sets `immediately`.
struct KMixDirectionShadowParams : IManualUpdate {
  Weak<engine::Camera> mainCamera, shadowCamera;
  Weak<engine::Light> MainLight;     // casts the shadows of the still scene
  Weak<engine::Light> DynamicLight;  // and of what moves
  bool mix = true;                   // both maps; else one, drawn in every frame
  bool EnableDynamicPass = true;
  bool supportsMainLightShadows = true;
  bool ConfigDynamicPass = false;  // the quality level allows it
  bool UseConfigDynamicPass = false;
  bool ConfigDynamicPassIsOff = false;
};

// The feature that draws it.
class KMixDirectionShadowFeatureRender {
 public:
  static KMixDirectionShadowParams& K_Params();
};

}  // namespace client::Vorn::Rendering
