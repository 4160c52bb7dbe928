// What one call costs beside thousands of others that don't matter to it: it must not grow with them. Bare: alone.
#include <benchmark/benchmark.h>

#include "client/core/event_manager.h"
#include "client/core/singletons.h"
#include "engine/scene/physics.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"
#include "engine/ui/ui.h"

namespace {

using namespace client;

// The size of the crowd comes from state.range(0): most functions are registered twice, once with
// thousands and once with 0 under a Bare name. PostToListeners differs, as it reports a rate per
// listener, and the two heap benchmarks set a test against a limit beside a full count. Crowds are
// built before the timed loops, and the event benchmarks end by forgetting the singletons, so that
// no listeners stay for the next run.
struct Listener : Object {
  void Hear(const Ref<IMessage>&) {}
  MessageListener Ear() { return {this, &Listener::Hear}; }
};

void AddAndRemoveListener(benchmark::State& state) {
  constexpr EEventType event = EEventType::OnAppPaused;
  Ref<EventManager> bus = EventManager::Instance();
  std::vector<Ref<Listener>> others(state.range(0));
  for (auto& other : others) bus->AddListener(event, (other = New<Listener>())->Ear());
  auto one = New<Listener>();
  for (auto _ : state) {
    // Ear() makes a new value at each call, so the removal has to match it by object and method;
    // otherwise the crowd would grow with every round.
    bus->AddListener(event, one->Ear());
    bus->RemoveListener(event, one->Ear());
  }
  Singletons::ForgetAll();
}
BENCHMARK(AddAndRemoveListener)->Arg(5000);
BENCHMARK(AddAndRemoveListener)->Name("AddAndRemoveListenerBare")->Arg(0);

void PostToListeners(benchmark::State& state) {
  constexpr EEventType event = EEventType::OnAppPaused;
  Ref<EventManager> bus = EventManager::Instance();
  std::vector<Ref<Listener>> all(state.range(0));
  for (auto& one : all) bus->AddListener(event, (one = New<Listener>())->Ear());
  for (auto _ : state) bus->PostMessage(event);
  state.SetItemsProcessed(state.iterations() * state.range(0));
  Singletons::ForgetAll();
}
BENCHMARK(PostToListeners)->Arg(5000);

void RayBesideOtherLayers(benchmark::State& state) {
  engine::TestEngine engine;
  for (int i = 0; i <= state.range(0); ++i) {
    auto box = engine::createObject("Box");
    box->add<engine::BoxCollider>();
    // Box 0 keeps layer 0, the one bit in the ray's mask of 1, while the others get layers 1 to
    // 31. The <= of the loop leaves that box to be hit even when the argument is 0.
    if (i > 0) box->setLayer(1 + i % 31);
  }
  for (auto _ : state) {
    benchmark::DoNotOptimize(engine::rayNearest({{0, 10, 0}, {0, -1, 0}}, engine::endless, 1));
  }
}
BENCHMARK(RayBesideOtherLayers)->Arg(5000);
BENCHMARK(RayBesideOtherLayers)->Name("RayBesideOtherLayersBare")->Arg(0);

void MarkForLayoutBesideOthers(benchmark::State& state) {
  engine::TestEngine engine;
  std::vector<Ref<engine::SceneObject>> elements;
  for (int i = 0; i <= state.range(0); ++i) {
    elements.push_back(engine::createObject("Element"));
    engine::markForLayout(elements.back()->transform());
  }
  // The element was marked while the list was built, so this times a repeated mark; nothing is
  // laid out in between.
  for (auto _ : state) engine::markForLayout(elements.back()->transform());
}
BENCHMARK(MarkForLayoutBesideOthers)->Arg(20000);
BENCHMARK(MarkForLayoutBesideOthers)->Name("MarkForLayoutBesideOthersBare")->Arg(0);

// The heap is full of small holes, as after an hour of play.
template <class Ask>
void AskHeap(benchmark::State& state, Ask&& ask) {
  std::vector<std::unique_ptr<std::array<char, 200>>> blocks(400000);
  for (auto& block : blocks) block = std::make_unique<std::array<char, 200>>();
  // Frees every second block after all were made, so the 200,000 holes lie among blocks still in
  // use.
  for (size_t i = 0; i < blocks.size(); i += 2) blocks[i].reset();
  for (auto _ : state) benchmark::DoNotOptimize(ask());
}
void HeapLimit(benchmark::State& state) {
  // The int64_t is needed, since 4 << 30 does not fit into a 32-bit int.
  AskHeap(state, [] { return engine::heapAbove(int64_t{4} << 30); });
}
BENCHMARK(HeapLimit);
// Counts all that the heap holds.
void HeapLimitBare(benchmark::State& state) { AskHeap(state, engine::heapBytes); }
BENCHMARK(HeapLimitBare);

}  // namespace
