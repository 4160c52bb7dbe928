// What a view finds on nine blocks of the world map, each with 5,000 bodies, and what a frame costs while
// the camera sweeps over such blocks.
#include <benchmark/benchmark.h>
#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <random>

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/core/singletons.h"
#include "client/core/threads/loom.h"
#include "client/scene/camera_manager.h"
#include "client/scene/lod/lod_adapter_manager.h"
#include "client/scene/lod/lod_manager.h"
#include "client/world/map/blocks/map_manager.h"
#include "client/world/map/trees/map_tree_manager.h"
#include "client/world/scene/world_camera_helper.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

// Measures the search for bodies in map blocks, and whole frames of the world map under a moving
// camera. MapView fills quad trees and asks each for the bodies in a view, while MapViewBare tests
// plain arrays of rectangles one by one. World writes its assets to a temporary folder, then sets
// up the asset system, the map configuration and the camera, and starts the managers last, since
// each step uses what the earlier ones made. CameraSweep then moves the view and steps those
// managers frame by frame; its Bare row is the same code without bodies.
constexpr int blocks = 9, bodies = 5000;
constexpr float side = 480;

// The views of a camera that moves over the middle of the nine: some see a corner, some whole blocks.
std::vector<engine::Rect> views() {
  std::vector<engine::Rect> found;
  for (float size : {60, 200, 480, 1440}) {
    // Centres the view on the 1440 by 1440 ground: size 60 begins at 690, inside the middle block,
    // size 480 covers just that block, and size 1440 begins at 0 and covers all nine.
    float begin = (3 * side - size) / 2;
    found.push_back({begin, begin, size, size});
  }
  return found;
}

// Moves a view from map coordinates to those of one block, counted row by row. Block 5 is in
// column 2 and row 1, so a view at (690, 690) becomes (-270, 210) there, and one of size 60 misses
// it.
engine::Rect inBlock(engine::Rect view, int block) {
  view.x -= side * static_cast<float>(block % 3);
  view.y -= side * static_cast<float>(block / 3);
  return view;
}

void fill(const Ref<MapQuadTree>& block, int number, std::mt19937& random) {
  std::uniform_real_distribution<float> place(0, side);
  block->MapNum = number;
  block->CreateLodTrees(1, {}, {side, side}, 6, 6);
  Ref<MapSTree> root = block->MapSTreeNodeLod[0]->MapSTreeNodes[0];
  // The tree is given indices and this way to find their bodies, so a body must be in MSTBodies
  // before AddBody gets its index, and the list must be empty at the start for `i` to be its
  // place.
  MapSTree::BodySource bodyOf = [&](int index) { return block->MSTBodies[index]; };
  for (int i = 0; i < bodies; ++i) {
    auto body = New<MapSTreeBody>();
    // The block's number fills the top byte and the index the lower 24 bits, so no two bodies
    // share a value: body 5 of block 2 gets 33554437.
    body->GUIDHash = static_cast<uint32_t>(number << 24 | i);
    body->AData.Position = {place(random), 0, place(random)};
    body->AData.Scale = engine::Vec3::one;
    block->MSTBodies.push_back(body);
    root->AddBody(i, bodyOf, false, false);
  }
  block->MapSTreeNodeLod[0]->ListNodes();
  block->Deserialize(0);
}

void MapView(benchmark::State& state) {
  engine::TestEngine engine;
  std::mt19937 random(1);
  std::vector<Ref<MapQuadTree>> map;
  for (int i = 0; i < blocks; ++i) {
    map.push_back(New<MapQuadTree>());
    fill(map.back(), i, random);
  }
  // The argument picks one of the four sizes: 0 is 60 and 3 is 1440.
  engine::Rect view = views()[static_cast<size_t>(state.range(0))];
  std::vector<int> found;
  for (auto _ : state) {
    for (int i = 0; i < blocks; ++i) {
      auto guids = map[static_cast<size_t>(i)]->GetBodiesAndGuids(inBlock(view, i), found, true);
      benchmark::DoNotOptimize(guids);
    }
  }
}
BENCHMARK(MapView)->DenseRange(0, 3);

void MapViewBare(benchmark::State& state) {
  struct Body {
    engine::Rect ground;
    uint32_t guid;
  };
  // The same seed, and two draws for each body in the same order as in `fill`, so both rows search
  // the same points.
  std::mt19937 random(1);
  std::uniform_real_distribution<float> place(0, side);
  std::vector<std::vector<Body>> map(blocks);
  for (int i = 0; i < blocks; ++i) {
    for (int j = 0; j < bodies; ++j) {
      map[i].push_back(
          {{place(random), place(random), 0.1f, 0.1f}, static_cast<uint32_t>(i << 24 | j)});
    }
  }
  engine::Rect view = views()[static_cast<size_t>(state.range(0))];
  std::vector<int> found;
  MapQuadTree::Guids guids;
  for (auto _ : state) {
    for (int i = 0; i < blocks; ++i) {
      engine::Rect rect = inBlock(view, i);
      // Emptied for each block but declared outside the loop, so the vector keeps its memory
      // between searches.
      found.clear();
      guids.clear();
      for (int j = 0; j < bodies; ++j) {
        // Each body is tested whatever the view's size, which makes 45,000 tests in one iteration.
        if (!map[i][j].ground.overlaps(rect)) continue;
        guids.insert(map[i][j].guid);
        found.push_back(j);
      }
      benchmark::DoNotOptimize(guids);
    }
  }
}
BENCHMARK(MapViewBare)->DenseRange(0, 3);

// A world of a hundred blocks, all with the same scenery or with none, on files of its own.
class World {
 public:
  explicit World(bool hasScenery) {
    write("framework/Release.lua", "");
    write("Asset/MapGlobal.bytes", "");
    for (const char* key : {"0", "1", "10", "11"}) {
      record(std::string("Asset/BaseMapQuadTree") + key, R"("MapQuadTree")");
    }
    // One pair of files for each cell of the 10 by 10 map set below; the two counts must agree.
    for (int i = 0; i < 100; ++i) {
      std::string number = std::to_string(i);
      record("Asset/MapData" + number, R"("MapData")");
      record("Asset/MapQuadTree" + number, R"("MapQuadTree", "MapNum": )" + number);
    }
    record("Asset/MapQuadTreeIndexConfigs", R"("MapQuadTreeIndexConfig")");
    record("Asset/MapVTConfig", R"("MapVTConfig")");
    record("Asset/MapLod", R"("MapLod", "LodDatas": [{"Max": 100}], "LodResChangeHeight": [{}])");
    record("Asset/MapActor", R"("MapActor", "MapActorInfos": [
      {"Id": 0, "ATypeName": "oak", "PrefabName": "oak", "LodResChangeHPDatas": [{}]}])");
    for (const char* model : {"oak", "MapTerrain"}) {
      record(std::string("models/prefabs/") + model,
             R"("Template", "components": [{"class": "MeshRenderer"}])");
    }
    // Has to come before Initialize and the first load, so that files are looked for in the folder
    // just written.
    engine::device().packageFolder = engine::device().dataFolder = folder_;
    Vorn::Res::AssetSystem::Initialize("", Vorn::Res::EAssetLoadMode::ResourceMode,
                                       ResDefine::Default_HD, New<AssetsDecrypter>());
    engine::TestEngine::finishAll = true;
    Loom::Initialize();
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    map->LogicSize = 4;
    map->WorldSize = {1200, 1200};
    map->MapSize = {side, side};
    map->MapCellCount = {10, 10};
    map->MaxLodIdAllLoad = 1;
    map->LoadWorldBaseConfig(WorldEnum::BigWorld, none);
    engine::createObject("Main Camera", engine::createObject("camera"))->add<engine::Camera>();
    CameraManager::Instance()->LoadCamera(CamEnum::BIGWORLD);
    // Gives the loads begun above some frames to arrive before `fill` needs base tree 0.
    frames(10);
    if (hasScenery) {
      std::mt19937 random(1);
      fill(map->GetBaseMapQuadTree(0), 0, random);
      map->MapQuadTreeIndexData()->IndexConfig.assign(100, 1000);  // copies of tree 0
    }
    LodAdapterManager::Instance()->Start();
    LodManager::Instance()->Start();
    MapTreeManager::Instance()->Start();
    MapManager::Instance()->Start();
    frames(10);
  }
  ~World() {
    // The managers end while the singletons, the assets and the engine still exist; the files go
    // last, when nothing reads them. The engine itself, being a member, outlives this body.
    MapManager::Instance()->End();
    MapTreeManager::Instance()->End();
    Singletons::ForgetAll();
    Vorn::Res::AssetSystem::Reset();
    std::filesystem::remove_all(folder_);
  }

  void look(engine::Vec2 center) {
    Ref<WorldCameraHelper> camera = CameraManager::Instance()->GetWorldCamHelper();
    // Both views are set before the message goes out, so whoever hears it and reads the camera
    // finds the new place.
    camera->PreviewPort = camera->CurViewPort = {center, {200, 200}};
    EventManager::Instance()->PostMessage(EEventType::CameraPreviewChange);
  }
  void frames(int count) {
    constexpr float seconds = 1 / 60.f;
    for (int i = 0; i < count; ++i) {
      // The engine's step comes first, then the managers in a fixed order, with resources after
      // the map has had its turn.
      engine_.step(seconds);
      LodManager::Instance()->FollowCamera();
      MapTreeManager::Instance()->Tick(seconds);
      MapManager::Instance()->Tick(seconds);
      ResManager::Instance()->Tick(seconds);
      ResManager::Instance()->LateUpdate(seconds);
    }
  }

 private:
  void write(const std::string& path, const std::string& content) {
    std::filesystem::path file = folder_ + "/Works/Resources/" + path;
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file) << content;
  }
  // The content continues the record right after its class key, so it must begin with the quoted
  // class name: block 7 becomes {"class": "MapQuadTree", "MapNum": 7}.
  void record(const std::string& path, const std::string& content) {
    write(path + ".asset", R"({"class": )" + content + "}");
  }

  engine::TestEngine engine_;
  // The process number keeps two runs at the same time from sharing a folder, or from removing
  // each other's files.
  const std::string folder_ =
      std::filesystem::temp_directory_path() / ("map_benchmark_" + std::to_string(getpid()));
};

// The usual frame on a way over nine blocks in ten seconds. Bare: without scenery.
void CameraSweep(benchmark::State& state) {
  World world(state.range(0) == 1);
  std::vector<double> costs;
  for (auto _ : state) {
    // 4,320 units in steps of 7.2 make about 600 frames, which is ten seconds at 60 a second,
    // while y goes half as fast.
    for (float x = 240; x < 4560; x += 7.2f) {
      auto begin = std::chrono::steady_clock::now();
      world.look({x, x / 2});
      world.frames(1);
      std::chrono::duration<double, std::milli> cost = std::chrono::steady_clock::now() - begin;
      costs.push_back(cost.count());
    }
    // Sorting serves both results: the middle cost is the median, and the last one, read after the
    // loop, is the worst frame.
    std::ranges::sort(costs);
    // The costs are in milliseconds, but the library expects seconds.
    state.SetIterationTime(costs[costs.size() / 2] / 1000);
  }
  state.counters["worst_ms"] = costs.back();
}
// Manual time makes the row show the median frame and not the whole sweep. One iteration is one
// sweep; more would mix their costs, since the list is never emptied.
BENCHMARK(CameraSweep)->Arg(1)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(CameraSweep)
    ->Name("CameraSweepBare")
    ->Arg(0)
    ->UseManualTime()
    ->Iterations(1)
    ->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace client
