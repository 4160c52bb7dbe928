/*
 * Keeps the fog as one byte for each point of the client's grid and copies it to a texture for
 * shaders. Fill rewrites everything from the server's bits, and Set changes a single texel. Both
 * leave the texture as it was until Upload is called, so that many changes can share one upload.
 * The count of clear points is kept in step with the texels and gives ClearShare.
 */
#include "client/world/fog/fog_mask.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>

namespace client {

using engine::Vec2i;

namespace {

// The texels of eight points, by their bits. The first point has the lowest bit, and the
// lowest byte.
static_assert(std::endian::native == std::endian::little);
// Bits 0 and 2, which make the number 5, give 0x00FF00FF: the first and the third texel are fog.
constexpr std::array<uint64_t, 256> texelsOf = [] {
  std::array<uint64_t, 256> all{};
  for (int bits = 0; bits < 256; ++bits) {
    for (int i = 0; i < blockPoints; ++i) {
      if (bits >> i & 1) all[bits] |= uint64_t{FogMask::fog} << 8 * i;
    }
  }
  return all;
}();

// Writes up to eight texels and answers what was there.
uint64_t WriteTexels(uint8_t* texels, uint64_t now, int count) {
  uint64_t before = 0;
  if (count == blockPoints) {  // a copy of fixed length is faster
    std::memcpy(&before, texels, sizeof before);
    if (before != now) std::memcpy(texels, &now, sizeof now);
  } else {
    // At the end of a row only count bytes belong to the points; eight would run into the margin
    // or the next row. The upper bytes of before stay zero and so never look like lifted fog.
    std::memcpy(&before, texels, count);
    std::memcpy(texels, &now, count);
  }
  return before;
}

}  // namespace

void FogMask::Start(const FogGrid& grid) {
  grid_ = grid;
  texels_.assign(static_cast<size_t>(grid.size.x) * grid.size.y, clear);
  texture_ = New<engine::ByteTexture>(grid.size);
  texture_->setName("FogMask");
  clearPoints_ = grid.points;
}

void FogMask::Stop() {
  texels_.clear();
  texture_ = none;
  clearPoints_ = grid_.points;
}

// Fills eight texels at a time, since most don't change.
std::vector<Vec2i> FogMask::Fill(std::vector<uint64_t> words, const std::vector<Vec2i>& heldOpen) {
  std::vector<Vec2i> cleared;
  int blocks = grid_.blockSide;
  // Words that are lacking count as zero, which means clear.
  words.resize(std::max<size_t>(words.size(), grid_.blocks));
  Vec2i begin = grid_.margin;
  // Only whole blocks have words. With a side of 403 and 50 blocks, 400 points are read from them
  // and the last 3 are filled with fog like the margin.
  Vec2i count{std::min({grid_.side, blocks * blockPoints, grid_.size.x - begin.x}),
              std::min({grid_.side, blocks * blockPoints, grid_.size.y - begin.y})};
  for (Vec2i p : heldOpen) {
    if (p.x < 0 || p.y < 0 || p.x >= count.x || p.y >= count.y) continue;
    // With 50 blocks in a row, point (10, 3) is in word 1, at bit 3 * 8 + 2 = 26.
    words[blocks * (p.y / blockPoints) + p.x / blockPoints] &=
        ~(uint64_t{1} << (p.y % blockPoints * blockPoints + p.x % blockPoints));
  }

  clearPoints_ = 0;
  for (int y = 0; y < grid_.size.y; ++y) {
    uint8_t* row = &texels_[static_cast<size_t>(y) * grid_.size.x];
    uint8_t* end = row + grid_.size.x;
    int serverY = y - begin.y;
    if (serverY < 0 || serverY >= count.y) {
      std::fill(row, end, fog);
      continue;
    }
    std::fill(row, row + begin.x, fog);
    std::fill(row + begin.x + count.x, end, fog);
    const uint64_t* word = &words[blocks * (serverY / blockPoints)];
    for (int x = 0; x < count.x; x += blockPoints, ++word) {
      // A word holds eight rows of eight bits. Row 11 is row 3 of its block, so its byte is found
      // 24 bits up.
      auto bits = static_cast<uint8_t>(*word >> serverY % blockPoints * blockPoints);
      int some = std::min(blockPoints, count.x - x);
      // Drops bits past the edge, which would spoil the count below. When 3 points are left, the
      // bits are cut with 7.
      bits = static_cast<uint8_t>(bits & (0xFF >> (blockPoints - some)));
      clearPoints_ += some - std::popcount(bits);
      uint64_t now = texelsOf[bits], before = WriteTexels(row + begin.x + x, now, some);
      // Finds texels that were fog and are clear now. If the lowest such byte is the third, 16
      // zero bits lie below it and place is 2. Right after Start all is clear, so the first Fill
      // reports nothing.
      for (uint64_t lifted = before & ~now; lifted != 0;) {
        int place = std::countr_zero(lifted) / 8;
        cleared.push_back({begin.x + x + place, y});
        lifted &= ~(uint64_t{0xFF} << 8 * place);
      }
    }
  }
  return cleared;
}

bool FogMask::Set(Vec2i texel, bool isFog) {
  Vec2i size = grid_.size;
  bool isInside = texel.x >= 0 && texel.y >= 0 && texel.x < size.x && texel.y < size.y;
  if (!IsRunning() || !isInside) return false;
  uint8_t& place = texels_[texel.x + static_cast<size_t>(texel.y) * size.x];
  uint8_t wanted = isFog ? fog : clear;
  if (place == wanted) return false;
  place = wanted;
  // The margin isn't part of the share, so a change there leaves the count alone.
  if (grid_.Contains(texel - grid_.margin)) clearPoints_ += isFog ? -1 : 1;
  return true;
}

void FogMask::Clear() {
  // This takes the margin's fog away, too; the next Fill lays it again.
  std::ranges::fill(texels_, clear);
  clearPoints_ = grid_.points;
  Upload();
}

void FogMask::Upload() {
  if (texture_) texture_->fill(texels_);
}

float FogMask::ClearShare() const {
  return engine::divide(static_cast<float>(clearPoints_), static_cast<float>(grid_.points));
}

}  // namespace client
