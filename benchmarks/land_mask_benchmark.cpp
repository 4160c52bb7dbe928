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

// Paints the land around all buildings of a full city into a mask, once through
// CityBuildingBuilder and once by hand. City fills the layout's building data directly and leaves
// the repainting to the benchmark. The bare version works in passes over a grid with a border: it
// marks all land, colours each house with its surroundings, and copies the red channel into the
// texels.
constexpr int side = GameDefine::CITY_BUILD_MAX_LENGTH;
// Houses two cells wide at a distance of three leave one free cell between neighbours, so their
// strips of land share it.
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

  // The key in the building data is one higher than the building's own index. In units of half, a
  // house at column 0 has its centre at 10 and reaches from 8 to 12; the next, at column 3,
  // reaches from 14 to 18.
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

  // Declared before the layout, whose initializer already creates an object.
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

// Around each house lies land, a cell wide. Its corners lack three cells where they don't meet the land of others.
void RepaintLandBare(benchmark::State& state) {
  // The test of a corner looks two cells beyond a house. The border keeps that inside the array
  // for houses at the city's edge, without any checks of range.
  constexpr int beside = 3, wide = side + 2 * beside;  // with some cells around the city
  std::vector<Ref<House>> houses;
  for (int row = 0; row + width <= side; row += distance) {
    for (int column = 0; column + width <= side; column += distance) {
      houses.push_back(New<House>(column + beside, row + beside, width));
    }
  }
  std::vector<uint8_t> isLand(wide * wide), texels(side * side);
  std::vector<engine::Color32> cells(isLand.size());
  for (auto _ : state) {
    // Both grids are cleared in each round, as the painting below depends on what is already
    // there.
    std::ranges::fill(isLand, false);
    std::ranges::fill(cells, GameDefine::Color32Black);
    for (const Ref<House>& house : houses) {
      // From -1 to the size inclusive, so the strip around the house is marked, too. This has to
      // be finished for all houses before any corner is judged.
      for (int y = -1; y <= house->depth; ++y) {
        for (int x = -1; x <= house->width; ++x)
          isLand[(house->row + y) * wide + house->column + x] = true;
      }
    }
    for (const Ref<House>& one : houses) {
      const House& house = *one;
      const int first = house.row * wide + house.column;
      // Looks one cell further out from the corner, sideways and up or down. If either isn't land,
      // the corner is cut. For (-1, -1) those are (-2, -1) and (-1, -2).
      auto isCut = [&](int x, int y) {
        const int corner = first + y * wide + x;
        return !isLand[corner + (x < 0 ? -1 : 1)] || !isLand[corner + (y < 0 ? -wide : wide)];
      };
      // The order of these four is the one in which isMissing reads them below.
      const bool cut[] = {isCut(-1, -1), isCut(house.width, -1), isCut(-1, house.depth),
                          isCut(house.width, house.depth)};
      for (int y = -1; y <= house.depth; ++y) {
        // Distances from the outer rim of the strip, where 0 is the strip itself. For a depth of
        // 2, y = -1 gives 0 and 3, and y = 2 gives 3 and 0.
        const int low = y + 1, high = house.depth - y;
        for (int x = -1; x <= house.width; ++x) {
          const int left = x + 1, right = house.width - x;
          engine::Color32& cell = cells[first + y * wide + x];
          // Above zero on all four sides means the cell is under the house itself.
          if (low > 0 && high > 0 && left > 0 && right > 0) {
            cell = GameDefine::Color32White;
          } else if (cell != GameDefine::Color32White) {  // not below another house
            // A sum below 2 picks (0, 0), (1, 0) and (0, 1), the three cells of a cut corner; (1,
            // 1) already belongs to the house. Where two strips overlap, the later house decides
            // the colour.
            const bool isMissing = (cut[0] && left + low < 2) || (cut[1] && right + low < 2) ||
                                   (cut[2] && left + high < 2) || (cut[3] && right + high < 2);
            cell = isMissing ? GameDefine::Color32Black : GameDefine::Color32Gray;
          }
        }
      }
    }
    for (int y = 0; y < side; ++y) {
      for (int x = 0; x < side; ++x) {
        // Leaves out the border and keeps one byte for each cell.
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
