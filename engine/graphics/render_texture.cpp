/*
 * Makes render textures from a description and tells which formats the device can draw to.
 * Temporary ones carry a mark, by which the destructor reports those that were not released.
 */
#include "engine/graphics/render_texture.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/device/device.h"

namespace engine {

REGISTER_TYPE(RenderTexture);

RenderTexture::RenderTexture(const Description& description)
    : depthBits(description.depthBits), format(description.format), samples(description.samples) {
  width = description.size.x;
  height = description.size.y;
  filter = description.filter;
}

RenderTexture::~RenderTexture() {
  // A texture that is already gone was destroyed on purpose, so only a marked one that is not gone
  // is reported.
  if (!temporary_ || gone()) return;
  Log::error("A temporary texture of " + std::to_string(width) + " x " + std::to_string(height) +
             " was never released: " + name());
}

Ref<RenderTexture> RenderTexture::temporary(const Vec2i& size, int depthBits, Format format,
                                            int samples, Filter filter) {
  auto texture = New<RenderTexture>(Description{size, depthBits, format, samples, filter});
  // The constructor does not set the mark, so textures made directly from a description are not
  // reported.
  texture->temporary_ = true;
  return texture;
}

RenderTexture::Description RenderTexture::description() const {
  return {{width, height}, depthBits, format, samples, filter};
}

bool RenderTexture::supports(Format format) {
  // These two count as supported without asking the device.
  if (format == Format::Color32 || format == Format::Depth) return true;
  // Each format other than Half and Red ends at the last name, so a new format needs its own case
  // here.
  const char* name = format == Format::Half  ? "RGBAHalf"
                     : format == Format::Red ? "R8"
                                             : "RGB111110Float";
  return std::ranges::count(device().pixelFormats, name) > 0;
}

void release(const Ref<RenderTexture>& texture) { destroyNow(texture); }

}  // namespace engine
