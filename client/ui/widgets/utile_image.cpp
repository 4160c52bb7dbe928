#include "client/ui/widgets/utile_image.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

UTileImage::UTileImage() {
  LUA_CONSTRUCTOR(UTileImage);
  join(engine::Pass::LateUpdate);
}

void UTileImage::onResize() {
  LUA_METHOD(onResize);
  URawImage::onResize();
  Tile();
}

// Fits the tiles to a texture that may come long after the image has its size.
void UTileImage::setTexture(const Ref<engine::Texture>& texture) {
  LUA_METHOD(setTexture, texture);
  URawImage::setTexture(texture);
  Tile();
}

// Fits the tiles again: the image may have got its size away from its canvas, or the canvas another
// scale.
void UTileImage::lateUpdate() {
  LUA_METHOD(lateUpdate);
  Tile();
}

void UTileImage::Tile() {
  LUA_METHOD(Tile);
  Ref<engine::Texture> shown = texture();
  Ref<engine::Canvas> canvas = this->canvas();
  if (!shown || !canvas || shown->width <= 0 || shown->height <= 0) return;
  // Most textures are made to end at their edges.
  if (shown->wrap == engine::Texture::Wrap::Clamp) shown->wrap = engine::Texture::Wrap::Repeat;
  float scale = canvas->root()->scaleFactor;
  engine::Vec2 size = transform()->rect().size();
  const engine::Vec2 tiles{size.x / shown->width * scale, size.y / shown->height * scale};
  if (std::exchange(tiles_, tiles) != tiles) setUvRect({0, 0, tiles.x, tiles.y});
}

REGISTER_TYPE(UTileImage);

}  // namespace client::Vorn::UI
