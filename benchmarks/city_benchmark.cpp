// What full cities cost beside the bare work: a frame of their growing, and the search for a free place.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/city/buildings/building_manager.h"
#include "client/city/layout/city_building_builder.h"
#include "client/city/layout/city_cells.h"
#include "client/core/game_define.h"
#include "client/core/game_utility/game_utility.h"
#include "client/core/lua_manager.h"
#include "client/core/singletons.h"
#include "client/core/threads/loom.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

using engine::Box;
using engine::Vec2i;
using engine::Vec3;

// Cities writes small template assets into a folder of its own, founds cities on them and steps
// the engine so that models can load; the benchmarks then time calls on these cities.
// GrowCitiesBare and FindFreePlaceBare take places or boxes from such a city, let it go and do the
// geometry in plain loops. CheckPlace has no twin. Cities sets up and tears down shared managers,
// so its lifetime is kept apart from that of other engines.
constexpr int models = 20;
constexpr Vec2i size{3, 3};

// Full cities: nearly 300 buildings each, wall to wall, with models that are one empty object.
class Cities {
 public:
  explicit Cities(int count) {
    for (const char* name :
         {"models/prefabs/citybuild", "models/prefabs/selected_Build", "models/house"}) {
      write(name, R"({"class": "Template", "children": [{"name": "model"}]})");
    }
    engine::device().packageFolder = engine::device().dataFolder = folder_;
    Vorn::Res::AssetSystem::Initialize("", Vorn::Res::EAssetLoadMode::ResourceMode,
                                       ResDefine::Default_HD, New<AssetsDecrypter>());
    engine::Layers::setName(7, GameDefine::INVISIBLE_LAYER);
    engine::TestEngine::finishAll = true;
    Loom::Initialize();
    LuaManager::Instance()->ApplyNewLuaEnv();
    // Priority equals the model's id, so models 1 to 20 get priorities 1 to 20, the same range
    // that GrowCitiesBare gives its houses.
    LuaManager::Instance()->LoadString(R"(
      function GetModelNatvInfo(id)
        return { skin = "models/house", scale = 1, inCityScale = 1, priority = id, space = { 0, 3, 3 } }
      end
    )");
    for (int i = 0; i < count; ++i) found(i);
    for (int i = 0; i < 100; ++i) {
      engine_.step(0.1f);
      ResManager::Instance()->Tick(0.1f);
      ResManager::Instance()->LateUpdate(0.1f);
    }
  }
  // The cities are let go before the singletons, and the folder is removed last, after the asset
  // system is reset.
  ~Cities() {
    all.clear();
    Singletons::ForgetAll();
    Vorn::Res::AssetSystem::Reset();
    std::filesystem::remove_all(folder_);
  }

  std::vector<Ref<CityBuildingBuilder>> all;

 private:
  void write(const std::string& name, const std::string& content) {
    std::filesystem::path file = folder_ + "/Works/Resources/" + name + ".asset";
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << content;
  }
  void found(int number) {
    Ref<engine::SceneObject> castle = engine::createObject("castle");
    // City 0 counts from 1000 and city 1 from 2000, so the ids stay apart as long as a city has
    // fewer than 1,000 buildings. The main building takes the city's own id, and the next one gets
    // 1001.
    int64_t uid = 1000 * (number + 1);
    auto city =
        New<CityBuildingBuilder>(uid, 101, engine::createObject("city", castle)->transform(), true);
    // 27 * 55 + 27 = 1512 is the middle of the 55 by 55 cells.
    city->SpawnMainBuilding(55, uid++, 1, 1, size, 27 * 55 + 27, true, true, false);
    for (int cell = 0; cell < 55 * 55; ++cell) {
      // Keeps cells whose column and row are both multiples of 3, so houses of 3 by 3 neither
      // overlap nor leave gaps: cell 168 is column 3 of row 3 and stays, cell 56 is column 1 and
      // is passed over.
      if (cell % 55 % 3 > 0 || cell / 55 % 3 > 0) continue;
      if (!city->CheckIndexVaildPlaceArena(cell, size)) continue;
      int model = 1 + static_cast<int>(uid) % models;
      city->SpawnBuilding(uid++, 1, model, size, cell, 10, false, true, false);
    }
    city->MakeSortBuildingList();
    all.push_back(city);
  }

  engine::TestEngine engine_;
  const std::string folder_ =
      std::filesystem::temp_directory_path() / ("city_benchmark_" + std::to_string(getpid()));
};

// From the whole city to one building in 60 frames, and back.
float processOf(int frame) { return std::abs(static_cast<float>(frame % 120) - 60.f) * 1.6f + 1; }

void GrowCities(benchmark::State& state) {
  Cities cities(5);
  int frame = 0;
  for (auto _ : state) {
    ++frame;
    // The value falls from 95.4 in frame 1 to 1 in frame 60 and climbs to 97 in frame 120, so no
    // two frames in a row ask for the same size.
    for (const auto& city : cities.all) city->ExpandCity(processOf(frame));
  }
  state.counters["buildings"] = static_cast<double>(cities.all[0]->GetBuildingData()->size());
}
BENCHMARK(GrowCities)->Unit(benchmark::kMicrosecond);

// The player builds and moves houses one by one, so each is an object that knows its place and its model.
struct House : Object {
  House(Vec3 place, int priority, const Ref<engine::SceneObject>& city)
      : place(place), priority(priority), root(engine::createObject("house", city)->transform()) {
    engine::createObject("model", root->object());
  }

  Vec3 place;
  int priority;
  Ref<engine::Transform> root;
};

void GrowCitiesBare(benchmark::State& state) {
  struct Rect {
    float x, y, right, top;
    int priority;
    bool shown;
  };
  std::vector<Vec3> places;
  {
    // The enclosing block ends the life of this city and its engine before the next engine is
    // made; what remains is the list of places.
    Cities cities(1);
    Ref<LCityBuilding> main = cities.all[0]->mainBuilding();
    std::vector<Ref<LCityBuilding>> nearest;
    for (const auto& [uid, building] : *cities.all[0]->GetBuildingData())
      nearest.push_back(building);
    SortByDistance(nearest, main->buildingLocalPos);
    for (const auto& building : nearest) places.push_back(building->buildingLocalPos);
  }
  engine::TestEngine engine;
  std::vector<std::vector<Ref<House>>> cities(5);
  for (auto& houses : cities) {
    Ref<engine::SceneObject> city = engine::createObject("city");
    for (size_t i = 0; i < places.size(); ++i) {
      houses.push_back(New<House>(places[i], 1 + static_cast<int>(i) % models, city));
    }
  }
  // One list serves all cities: entry i is written before a later house reads it, so nothing of
  // the previous city is seen.
  std::vector<Rect> rects(places.size());
  int frame = 0;
  for (auto _ : state) {
    float process = processOf(++frame) * 0.01f;
    // Houses grow as they close in on the centre: at process 0.01 a house is about 0.23 wide, at
    // 0.97 about 3.9.
    float width = 3 * 0.0635f * engine::lerp(1.008f, 21, process);
    for (const auto& houses : cities) {
      for (size_t i = 0; i < houses.size(); ++i) {
        const House& house = *houses[i];
        Vec3 place = house.place * (1 - process);
        house.root->setLocalPosition(place);
        house.root->setLocalScale(Vec3::one * width);
        Rect& next =
            rects[i] = {place.x, place.z, place.x + width, place.z + width, house.priority, true};
        // Each house meets those before it. Of two that overlap, the smaller priority number
        // stays, 3 before 7; at equal numbers the earlier house goes. A hidden house hides no
        // later one.
        for (size_t j = 0; j < i && next.shown; ++j) {
          Rect& other = rects[j];
          if (!other.shown || next.right < other.x || next.x > other.right || next.top < other.y ||
              next.y > other.top) {
            continue;
          }
          (other.priority < next.priority ? next : other).shown = false;
        }
      }
      // This needs a second pass, since a later house can still hide an earlier one.
      for (size_t i = 0; i < houses.size(); ++i) {
        houses[i]->root->child(0)->object()->setActive(rects[i].shown);
      }
    }
  }
}
BENCHMARK(GrowCitiesBare)->Unit(benchmark::kMicrosecond);

// What each step of a drag asks.
void CheckPlace(benchmark::State& state) {
  Cities cities(1);
  const CityBuildingBuilder& city = *cities.all[0];
  Ref<LCityBuilding> main = city.mainBuilding();
  int64_t uid = main->uniqueId;
  for (auto _ : state) {
    benchmark::DoNotOptimize(
        city.CheckBuildingValid(uid, size, main->buildingIndex(), main->BuildingBounds));
  }
}
BENCHMARK(CheckPlace);

// There is none, so that the search sees everything.
void FindFreePlace(benchmark::State& state) {
  Cities cities(1);
  GameUtility::ScreenCenterToTerrainPos({1, 0, 1});
  for (auto _ : state) {
    benchmark::DoNotOptimize(cities.all[0]->FindVaildArenaPlaceBuilding(size.x, size.y));
  }
}
BENCHMARK(FindFreePlace)->Unit(benchmark::kMicrosecond);

void FindFreePlaceBare(benchmark::State& state) {
  std::vector<Box> boxes;
  {
    Cities cities(1);
    for (const auto& [uid, building] : *cities.all[0]->GetBuildingData()) {
      boxes.push_back(building->BuildingBounds);
    }
  }
  constexpr float step = 3 * 0.0635f;
  // Twelve entries but eight directions, as four of them occur twice; each building thus gives
  // twelve searches through the boxes.
  constexpr float ways[][2] = {{-1, 0}, {-1, -1}, {0, -1}, {0, -1}, {1, -1}, {1, 0},
                               {-1, 0}, {-1, 1},  {0, 1},  {1, 0},  {0, 1},  {1, 1}};
  auto overlap = [](const Box& a, const Box& b) {
    // The overlap has to exceed 0.01 on both axes, so neighbours that touch don't count: two boxes
    // 0.1905 wide and 0.1905 apart give 0, which is not below -0.01.
    return std::abs(a.center.x - b.center.x) - a.extents.x - b.extents.x < -0.01f &&
           std::abs(a.center.z - b.center.z) - a.extents.z - b.extents.z < -0.01f;
  };
  for (auto _ : state) {
    int free = 0;
    for (const Box& beside : boxes) {
      for (const auto& way : ways) {
        Box box = beside;
        box.center += Vec3{way[0] * step, 0, way[1] * step};
        free += std::ranges::none_of(boxes, [&](const Box& other) { return overlap(box, other); });
      }
    }
    benchmark::DoNotOptimize(free);
  }
}
BENCHMARK(FindFreePlaceBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client
