/*
 * Holds a texture of one byte per texel in main memory, with its size fixed before it is filled.
 */
#include "engine/graphics/byte_texture.h"

#include <algorithm>

namespace engine {

REGISTER_TYPE(ByteTexture);

ByteTexture::ByteTexture(const Vec2i& size) {
  width = std::max(size.x, 0);
  height = std::max(size.y, 0);
  readable = true;
  texels_.resize(static_cast<size_t>(width) * height);
}

void ByteTexture::fill(const std::vector<uint8_t>& texels) {
  if (texels.size() != texels_.size()) {
    throw Error("a texture of " + std::to_string(texels_.size()) + " texels was given " +
                std::to_string(texels.size()));
  }
  texels_ = texels;
}

uint8_t ByteTexture::at(int x, int y) const {
  // The clamps below need an upper bound of at least 0, which a side of 0 would not give.
  if (texels_.empty()) return 0;
  x = std::clamp(x, 0, width - 1);
  y = std::clamp(y, 0, height - 1);
  // Rows follow each other: at width 4, x 1 and y 2 give index 9.
  return texels_.at(x + static_cast<size_t>(y) * width);
}

size_t ByteTexture::memorySize() const { return Asset::memorySize() + texels_.size(); }

}  // namespace engine
