// The coloured land of a full city painted anew, beside the same painting in plain loops.
#include <benchmark/benchmark.h>

#include <algorithm>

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

// The player builds and moves houses one by one, so each is an object with a place and a size.
struct House : Object {
  House(int column, int row, int size) : column(column), row(row), width(size), depth(size) {}
  int column, row, width, depth;
};

// Around each house lies land, a cell wide. Its corners are cut where they don't meet the land of others.
void RepaintLandBare(benchmark::State& state) {
  constexpr int beside = 3, wide = side + 2 * beside;  // with some cells around the city
  std::vector<Ref<House>> houses;
  for (int row = 0; row + width <= side; row += distance) {
    for (int column = 0; column + width <= side; column += distance) {
      houses.push_back(New<House>(column + beside, row + beside, width));
    }
  }
  std::vector<uint8_t> isLand(wide * wide), texels(side * side);
  std::vector<engine::Color32> cells(isLand.size());
  // Visits each cell of a house's land, and tells on which sides it lies beside the house.
  auto eachCell = [](const House& house, auto visit) {
    for (int y = -1; y <= house.depth; ++y) {
      for (int x = -1; x <= house.width; ++x) {
        const int besideX = x < 0 ? -1 : x == house.width, besideY = y < 0 ? -1 : y == house.depth;
        visit((house.row + y) * wide + house.column + x, besideX, besideY * wide);
      }
    }
  };
  for (auto _ : state) {
    std::ranges::fill(isLand, false);
    std::ranges::fill(cells, GameDefine::Color32Black);
    for (const Ref<House>& house : houses) {
      eachCell(*house, [&](int cell, int, int) { isLand[cell] = true; });
    }
    for (const Ref<House>& house : houses) {
      eachCell(*house, [&](int cell, int besideX, int besideY) {
        const bool isRim = besideX != 0 || besideY != 0, isCorner = besideX != 0 && besideY != 0;
        if (isRim && cells[cell] == GameDefine::Color32White) return;  // below another house
        const bool isCut = isCorner && !(isLand[cell + besideX] && isLand[cell + besideY]);
        cells[cell] = !isRim  ? GameDefine::Color32White
                      : isCut ? GameDefine::Color32Black
                              : GameDefine::Color32Gray;
      });
    }
    for (int y = 0; y < side; ++y) {
      for (int x = 0; x < side; ++x) {
        texels[y * side + x] = cells[(y + beside) * wide + x + beside].r;
      }
    }
    benchmark::DoNotOptimize(texels.data());
    benchmark::ClobberMemory();
  }
}
BENCHMARK(RepaintLandBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client
