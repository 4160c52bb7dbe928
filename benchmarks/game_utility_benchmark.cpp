// Asking for a manager, and 10,000 positions of the world into tiles and blocks, each beside the bare
// work.
#include <benchmark/benchmark.h>

#include <cmath>

#include "client/core/game_utility/game_utility.h"
#include "client/world/map/data/map_config_manager.h"

using namespace client;
using engine::Vec2;

namespace {

std::vector<Vec2> Positions() {
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  map->LogicSize = 2;
  map->WorldSize = {1680, 1680};
  map->MapSize = {240, 240};
  map->MapCellCount = {14, 14};
  std::vector<Vec2> positions;
  for (int i = 0; i < 10000; ++i) positions.push_back({i % 3360 + 0.5f, i * 7 % 3360 + 0.5f});
  return positions;
}

void AskManager(benchmark::State& state) {
  Positions();
  for (auto _ : state) benchmark::DoNotOptimize(MapConfigManager::Instance()->LogicSize);
}
BENCHMARK(AskManager);

// It is made when it is first asked for, and anew once it has ended. Workers ask, too, but can't keep it from ending
// without a count. And the rules may answer in its place.
void AskManagerBare(benchmark::State& state) {
  Positions();
  Ref<MapConfigManager> map = MapConfigManager::Instance();
  struct {
    MapConfigManager* made;
    void* replacement;
  } place{map.get(), nullptr};
  for (auto _ : state) {
    benchmark::DoNotOptimize(place);
    if (!engine::onMainThread() || !place.made || place.made->gone() || place.replacement) break;
    benchmark::DoNotOptimize(place.made->LogicSize);
  }
}
BENCHMARK(AskManagerBare);

void TilesAndBlocks(benchmark::State& state) {
  std::vector<Vec2> positions = Positions();
  for (auto _ : state) {
    for (const Vec2& position : positions) {
      benchmark::DoNotOptimize(GameUtility::GetTileId(position));
      benchmark::DoNotOptimize(GameUtility::CalMapId(position));
    }
  }
}
BENCHMARK(TilesAndBlocks)->Unit(benchmark::kMicrosecond);

// Each world has its own sizes. Whoever asks stands in another source file.
struct Cells {
  float size;
  Vec2 count;
};
[[gnu::noinline]] int CellAt(const Cells& cells, Vec2 position) {
  float scale = 1 / cells.size;
  int column =
      std::min(engine::toInt(std::floor(position.x * scale)), engine::toInt(cells.count.x) - 1);
  int row =
      std::min(engine::toInt(std::floor(position.y * scale)), engine::toInt(cells.count.y) - 1);
  return column + row * engine::toInt(cells.count.x);
}

void TilesAndBlocksBare(benchmark::State& state) {
  std::vector<Vec2> positions = Positions();
  const Cells tiles{2, {1680, 1680}}, blocks{240, {14, 14}};
  for (auto _ : state) {
    for (const Vec2& position : positions) {
      benchmark::DoNotOptimize(CellAt(tiles, position));
      benchmark::DoNotOptimize(CellAt(blocks, position));
    }
  }
}
BENCHMARK(TilesAndBlocksBare)->Unit(benchmark::kMicrosecond);

}  // namespace
