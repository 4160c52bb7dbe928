/*
 * Builds a level ring, or a part of one, from pairs of outer and inner corners, with two triangles
 * between neighbouring pairs; without segments or radius the mesh stays empty.
 */
#include "client/battle/armies/ring_mesh.h"

#include <cmath>

namespace client {

void MakeRing(engine::Mesh& mesh, float radius, float innerRadius, float angle, float height,
              int segments) {
  for (auto* corners : {&mesh.uv, &mesh.uv2}) corners->clear();
  mesh.vertices.clear();
  mesh.triangles.clear();
  if (segments <= 0 || radius <= 0) return;
  for (int k = 0; k <= segments; ++k) {
    float share = static_cast<float>(k) / static_cast<float>(segments);
    // Runs from the full angle down to 0 while share rises from 0 to 1.
    float at = angle * (1 - share);
    for (float distance : {radius, innerRadius}) {
      float x = std::cos(at) * distance, z = std::sin(at) * distance;
      mesh.vertices.push_back({x, height, z});
      mesh.uv.push_back({x / radius * 0.5f + 0.5f, z / radius * 0.5f + 0.5f, 0, 0});
    }
    mesh.uv2.push_back({share, 1, 0, 0});
    mesh.uv2.push_back({share, 0, 0, 0});
  }
  for (int k = 0; k < segments; ++k) {
    int c = 2 * k;
    // The first step makes the triangles 0, 3, 1 and 2, 3, 0.
    mesh.triangles.insert(mesh.triangles.end(), {c, c + 3, c + 1, c + 2, c + 3, c});
  }
}

}  // namespace client
