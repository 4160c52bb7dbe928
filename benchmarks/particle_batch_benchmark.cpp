// The workers' share of a frame with 20 batches of 10 members with 100 particles each, beside the bare
// matrix products: out of each member into the world, and from there into its batch.
#include <benchmark/benchmark.h>

#include "client/presentation/effects/batch_ps_data.h"
#include "engine/testing.h"

namespace {

using engine::Mat4;
using engine::Vec3;

// Times 20,000 particles on their way from member space through the world into the space of their
// batch. One benchmark leaves this to BringIntoBatch on prepared buffers, the other multiplies
// each position by the same two matrices in a plain loop. Place supplies the matrices of members
// and batches alike, so both sides do their work on equal transforms.
constexpr int groups = 20, members = 10, particles = 100;

Mat4 Place(int number) {
  return engine::moveTurnScale({static_cast<float>(number), 1, 2}, engine::fromEuler(0, 30, 0),
                               Vec3::one);
}

void ParticleBatches(benchmark::State& state) {
  engine::TestEngine engine;
  std::vector<engine::Ref<client::CalData>> buffers;
  for (int i = 0; i < groups; ++i) {
    auto buffer = engine::New<client::CalData>();
    buffer->IsSimulateLocal = true;
    buffer->AliveCount = members * particles;
    buffer->PsDatas.resize(buffer->AliveCount);
    // The portions together must cover AliveCount: 10 of 100 make 1000. Members are numbered
    // through all batches, so member 4 of batch 3 gets Place(34).
    for (int j = 0; j < members; ++j) {
      buffer->portions.push_back({particles, Place(i * members + j), engine::Quat::identity});
    }
    buffer->Space = engine::inverse(Place(i));
    buffers.push_back(buffer);
  }
  for (auto _ : state) {
    for (auto& buffer : buffers) client::BringIntoBatch(*buffer);
  }
  state.SetItemsProcessed(state.iterations() * groups * members * particles);
}
BENCHMARK(ParticleBatches)->Unit(benchmark::kMicrosecond);

void ParticleBatchesBare(benchmark::State& state) {
  std::vector<std::vector<engine::Particle>> all(groups * members);
  std::vector<Mat4> places, spaces;
  for (int i = 0; i < groups * members; ++i) {
    all[i].resize(particles);
    places.push_back(Place(i));
    // The division finds the batch of a member: 34 / 10 is 3, the same pairing as above.
    spaces.push_back(engine::inverse(Place(i / members)));
  }
  for (auto _ : state) {
    for (int i = 0; i < groups * members; ++i) {
      for (engine::Particle& one : all[i]) {
        one.position = transformPoint(spaces[i], transformPoint(places[i], one.position));
      }
    }
  }
  state.SetItemsProcessed(state.iterations() * groups * members * particles);
}
BENCHMARK(ParticleBatchesBare)->Unit(benchmark::kMicrosecond);

}  // namespace
