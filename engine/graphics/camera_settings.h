#pragma once
#include <boost/describe/enum.hpp>
#include <cstdint>
#include <vector>

#include "engine/base/describe.h"
#include "engine/graphics/camera.h"

namespace engine {

// What the render pipeline knows of one camera. Stands beside it, and may be missing: then the defaults
// hold.
class CameraSettings final : public Component {
 public:
  // An overlay camera draws on top of those that have it on their stack, and never by itself.
  DEFINE_NESTED_ENUM(Kind, Base, Overlay)
  DEFINE_NESTED_ENUM(Smoothing, None, Fast, Fine)  // of edges
  DEFINE_NESTED_ENUM(Quality, Low, Medium, High)

  Kind kind = Kind::Base;
  std::vector<Weak<Camera>> stack;
  uint32_t features = 0;  // a bit for each of the game's own features

  bool rendersShadows = true;
  bool shadowProxy = false;     // draws only to fill a shadow map
  bool externalShadow = false;  // takes the main light's shadow map from a feature
  bool ownShadowDistance = false;
  float shadowDistance = 50;                       // instead of the pipeline asset's
  bool depthTexture = true, opaqueTexture = true;  // where the pipeline asset has them
  bool colorGrading = false;                       // by a feature
  bool ownResolution = false;
  float resolution = 1;  // part of the full one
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
