#pragma once
#include "client/core/object.h"
#include "engine/base/describe.h"
#include "engine/graphics/material.h"

namespace client {

// How the shadows of single objects are drawn. Stored with the feature that draws them.
struct PerObjectShadowSettings {
  DEFINE_NESTED_ENUM(LightDirectionFrom, MainDirectionalLight, EulerAngles)

  // The light's turn, when the scene's main light is turned by these angles.
  engine::Quat LightRotation(const engine::Vec3& mainLight) const {
    bool ownAngles = lightDirectionFrom == LightDirectionFrom::EulerAngles;
    return engine::fromEuler(ownAngles ? eulerAngles : mainLight);
  }

  int atlasResolution = 512;  // texels in a row
  int sliceResolution = 128;  // the same, of an object at scale 1
  LightDirectionFrom lightDirectionFrom = LightDirectionFrom::EulerAngles;
  engine::Vec3 eulerAngles{50, -30, 0};
  float frustumExtend = 3;  // how far behind its object a shadow falls
  Ref<engine::Material> depthMaterial;
  bool frustumCulling = true;  // leaves out shadows that the camera doesn't see
  float padding = 0.01f;       // around an object, and between slices as part of the atlas
};
BOOST_DESCRIBE_STRUCT(PerObjectShadowSettings, (),
                      (atlasResolution, sliceResolution, lightDirectionFrom, eulerAngles,
                       frustumExtend, depthMaterial, frustumCulling, padding))

}  // namespace client
