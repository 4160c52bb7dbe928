#pragma once
#include <array>
#include <vector>

#include "engine/math/math.h"

namespace engine {

// A corner in the mesh of a graphic, in the space of its rectangle.
struct UiVertex {
  Vec3 position, normal;
  Vec4 tangent;
  Color32 color;
  std::array<Vec2, 4> uv;

  // Materials of the user interface leave the colour out where the second texture coordinate is
  // this one.
  static constexpr Vec2 gray{2, 2};
};

// The mesh of a graphic while it is built. It goes from the graphic through the mesh
// effects beside it.
class VertexHelper {
 public:
  int vertexCount() const { return static_cast<int>(vertices_.size()); }
  const std::vector<UiVertex>& vertices() const { return vertices_; }
  std::vector<UiVertex>& vertices() { return vertices_; }
  // The numbers of the vertices, three for each triangle.
  const std::vector<int>& indices() const { return indices_; }

  void add(const UiVertex& vertex) { vertices_.push_back(vertex); }
  // Adds a vertex that looks at the viewer.
  void add(const Vec2& position, const Color32& color, const Vec2& uv);
  void addTriangle(int a, int b, int c);
  // Adds four corners with the triangles 0 1 2 and 2 3 0.
  void addQuad(const std::array<UiVertex, 4>& corners);
  // Adds an upright rectangle. Its corners are lower left, upper left, upper right, lower right.
  void addQuad(const Vec2& from, const Vec2& to, const Color32& color, const Vec2& uvFrom,
               const Vec2& uvTo);

  // Takes out all triangles, each with three vertices of its own, which may then be changed,
  // added and left out:
  //   auto triangles = mesh.takeTriangles();
  //   mesh.setTriangles(std::move(triangles));
  // The mesh is empty in between. Who will add copies asks for so many times the room.
  std::vector<UiVertex> takeTriangles(int copies = 1);
  void setTriangles(std::vector<UiVertex> triangles);

  void clear();

 private:
  std::vector<UiVertex> vertices_;
  std::vector<int> indices_;
};

}  // namespace engine
