// A frame of the job that moves all attack effects, beside the same copies and arithmetic in a bare loop
// over all cores.
#include <benchmark/benchmark.h>

#include <latch>
#include <thread>

#include "client/battle/soldiers/effects/ballistic.h"
#include "client/battle/soldiers/effects/effect_jobs_light.h"
#include "engine/base/pool.h"
#include "engine/testing.h"

namespace client {
namespace {

// Fills stores of hubs and effects and measures how long one pass over all effects takes.
// EffectJob hands the stores to the job, while EffectJobBare copies both arrays and splits the
// calls of Ballistic::CalcTrans over the pool and its own thread. Both start from the same Stores,
// for 512 to 16384 slots.
constexpr float seconds = 0.02f;

// An emitter for eight effects, which are of all kinds and all show.
struct Stores {
  // The number of slots should be a multiple of eight, so that each effect finds its hub: 512
  // slots make 64 hubs.
  explicit Stores(int slots)
      : hubs(New<HubDataPtrArray>(slots / 8)), effects(New<EffectDataPtrArray>(slots)) {
    for (int i = 0; i < slots / 8; ++i) {
      HubData& hub = refCast<HubDataPtr>(hubs->SpawnDataPtr())->dataptr();
      hub.soldierRot = engine::Quat::identity;
      hub.soldierMat = engine::Mat4::identity;
      hub.enmyPos = {static_cast<float>(i), 1, 20};
      hub.enmyRadius = hub.effectScale = 1;
    }
    constexpr BulletType kinds[] = {BulletType::showEffect, BulletType::levelBullet,
                                    BulletType::missileBullet, BulletType::laserBullet,
                                    BulletType::tailBullet};
    for (int i = 0; i < slots; ++i) {
      AffectData& effect = refCast<EffectDataPtr>(effects->SpawnDataPtr())->dataptr();
      // Kinds repeat every five slots and hubs every eight, so the effects of one hub are of mixed
      // kinds.
      effect.type = kinds[i % 5];
      effect.rotation = engine::Quat::identity;
      effect.initDir = {0, 90, 0};
      effect.currTime = 1;
      effect.endTime = 2;
      effect.endPos = {0, 1, 20};
      effect.missileData.rotationRat = effect.missileData.speed = 10;
      // Slots 0 to 7 belong to hub 0, the next eight to hub 1. The largest run has 2048 hubs,
      // which fits into 16 bits.
      effect.hubIdx = static_cast<int16_t>(i / 8);
      effect.flags = 1;
    }
  }

  // Declared first, so it stands before the stores are made and goes after them.
  engine::TestEngine engine;
  Ref<HubDataPtrArray> hubs;
  Ref<EffectDataPtrArray> effects;
};

void EffectJob(benchmark::State& state) {
  Stores stores(static_cast<int>(state.range(0)));
  auto job = New<EffectJobsLight>();
  for (auto _ : state) job->StartJob(stores.hubs, stores.effects, seconds);
}
BENCHMARK(EffectJob)->Arg(512)->Arg(4096)->Arg(16384)->Unit(benchmark::kMicrosecond)->UseRealTime();

void EffectJobBare(benchmark::State& state) {
  const int slots = static_cast<int>(state.range(0));
  Stores stores(slots);
  std::vector<HubData> hubs;
  std::vector<AffectData> effects;
  // Sized beforehand, so each worker writes to its own elements without a lock.
  std::vector<AffectRetData> results(slots);
  const int workers = static_cast<int>(std::thread::hardware_concurrency());
  auto part = [&](int number) {
    // Multiplying before dividing makes neighbouring parts meet without gap or overlap. With 512
    // slots and 6 workers, part 0 covers 0 to 84, part 1 covers 85 to 169, and the last ends at
    // 511.
    for (int i = slots * number / workers; i < slots * (number + 1) / workers; ++i) {
      results[i] = Ballistic::CalcTrans(seconds, hubs[effects[i].hubIdx], effects[i]);
    }
  };
  for (auto _ : state) {
    // The copies belong to the measured work, and are finished before any worker reads them.
    hubs = stores.hubs->GetDataArray();
    effects = stores.effects->GetDataArray();
    // One less than the workers, because this thread does part 0 itself.
    std::latch done(workers - 1);
    for (int i = 1; i < workers; ++i) {
      // The number is captured by value since the loop goes on changing it. The rest is captured
      // by reference, which holds because done.wait() keeps this round from ending early.
      engine::runOnPool([&, i] {
        part(i);
        done.count_down();
      });
    }
    part(0);
    done.wait();
  }
}
// Real time counts here, as the processor time of the calling thread would leave out the work on
// the pool.
BENCHMARK(EffectJobBare)
    ->Arg(512)
    ->Arg(4096)
    ->Arg(16384)
    ->Unit(benchmark::kMicrosecond)
    ->UseRealTime();

}  // namespace
}  // namespace client
