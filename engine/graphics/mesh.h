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
  // Places in the material's textures, or whatever else its shader reads there.
  std::vector<Vec4> uv, uv2, uv3, uv4;
  BOOST_DESCRIBE_CLASS(Mesh, (Asset),
                       (vertices, triangles, normals, tangents, colors, uv, uv2, uv3, uv4), (), ())

  // The smallest box around the vertices.
  Box bounds() const;
  // Until the end of the block, boxes that such a block worked out in the same frame count again: for
  // loops over all that cameras may see.
  class KeepBounds {
   public:
    KeepBounds();
    ~KeepBounds();
  };
  // At each vertex the mean of its triangles, larger ones counting more.
  void computeNormals();

 private:
  Box measure() const;

  mutable Box kept_;
  mutable int keptIn_ = 0;  // that frame
};

}  // namespace engine
