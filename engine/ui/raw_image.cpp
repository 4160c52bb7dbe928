/*
 * Draws a texture, or a part of it, as one quad, and marks vertices and material when another
 * texture is set.
 */
#include "engine/ui/raw_image.h"

#include <cmath>

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(RawImage);

void RawImage::setTexture(const Ref<Texture>& texture) {
  if (texture_.evenIfGone() == texture.evenIfGone()) return;
  hadTexture_ |= static_cast<bool>(texture_);
  texture_ = texture;
  markVertices();
  markMaterial();
}

void RawImage::setNativeSize() {
  if (!texture_) return;
  Transform& rectangle = place();
  // With both anchors at one point the size delta is the whole size: half of a 256 pixel wide
  // texture gives 128.
  rectangle.setAnchorMax(rectangle.anchorMin());
  rectangle.setSizeDelta(
      {std::round(texture_->width * uvRect_.width), std::round(texture_->height * uvRect_.height)});
}

void RawImage::buildMesh(VertexHelper& mesh) {
  if (hadTexture_ && !texture_) return;
  Rect rect = pixelRect();
  mesh.addQuad({rect.x, rect.y}, {rect.right(), rect.top()}, toColor32(color()),
               {uvRect_.x, uvRect_.y}, {uvRect_.right(), uvRect_.top()});
}

}  // namespace engine
