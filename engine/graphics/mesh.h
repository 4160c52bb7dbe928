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
  std::vector<Vec2> uv;
  BOOST_DESCRIBE_CLASS(Mesh, (Asset), (vertices, triangles, normals, tangents, uv), (), ())

  // The smallest box around the vertices.
  Box bounds() const;
};

}  // namespace engine
