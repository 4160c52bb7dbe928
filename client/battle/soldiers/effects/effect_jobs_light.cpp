#include "client/battle/soldiers/effects/effect_jobs_light.h"

#include "engine/base/log.h"

namespace client {
namespace {

AffectRetData Moved(const AffectData& effect) {
  return {.position = effect.position,
          .rotation = effect.rotation,
          .localScale = engine::Vec3::one * effect.initScale,
          .endPos = effect.endPos};
}

}  // namespace

void EffectJobsLight::StartJob(const Ref<HubDataPtrArray>& hubs,
                               const Ref<EffectDataPtrArray>& effects) {
  LUA_METHOD(StartJob, hubs, effects);
  const std::vector<AffectData>& records = effects->GetDataArray();
  results_.resize(records.size());
  for (size_t i = 0; i < records.size(); ++i) {
    if (records[i].flags & 1) results_[i] = Moved(records[i]);
  }
}

void EffectJobsLight::AfterJob(const Ref<EffectList>& effects) {
  LUA_METHOD(AfterJob, effects);
  for (int i = 0; i < effects->ArrayCount(); ++i) {
    Ref<Parallal::PEffect> effect = effects->Item(i);
    if (!effect || !effect->isValid()) continue;
    engine::guarded("EffectJobsLight",
                    [&] { effect->SetResultData(results_.at(effect->dataptr->index())); });
  }
}

void EffectJobsLight::Destroy() {
  LUA_METHOD(Destroy);
  results_.clear();
}

}  // namespace client
