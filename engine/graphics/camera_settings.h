#pragma once
#include <boost/describe/enum.hpp>
#include <cstdint>
#include <vector>

#include "engine/base/describe.h"
#include "engine/graphics/camera.h"

namespace engine {

// What the render pipeline knows of one camera. This stands beside the camera, and may be missing:
// then the defaults hold.
class CameraSettings final : public Component {
 public:
  // An overlay camera draws on top of those that have it on their stack, and never by itself.
  DEFINE_NESTED_ENUM(Kind, Base, Overlay)
  DEFINE_NESTED_ENUM(Smoothing, None, Fast, Fine)  // how edges in the picture are smoothed
  DEFINE_NESTED_ENUM(Quality, Low, Medium, High)

  Kind kind = Kind::Base;
  std::vector<Weak<Camera>> stack;
  uint32_t features = 0;  // a bit for each of the game's own features

  bool rendersShadows = true;
  bool shadowProxy = false;     // the camera draws only to fill a shadow map
  bool externalShadow = false;  // the camera gets the main light's shadow map from a feature
  bool ownShadowDistance = false;
  float shadowDistance = 50;  // replaces the pipeline asset's shadow distance
  // Whether shaders can read the picture's depth and its opaque part, where the pipeline asset
  // keeps them, too.
  bool depthTexture = true, opaqueTexture = true;
  bool colorGrading = false;  // a feature grades the camera's colours
  bool ownResolution = false;
  float resolution = 1;  // the share of the full resolution at which the camera draws
  bool skipFinalPass = false;
  Smoothing smoothing = Smoothing::None;
  Quality smoothingQuality = Quality::High;
  BOOST_DESCRIBE_CLASS(CameraSettings, (Component),
                       (kind, stack, features, rendersShadows, shadowProxy, externalShadow,
                        ownShadowDistance, shadowDistance, depthTexture, opaqueTexture,
                        colorGrading, ownResolution, resolution, skipFinalPass, smoothing,
                        smoothingQuality),
                       (), ())
};

}  // namespace engine
