/*
 * Skews an image by moving the corners of its mesh. The setters store an offset and mark the
 * image, and buildMesh adds the offsets to the vertices that the base class has made.
 */
#include "client/ui/widgets/uskew_image.h"

#include "engine/base/record.h"

namespace client::Vorn::UI {

using engine::Vec3;

Vec3 USkewImage::OffsetLeftButtom() const { LUA_GET(OffsetLeftButtom, offsetLeftButtom); }
void USkewImage::OffsetLeftButtom(const Vec3& offset) {
  LUA_SET(OffsetLeftButtom, offset);
  offsetLeftButtom = offset;
  markAll();
}
Vec3 USkewImage::OffsetRightButtom() const { LUA_GET(OffsetRightButtom, offsetRightButtom); }
void USkewImage::OffsetRightButtom(const Vec3& offset) {
  LUA_SET(OffsetRightButtom, offset);
  offsetRightButtom = offset;
  markAll();
}
Vec3 USkewImage::OffsetLeftTop() const { LUA_GET(OffsetLeftTop, offsetLeftTop); }
void USkewImage::OffsetLeftTop(const Vec3& offset) {
  LUA_SET(OffsetLeftTop, offset);
  offsetLeftTop = offset;
  markAll();
}
Vec3 USkewImage::OffsetRightTop() const { LUA_GET(OffsetRightTop, offsetRightTop); }
void USkewImage::OffsetRightTop(const Vec3& offset) {
  LUA_SET(OffsetRightTop, offset);
  offsetRightTop = offset;
  markAll();
}

void USkewImage::buildMesh(engine::VertexHelper& mesh) {
  LUA_METHOD(buildMesh, mesh);
  UImage::buildMesh(mesh);
  // The order is that of the mesh's vertices, clockwise from the lower left, and not that of the
  // declarations.
  const Vec3 offsets[] = {offsetLeftButtom, offsetLeftTop, offsetRightTop, offsetRightButtom};
  auto& vertices = mesh.vertices();
  for (size_t i = 0; i < vertices.size(); ++i) {
    // From the fourth vertex on, the last offset is used, which keeps the index in range: in a
    // mesh of 8, vertices 3 to 7 move together.
    vertices[i].position += offsets[std::min<size_t>(i, 3)];
  }
}

REGISTER_TYPE(USkewImage);

}  // namespace client::Vorn::UI
