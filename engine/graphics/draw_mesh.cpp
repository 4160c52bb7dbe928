/*
 * Collects the meshes drawn in the current frame in one list, which both drawing and reading reach
 * through the same function.
 */
#include "engine/graphics/draw_mesh.h"

#include "engine/frame/loop.h"
#include "engine/frame/time.h"

namespace engine {
namespace {

struct State {
  std::vector<DrawnMesh> meshes;
  int frame = 0;  // that they belong to
};

std::vector<DrawnMesh>& meshes() {
  static State& state = Loop::untilEnd<State>();
  // The exchange stores the new frame and returns the old one, so the first use in a frame, even a
  // mere reading, empties the list.
  if (std::exchange(state.frame, Time::frame()) != Time::frame()) state.meshes.clear();
  return state.meshes;
}

}  // namespace

void drawMesh(const Ref<Mesh>& mesh, const Mat4& place, const Ref<Material>& material, int layer) {
  requireMainThread();
  if (mesh && material) meshes().push_back({mesh->name(), mesh, place, material, layer});
}

const std::vector<DrawnMesh>& meshesOfFrame() { return meshes(); }

}  // namespace engine
