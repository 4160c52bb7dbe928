/*
 * Reshapes a graphic's triangles so that the half or quarter of a symmetric picture fills the
 * whole rectangle. modifyMesh chooses the way by the image's type: tiles stay in place and get
 * flipped texture coordinates, while other meshes are squeezed towards the left or lower edge and
 * then get mirrored copies. The setters only store a value and mark the graphic when the value has
 * changed. SetNativeSize enlarges the rectangle to match, as the picture is just a part of what
 * shows.
 */
#include "client/ui/widgets/umirror_mesh.h"

#include <cmath>

#include "engine/base/log.h"
#include "engine/base/record.h"
#include "engine/scene/fast_cast.h"

namespace client::Vorn::UI::Effects {

using engine::Image;
using engine::Rect;
using engine::UiVertex;
using engine::Vec2;
using engine::Vec3;
using engine::Vec4;

namespace {

using MirrorType = UMirrorMesh::MirrorType;

bool MirrorsX(MirrorType type) { return type != MirrorType::Vertical; }
bool MirrorsY(MirrorType type) { return type != MirrorType::Horizontal; }

}  // namespace

void UMirrorMesh::ApplyGraphicMirrorStyle(int m_Mirror, const Ref<engine::SceneObject>& target) {
  LUA_STATIC(UMirrorMesh, ApplyGraphicMirrorStyle, m_Mirror, target);
  if (!target || m_Mirror < 0 || m_Mirror > 3) return;
  Ref<UMirrorMesh> effect = target->get<UMirrorMesh>();
  if (m_Mirror == 0) return engine::destroyNow(effect);
  if (!effect) effect = target->add<UMirrorMesh>();
  // The argument counts from 1 where the enum counts from 0, so 3 gives Quarter.
  effect->mirrorType(static_cast<MirrorType>(m_Mirror - 1));
}

UMirrorMesh::MirrorType UMirrorMesh::mirrorType() const { LUA_GET(mirrorType, m_MirrorType); }
void UMirrorMesh::mirrorType(MirrorType type) {
  LUA_SET(mirrorType, type);
  if (std::exchange(m_MirrorType, type) != type) markGraphic();
}
bool UMirrorMesh::isReversed() const { LUA_GET(isReversed, m_IsReversed); }
void UMirrorMesh::isReversed(bool reversed) {
  LUA_SET(isReversed, reversed);
  if (std::exchange(m_IsReversed, reversed) != reversed) markGraphic();
}
Ref<engine::Transform> UMirrorMesh::rectTransform() const { LUA_GET(rectTransform, transform()); }

void UMirrorMesh::SetNativeSize(float width, float height) {
  LUA_METHOD(SetNativeSize, width, height);
  if (!graphic()) return;
  // A picture of 100 x 50 makes the rectangle 200 x 50 for Horizontal, 100 x 100 for Vertical and
  // 200 x 100 for Quarter.
  transform()->setSize(engine::Axis::Horizontal, MirrorsX(m_MirrorType) ? 2 * width : width);
  transform()->setSize(engine::Axis::Vertical, MirrorsY(m_MirrorType) ? 2 * height : height);
  markGraphic();
}

namespace {

// Moves a point to half its distance from the edge. The picture's border keeps its size, as far as
// there is room.
float Squeezed(float at, float from, float size, float border) {
  float center = from + size / 2;
  // A border of 60 in a size of 100 would reach past the centre and overlap its own mirrored copy,
  // so its points stop at 50.
  if (border > size / 2 && at >= center) return center;
  // With from 0, size 100 and border 20, points at 0 and 20 stay, and the one at 100 goes to 50.
  return at > from + border ? (at + from) / 2 : at;
}

float TwiceTheArea(const UiVertex* corners) {
  Vec3 a = corners[1].position - corners[0].position, b = corners[2].position - corners[0].position;
  return std::abs(a.x * b.y - a.y * b.x);
}

// Drops triangles of which the rectangle shows nothing. The last triangle takes the place of a
// dropped one, since their order doesn't matter.
void DropFlat(std::vector<UiVertex>& vertices, const Rect& rect) {
  // The limit grows with the rectangle: at 100 x 100 it is 0.01.
  float nothing = rect.width * rect.height * 1e-6f;
  for (size_t i = 0; i < vertices.size();) {
    if (!(TwiceTheArea(&vertices[i]) <= nothing)) {
      i += 3;
      continue;
    }
    // The index stays where it is, because the triangle moved in here hasn't been looked at yet.
    std::copy_n(vertices.end() - 3, 3, vertices.begin() + i);
    vertices.resize(vertices.size() - 3);
  }
}

}  // namespace

void UMirrorMesh::modifyMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(modifyMesh, mesh);
  Ref<engine::Graphic> graphic = this->graphic();
  if (!graphic) return;
  const Image* image = engine::fastCast<Image>(*graphic);
  // A graphic that isn't an Image counts as Simple, so image is there whenever the type is Tiled
  // or Sliced.
  Image::Type type = image ? image->type() : Image::Type::Simple;
  if (type == Image::Type::Filled) {
    return engine::Log::error(
        "不支持Filled 类型的为镜像，遇到请还原下原图 (a picture of the type Filled can't be "
        "mirrored)");
  }
  Rect rect = graphic->pixelRect();
  if (type == Image::Type::Tiled) {
    Vertices vertices = mesh.takeTriangles();
    MirrorTiles(vertices, rect, *image);
    return mesh.setTriangles(std::move(vertices));
  }
  Vec4 border = type == Image::Type::Sliced ? image->drawnBorder(rect) : Vec4();
  // Moves the vertices before they are split up into triangles, so a corner that several triangles
  // share is worked out once.
  Squeeze(mesh.vertices(), rect, border);
  Vertices vertices = mesh.takeTriangles(m_MirrorType == MirrorType::Quarter ? 4 : 2);
  // With a border, whole strips can end up flat on the centre line. They go before Mirror, which
  // would copy them too.
  if (border != Vec4()) DropFlat(vertices, rect);
  Mirror(vertices, rect);
  mesh.setTriangles(std::move(vertices));
}

void UMirrorMesh::Squeeze(Vertices& vertices, const Rect& rect, const Vec4& border) const {
  LUA_METHOD(Squeeze, vertices, rect, border);
  bool x = MirrorsX(m_MirrorType), y = MirrorsY(m_MirrorType);
  for (UiVertex& vertex : vertices) {
    Vec3& at = vertex.position;
    if (x) at.x = Squeezed(at.x, rect.x, rect.width, border.x);
    if (y) at.y = Squeezed(at.y, rect.y, rect.height, border.y);
  }
}

void UMirrorMesh::Mirror(Vertices& vertices, const Rect& rect) const {
  LUA_METHOD(Mirror, vertices, rect);
  Vec2 twice = rect.center() * 2;
  auto append = [&](bool x, bool y, bool backwards) {
    // The count is taken first, since the list grows while the loop reads its old part.
    size_t count = vertices.size();
    vertices.reserve(2 * count);
    for (size_t i = 0; i < count; ++i) {
      // A flip on one axis turns the triangles' winding round, and reading the corners backwards
      // turns it back. A flip on both axes is half a turn, which keeps the winding, so the order
      // stays.
      vertices.push_back(vertices[backwards ? count - 1 - i : i]);
      Vec3& place = vertices.back().position;
      // In a rectangle from 0 to 100 the doubled centre is 100, so 30 goes to 70.
      if (x) place.x = twice.x - place.x;
      if (y) place.y = twice.y - place.y;
    }
  };
  if (m_MirrorType == MirrorType::Quarter) {
    // The first call makes the lower half out of the quarter, the second mirrors that half
    // upwards: 6 vertices become 12, then 24.
    append(true, false, true);
    append(false, true, true);
  } else {
    append(MirrorsX(m_MirrorType) || m_IsReversed, MirrorsY(m_MirrorType) || m_IsReversed,
           !m_IsReversed);
  }
}

void UMirrorMesh::MirrorTiles(Vertices& vertices, const Rect& rect, const Image& image) const {
  LUA_METHOD(MirrorTiles, vertices, rect, image);
  const Ref<engine::Sprite>& sprite = image.shownSprite();
  float scale = image.pixelsPerUnit();
  if (!sprite || scale == 0) return;
  Rect inner = sprite->innerUv();
  Vec2 tile = sprite->size() / scale;
  if (tile.x <= 0 || tile.y <= 0) return;
  auto isOdd = [](float low, float high, float from, float size) {
    // Takes the middle of the triangle, as its edges lie on the borders between tiles, where
    // rounding could go either way. With tiles of 64, a triangle from 64 to 128 has its middle at
    // 96, which gives tile 1, an odd one.
    return engine::toInt(std::floor(((low + high) / 2 - from) / size)) % 2 != 0;
  };
  for (size_t i = 0; i + 2 < vertices.size(); i += 3) {
    UiVertex* corners = &vertices[i];
    auto [left, right] =
        std::minmax({corners[0].position.x, corners[1].position.x, corners[2].position.x});
    auto [below, above] =
        std::minmax({corners[0].position.y, corners[1].position.y, corners[2].position.y});
    bool x = MirrorsX(m_MirrorType) && isOdd(left, right, rect.x, tile.x);
    bool y = MirrorsY(m_MirrorType) && isOdd(below, above, rect.y, tile.y);
    for (int k = 0; k < 3; ++k) {
      Vec2& uv = corners[k].uv[0];
      // Mirrors the coordinate within the sprite's inner part: between 0.25 and 0.75, 0.3 becomes
      // 0.7.
      if (x) uv.x = inner.x + inner.right() - uv.x;
      if (y) uv.y = inner.y + inner.top() - uv.y;
    }
  }
}

REGISTER_TYPE(UMirrorMesh);

}  // namespace client::Vorn::UI::Effects
