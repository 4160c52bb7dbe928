/*
 * Describes parts of a texture and turns their pixels into the shares from 0 to 1 that drawing
 * needs. A sprite's own rectangle or, without one, its whole texture is the basis of its size and
 * of both its areas. An atlas keeps plain descriptions and builds a sprite from one only when
 * asked for its name.
 */
#include "engine/ui/sprite.h"

#include <algorithm>

namespace engine {

REGISTER_TYPE(Sprite);
REGISTER_TYPE(SpriteAtlas);

namespace {

Rect inTexture(const Rect& pixels, const Ref<Texture>& texture) {
  if (!texture) return {0, 0, 1, 1};
  float width = static_cast<float>(texture->width), height = static_cast<float>(texture->height);
  return {divide(pixels.x, width), divide(pixels.y, height), divide(pixels.width, width, 1),
          divide(pixels.height, height, 1)};
}

// One side of 0 is a slip; without both a part is its whole texture.
bool isFlat(const Rect& pixels) { return (pixels.width > 0) != (pixels.height > 0); }

bool isBeyond(const Rect& pixels, const Ref<Texture>& texture) {
  // Touching the far edge is fine: in a texture 256 wide, a part from 192 to 256 lies within.
  return texture && (pixels.x < 0 || pixels.y < 0 || pixels.right() > texture->width ||
                     pixels.top() > texture->height);
}

}  // namespace

std::string Sprite::slip() const {
  return isFlat(rect)              ? "its rect needs a width and a height"
         : isBeyond(rect, texture) ? "its rect lies beyond its texture"
                                   : "";
}

std::string SpriteAtlas::slip() const {
  for (const Part& part : parts) {
    // The search stops at the first part of this name, so a different address means that an
    // earlier part hides this one.
    if (&*std::ranges::find(parts, part.name, &Part::name) != &part)
      return "the second part " + part.name + " is never found";
    if (isFlat(part.rect)) return "the part " + part.name + " needs a width and a height";
    if (isBeyond(part.rect, texture)) return "the part " + part.name + " lies beyond the texture";
  }
  return texture || parts.empty() ? "" : "its parts show nothing without a texture";
}

Rect Sprite::place() const {
  if (rect.width > 0 && rect.height > 0) return rect;
  if (!texture) return {};
  return {0, 0, static_cast<float>(texture->width), static_cast<float>(texture->height)};
}

Vec2 Sprite::size() const {
  Rect own = place();
  // A part 30 wide with 5 cut off on the left and 3 on the right counts as 38.
  return {own.width + padding.x + padding.z, own.height + padding.y + padding.w};
}

Rect Sprite::outerUv() const { return inTexture(place(), texture); }

Rect Sprite::innerUv() const {
  Rect own = place();
  // With a border of 10 and 4 cut off, 6 pixels of border are left. Where more was cut off than
  // the border had, the result is negative and counts as 0 below.
  Vec4 cut = border - padding;  // the border is measured from the uncut edge
  return inTexture({own.x + std::max(cut.x, 0.0f), own.y + std::max(cut.y, 0.0f),
                    own.width - std::max(cut.x, 0.0f) - std::max(cut.z, 0.0f),
                    own.height - std::max(cut.y, 0.0f) - std::max(cut.w, 0.0f)},
                   texture);
}

Ref<Sprite> SpriteAtlas::find(const std::string& name) const {
  auto part = std::ranges::find(parts, name, &Part::name);
  if (part == parts.end()) return none;
  // Each call builds another sprite, so a caller that needs the same one again has to keep it.
  Ref<Sprite> sprite = New<Sprite>();
  sprite->setName(name);
  sprite->texture = texture;
  sprite->alphaTexture = alphaTexture;
  sprite->rect = part->rect;
  sprite->border = part->border;
  sprite->padding = part->padding;
  sprite->pivot = part->pivot;
  sprite->pixelsPerUnit = pixelsPerUnit;
  return sprite;
}

std::vector<std::string> SpriteAtlas::names() const {
  std::vector<std::string> names;
  for (const Part& part : parts) names.push_back(part.name);
  return names;
}

}  // namespace engine
