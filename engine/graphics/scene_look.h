#pragma once
#include <boost/describe/enum.hpp>
#include <vector>

#include "engine/graphics/texture.h"

namespace engine {

// Light at points of the scene that was worked out ahead of time.
class LightProbes final : public Asset {
 public:
  BOOST_DESCRIBE_CLASS(LightProbes, (Asset), (), (), ())
};

struct Lightmap {
  Ref<Texture> color, direction, shadowMask;
};
BOOST_DESCRIBE_STRUCT(Lightmap, (), (color, direction, shadowMask))

// The light and the air of the whole scene.
struct SceneLook {
  enum class Ambient { Sky = 0, Gradient = 1, Flat = 3 };
  BOOST_DESCRIBE_NESTED_ENUM(Ambient, Sky, Gradient, Flat)
  Ambient ambient = Ambient::Sky;
  Color ambientLight;  // counts when the ambient light is flat
  Color skyColor, equatorColor, groundColor;

  enum class Fog { Linear = 1, Exponential, Square };
  BOOST_DESCRIBE_NESTED_ENUM(Fog, Linear, Exponential, Square)
  bool fog = false;
  Fog fogMode = Fog::Linear;
  Color fogColor;
  float fogStart = 0, fogEnd = 300;  // distances at which linear fog begins and is full
  float fogDensity = 0.01f;          // thickness of the other kinds of fog

  std::vector<Lightmap> lightmaps;
  Ref<LightProbes> lightProbes;
};

SceneLook& sceneLook();

}  // namespace engine
