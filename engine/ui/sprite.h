#pragma once
#include <string>
#include <vector>

#include "engine/graphics/texture.h"

namespace engine {

// A part of a texture that images show. Lengths are in pixels of the texture.
class Sprite final : public Asset {
 public:
  // Where the sprite lies in the texture, from 0 to 1: all of it that is drawn, and the part
  // inside its border.
  Rect outerUv() const;
  Rect innerUv() const;

  Ref<Texture> texture;
  Ref<Texture> alphaTexture;  // a second texture with the alpha, for formats that have none
  Rect rect;                  // the sprite's place in the texture; an empty one means all of it
  Vec4 border;                // left, bottom, right, top: edges that don't grow with the image
  Vec4 padding;               // left, bottom, right, top: clear edges that were cut off
  Vec2 pivot{0.5f, 0.5f};
  float pixelsPerUnit = 100;
  Vec2 size() const;  // size with the clear edges that were cut off
  static constexpr Limit limits[] = {{"pixelsPerUnit", aboveZero}};
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(Sprite, (Asset),
                       (texture, alphaTexture, rect, border, padding, pivot, pixelsPerUnit), (), ())

 private:
  Rect place() const;
};

// One texture that holds many sprites.
class SpriteAtlas final : public Asset {
 public:
  // Makes a new sprite of this name, which the caller owns, or none.
  Ref<Sprite> find(const std::string& name) const;
  std::vector<std::string> names() const;

  struct Part {
    std::string name;
    Rect rect;
    Vec4 border, padding;
    Vec2 pivot{0.5f, 0.5f};
  };
  Ref<Texture> texture, alphaTexture;
  float pixelsPerUnit = 100;
  std::vector<Part> parts;
  static constexpr Limit limits[] = {{"pixelsPerUnit", aboveZero}};
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(SpriteAtlas, (Asset), (texture, alphaTexture, pixelsPerUnit, parts), (), ())
};
BOOST_DESCRIBE_STRUCT(SpriteAtlas::Part, (), (name, rect, border, padding, pivot))

}  // namespace engine
