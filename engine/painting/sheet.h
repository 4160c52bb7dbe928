#pragma once
#include <array>
#include <cstdint>
#include <vector>

#include "engine/graphics/picture.h"
#include "engine/graphics/texture.h"

namespace engine {

// A colour as bright as this one, but gray.
Color withoutHue(const Color& color);

// A sheet to paint pictures on: pixels with their depth.
class Sheet {
 public:
  // A corner of a triangle that is painted.
  struct Corner {
    Vec2 spot;  // the corner's place in pixels from the sheet's lower left
    // How near the corner is: above 0, larger towards the viewer, even along the screen.
    float nearness = 0;
    float scale = 1;  // how large things look there: in perspective, nearer ones are larger
    Vec2 uv;          // the place in the texture
  };
  struct Paint {
    Color color = Color::white;
    const Sheet* texture = nullptr;  // the texture's colours multiply the paint's colour
    bool showsThrough = false;       // whether it is painted even where something is nearer
    bool isClear = false;            // whether it only hides what is painted behind it later
  };

  explicit Sheet(const Vec2i& size);

  // Keeps all that follows within this part of the sheet. At first it is the whole sheet.
  void setArea(const Rect& area);
  void clear(const Color& color);
  void clearDepth();
  // Paints a triangle, also over what is as near. Transparent paint hides nothing that is
  // painted later.
  void fill(const Corner& a, const Corner& b, const Corner& c, const Paint& paint);
  // Notes that a shadow falls on a triangle. `darken` then dims what is opaque and as near as that,
  // only once, however many shadows fall on it.
  void shade(const Corner& a, const Corner& b, const Corner& c);
  void darken();
  // Mixes pixels along edges with their neighbours, so that slanting edges have no steps.
  void smoothEdges();

  // A pixel is 0xAARRGGBB, with the colours multiplied by alpha.
  using Pixel = uint32_t;
  static Pixel toPixel(const Color& color);
  // All pixels, the uppermost row first.
  Pixel* pixels() { return pixels_.data(); }
  // A row of pixels; rows are counted from below.
  Pixel* row(int y) { return &pixels_[static_cast<size_t>(size.y - 1 - y) * size.x]; }
  const Pixel* row(int y) const { return &pixels_[static_cast<size_t>(size.y - 1 - y) * size.x]; }
  // The colour at a place from 0 to 1, multiplied by alpha. `wrap` says what lies beyond that.
  Color at(const Vec2& uv) const;
  // The same pixels multiplied by colours, and without their hue if they are to be gray. The colours
  // belong to three places from 0 to 1, and flow into each other between them.
  Sheet recolored(const std::array<Vec2, 3>& places, const std::array<Color, 3>& by,
                  bool isGray) const;
  Picture picture() const;  // the painted picture, without transparency

  const Vec2i size;
  Texture::Wrap wrap = Texture::Wrap::Clamp;
  Mat4 seenFrom;  // view and projection of the camera that was painted here

 private:
  // Calls visit(index, nearness, middle) for each pixel of a triangle.
  template <class Visit>
  void forEachPixel(const Corner& a, const Corner& b, const Corner& c, Visit visit) const;

  RectInt area_;
  std::vector<Pixel> pixels_;
  std::vector<float> nearest_;  // nearness of what is opaque at each pixel
  std::vector<float> shaded_;   // nearness of shadows at each pixel; empty while there are none
};

}  // namespace engine
