#include "engine/graphics/texture.h"

namespace engine {

REGISTER_TYPE(Texture);

size_t Texture::memorySize() const {
  constexpr size_t pixel = 4;  // bytes of each pixel in memory
  return Asset::memorySize() + pixel * width * height;
}

}  // namespace engine
