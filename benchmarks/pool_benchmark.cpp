// What taking elements from a pool and handing them back costs, beside plain new and delete.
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

// So many are alive at once, as when a map block comes into view and leaves it.
template <class T>
void NewAndDelete(benchmark::State& state) {
  std::vector<T*> marks(state.range(0));
  for (auto _ : state) {
    for (T*& mark : marks) benchmark::DoNotOptimize(mark = new T);
    for (T* mark : marks) delete mark;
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
