#pragma once
#include "client/core/object.h"
#include "engine/scene/component.h"

namespace client {

// Marks a camera that draws UI over the masks of the scene it belongs to.
class OverMaskUICamera : public engine::Component {
 public:
  BOOST_DESCRIBE_CLASS(OverMaskUICamera, (engine::Component), (), (), ())
};

}  // namespace client
