#pragma once
#include <boost/describe/enum.hpp>
#include <vector>

#include "engine/graphics/texture.h"

namespace engine {

// Light that was worked out ahead of time, at points of the scene.
class LightProbes final : public Asset {
 public:
  BOOST_DESCRIBE_CLASS(LightProbes, (Asset), (), (), ())
};

struct Lightmap {
  Ref<Texture> color, direction, shadowMask;
};
BOOST_DESCRIBE_STRUCT(Lightmap, (), (color, direction, shadowMask))

// The light and the air in which everything stands.
struct SceneLook {
  enum class Ambient { Sky = 0, Gradient = 1, Flat = 3 };
  BOOST_DESCRIBE_NESTED_ENUM(Ambient, Sky, Gradient, Flat)
  Ambient ambient = Ambient::Sky;
  Color ambientLight;  // when flat
  Color skyColor, equatorColor, groundColor;

  enum class Fog { Linear = 1, Exponential, Square };
  BOOST_DESCRIBE_NESTED_ENUM(Fog, Linear, Exponential, Square)
  bool fog = false;
  Fog fogMode = Fog::Linear;
  Color fogColor;
  float fogStart = 0, fogEnd = 300;  // when linear
  float fogDensity = 0.01f;          // otherwise

  std::vector<Lightmap> lightmaps;
  Ref<LightProbes> lightProbes;
};

SceneLook& sceneLook();

}  // namespace engine
