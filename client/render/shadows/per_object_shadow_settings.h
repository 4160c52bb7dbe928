#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/graphics/material.h"

namespace client {

// How the shadows of single objects are drawn. Stored with the render feature that draws them.
struct PerObjectShadowSettings {
  DEFINE_NESTED_ENUM(LightDirectionFrom, MainDirectionalLight, EulerAngles)

  // The rotation of the light for these shadows: its own angles, or those of the scene's main
  // light.
  engine::Quat LightRotation(const engine::Vec3& mainLight) const {
    bool ownAngles = lightDirectionFrom == LightDirectionFrom::EulerAngles;
    return engine::fromEuler(ownAngles ? eulerAngles : mainLight);
  }

  int atlasResolution = 512;  // width and height of the atlas in texels
  int sliceResolution = 128;  // width and height of an object's slice at scale 1
  LightDirectionFrom lightDirectionFrom = LightDirectionFrom::EulerAngles;
  engine::Vec3 eulerAngles{50, -30, 0};
  float frustumExtend = 3;  // how far behind its object a shadow falls
  Ref<engine::Material> depthMaterial;
  bool frustumCulling = true;  // leaves out shadows that the camera doesn't see
  float padding = 0.01f;       // room around an object; between slices as a part of the atlas
};
BOOST_DESCRIBE_STRUCT(PerObjectShadowSettings, (),
                      (atlasResolution, sliceResolution, lightDirectionFrom, eulerAngles,
                       frustumExtend, depthMaterial, frustumCulling, padding))

}  // namespace client
