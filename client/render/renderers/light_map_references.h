#pragma once
#include <vector>

#include "client/core/event_manager.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/light.h"
#include "engine/graphics/scene_look.h"

namespace client {

// The light, the air and the water of a level of the shooting game, from the level's start to its
// end.
class LightMapReferences : public engine::Component {
 public:
  void SetAmbientColor();
  void SetFog();
  void SetWaterSetting(bool activeWater);

  std::vector<Ref<engine::Texture>> textures;  // the level's lightmaps
  Ref<engine::LightProbes> lightProbes;

  engine::Color groundColor, equatorColor, skyColor;
  engine::SceneLook::Ambient ambientMode = engine::SceneLook::Ambient::Sky;
  engine::Color ambientLight;

  bool fog = false;
  engine::Color fogColor;
  engine::SceneLook::Fog fogMode = engine::SceneLook::Fog::Linear;
  float fogStartDistance = 0, fogEndDistance = 0, fogDensity = 0;

  Weak<engine::Light> mainLight;
  bool activeWater = false;
  // The camera and the texture of the water are made by others, and destroyed with the level.
  Weak<engine::Camera> _waterCamera;
  Ref<engine::RenderTexture> _tempRT;
  BOOST_DESCRIBE_CLASS(LightMapReferences, (engine::Component),
                       (textures, lightProbes, groundColor, equatorColor, skyColor, ambientMode,
                        ambientLight, fog, fogColor, fogMode, fogStartDistance, fogEndDistance,
                        fogDensity, mainLight, activeWater, _waterCamera, _tempRT),
                       (), ())

 protected:
  void start() override;
  void onDestroy() override;

 private:
  void SetLightMaps();
  void FollowQuality(const Ref<IMessage>& message);  // the weakest phones show no water
};

}  // namespace client
