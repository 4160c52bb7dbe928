#include "engine/graphics/renderer.h"

#include "engine/base/record.h"
#include "engine/scene/transform.h"

namespace engine {

REGISTER_TYPE(MeshRenderer);
REGISTER_TYPE(SkinnedRenderer);

namespace {

Box placed(const Ref<Mesh>& mesh, const Transform& place) {
  return transformed(place.localToWorld(), mesh ? mesh->bounds() : Box{});
}

}  // namespace

Box MeshRenderer::worldBox() const { return placed(mesh, *transform()); }
Box SkinnedRenderer::worldBox() const { return placed(mesh, *transform()); }

}  // namespace engine
