#pragma once
#include <boost/describe/enum.hpp>
#include <vector>

#include "engine/base/describe.h"
#include "engine/math/math.h"
#include "engine/scene/component.h"

namespace engine {

// A light that shines from its object's place and in its direction.
class Light : public Component {
 public:
  // All running lights, by id.
  static std::vector<Ref<Light>> all();

  DEFINE_NESTED_ENUM(Kind, Spot, Directional, Point)
  DEFINE_NESTED_ENUM(Shadows, None, Hard, Soft)
  DEFINE_NESTED_ENUM(Mode, Automatic, EachPixel, EachVertex)

  Kind kind = Kind::Point;
  Color color = Color::white;
  float intensity = 1;
  Shadows shadows = Shadows::None;
  float shadowStrength = 1;
  float shadowNearPlane = 0.2f;
  int layers = -1;          // layers of the objects that it lights
  int renderingLayers = 1;  // rendering layers of the renderers that it lights
  Mode mode = Mode::Automatic;
  static constexpr Limit limits[] = {{"intensity", 0}, {"shadowStrength", 0, 1}};
  BOOST_DESCRIBE_CLASS(Light, (Component),
                       (kind, color, intensity, shadows, shadowStrength, shadowNearPlane, layers,
                        renderingLayers, mode),
                       (), ())

 protected:
  void onEnable() override;
  void onDisable() override;
};

}  // namespace engine
