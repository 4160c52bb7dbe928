#pragma once
#include <boost/describe/enum.hpp>

#include "engine/assets/asset.h"
#include "engine/base/describe.h"
#include "engine/math/math.h"

namespace engine {

// A picture that shaders read.
class Texture : public Asset {
 public:
  // How colours between the texels are found. BetweenSizes also mixes the smaller versions
  // of the texture.
  DEFINE_NESTED_ENUM(Filter, Nearest, Linear, BetweenSizes)
  DEFINE_NESTED_ENUM(Wrap, Repeat, Clamp, Mirror)  // what shaders read beyond the edges

  int width = 0, height = 0;
  Filter filter = Filter::Linear;
  Wrap wrap = Wrap::Clamp;
  bool readable = false;  // the processor keeps a copy of the pixels
  size_t memorySize() const override;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(Texture, (Asset), (width, height, filter, wrap, readable), (), ())
};

}  // namespace engine
