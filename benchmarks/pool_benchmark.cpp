// What taking elements from a pool and handing them back costs, beside making and ending each.
#include <benchmark/benchmark.h>

#include "client/core/pools/object_pool_manager.h"

namespace client {
namespace {

struct Mark : IPoolElement {
  void Destroy() override {}
  engine::Vec3 place;
  std::vector<int> path = std::vector<int>(8);  // kept by a pooled mark, made anew by a new one
};
struct BareMark : IPoolElement {
  void Destroy() override {}
};

// So many are alive at once, as when a map block comes into view and leaves it. Whoever made the marks ends those that
// are left when the map closes. So he knows all, and each its place among them.
template <class T>
void NewAndDelete(benchmark::State& state) {
  struct Placed : T {
    size_t place = 0;
  };
  std::vector<Ref<Placed>> marks(state.range(0)), all;
  for (auto _ : state) {
    for (Ref<Placed>& mark : marks) {
      mark = New<Placed>();
      mark->place = all.size();
      all.push_back(mark);
    }
    for (Ref<Placed>& mark : marks) {
      all.back()->place = mark->place;
      all[mark->place] = std::move(all.back());
      all.pop_back();
      mark = none;
    }
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));
}

template <class T>
void SpwanAndClose(benchmark::State& state) {
  auto pool = New<ObjectPoolManager<T>>(1000);
  std::vector<Ref<T>> marks(state.range(0));
  for (auto _ : state) {
    for (Ref<T>& mark : marks) pool->Spwan(mark);
    for (Ref<T>& mark : marks) pool->Close(mark);
  }
  state.SetItemsProcessed(state.iterations() * state.range(0));
}

BENCHMARK(SpwanAndClose<BareMark>)->Name("PooledSmallMarks")->Arg(1)->Arg(800);
BENCHMARK(NewAndDelete<BareMark>)->Name("PooledSmallMarksBare")->Arg(1)->Arg(800);
BENCHMARK(SpwanAndClose<Mark>)->Name("PooledMarks")->Arg(1)->Arg(800);
BENCHMARK(NewAndDelete<Mark>)->Name("PooledMarksBare")->Arg(1)->Arg(800);

}  // namespace
}  // namespace client
