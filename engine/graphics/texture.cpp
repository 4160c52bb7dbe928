#include "engine/graphics/texture.h"

namespace engine {

REGISTER_TYPE(Texture);

std::string Texture::slip() const {
  return width > 0 && height > 0 ? "" : "a texture needs a width and a height";
}

size_t Texture::memorySize() const {
  constexpr size_t pixel = 4;  // bytes of each pixel in memory
  return Asset::memorySize() + pixel * width * height;
}

}  // namespace engine
