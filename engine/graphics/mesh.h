#pragma once
#include <vector>

#include "engine/assets/asset.h"
#include "engine/math/math.h"

namespace engine {

// A shape of triangles, with what belongs to their corners. Each list for the corners is empty or
// as long as that of the vertices.
class Mesh final : public Asset {
 public:
  std::vector<Vec3> vertices;
  std::vector<int> triangles;  // three vertices each, clockwise when seen from the front
  std::vector<Vec3> normals;
  std::vector<Vec4> tangents;
  std::vector<Color> colors;
  // For each vertex its place in the material's textures, or whatever else the shader reads there.
  std::vector<Vec4> uv, uv2, uv3, uv4;
  std::string slip() const;
  BOOST_DESCRIBE_CLASS(Mesh, (Asset),
                       (vertices, triangles, normals, tangents, colors, uv, uv2, uv3, uv4), (), ())

  // The smallest box around all vertices.
  Box bounds() const;
  // As long as a KeepBounds stands, a mesh measures its box at most once a frame. For loops over
  // everything that cameras may see.
  class KeepBounds {
   public:
    KeepBounds();
    ~KeepBounds();
  };
  // Gives each vertex the mean normal of its triangles, to which larger triangles add more.
  void computeNormals();

 private:
  Box measure() const;

  mutable Box kept_;
  mutable int keptIn_ = 0;  // the frame in which the box was measured
};

}  // namespace engine
