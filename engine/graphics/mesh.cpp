#include "engine/graphics/mesh.h"

namespace engine {

REGISTER_TYPE(Mesh);

Box Mesh::bounds() const {
  if (vertices.empty()) return {};
  Vec3 min = vertices.front(), max = min;
  for (const Vec3& vertex : vertices) {
    min = lowest(min, vertex);
    max = highest(max, vertex);
  }
  return Box::between(min, max);
}

}  // namespace engine
