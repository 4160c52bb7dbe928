#pragma once
#include "engine/graphics/shader_values.h"

namespace engine {

// Shader values of one renderer alone, or of one drawing. To change some of a renderer's:
//   renderer->getBlock(*block);
//   block->set("_Progress", 0.5f);
//   renderer->setBlock(*block);
class PropertyBlock final : public Object, public ShaderValues {
 public:
  BOOST_DESCRIBE_CLASS(PropertyBlock, (Object), (), (), ())
};

}  // namespace engine
