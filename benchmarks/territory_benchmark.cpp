// The land of 2,000 blocks on 240 x 240 cells: who holds which cell, and which cells hang together, beside the
// same on a bare map; and how long a look-up has to wait meanwhile.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <map>

#include "client/core/threads/loom.h"
#include "client/world/map/data/map_config_manager.h"
#include "client/world/territory/territory_manager.h"
#include "engine/base/pool.h"
#include "engine/testing.h"

namespace client {
namespace {

using Block = TerritoryManager::TerritoryBlock;

constexpr int side = 240;

// Of 20 alliances, each in its own part of the map. Squares of 7 cells overlap their neighbours.
std::vector<Block> blocks() {
  std::vector<Block> all;
  for (int i = 0; i < 2000; ++i) {
    int column = i % 50, row = i / 50;
    Block block{.unionUid = 1 + column / 10 + row / 10 * 5,
                .centerX = static_cast<uint16_t>(column * 24 / 5 + 2),
                .centerZ = static_cast<uint16_t>(row * 6 + 3),
                .size = 7,
                .version = static_cast<uint32_t>(2 + i * 7919 % 2000),
                .isStarter = i % 100 == 0};
    all.push_back(block);
  }
  return all;
}

// The whole map, free at first.
struct Land {
  Land() {
    Loom::Initialize();
    MapConfigManager::Instance()->TerritoryMapSize = {side, side};
    MapConfigManager::Instance()->TerritorySize = 20;
    land->OnMapLoad();
  }
  ~Land() {
    engine::waitForPool();
    Loom::maxThreads(8);
  }
  void bringBlocks() {
    land->ClearData();
    land->InitBlocks(all, {});
  }

  engine::TestEngine engine;
  Ref<TerritoryManager> land = TerritoryManager::Instance();
  const std::vector<Block> all = blocks();
};

void TerritoryOwnership(benchmark::State& state) {
  Land world;
  Loom::maxThreads(0);  // the main thread does it all
  for (auto _ : state) {
    state.PauseTiming();
    world.bringBlocks();
    state.ResumeTiming();
    world.land->Update();
    world.engine.step();
  }
  if (world.land->GetBlockUnionUid(4000, 4000) == 0) state.SkipWithError("Nobody holds the land");
}
BENCHMARK(TerritoryOwnership)->Unit(benchmark::kMicrosecond);

// The oldest block takes a cell. Connected cells of one alliance are a group with one border. Later news names a block by
// its centre, so all are known by it.
void TerritoryOwnershipBare(benchmark::State& state) {
  const std::vector<Block> all = blocks();
  for (auto _ : state) {
    std::map<std::pair<int, int>, Block> known;
    for (const Block& block : all) known[{block.centerX, block.centerZ}] = block;
    std::vector<Block> cells(side * side), oldest = all;
    std::ranges::stable_sort(oldest, {}, &Block::version);
    for (const Block& block : oldest) {
      int half = block.size / 2;
      for (int x = std::max(0, block.centerX - half); x <= block.centerX + half && x < side; ++x) {
        for (int z = std::max(0, block.centerZ - half); z <= block.centerZ + half && z < side;
             ++z) {
          if (cells[x * side + z].unionUid == 0) cells[x * side + z] = block;
        }
      }
    }
    std::vector<std::vector<int>> groups(1);
    for (int first = 0; first < side * side; ++first) {
      if (cells[first].unionUid == 0 || cells[first].groupId != 0) continue;
      std::vector<int>& group = groups.emplace_back();
      auto join = [&, owner = cells[first].unionUid](int cell) {
        if (cells[cell].unionUid != owner || cells[cell].groupId != 0) return;
        cells[cell].groupId = static_cast<uint16_t>(groups.size() - 1);
        group.push_back(cell);
      };
      join(first);
      for (size_t i = 0; i < group.size(); ++i) {
        int cell = group[i];
        if (cell % side > 0) join(cell - 1);
        if (cell % side < side - 1) join(cell + 1);
        if (cell >= side) join(cell - side);
        if (cell < side * (side - 1)) join(cell + side);
      }
    }
    benchmark::DoNotOptimize(known);
    benchmark::DoNotOptimize(groups.data());
  }
}
BENCHMARK(TerritoryOwnershipBare)->Unit(benchmark::kMicrosecond);

// The longest of all look-ups while a worker is at it.
void TerritoryLookUpWait(benchmark::State& state) {
  using Clock = std::chrono::steady_clock;
  Land world;
  for (auto _ : state) {
    world.bringBlocks();
    world.land->Update();
    std::chrono::duration<double> longest{};
    for (int64_t owner = 0; owner == 0;) {
      Clock::time_point begin = Clock::now();
      owner = world.land->GetBlockUnionUid(4000, 4000);
      longest = std::max<std::chrono::duration<double>>(longest, Clock::now() - begin);
    }
    state.SetIterationTime(longest.count());
  }
}
BENCHMARK(TerritoryLookUpWait)->UseManualTime()->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client
