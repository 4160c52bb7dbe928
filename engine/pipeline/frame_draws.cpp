/*
 * Collects draws that belong to no renderer and replays them for each camera that asks. Each
 * request becomes a small command buffer kept beside its material; FrameDraws::draw() executes
 * those whose queue fits, and forget() empties the list. Forgetting must wait until the last
 * camera has drawn, or later cameras would miss the draws.
 */
#include "engine/pipeline/frame_draws.h"

#include "engine/frame/loop.h"

namespace engine {
namespace {

struct FrameDraw {
  Ref<Material> material;
  Ref<CommandBuffer> step;
};

std::vector<FrameDraw>& draws() {
  static auto& draws = Loop::untilEnd<std::vector<FrameDraw>>();
  return draws;
}

// The buffer to write a draw of this material into, and the material's pass to draw; no buffer when
// the material has no surface.
std::pair<Ref<CommandBuffer>, int> next(const Ref<Material>& material) {
  requireMainThread();
  int pass = material ? material->findPass(Shader::surface) : -1;
  if (pass < 0) return {none, pass};
  // The buffer has an empty name, so DrawContext::note() writes its steps without a prefix.
  draws().push_back({material, New<CommandBuffer>("")});
  return {draws().back().step, pass};
}

}  // namespace

void drawMesh(const Ref<Mesh>& mesh, const Mat4& place, const Ref<Material>& material, int part,
              const Ref<PropertyBlock>& block) {
  auto [buffer, pass] = next(material);
  if (buffer) buffer->draw(mesh, place, material, part, pass, block);
}

void drawInstanced(const Ref<Mesh>& mesh, const std::vector<Mat4>& places,
                   const Ref<Material>& material, int part, const Ref<PropertyBlock>& block) {
  auto [buffer, pass] = next(material);
  if (buffer) buffer->drawInstanced(mesh, places, material, part, pass, block);
}

void FrameDraws::draw(const Ref<DrawContext>& context, const FrameData& frame,
                      const DrawFilter& filter) {
  if (!frame.camera || !(frame.camera->layers & 1)) return;
  for (const auto& [material, step] : draws()) {
    if (!material) continue;
    // The queue is read at drawing time, so a change after the request still counts. Matching
    // draws run in the order of the requests, not sorted by queue.
    int queue = material->queue();
    if (filter.queueMin <= queue && queue <= filter.queueMax) context->execute(step);
  }
}

void FrameDraws::forget() { draws().clear(); }

}  // namespace engine
