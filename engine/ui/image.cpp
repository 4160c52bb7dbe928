/*
 * Turns a sprite into the vertices of a canvas control. The setters compare the new value with the
 * old one and mark the graphic when it differs, and buildMesh() later picks one way of drawing by
 * the image's type. Sliced and tiled images cut their rectangle into spans along both axes, which
 * addGrid() crosses to quads, while filled images draw a part of one quad or a fan of triangles.
 * Sprite pixels become canvas units through pixelsPerUnit(), so the wanted size, the borders and
 * the tiles agree with each other.
 */
#include "engine/ui/image.h"

#include <array>
#include <cmath>

#include "engine/base/record.h"

namespace engine {

REGISTER_TYPE(Image);

void Image::setSprite(const Ref<Sprite>& sprite) {
  if (sprite_.evenIfGone() == sprite.evenIfGone()) return;  // a destroyed sprite has to go, too
  sprite_ = sprite;
  markAll();
}

void Image::setOverrideSprite(const Ref<Sprite>& sprite) {
  if (override_.evenIfGone() == sprite.evenIfGone()) return;
  override_ = sprite;
  markAll();
}

// The meaning of an origin depends on the method: 1 is the right side for Horizontal, but the
// upper left corner for Radial90. An origin kept from the old method would point somewhere else,
// so it goes back to 0.
void Image::setFillMethod(FillMethod method) {
  change(fillMethod_, method);
  change(fillOrigin_, 0);
}

Ref<Texture> Image::mainTexture() const {
  const Ref<Sprite>& sprite = shownSprite();
  return sprite ? sprite->texture : none;
}

// Sizes of an image

float Image::pixelsPerUnit() const {
  const Ref<Sprite>& sprite = shownSprite();
  Canvas* canvas = canvasAbove();
  float own = sprite ? sprite->pixelsPerUnit : 100;
  // A sprite with 200 pixels per unit on a canvas with 100 gives 2, so 200 pixels of it cover 100
  // units. A larger factor makes borders and tiles smaller.
  return divide(own, canvas ? canvas->pixelsPerUnit : 100, 1.0f) * pixelsPerUnitFactor_;
}

void Image::setNativeSize() {
  const Ref<Sprite>& sprite = shownSprite();
  if (!sprite) return;
  Vec2 size = sprite->size();
  float scale = pixelsPerUnit();
  Transform& rectangle = place();
  // With both anchors at one point the size delta is the whole size. Were they apart, the parent's
  // size would add to it.
  rectangle.setAnchorMax(rectangle.anchorMin());
  rectangle.setSizeDelta({divide(size.x, scale), divide(size.y, scale)});
  markAll();
}

Vec2 Image::wantedSize() const {
  const Ref<Sprite>& sprite = shownSprite();
  if (!sprite) return {};
  Vec2 size = sprite->size();
  // The middle of these images stretches or repeats, so they ask for no more than their borders:
  // 10 pixels left and 10 right at a scale of 1 give a width of 20, however wide the sprite is.
  if (type_ == Type::Sliced || type_ == Type::Tiled) {
    size = {sprite->border.x + sprite->border.z, sprite->border.y + sprite->border.w};
  }
  float scale = pixelsPerUnit();
  return {divide(size.x, scale), divide(size.y, scale)};
}

Vec4 Image::drawnBorder(const Rect& rect) const {
  const Ref<Sprite>& sprite = shownSprite();
  float scale = pixelsPerUnit();
  if (!sprite || scale == 0) return {};
  Vec4 border = sprite->border / scale;
  // Borders of 30 and 30 in a room of 40 get the share 40 / 60, so both shrink to 20 and meet
  // without overlap. Borders that fit keep the share 1. The two axes shrink independently of each
  // other.
  auto shareOn = [](float near, float far, float room) {
    const float both = near + far;
    return both > room && both > 0 ? room / both : 1;
  };
  const float x = shareOn(border.x, border.z, rect.width);
  const float y = shareOn(border.y, border.w, rect.height);
  return {border.x * x, border.y * y, border.z * x, border.w * y};
}

// The part of the image's rectangle that is drawn: without the clear edges that were cut off the
// sprite, and in the sprite's own proportions if the image keeps them.
Rect Image::drawnRect(const Sprite& sprite) const {
  Rect rect = pixelRect();
  Vec2 size = sprite.size();
  // Both sizes are divisors further down.
  if (size.x <= 0 || size.y <= 0) return rect;
  if (preservesAspect_ && rect.width > 0 && rect.height > 0) {
    Vec2 pivot = place().pivot();
    float ratio = size.x / size.y;
    // The sprite is wider in proportion than the rectangle, so the width stays and the height
    // shrinks. A sprite of 200 x 100 in a rectangle of 100 x 100 gets the height 50, and a pivot
    // of 0.5 moves it up by 25, to the middle.
    if (ratio > rect.width / rect.height) {
      float height = rect.width / ratio;
      rect.y += (rect.height - height) * pivot.y;
      rect.height = height;
    } else {
      float width = rect.height * ratio;
      rect.x += (rect.width - width) * pivot.x;
      rect.width = width;
    }
  }
  // The padding counts in sprite pixels, so it is scaled by the units that one pixel covers here.
  // If 100 pixels fill 50 units, a cut of 10 pixels on the left moves that edge by 5.
  const Vec4& cut = sprite.padding;
  float wide = rect.width / size.x, high = rect.height / size.y;
  return {rect.x + cut.x * wide, rect.y + cut.y * high, rect.width - (cut.x + cut.z) * wide,
          rect.height - (cut.y + cut.w) * high};
}

// Meshes of the kinds of images

void Image::buildMesh(VertexHelper& mesh) {
  const Ref<Sprite>& sprite = shownSprite();
  if (!sprite) return Graphic::buildMesh(mesh);
  // A sliced image without a border has nothing to keep unstretched and goes on to the single quad
  // below. So does a filled image whose amount is 1, whatever its method.
  if (type_ == Type::Sliced && !(sprite->border == Vec4())) return buildSliced(mesh, *sprite);
  if (type_ == Type::Tiled) return buildTiled(mesh, *sprite);
  Rect rect = drawnRect(*sprite), uv = sprite->outerUv();
  if (type_ == Type::Filled && fillAmount_ < 1) return buildFilled(mesh, rect, uv);
  mesh.addQuad({rect.x, rect.y}, {rect.right(), rect.top()}, toColor32(color()), {uv.x, uv.y},
               {uv.right(), uv.top()});
}

void Image::addGrid(VertexHelper& mesh, std::span<const Span> columns,
                    std::span<const Span> rows) const {
  Color32 tone = toColor32(color());
  for (const Span& x : columns) {
    for (const Span& y : rows) {
      // A quad belongs to the centre when it is inner on both axes; one that is inner on a single
      // axis is an edge. A sliced image thus has 9 quads with its centre and 8 without.
      if (!fillsCenter_ && x.inner && y.inner) continue;
      mesh.addQuad({x.from, y.from}, {x.to, y.to}, tone, {x.uvFrom, y.uvFrom}, {x.uvTo, y.uvTo});
    }
  }
}

// Works on the whole rectangle, not on drawnRect(), because the cut-off edges may shorten the
// outer spans but must not move the border lines. From 0 to 100 with borders of 10 and cuts of 2,
// the spans are 2 to 10, 10 to 90 and 90 to 98.
void Image::buildSliced(VertexHelper& mesh, const Sprite& sprite) const {
  Rect rect = pixelRect(), outer = sprite.outerUv(), inner = sprite.innerUv();
  Vec4 border = drawnBorder(rect), cut = sprite.padding / pixelsPerUnit();
  auto spans = [](float from, float to, float near, float far, float nearCut, float farCut,
                  float uvFrom, float uvTo, float uvNear, float uvFar) {
    return std::array<Span, 3>{{{from + nearCut, from + near, uvFrom, uvNear, false},
                                {from + near, to - far, uvNear, uvFar, true},
                                {to - far, to - farCut, uvFar, uvTo, false}}};
  };
  addGrid(mesh,
          spans(rect.x, rect.right(), border.x, border.z, cut.x, cut.z, outer.x, outer.right(),
                inner.x, inner.right()),
          spans(rect.y, rect.top(), border.y, border.w, cut.y, cut.w, outer.y, outer.top(), inner.y,
                inner.top()));
}

void Image::buildTiled(VertexHelper& mesh, const Sprite& sprite) const {
  Rect rect = pixelRect(), outer = sprite.outerUv(), inner = sprite.innerUv();
  Vec4 border = drawnBorder(rect);
  float scale = pixelsPerUnit();
  Vec2 whole = sprite.size();
  // A tile is the sprite without its borders, in units. The borders are drawn once, along the
  // edges.
  Vec2 tile{divide(whole.x - sprite.border.x - sprite.border.z, scale),
            divide(whole.y - sprite.border.y - sprite.border.w, scale)};
  Vec2 room{rect.width - border.x - border.z, rect.height - border.y - border.w};
  // Tiles without a size, or too many for a mesh, become larger.
  constexpr float most = 100;  // the most tiles on each axis
  // A room of 1000 with tiles of 5 would need 200 of them, so the tiles grow to 10 and 100 are
  // left.
  tile.x = std::max({tile.x, room.x / most, 0.01f});
  tile.y = std::max({tile.y, room.y / most, 0.01f});
  auto spans = [](float from, float to, float near, float far, float tile, float uvFrom, float uvTo,
                  float uvNear, float uvFar) {
    std::vector<Span> spans;
    if (near > 0) spans.push_back({from, from + near, uvFrom, uvNear, false});
    float end = to - far;
    // Places are multiplied out from the start, so rounding errors don't add up from tile to tile.
    // The small tolerance keeps such an error from adding a sliver of a tile at the end.
    for (int i = 0; from + near + i * tile < end - 0.001f; ++i) {
      float begin = from + near + i * tile, next = std::min(begin + tile, end);
      // The last tile is cut, not squeezed. Tiles of 30 in a room of 100 begin at 0, 30, 60 and
      // 90, and the last one is 10 wide and shows the first third of the texture part.
      spans.push_back({begin, next, uvNear, lerp(uvNear, uvFar, (next - begin) / tile), true});
    }
    if (far > 0) spans.push_back({end, to, uvFar, uvTo, false});
    return spans;
  };
  addGrid(mesh,
          spans(rect.x, rect.right(), border.x, border.z, tile.x, outer.x, outer.right(), inner.x,
                inner.right()),
          spans(rect.y, rect.top(), border.y, border.w, tile.y, outer.y, outer.top(), inner.y,
                inner.top()));
}

void Image::buildFilled(VertexHelper& mesh, const Rect& rect, const Rect& uv) const {
  // Written as a negation so that an amount that is not a number draws nothing, either.
  if (!(fillAmount_ > 0.001f)) return;
  if (fillMethod_ != FillMethod::Horizontal && fillMethod_ != FillMethod::Vertical) {
    return buildRadial(mesh, rect, uv);
  }
  bool far = fillOrigin_ == 1, across = fillMethod_ == FillMethod::Horizontal;
  // An amount of 0.25 covers 0 to 0.25 from the near side, and 0.75 to 1 from the far one.
  float from = far ? 1 - fillAmount_ : 0, to = far ? 1 : fillAmount_;
  auto part = [&](const Rect& whole) {
    return across ? Rect{whole.x + whole.width * from, whole.y, whole.width * (to - from),
                         whole.height}
                  : Rect{whole.x, whole.y + whole.height * from, whole.width,
                         whole.height * (to - from)};
  };
  // The same share is taken from the rectangle and from the texture, so a growing amount uncovers
  // the picture instead of stretching it.
  Rect shown = part(rect), seen = part(uv);
  mesh.addQuad({shown.x, shown.y}, {shown.right(), shown.top()}, toColor32(color()),
               {seen.x, seen.y}, {seen.right(), seen.top()});
}

namespace {

// Where a ray from a point inside the unit square leaves it.
Vec2 border(const Vec2& from, float degrees) {
  float x = std::cos(degrees * degreesToRadians), y = std::sin(degrees * degreesToRadians);
  // No way through the unit square is longer than its diagonal, about 1.41, so 2 lies beyond every
  // wall and the nearer wall replaces it. A direction almost parallel to a wall skips it, which
  // avoids dividing by nearly 0. From the centre at 0 degrees the way is 0.5, to the point (1,
  // 0.5).
  float way = 2;
  if (std::abs(x) > 1e-5f) way = std::min(way, ((x > 0 ? 1 : 0) - from.x) / x);
  if (std::abs(y) > 1e-5f) way = std::min(way, ((y > 0 ? 1 : 0) - from.y) / y);
  return {clamp01(from.x + x * way), clamp01(from.y + y * way)};
}

}  // namespace

// Draws a filled image as a fan round a corner, the middle of an edge or the centre.
void Image::buildRadial(VertexHelper& mesh, const Rect& rect, const Rect& uv) const {
  // The order of both tables is the order of the fill origins, so neither can be rearranged alone.
  // The mask below keeps the index between 0 and 3.
  static constexpr Vec2 corners[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
  static constexpr Vec2 edges[] = {{0.5f, 0}, {0, 0.5f}, {0.5f, 1}, {1, 0.5f}};
  int origin = fillOrigin_ & 3;
  Vec2 pivot{0.5f, 0.5f};
  // Angles in degrees, counter-clockwise from the right.
  float whole = 360, first = 90.0f * origin - 90;
  if (fillMethod_ != FillMethod::Radial360) {
    bool atCorner = fillMethod_ == FillMethod::Radial90;
    pivot = atCorner ? corners[origin] : edges[origin];
    whole = atCorner ? 90 : 180;
    first = -90.0f * origin;
  }
  float step = whole * fillAmount_;
  // A clockwise fill keeps the end of the range and grows towards its start. Round the lower left
  // corner with an amount of 0.25 it covers 67.5 to 90 degrees; counter-clockwise it covers 0 to
  // 22.5.
  float from = fillsClockwise_ ? first + whole - step : first, to = from + step;

  std::vector<float> stops{from};
  // The fan needs a point at each corner of the rectangle that it passes, or a triangle would cut
  // that corner off. Half a clockwise Radial360 from the bottom runs from 90 to 270 degrees and
  // gets stops at 135 and 225. The angles are first turned into the full circle after the start,
  // so that they compare with its end. A corner that is the pivot itself has no direction.
  for (const Vec2& corner : corners) {
    Vec2 way = corner - pivot;
    if (way == Vec2()) continue;
    float degrees = std::atan2(way.y, way.x) * radiansToDegrees;
    while (degrees <= from) degrees += 360;
    while (degrees - 360 > from) degrees -= 360;
    if (degrees < to) stops.push_back(degrees);
  }
  std::sort(stops.begin(), stops.end());
  stops.push_back(to);

  Color32 tone = toColor32(color());
  auto add = [&](const Vec2& at) {
    mesh.add(Vec2{rect.x + rect.width * at.x, rect.y + rect.height * at.y}, tone,
             Vec2{uv.x + uv.width * at.x, uv.y + uv.height * at.y});
  };
  // The mesh may hold vertices already, so the triangles count from here.
  int center = mesh.vertexCount();
  add(pivot);
  for (float stop : stops) add(border(pivot, stop));
  // The outer points run counter-clockwise, and naming the later one first winds the triangles
  // clockwise.
  for (int i = center + 1; i + 1 < mesh.vertexCount(); ++i) mesh.addTriangle(center, i + 1, i);
}

}  // namespace engine
