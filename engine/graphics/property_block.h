#pragma once
#include "engine/graphics/shader_values.h"

namespace engine {

// Shader values for a single renderer, or for a single drawing. To change some values
// of a renderer:
//   renderer->getBlock(*block);
//   block->set("_Progress", 0.5f);
//   renderer->setBlock(*block);
class PropertyBlock final : public Object, public ShaderValues {
 public:
  BOOST_DESCRIBE_CLASS(PropertyBlock, (Object), (), (), ())
};

}  // namespace engine
