#pragma once
#include <atomic>
#include <optional>
#include <vector>

#include "engine/base/bytes.h"
#include "engine/base/describe.h"
#include "engine/graphics/texture.h"

namespace engine {

// A picture's pixels, row by row from below.
struct Picture {
  Vec2i size;
  std::vector<Color32> pixels;
};

// Reads a PNG or JPEG file, whoever made it. Works on any thread. Throws for any other file, for
// half a file, when nobody waits for it any more, and, before it takes memory, for pictures of more
// than 8192 pixels across or of more than 4096 x 4096 in all.
Picture readPicture(const Bytes& file, const std::atomic<bool>* givenUp = nullptr);
// Makes a PNG file of a picture. A quick one takes a third of the time, but may be twice as large.
Bytes writePng(const Picture& picture, bool isQuick = false);

// A texture with pixels that the game reads and writes, or that were stored with it. Shaders see
// new pixels after `apply`.
class PixelTexture final : public Texture {
 public:
  DEFINE_NESTED_ENUM(Format, Color, Red)  // Red keeps only one channel

  PixelTexture() = default;
  explicit PixelTexture(const Vec2i& size, Format format = Format::Color);
  explicit PixelTexture(Picture picture);

  // Replaces all pixels, row by row from below. Throws when their number is wrong.
  void fill(const std::vector<Color32>& pixels);
  void set(int x, int y, const Color32& color);  // does nothing beyond the edges
  void apply();

  const std::vector<Color32>& pixels() const { return next_; }
  const std::vector<Color32>& applied() const { return applied_; }
  Bytes png() const { return writePng({{width, height}, next_}); }

  size_t memorySize() const override;
  std::string slip() const;
  void afterRead() { next_ = applied_; }
  BOOST_DESCRIBE_CLASS(PixelTexture, (Texture), (format), (), (applied_))

  Format format = Format::Color;

 private:
  Color32 kept(const Color32& color) const;

  std::vector<Color32> next_, applied_;
};

}  // namespace engine
