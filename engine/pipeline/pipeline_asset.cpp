#include "engine/pipeline/pipeline_asset.h"

#include "engine/base/log.h"
#include "engine/frame/loop.h"

namespace engine {
namespace {

struct State {
  Ref<PipelineAsset> graphics, quality;
  Ref<PipelineAsset> running;  // the settings whose features are created
  std::vector<Ref<RenderFeature>> features;
};

void stopFeatures();

State& state() {
  static State& state = []() -> State& {
    State& made = Loop::untilEnd<State>();
    Loop::atEnd(stopFeatures);
    return made;
  }();
  return state;
}

void stopFeatures() {
  state().running = none;
  for (const Ref<RenderFeature>& feature : std::exchange(state().features, {})) {
    guarded("end of a render feature", [&] { feature->dispose(); });
  }
}

// Ends the running features when other settings are in use now, or when theirs were unloaded.
void stopOthers(const Ref<PipelineAsset>& current) {
  if (state().running != current || !current) stopFeatures();
}

}  // namespace

REGISTER_TYPE(PipelineAsset);

Ref<PipelineAsset> PipelineAsset::graphics() { return state().graphics; }
Ref<PipelineAsset> PipelineAsset::quality() { return state().quality; }
Ref<PipelineAsset> PipelineAsset::current() {
  return state().quality ? state().quality : state().graphics;
}

void PipelineAsset::setGraphics(const Ref<PipelineAsset>& asset) {
  state().graphics = asset;
  stopOthers(current());
}
void PipelineAsset::setQuality(const Ref<PipelineAsset>& asset) {
  state().quality = asset;
  stopOthers(current());
}

std::vector<Ref<RenderFeature>> PipelineAsset::runningFeatures() {
  Ref<PipelineAsset> asset = current();
  stopOthers(asset);
  if (!asset || state().running) return state().features;
  state().running = asset;
  for (const Ref<RenderFeature>& feature : std::vector(asset->features)) {
    bool created = feature && guarded("start of a render feature", [&] { feature->create(asset); });
    if (created) state().features.push_back(feature);
  }
  return state().features;
}

}  // namespace engine
