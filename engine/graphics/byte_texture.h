#pragma once
#include <vector>

#include "engine/graphics/texture.h"

namespace engine {

// A picture of one channel that is made in code, or stored with its texels. Shaders read it as red.
class ByteTexture final : public Texture {
 public:
  ByteTexture() = default;
  explicit ByteTexture(const Vec2i& size);

  // All of it, row by row from below. Throws for another number of texels.
  void fill(const std::vector<uint8_t>& texels);
  const std::vector<uint8_t>& texels() const { return texels_; }
  // Beyond the edges that of the nearest edge; 0 without any.
  uint8_t at(int x, int y) const;

  size_t memorySize() const override;
  BOOST_DESCRIBE_CLASS(ByteTexture, (Texture), (), (), (texels_))

 private:
  std::vector<uint8_t> texels_;
};

}  // namespace engine
