/*
 * Computes new places for the shown effects on worker threads and then hands them out, with the
 * slot of an effect's record as the link between both steps, so no record may change its slot
 * between StartJob and AfterJob.
 */
#include "client/battle/soldiers/effects/effect_jobs_light.h"

#include "client/battle/soldiers/effects/ballistic.h"
#include "engine/base/jobs.h"

namespace client {
namespace {

constexpr int batch = 128;  // slots that a worker takes at a time

AffectRetData Kept(const AffectData& effect) {
  return {.position = effect.position,
          .rotation = effect.rotation,
          .localScale = engine::Vec3::one * effect.initScale,
          .endPos = effect.endPos};
}

}  // namespace

void EffectJobsLight::StartJob(const Ref<HubDataPtrArray>& hubs,
                               const Ref<EffectDataPtrArray>& effects, float deltaTime) {
  LUA_METHOD(StartJob, hubs, effects, deltaTime);
  const std::vector<HubData>& emitters = hubs->GetDataArray();
  const std::vector<AffectData>& records = effects->GetDataArray();
  // Sized before the workers start, so each call of `move` writes to its own element and needs no
  // lock.
  results_.resize(records.size());
  auto move = [&emitters, &records, &results = results_, deltaTime](int slot) {
    const AffectData& effect = records[slot];
    // A hidden effect's result stays stale; AfterJob passes it over by the same flag.
    if (!(effect.flags & 1)) return;
    results[slot] = effect.hubIdx < 0
                        ? Kept(effect)
                        : Ballistic::CalcTrans(deltaTime, emitters[effect.hubIdx], effect);
  };
  // The wait is needed because `move` refers to local names and to the stores' own memory.
  engine::parallelFor(static_cast<int>(records.size()), batch, move).wait();
}

void EffectJobsLight::AfterJob(const Ref<EffectList>& effects) {
  LUA_METHOD(AfterJob, effects);
  effects->ForEach([this](Parallal::PEffect& effect) {
    if (effect.isValid()) effect.SetResultData(results_.at(effect.dataptr->index()));
  });
}

void EffectJobsLight::Destroy() {
  LUA_METHOD(Destroy);
  results_.clear();
}

}  // namespace client
