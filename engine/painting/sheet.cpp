/*
 * Fills triangles into an array of pixels, with a second array of the same length that remembers
 * how near each pixel's surface is. Colours are stored multiplied by their alpha, which blending,
 * texture lookups and recolouring all count on. fill() and shade() share forEachPixel(), which
 * finds the covered pixels within the current area. shade() just notes where shadows fall;
 * darken() has to follow once all surfaces are filled and before their depth is cleared, as it
 * compares the two.
 */
#include "engine/painting/sheet.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace engine {
namespace {

using Pixel = Sheet::Pixel;
using Corner = Sheet::Corner;

// Alpha fills the highest bits, so comparing whole pixels compares alpha first: 243 of 255 is
// enough.
constexpr Pixel opaque = 0xf3000000;  // pixels from this alpha on count as opaque

// Multiplies a colour by its alpha. Bright light makes a colour white at most, also where it is
// half transparent.
Color multiplied(const Color& color) {
  float alpha = clamp01(color.a);
  return {clamp01(color.r) * alpha, clamp01(color.g) * alpha, clamp01(color.b) * alpha, alpha};
}

Pixel packed(const Color& multiplied) {
  // Adding a half rounds to the nearest step: 0.5 becomes 128.
  auto part = [](float value) { return static_cast<Pixel>(clamp01(value) * 255 + 0.5f); };
  return part(multiplied.a) << 24 | part(multiplied.r) << 16 | part(multiplied.g) << 8 |
         part(multiplied.b);
}

Color unpacked(Pixel pixel) {
  auto part = [pixel](int shift) { return static_cast<float>(pixel >> shift & 255) / 255; };
  return {part(16), part(8), part(0), part(24)};
}

// Lays one pixel over another, two channels at a time.
Pixel over(Pixel above, Pixel below) {
  if (above >> 24 == 255) return above;
  // The share of the lower pixel that stays, in 256ths: all 256 for alpha 0, 127 for alpha 128. As
  // the upper colour is already multiplied by its alpha, no channel of the sum overflows into the
  // next one.
  Pixel alpha = above >> 24, left = 256 - alpha - (alpha >> 7);
  Pixel evens = (below & 0xff00ff) * left >> 8 & 0xff00ff;
  Pixel odds = (below >> 8 & 0xff00ff) * left & 0xff00ff00;
  return above + evens + odds;
}

// A value that changes evenly over a triangle.
class Slope {
 public:
  // Finds the plane through three values. With corners (0, 0), (10, 0), (0, 10) and values 0, 1, 0
  // it rises by 0.1 per pixel along x. A triangle without area divides by zero, so its slopes must
  // not be read: forEachPixel() and isEven in recolored() see to that.
  Slope(const std::array<const Corner*, 3>& corners, const std::array<float, 3>& values) {
    const Vec2 &a = corners[0]->spot, &b = corners[1]->spot, &c = corners[2]->spot;
    double x1 = b.x - a.x, y1 = b.y - a.y, x2 = c.x - a.x, y2 = c.y - a.y;
    double rise1 = values[1] - values[0], rise2 = values[2] - values[0];
    double area = x1 * y2 - x2 * y1;
    alongX_ = (rise1 * y2 - rise2 * y1) / area;
    alongY_ = (rise2 * x1 - rise1 * x2) / area;
    origin_ = values[0] - alongX_ * a.x - alongY_ * a.y;
  }
  float at(const Vec2& spot) const {
    // The first two parts are the same for all pixels of a row.
    return static_cast<float>(origin_ + alongY_ * spot.y + alongX_ * spot.x);
  }

 private:
  double alongX_, alongY_, origin_;
};

// How places in a texture change over a triangle. In perspective they change evenly only once they
// are multiplied by the scale.
struct TextureSlopes {
  explicit TextureSlopes(const std::array<const Corner*, 3>& corners)
      : scale(of(corners, [](const Corner& c) { return c.scale; })),
        x(of(corners, [](const Corner& c) { return c.uv.x * c.scale; })),
        y(of(corners, [](const Corner& c) { return c.uv.y * c.scale; })) {}
  // Halfway between uv 0 at scale 1 and uv 1 at scale 0.5, this gives 0.25 / 0.75, a third instead
  // of a half, since the far end is squeezed together.
  Vec2 at(const Vec2& spot) const { return Vec2(x.at(spot), y.at(spot)) / scale.at(spot); }

  Slope scale, x, y;

 private:
  static Slope of(const std::array<const Corner*, 3>& corners, auto value) {
    return Slope(corners, {value(*corners[0]), value(*corners[1]), value(*corners[2])});
  }
};

// The first pixel of a row whose middle isn't before a point.
int firstFrom(float point, int from, int to) {
  // 2.3 gives 2 and 2.7 gives 3. Within a row the end of one triangle is the start of its
  // neighbour, so no pixel between them is painted twice or left out.
  return static_cast<int>(
      std::clamp(point + 0.5f, static_cast<float>(from), static_cast<float>(to)));
}

// From where to where a triangle covers a row of pixels.
struct Span {
  float left, right;
};

// Neighbouring triangles find the same point on their common edge.
Span spanOf(const std::array<const Corner*, 3>& corners, float y) {
  // Starts out reversed, so that a row which no edge crosses has an empty span.
  float left = 1e9f, right = -1e9f;
  for (size_t i = 0; i < 3; ++i) {
    Vec2 low = corners[i]->spot, high = corners[(i + 1) % 3]->spot;
    // Skips edges that lie wholly on one side of the row. Level edges are among them, so the
    // division below is never by zero.
    if ((low.y <= y) == (high.y <= y)) continue;
    // Both neighbours then reckon from the same end and round to the same x.
    if (low.y > high.y) std::swap(low, high);
    float x = low.x + (y - low.y) / (high.y - low.y) * (high.x - low.x);
    left = std::min(left, x), right = std::max(right, x);
  }
  return {left, right};
}

}  // namespace

Color withoutHue(const Color& color) {
  // The weights add up to 1, so greys stay as they are. This also holds for colours multiplied by
  // their alpha.
  const float tone = 0.3f * color.r + 0.59f * color.g + 0.11f * color.b;
  return {tone, tone, tone, color.a};
}

Sheet::Sheet(const Vec2i& size)
    : size(size),
      area_{0, 0, size.x, size.y},
      pixels_(static_cast<size_t>(size.x) * size.y),
      nearest_(pixels_.size()) {}

void Sheet::setArea(const Rect& area) {
  // Keeps the area within the sheet, which lets clear() and forEachPixel() write without further
  // checks. On a sheet 100 wide, an area from -10 to 40 becomes one from 0 to 40.
  auto within = [](float value, int most) { return std::clamp(toInt(value), 0, most); };
  int x = within(area.x, size.x), y = within(area.y, size.y);
  area_ = {x, y, within(area.right(), size.x) - x, within(area.top(), size.y) - y};
}

void Sheet::clear(const Color& color) {
  for (int y = area_.y; y < area_.top(); ++y) {
    std::fill_n(row(y) + area_.x, area_.width, toPixel(color));
  }
}

// Nearness 0 is the farthest, so whatever is nearer than that can be painted next.
void Sheet::clearDepth() { std::ranges::fill(nearest_, 0.f); }

template <class Visit>
void Sheet::forEachPixel(const Corner& a, const Corner& b, const Corner& c, Visit visit) const {
  Vec2 u = b.spot - a.spot, v = c.spot - a.spot;
  float area = std::abs(u.x * v.y - u.y * v.x);
  // Written as a negation so that places which aren't numbers are turned away too, along with
  // triangles too thin or too huge to reckon with.
  if (!(area > 1e-6f && area < 1e15f)) return;
  const std::array corners{&a, &b, &c};
  const Slope nearness(corners, {a.nearness, b.nearness, c.nearness});
  int y = firstFrom(std::min({a.spot.y, b.spot.y, c.spot.y}), area_.y, area_.top());
  const int top = firstFrom(std::max({a.spot.y, b.spot.y, c.spot.y}), area_.y, area_.top());
  for (; y < top; ++y) {
    Vec2 middle(0, static_cast<float>(y) + 0.5f);
    const Span span = spanOf(corners, middle.y);
    const int end = firstFrom(span.right, area_.x, area_.right());
    // y counts upwards, while the top row is stored first.
    const size_t first = static_cast<size_t>(size.y - 1 - y) * size.x;
    for (int x = firstFrom(span.left, area_.x, area_.right()); x < end; ++x) {
      middle.x = static_cast<float>(x) + 0.5f;
      visit(first + x, nearness.at(middle), middle);
    }
  }
}

void Sheet::fill(const Corner& a, const Corner& b, const Corner& c, const Paint& paint) {
  auto fillWith = [&](auto colorAt) {
    forEachPixel(a, b, c,
                 [&, pixels = pixels_.data(), nearest = nearest_.data()](size_t i, float near,
                                                                         const Vec2& middle) {
                   constexpr float samePlane = 0.9998f;
                   // The small tolerance lets a surface paint over an earlier one in the same
                   // plane: against 0.5, anything from 0.4999 on passes.
                   if (!paint.showsThrough && near < nearest[i] * samePlane) return;
                   const Pixel shown = colorAt(middle);
                   if (!paint.isClear) pixels[i] = over(shown, pixels[i]);
                   // Half transparent pixels don't count as a surface, so that what is drawn
                   // behind them later still shows. With isClear, just the nearness is written and
                   // the colours stay.
                   if (paint.isClear || shown >= opaque) nearest[i] = near;
                 });
  };
  const Color color = multiplied(paint.color);
  if (!paint.texture) return fillWith([plain = packed(color)](const Vec2&) { return plain; });
  const TextureSlopes places({&a, &b, &c});
  fillWith(
      [&](const Vec2& middle) { return packed(paint.texture->at(places.at(middle)) * color); });
}

void Sheet::shade(const Corner& a, const Corner& b, const Corner& c) {
  // Since darken() empties the array, new places start at 0, which stands for no shadow. Where
  // shadows overlap, the value is replaced, so the ground is darkened once.
  shaded_.resize(pixels_.size());
  forEachPixel(a, b, c, [&](size_t i, float near, const Vec2&) { shaded_[i] = near; });
}

void Sheet::darken() {
  constexpr float sameGround = 0.004f, strength = 0.3f;
  static const Pixel shadow = toPixel({0, 0, 0.05f, strength});
  for (size_t i = 0; i < shaded_.size(); ++i) {
    // Darkens a pixel when its surface is the ground that the shadow lies on. Nearness 0.1 against
    // a shadow at 0.1003 passes; a wall in front at 0.12 stays bright.
    if (shaded_[i] == 0 || std::abs(nearest_[i] / shaded_[i] - 1) > sameGround) continue;
    pixels_[i] = over(shadow, pixels_[i]);
  }
  shaded_.clear();
}

void Sheet::smoothEdges() {
  auto differ = [](Pixel a, Pixel b) {
    constexpr int visible = 24;
    auto part = [&](int shift) {
      return std::abs(static_cast<int>(a >> shift & 255) - static_cast<int>(b >> shift & 255));
    };
    return part(16) + part(8) + part(0) > visible;
  };
  // Averages all four channels at once. The mask removes the bits that the shift moves over from
  // the neighbouring channel.
  auto half = [](Pixel a, Pixel b) { return (a & b) + ((a ^ b) >> 1 & 0x7f7f7f7f); };
  // Rows as they were before their pixels were mixed.
  std::vector<Pixel> above(static_cast<size_t>(size.x)), here = above;
  if (size.y > 0) std::copy_n(pixels(), size.x, above.data());
  for (int y = 1; y + 1 < size.y; ++y) {
    Pixel* const mixed = pixels() + static_cast<size_t>(y) * size.x;
    std::copy_n(mixed, size.x, here.data());
    for (int x = 1; x + 1 < size.x; ++x) {
      // The left and right pixels come from the copy, as mixed[x - 1] may have changed already.
      // The row below hasn't been touched yet.
      const Pixel left = here[x - 1], right = here[x + 1], below = mixed[x + size.x];
      if (left == right && above[x] == below) continue;
      if (!differ(left, right) && !differ(above[x], below)) continue;
      // The pixel keeps half its weight and each of its four neighbours adds an eighth.
      mixed[x] = half(here[x], half(half(left, right), half(above[x], below)));
    }
    above.swap(here);
  }
}

Pixel Sheet::toPixel(const Color& color) { return packed(multiplied(color)); }

Color Sheet::at(const Vec2& uv) const {
  auto inside = [this](float place) {
    if (wrap == Texture::Wrap::Clamp) return std::clamp(place, 0.f, 1.f);
    const float whole = std::floor(place), part = place - whole;
    // Mirror turns odd repeats around: 1.25 becomes 0.75, and -0.25 becomes 0.25.
    return wrap == Texture::Wrap::Mirror && std::fmod(whole, 2.f) != 0 ? 1 - part : part;
  };
  // The middles of pixels lie at halves, so on a sheet 4 wide, 0.5 gives 1.5: an even mix of
  // pixels 1 and 2.
  float x = inside(uv.x) * static_cast<float>(size.x) - 0.5f;
  float y = inside(uv.y) * static_cast<float>(size.y) - 0.5f;
  int left = toInt(std::floor(x)), below = toInt(std::floor(y));
  auto between = [&](int rowBelow) {
    const Pixel* pixels = row(std::clamp(rowBelow, 0, size.y - 1));
    return lerp(unpacked(pixels[std::max(left, 0)]),
                unpacked(pixels[std::min(left + 1, size.x - 1)]), x - static_cast<float>(left));
  };
  return lerp(between(below), between(below + 1), y - static_cast<float>(below));
}

Sheet Sheet::recolored(const std::array<Vec2, 3>& places, const std::array<Color, 3>& by,
                       bool isGray) const {
  std::array<Corner, 3> corners;
  for (size_t i = 0; i < 3; ++i) {
    corners[i].spot = {places[i].x * static_cast<float>(size.x),
                       places[i].y * static_cast<float>(size.y)};
  }
  const Vec2 u = corners[1].spot - corners[0].spot, v = corners[2].spot - corners[0].spot;
  // With one colour, or corners on a line, the first colour is used everywhere and the slopes stay
  // unread.
  const bool isEven = (by[0] == by[1] && by[1] == by[2]) || u.x * v.y == u.y * v.x;
  auto part = [&](float Color::*value) {
    return Slope({&corners[0], &corners[1], &corners[2]},
                 {by[0].*value, by[1].*value, by[2].*value});
  };
  const Slope red = part(&Color::r), green = part(&Color::g), blue = part(&Color::b),
              alpha = part(&Color::a);
  const Color everywhere = multiplied(by[0]);
  auto colorAt = [&](const Vec2& spot) {
    return multiplied({red.at(spot), green.at(spot), blue.at(spot), alpha.at(spot)});
  };
  Sheet result = *this;
  for (int y = 0; y < size.y; ++y) {
    Pixel* const pixels = result.row(y);
    for (int x = 0; x < size.x; ++x) {
      const Vec2 middle{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f};
      // Both factors are multiplied by their alpha, so their product is as well. Beyond the
      // triangle the slopes run on, and multiplied() holds them between 0 and 1.
      const Color color = unpacked(pixels[x]) * (isEven ? everywhere : colorAt(middle));
      pixels[x] = packed(isGray ? withoutHue(color) : color);
    }
  }
  return result;
}

Picture Sheet::picture() const {
  Picture picture{size, {}};
  picture.pixels.resize(pixels_.size());
  for (int y = 0; y < size.y; ++y) {
    std::transform(
        row(y), row(y) + size.x, &picture.pixels[static_cast<size_t>(y) * size.x], [](Pixel pixel) {
          auto part = [pixel](int shift) { return static_cast<uint8_t>(pixel >> shift); };
          // Alpha is dropped and the channels stay as stored, so what is half transparent looks as
          // it would on black.
          return Color32{part(16), part(8), part(0), 255};
        });
  }
  return picture;
}

}  // namespace engine
