#pragma once
#include <cstdint>
#include <vector>

#include "engine/graphics/picture.h"

namespace engine {

// What pictures are painted on: pixels with their depth.
class Sheet {
 public:
  // Of a triangle.
  struct Corner {
    Vec2 spot;           // in pixels from the lower left
    float nearness = 0;  // above 0; grows towards the viewer, evenly along the screen
    float scale = 1;     // of things there: in perspective, what is nearer is larger
    Vec2 uv;             // in the texture
  };
  struct Paint {
    Color color = Color::white;
    const Sheet* texture = nullptr;  // multiplies the colour
    bool showsThrough = false;       // also where something is nearer
  };

  explicit Sheet(const Vec2i& size);

  // What follows stays within this part. At first it is the whole.
  void setArea(const Rect& area);
  void clear(const Color& color);
  void clearDepth();
  // Covers what is as near, too. What is transparent hides nothing that comes later.
  void fill(const Corner& a, const Corner& b, const Corner& c, const Paint& paint);
  // A shadow falls there: `darken` dims what is opaque and as near, once, however many shadows fall on it.
  void shade(const Corner& a, const Corner& b, const Corner& c);
  void darken();
  // Mixes pixels along edges with their neighbours, so that slanting ones have no steps.
  void smoothEdges();

  // 0xAARRGGBB, with the colours multiplied by alpha.
  using Pixel = uint32_t;
  static Pixel toPixel(const Color& color);
  // All of them, the uppermost row first.
  Pixel* pixels() { return pixels_.data(); }
  // Rows are counted from below.
  Pixel* row(int y) { return &pixels_[static_cast<size_t>(size.y - 1 - y) * size.x]; }
  const Pixel* row(int y) const { return &pixels_[static_cast<size_t>(size.y - 1 - y) * size.x]; }
  // The colour at a place from 0 to 1, multiplied by alpha. Beyond the edges it is that of the edge.
  Color at(const Vec2& uv) const;
  Picture picture() const;  // opaque

  const Vec2i size;
  Mat4 seenFrom;  // view and projection of whoever has painted it

 private:
  // Calls visit(index, nearness, middle) for each pixel of a triangle.
  template <class Visit>
  void forEachPixel(const Corner& a, const Corner& b, const Corner& c, Visit visit) const;

  RectInt area_;
  std::vector<Pixel> pixels_;
  std::vector<float> nearest_;  // of what is opaque
  std::vector<float> shaded_;   // the nearness of shadows; empty while there are none
};

}  // namespace engine
