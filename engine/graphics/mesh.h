#pragma once
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/math.h"

namespace engine {

// Triangles with what belongs to their corners. A list for the corners is empty or as long as that
// of the vertices.
class Mesh final : public Asset {
 public:
  std::vector<Vec3> vertices;
  std::vector<int> triangles;  // three vertices each, clockwise from the front
  std::vector<Vec3> normals;
  std::vector<Vec4> tangents;
  std::vector<Color> colors;
  std::vector<Vec2> uv;             // places in the material's textures
  std::vector<Vec4> uv2, uv3, uv4;  // more of them, or whatever else the shader reads there
  BOOST_DESCRIBE_CLASS(Mesh, (Asset),
                       (vertices, triangles, normals, tangents, colors, uv, uv2, uv3, uv4), (), ())

  // The smallest box around the vertices.
  Box bounds() const;
  // At each vertex the mean of its triangles, larger ones counting more.
  void computeNormals();
};

}  // namespace engine
