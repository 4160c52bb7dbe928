#pragma once
#include "client/core/event_manager.h"
#include "client/core/module_manager.h"
#include "client/world/map/map_lod.h"
#include "engine/graphics/camera.h"
#include "engine/math/math.h"

namespace client {

// Fits a second camera, from which the main light's shadow is drawn, to what the world's camera sees,
// and decides when the still scene's shadow is drawn anew. The fitting comes with the shadows.
class ShadowMananger : public ModuleManager<ShadowMananger> {
 public:
  // Shadows on or off, for a band of camera heights, and for a hidden camera.
  void RenderShadow(bool isRender);
  void SetShadowCameraVisible(bool visible);

  // Few updates: only the still scene casts shadows, until the view changes.
  void EnableShadowLowFrequency(bool enable);
  void EnableDynamicShadowPass(bool enable);
  // Draw the still scene's shadow anew.
  void EnableShadowPass();
  void ForceUpdateShadowProxy(bool refreshStaticShadowMap);
  void UpdatePreivewShadow(const Ref<IMessage>& message);

  void SetLOD(int lod);
  void DisablePipelineReceiveShadows(const LodData& band);  // the rules do

  bool IsDeferShadow = false;
  BOOST_DESCRIBE_CLASS(ShadowMananger, (ModuleManager<ShadowMananger>), (IsDeferShadow), (), ())

 private:
  bool isRenderShadow_ = true;
  bool closed_ = false;
  bool updateWaits_ = false;
  float lodTime_ = 0;
};

}  // namespace client
