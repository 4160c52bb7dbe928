/*
 * Builds a mesh as a list of vertices and a list of indices, and can unroll it into a plain run of
 * three vertices for each triangle and take such a run back. An effect calls takeTriangles,
 * changes the run and hands it to setTriangles. Between them, the two pass memory on through a
 * spare list for each thread.
 */
#include "engine/ui/vertex_helper.h"

#include <numeric>
#include <utility>

#include "engine/base/error.h"

namespace engine {
namespace {

constexpr Vec3 toViewer{0, 0, -1};
constexpr Vec4 tangent{1, 0, 0, -1};

}  // namespace

void VertexHelper::add(const Vec2& position, const Color32& color, const Vec2& uv) {
  vertices_.push_back({{position.x, position.y, 0}, toViewer, tangent, color, {uv}});
}

void VertexHelper::addTriangle(int a, int b, int c) { indices_.insert(indices_.end(), {a, b, c}); }

void VertexHelper::addQuad(const std::array<UiVertex, 4>& corners) {
  // Read before the corners go in, since the indices count from it: with 8 vertices present they
  // are 8 9 10 10 11 8.
  const int first = vertexCount();
  indices_.insert(indices_.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
  vertices_.insert(vertices_.end(), corners.begin(), corners.end());
}

void VertexHelper::addQuad(const Vec2& from, const Vec2& to, const Color32& color,
                           const Vec2& uvFrom, const Vec2& uvTo) {
  addQuad({{{{from.x, from.y, 0}, toViewer, tangent, color, {uvFrom}},
            {{from.x, to.y, 0}, toViewer, tangent, color, {Vec2{uvFrom.x, uvTo.y}}},
            {{to.x, to.y, 0}, toViewer, tangent, color, {uvTo}},
            {{to.x, from.y, 0}, toViewer, tangent, color, {Vec2{uvTo.x, uvFrom.y}}}}});
}

namespace {

// Memory that the latest mesh with effects had before. The next such mesh takes it.
thread_local std::vector<UiVertex> spare;

}  // namespace

std::vector<UiVertex> VertexHelper::takeTriangles(int copies) {
  std::vector<UiVertex> triangles = std::exchange(spare, {});
  triangles.clear();
  triangles.reserve(indices_.size() * copies);
  // Corners that triangles share are copied, so a quad's 4 vertices become 6. An index out of
  // range throws here.
  for (int index : indices_) triangles.push_back(vertices_.at(index));
  clear();
  return triangles;
}

void VertexHelper::setTriangles(std::vector<UiVertex> triangles) {
  if (triangles.size() % 3 != 0) throw Error("a triangle needs three vertices");
  // After takeTriangles the old list is empty but still owns its memory, which becomes the spare.
  spare = std::exchange(vertices_, std::move(triangles));
  indices_.resize(vertices_.size());
  std::iota(indices_.begin(), indices_.end(), 0);
}

void VertexHelper::clear() {
  vertices_.clear();
  indices_.clear();
}

}  // namespace engine
