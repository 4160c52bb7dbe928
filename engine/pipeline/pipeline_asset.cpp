#include "engine/graphics/pipeline.h"

#include "engine/frame/loop.h"

namespace engine {
namespace {

struct Slots {
  Ref<PipelineAsset> graphics, quality;
};

Slots& slots() {
  static Slots& slots = Loop::untilEnd<Slots>();
  return slots;
}

}  // namespace

REGISTER_TYPE(PipelineAsset);

Ref<PipelineAsset> PipelineAsset::graphics() { return slots().graphics; }
void PipelineAsset::setGraphics(const Ref<PipelineAsset>& asset) { slots().graphics = asset; }
Ref<PipelineAsset> PipelineAsset::quality() { return slots().quality; }
void PipelineAsset::setQuality(const Ref<PipelineAsset>& asset) { slots().quality = asset; }

}  // namespace engine
