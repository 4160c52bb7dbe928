#pragma once
#include <string>
#include <vector>

#include "engine/graphics/material.h"
#include "engine/graphics/mesh.h"

namespace engine {

// Draws a mesh in this frame alone, without an object in the scene, for every camera that sees the
// layer. The record of the frame tells it by the mesh's name.
void drawMesh(const Ref<Mesh>& mesh, const Mat4& place, const Ref<Material>& material,
              int layer = 0);

// For the pipeline.
struct DrawnMesh {
  std::string name;
  Ref<Mesh> mesh;
  Mat4 place;
  Ref<Material> material;
  int layer;
};
const std::vector<DrawnMesh>& meshesOfFrame();

}  // namespace engine
