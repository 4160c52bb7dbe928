/*
 * Turns a texture into a sheet of pixels that can be painted, and a name into a pale colour.
 */
#include "engine/painting/texture_look.h"

#include <algorithm>

#include "engine/graphics/byte_texture.h"
#include "engine/graphics/render_texture.h"
#include "engine/painting/painting.h"

namespace engine {
namespace {

// Texels lie row by row from below.
template <class Texel, class ToColor>
std::shared_ptr<const Sheet> toSheet(const Texture& texture, const std::vector<Texel>& texels,
                                     ToColor toColor) {
  if (texels.empty()) return nullptr;
  auto sheet = std::make_shared<Sheet>(Vec2i{texture.width, texture.height});
  for (int y = 0; y < sheet->size.y; ++y) {
    auto from = texels.begin() + static_cast<ptrdiff_t>(y) * sheet->size.x;
    // row() counts from below just as the texels do, so row y of the texture lands in row y of the
    // sheet, although the sheet stores its uppermost row first.
    std::transform(from, from + sheet->size.x, sheet->row(y),
                   [&](const Texel& texel) { return Sheet::toPixel(toColor(texel)); });
  }
  return sheet;
}

}  // namespace

std::shared_ptr<const Sheet> pixelsOf(const Ref<Texture>& texture) {
  if (auto drawn = refCast<RenderTexture>(texture)) return Painting::drawnInto(drawn);
  if (auto pixels = refCast<PixelTexture>(texture)) {
    return toSheet(*pixels, pixels->applied(), [](const Color32& texel) { return toColor(texel); });
  }
  if (auto bytes = refCast<ByteTexture>(texture)) {
    return toSheet(*bytes, bytes->texels(), [](uint8_t texel) {
      return Color{1, 1, 1, static_cast<float>(texel) / 255};
    });
  }
  return nullptr;
}

Color colorOfName(const std::string& name) {
  if (name.empty()) return Color::white;
  uint32_t hash = 2166136261;
  // The cast keeps letters above 127 from becoming negative, and unsigned overflow wraps around,
  // so a name gives the same hash in each run.
  for (char letter : name) hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619;
  auto part = [&](int shift) {
    // Eight bits of the hash become 0.6 to 0.95: a byte of 0 gives 0.6, one of 255 gives 0.95.
    return 0.6f + 0.35f * static_cast<float>(hash >> shift & 255) / 255;
  };
  return {part(0), part(8), part(16), 1};
}

}  // namespace engine
