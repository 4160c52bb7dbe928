// The coloured land of a full city painted anew, beside filling its pixels.
#include <benchmark/benchmark.h>

#include "client/city/layout/city_building_builder.h"
#include "client/core/game_define.h"
#include "client/core/singletons.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
constexpr int width = 2, distance = 3;  // of the buildings, in cells: 324 of them

struct City {
  City() {
    auto wall = New<WallActor>();
    layout->cityWall(wall);
    for (int row = 0; row + width <= side; row += distance) {
      for (int column = 0; column + width <= side; column += distance) add(column, row);
    }
    layout->SetCityWallActive(true);
  }
  ~City() { Singletons::ForgetAll(); }

  void add(int column, int row) {
    constexpr float half = GameDefine::CITY_PER_GRIDE_HALF_LENGTH;
    auto building = New<LCityBuilding>();
    building->buildingSize = {width, width};
    building->buildingIndex(row * side + column);
    building->BuildingBounds = {{static_cast<float>(2 * column + 8 + width) * half, 0,
                                 static_cast<float>(2 * row + 8 + width) * half},
                                {width * half, 0, width * half}};
    (*layout->GetBuildingData())[row * side + column + 1] = building;
  }

  engine::TestEngine engine;
  Ref<CityBuildingBuilder> layout =
      New<CityBuildingBuilder>(1, 101, engine::createObject("city")->transform(), true);
};

void RepaintLand(benchmark::State& state) {
  City city;
  for (auto _ : state) city.layout->ResetAllBuildingsInTexture();
}
BENCHMARK(RepaintLand)->Unit(benchmark::kMicrosecond);

void RepaintLandBare(benchmark::State& state) {
  std::vector<engine::Color32> cells(side * side);
  std::vector<uint8_t> texels(cells.size());
  for (auto _ : state) {
    for (int y = 0; y < side; ++y) {
      for (int x = 0; x < side; ++x) {
        bool isBuilding = x % distance < width && y % distance < width;
        cells[y * side + x] = isBuilding ? GameDefine::Color32White : GameDefine::Color32Gray;
      }
    }
    for (size_t i = 0; i < cells.size(); ++i) texels[i] = cells[i].r;
    benchmark::DoNotOptimize(texels.data());
    benchmark::ClobberMemory();
  }
}
BENCHMARK(RepaintLandBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client
