/*
 * Turns the drawing requests of passes and command buffers into a written record, and paints
 * renderers as well while a painter is at work. beginPass() opens an entry, and whatever follows
 * reaches it through note(), which also keeps the names of the targets drawn into. Painting and
 * recording share forEachDraw() and sort stably by the same order, so the record names draws in
 * the order in which they are painted. A pass must have begun before the first step is noted.
 */
#include "engine/pipeline/draw_context.h"

#include <algorithm>
#include <optional>
#include <stdexcept>

#include "engine/base/meanwhile.h"
#include "engine/painting/brush.h"
#include "engine/painting/model_painter.h"
#include "engine/painting/surface_look.h"
#include "engine/scene/scene_object.h"

namespace engine {
namespace {

// Finds the queues of materials that have a certain pass. Neighbours mostly share a material, so
// the last one is remembered.
class QueueFinder {
 public:
  explicit QueueFinder(std::string pass) : pass_(std::move(pass)) {}

  // The material's queue; nothing without that pass, or without a material.
  std::optional<int> operator()(const Ref<Material>& material) {
    // The pointer is only compared, never followed later. At first both it and the queue are
    // empty, which is already the right answer for a missing material.
    const Material* present = material.get();
    if (std::exchange(last_, present) == present) return queue_;
    queue_.reset();
    if (present && present->findPass(pass_) >= 0) queue_ = present->queue();
    return queue_;
  }

 private:
  std::string pass_;
  const Material* last_ = nullptr;
  std::optional<int> queue_;
};

// The place of a draw in the order of all: that of its queue. What lies on the ground is under whoever
// stands there, also where both are transparent, and neither hides the other.
int orderOf(int queue, const Box& box) {
  constexpr float flat = 0.05f;
  const bool rises = queue >= firstTransparent && 2 * box.extents.y > flat;
  return 2 * queue + rises;
}

// Calls `visit` with order, renderer and material of each draw that passes the filter.
template <class Visit>
void forEachDraw(const FrameData& frame, const DrawFilter& filter, Visit visit) {
  QueueFinder queueOf(filter.pass);
  const bool allLayers = filter.layers == -1;
  for (const auto& [renderer, box, seen] : frame.renderers) {
    if (!seen || renderer->gone()) continue;
    if (!(renderer->renderingLayers & filter.renderingLayers)) continue;
    if (!allLayers && !(1 << renderer->holder().layer() & filter.layers)) continue;
    for (const Ref<Material>& material : renderer->sharedMaterials) {
      std::optional<int> queue = queueOf(material);
      // A missing material has no queue and ends here, so the dereference below is never reached
      // with none.
      if (!queue || *queue < filter.queueMin || filter.queueMax < *queue) continue;
      visit(orderOf(*queue, box), *renderer, *material);
    }
  }
}

void paint(ModelPainter& painter, const FrameData& frame, const DrawFilter& filter) {
  struct Painted {
    int order;
    const Renderer* renderer;
    const Material* material;
  };
  std::vector<Painted> draws;
  forEachDraw(frame, filter, [&](int order, const Renderer& renderer, const Material& material) {
    draws.push_back({order, &renderer, &material});
  });
  // Stable, so draws of equal order keep the sequence of the frame's list, and a renderer's
  // materials that of their slots.
  std::ranges::stable_sort(draws, {}, &Painted::order);
  for (const Painted& draw : draws) painter.draw(*draw.renderer, *draw.material);
}

}  // namespace

void DrawContext::beginPass(const std::string& camera, const std::string& name) {
  // The size before push_back is the index of the entry added below. The target falls back to the
  // camera's picture, so a target chosen in one pass doesn't carry over into the next.
  place_.pass = passes_.size();
  place_.target = place_.picture;
  Brush::beginPass();
  passes_.push_back({camera, name, {}, 0, {}});
}

void DrawContext::note(const std::string& step, int draws) {
  // Throws if no pass has begun. Steps without draws are written down but add no target, so a
  // target that is merely chosen or cleared isn't listed as drawn into.
  DrawnPass& pass = passes_.at(place_.pass);
  // A buffer that is a pass of its own isn't named again before each step.
  bool named = buffer_.empty() || buffer_ == pass.name;
  pass.steps.push_back(named ? step : buffer_ + ": " + step);
  if (draws == 0) return;
  pass.draws += draws;
  if (std::ranges::count(pass.targets, place_.target) == 0) pass.targets.push_back(place_.target);
}

std::string DrawContext::nameOf(const DrawTarget& target) const {
  if (target.isCamera()) return place_.picture;
  if (!target.name().empty()) {
    if (place_.taken.contains(target.name())) return target.name();
    throw std::runtime_error("No target was taken as " + target.name());
  }
  const RenderTexture& texture = *target.texture();
  if (!texture.name().empty()) return texture.name();
  return "texture " + std::to_string(texture.width) + " x " + std::to_string(texture.height);
}

void DrawContext::take(const std::string& name, const RenderTexture::Description& description) {
  Ref<RenderTexture>& place = place_.taken[name];
  // A second take under the same name gives back the earlier texture first; otherwise its handle
  // would be overwritten without a release.
  engine::release(place);
  place = RenderTexture::temporary(description.size, description.depthBits, description.format,
                                   description.samples, description.filter);
  place->setName(name);
  shaderGlobals().set(name, place);
}

void DrawContext::releaseTaken(const std::string& name) {
  auto found = place_.taken.find(name);
  if (found == place_.taken.end()) return;
  engine::release(found->second);
  place_.taken.erase(found);
}

void DrawContext::releaseAllTaken() {
  // The map is emptied before the first release, and the loop walks the old contents, which live
  // until it ends.
  for (auto& [name, target] : std::exchange(place_.taken, {})) engine::release(target);
}

// Steps run straight from the buffer's own vector, so none of them may clear this buffer or add to
// it. They stay there afterwards, ready to be carried out again.
void DrawContext::execute(const Ref<CommandBuffer>& buffer) {
  Meanwhile named(buffer_, buffer->name());
  for (const CommandBuffer::Step& step : buffer->steps_) step(*this);
}

void DrawContext::draw(const Ref<FrameData>& frame, const DrawFilter& filter) {
  // Only the description is reused; painting happens on every call. The frame isn't compared, so
  // all calls within one pass must bring the same one. The initial SIZE_MAX matches no pass, which
  // makes the first call build its list.
  if (last_.pass != place_.pass || last_.filter != filter) {
    last_ = {place_.pass, filter, listed(*frame, filter)};
  }
  note(last_.list);
  if (ModelPainter* painter = Brush::now()) paint(*painter, *frame, filter);
}

DrawContext::DrawList DrawContext::listed(const FrameData& frame, const DrawFilter& filter) {
  std::vector<Draw> draws;
  draws.reserve(frame.renderers.size());
  forEachDraw(frame, filter, [&](int order, const Renderer& renderer, const Material&) {
    draws.push_back({order, &renderer.holder().ownName()});
  });
  return listed(filter.pass, draws);
}

// Orders casters by queue alone, without the rank for flat things, and takes in those outside the
// camera's view, as their shadows may still fall into it. It writes to the record without
// painting.
void DrawContext::drawCasters(const Ref<FrameData>& frame, const CasterFilter& filter) {
  std::vector<Draw> draws;
  QueueFinder queueOf(Shader::shadowCaster);
  for (const Renderer* renderer : frame->casters(filter)) {
    for (const Ref<Material>& material : renderer->sharedMaterials) {
      std::optional<int> queue = queueOf(material);
      if (queue) draws.push_back({*queue, &renderer->holder().ownName()});
    }
  }
  note(listed(Shader::shadowCaster, draws));
}

DrawContext::DrawList DrawContext::listed(const std::string& pass, std::vector<Draw>& draws) {
  // Without this return, pop_back() below would cut off the colon instead of a last comma. Two
  // draws A and B of pass P become "draw P: A, B" with a count of 2.
  if (draws.empty()) return {};
  if (!std::ranges::is_sorted(draws, {}, &Draw::order)) {
    std::ranges::stable_sort(draws, {}, &Draw::order);
  }
  std::string step = "draw " + pass + ":";
  for (const Draw& draw : draws) {
    step += ' ';
    step += *draw.name;
    step += ',';
  }
  step.pop_back();
  return {std::move(step), static_cast<int>(draws.size())};
}

void DrawContext::note(const DrawList& list) {
  if (list.draws > 0) note(list.step, list.draws);
}

}  // namespace engine
