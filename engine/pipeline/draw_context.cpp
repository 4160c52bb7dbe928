#include "engine/pipeline/draw_context.h"

#include <algorithm>
#include <stdexcept>

#include "engine/scene/scene_object.h"

namespace engine {

void DrawContext::beginPass(const std::string& camera, const std::string& name) {
  place_.pass = passes_.size();
  place_.target = place_.picture;
  passes_.push_back({camera, name, {}, 0, {}});
}

void DrawContext::note(const std::string& step, int draws) {
  DrawnPass& pass = passes_.at(place_.pass);
  // A buffer that is a pass of its own is named already.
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
  for (auto& [name, target] : std::exchange(place_.taken, {})) engine::release(target);
}

void DrawContext::execute(const Ref<CommandBuffer>& buffer) {
  std::string outer = std::exchange(buffer_, buffer->name());
  struct Back {
    std::string &place, &value;
    ~Back() { place = std::move(value); }
  } back{buffer_, outer};
  for (const CommandBuffer::Step& step : buffer->steps_) step(*this);
}

void DrawContext::draw(const Ref<FrameData>& frame, const DrawFilter& filter) {
  std::vector<Draw> draws;
  for (const Ref<Renderer>& renderer : frame->renderers) {
    if (!renderer || !(renderer->renderingLayers & filter.renderingLayers)) continue;
    Ref<SceneObject> object = renderer->object();
    if (!(1 << object->layer() & filter.layers)) continue;
    for (const Ref<Material>& material : renderer->sharedMaterials) {
      if (!material || material->findPass(filter.pass) < 0) continue;
      int queue = material->queue();
      if (filter.queueMin <= queue && queue <= filter.queueMax) {
        draws.push_back({queue, &object->ownName()});
      }
    }
  }
  noteDraws(filter.pass, draws);
}

void DrawContext::drawCasters(const Ref<FrameData>& frame, const CasterFilter& filter) {
  std::vector<Draw> draws;
  for (const Ref<Renderer>& renderer : frame->casters(filter)) {
    for (const Ref<Material>& material : renderer->sharedMaterials) {
      if (!material || material->findPass(Shader::shadowCaster) < 0) continue;
      draws.push_back({material->queue(), &renderer->object()->ownName()});
    }
  }
  noteDraws(Shader::shadowCaster, draws);
}

void DrawContext::noteDraws(const std::string& pass, std::vector<Draw>& draws) {
  if (draws.empty()) return;
  if (!std::ranges::is_sorted(draws, {}, &Draw::queue)) {
    std::ranges::stable_sort(draws, {}, &Draw::queue);
  }
  std::string step = "draw " + pass + ":";
  for (const Draw& draw : draws) {
    step += ' ';
    step += *draw.name;
    step += ',';
  }
  step.pop_back();
  note(step, static_cast<int>(draws.size()));
}

}  // namespace engine
