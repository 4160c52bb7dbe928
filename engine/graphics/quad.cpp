/*
 * Builds a square object from four corners and two triangles, with a renderer and a flat collider
 * of the same size.
 */
#include "engine/graphics/quad.h"

#include "engine/graphics/renderer.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"

namespace engine {

Ref<SceneObject> createQuad(const std::string& name) {
  Ref<SceneObject> quad = createObject(name);
  auto mesh = New<Mesh>();
  mesh->setName("Quad");
  // The corners go from lower left clockwise as seen from negative z, where the normals point;
  // triangles and uv rely on this order.
  mesh->vertices = {{-0.5f, -0.5f, 0}, {-0.5f, 0.5f, 0}, {0.5f, 0.5f, 0}, {0.5f, -0.5f, 0}};
  mesh->triangles = {0, 1, 2, 2, 3, 0};
  mesh->normals.assign(4, {0, 0, -1});
  mesh->uv = {{0, 0, 0, 0}, {0, 1, 0, 0}, {1, 1, 0, 0}, {1, 0, 0, 0}};
  quad->add<MeshRenderer>()->mesh = mesh;
  quad->add<BoxCollider>()->size = {1, 1, 0};
  return quad;
}

}  // namespace engine
