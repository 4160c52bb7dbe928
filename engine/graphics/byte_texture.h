#pragma once
#include <vector>

#include "engine/graphics/texture.h"

namespace engine {

// A texture of one channel that is made in code, or stored with its texels. Shaders read it as red.
class ByteTexture final : public Texture {
 public:
  ByteTexture() = default;
  explicit ByteTexture(const Vec2i& size);

  // Replaces all texels, row by row from below. Throws when their number is wrong.
  void fill(const std::vector<uint8_t>& texels);
  const std::vector<uint8_t>& texels() const { return texels_; }
  // The texel at a place; beyond the edges that of the nearest edge, and 0 when the
  // texture is empty.
  uint8_t at(int x, int y) const;

  size_t memorySize() const override;
  BOOST_DESCRIBE_CLASS(ByteTexture, (Texture), (), (), (texels_))

 private:
  std::vector<uint8_t> texels_;
};

}  // namespace engine
