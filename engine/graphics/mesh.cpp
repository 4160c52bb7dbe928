/*
 * Checks a mesh's lists, measures its box and computes its normals. The box is measured anew at
 * each call unless a KeepBounds stands, which sets the frame that kept boxes are compared with.
 */
#include "engine/graphics/mesh.h"

#include "engine/frame/time.h"

namespace engine {

REGISTER_TYPE(Mesh);

namespace {

int keepsFor = 0;  // the frame in which measured boxes are kept; main thread only

}  // namespace

// Returns what is wrong with the lists, or an empty text when they fit together.
std::string Mesh::slip() const {
  const size_t count = vertices.size();
  if (triangles.size() % 3 != 0) return "each triangle needs three vertices";
  for (int corner : triangles) {
    if (corner < 0 || static_cast<size_t>(corner) >= count)
      return "a triangle has the vertex " + std::to_string(corner) + ", but there are " +
             std::to_string(count) + ", counted from 0";
  }
  auto fits = [&](const auto&... lists) {
    return ((lists.empty() || lists.size() == count) && ...);
  };
  if (fits(normals, tangents, colors, uv, uv2, uv3, uv4)) return "";
  return "normals, tangents, colors and each uv need an item for each vertex";
}

Mesh::KeepBounds::KeepBounds() { keepsFor = Time::frame(); }
Mesh::KeepBounds::~KeepBounds() { keepsFor = 0; }

Box Mesh::bounds() const {
  // The thread is asked first, so other threads touch neither keepsFor nor the kept box.
  if (!onMainThread() || keepsFor == 0) return measure();
  // Vertices changed after this measuring do not show in the kept box until the next frame.
  if (std::exchange(keptIn_, keepsFor) != keepsFor) kept_ = measure();
  return kept_;
}

Box Mesh::measure() const {
  if (vertices.empty()) return {};
  // Starts from a real vertex; starting from zero would stretch the box to the origin.
  Vec3 min = vertices.front(), max = min;
  for (const Vec3& vertex : vertices) {
    min = lowest(min, vertex);
    max = highest(max, vertex);
  }
  return Box::between(min, max);
}

void Mesh::computeNormals() {
  normals.assign(vertices.size(), {});
  for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
    // at() throws for a corner beyond the vertices, so the unchecked access to normals below, a
    // list of the same length, stays in range.
    const Vec3& first = vertices.at(triangles[i]);
    Vec3 side = vertices.at(triangles[i + 1]) - first,
         other = vertices.at(triangles[i + 2]) - first;
    Vec3 normal = cross(side, other);  // the normal is longer for a larger triangle
    for (size_t corner = i; corner < i + 3; ++corner) normals[triangles[corner]] += normal;
  }
  for (Vec3& normal : normals) normal = normalized(normal);
}

}  // namespace engine
