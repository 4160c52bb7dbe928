/*
 * Keeps the two slots for pipeline assets and runs the features of the one in use. Features are
 * created late, when runningFeatures is first asked for them, and disposed of when the asset in
 * use changes or the engine ends. The field `running` names the asset to which the list of
 * features belongs.
 */
#include "engine/pipeline/pipeline_asset.h"

#include "engine/base/log.h"
#include "engine/frame/loop.h"

namespace engine {
namespace {

struct PipelineState {
  Ref<PipelineAsset> graphics, quality;
  Ref<PipelineAsset> running;  // the settings whose features are created
  std::vector<Ref<RenderFeature>> features;
};

void stopFeatures();

PipelineState& pipelineState() {
  static PipelineState& state = []() -> PipelineState& {
    PipelineState& made = Loop::untilEnd<PipelineState>();
    Loop::atEnd(stopFeatures);
    return made;
  }();
  return state;
}

void stopFeatures() {
  pipelineState().running = none;
  // The list is emptied before the features are disposed of, so code called from dispose finds
  // none running and can't disturb this loop.
  for (const Ref<RenderFeature>& feature : std::exchange(pipelineState().features, {})) {
    guarded("end of a render feature", [&] { feature->dispose(); });
  }
}

// Ends the running features when other settings are in use now, or when theirs were unloaded.
void stopOthers(const Ref<PipelineAsset>& current) {
  if (pipelineState().running != current || !current) stopFeatures();
}

}  // namespace

REGISTER_TYPE(PipelineAsset);

Ref<PipelineAsset> PipelineAsset::graphics() { return pipelineState().graphics; }
Ref<PipelineAsset> PipelineAsset::quality() { return pipelineState().quality; }
Ref<PipelineAsset> PipelineAsset::current() {
  return pipelineState().quality ? pipelineState().quality : pipelineState().graphics;
}

void PipelineAsset::setGraphics(const Ref<PipelineAsset>& asset) {
  pipelineState().graphics = asset;
  // While the quality slot is filled, a change of the graphics slot leaves the current asset the
  // same, and its features run on.
  stopOthers(current());
}
void PipelineAsset::setQuality(const Ref<PipelineAsset>& asset) {
  pipelineState().quality = asset;
  stopOthers(current());
}

std::vector<Ref<RenderFeature>> PipelineAsset::runningFeatures() {
  Ref<PipelineAsset> asset = current();
  stopOthers(asset);
  if (!asset || pipelineState().running) return pipelineState().features;
  // Set before the features are created, so one that fails isn't tried again for the next camera.
  pipelineState().running = asset;
  // Goes through a copy, since create may change the asset's own list.
  for (const Ref<RenderFeature>& feature : std::vector(asset->features)) {
    bool created = feature && guarded("start of a render feature", [&] { feature->create(asset); });
    if (created) pipelineState().features.push_back(feature);
  }
  return pipelineState().features;
}

}  // namespace engine
