#pragma once
#include <boost/describe/enum.hpp>
#include <cstdint>
#include <vector>

#include "engine/graphics/camera.h"

namespace engine {

// What the render pipeline knows of one camera. Stands beside it, and may be missing: then the defaults
// hold.
class CameraSettings final : public Component {
 public:
  // An overlay camera draws on top of those that have it on their stack, and never by itself.
  enum class Kind { Base, Overlay };
  BOOST_DESCRIBE_NESTED_ENUM(Kind, Base, Overlay)

  Kind kind = Kind::Base;
  std::vector<Weak<Camera>> stack;
  uint32_t features = 0;  // a bit for each of the game's own features
  bool rendersShadows = true;
  BOOST_DESCRIBE_CLASS(CameraSettings, (Component), (kind, stack, features, rendersShadows), (), ())
};

}  // namespace engine
