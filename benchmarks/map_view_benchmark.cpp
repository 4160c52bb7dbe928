// What a view finds on nine blocks of the world map, each with 5,000 bodies.
#include <benchmark/benchmark.h>

#include <random>

#include "client/world/map/data/map_config_manager.h"
#include "engine/testing.h"

namespace client {
namespace {

constexpr int blocks = 9, bodies = 5000;
constexpr float side = 480;

// The views of a camera that moves over the middle of the nine: some see a corner, some whole blocks.
std::vector<engine::Rect> views() {
  std::vector<engine::Rect> found;
  for (float size : {60, 200, 480, 1440}) {
    float begin = (3 * side - size) / 2;
    found.push_back({begin, begin, size, size});
  }
  return found;
}

engine::Rect inBlock(engine::Rect view, int block) {
  view.x -= side * static_cast<float>(block % 3);
  view.y -= side * static_cast<float>(block / 3);
  return view;
}

// The tree as it is stored.
void list(const Ref<MapSTree>& node, std::vector<Ref<MapSTree>>& nodes) {
  int place = static_cast<int>(nodes.size()) - 1;
  for (const Ref<MapSTree>& child : {node->ChildA, node->ChildB, node->ChildC, node->ChildD}) {
    if (!child) return;
    child->ParentIdx = place;
    nodes.push_back(child);
    list(child, nodes);
  }
}

Ref<MapQuadTree> makeBlock(int number, std::mt19937& random) {
  std::uniform_real_distribution<float> place(0, side);
  auto block = New<MapQuadTree>();
  block->MapNum = number;
  block->CreateLodTrees(1, {}, {side, side}, 6, 6);
  Ref<MapSTree> root = block->MapSTreeNodeLod[0]->MapSTreeNodes[0];
  MapSTree::BodySource bodyOf = [&](int index) { return block->MSTBodies[index]; };
  for (int i = 0; i < bodies; ++i) {
    auto body = New<MapSTreeBody>();
    body->GUIDHash = static_cast<uint32_t>(number << 24 | i);
    body->AData.Position = {place(random), 0, place(random)};
    block->MSTBodies.push_back(body);
    root->AddBody(i, bodyOf, false, false);
  }
  list(root, block->MapSTreeNodeLod[0]->MapSTreeNodes);
  block->Deserialize(0);
  return block;
}

void MapView(benchmark::State& state) {
  engine::TestEngine engine;
  std::mt19937 random(1);
  std::vector<Ref<MapQuadTree>> map;
  for (int i = 0; i < blocks; ++i) map.push_back(makeBlock(i, random));
  engine::Rect view = views()[static_cast<size_t>(state.range(0))];
  std::vector<int> found;
  for (auto _ : state) {
    for (int i = 0; i < blocks; ++i) {
      engine::Rect rect = inBlock(view, i);
      auto inView = [&](engine::Rect ground) { return ground.overlaps(rect); };
      benchmark::DoNotOptimize(map[static_cast<size_t>(i)]->GetBodiesAndGuids(rect, found, inView));
    }
  }
}
BENCHMARK(MapView)->DenseRange(0, 3);

void MapViewBare(benchmark::State& state) {
  struct Body {
    engine::Rect ground;
    uint32_t guid;
  };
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
      found.clear();
      guids.clear();
      for (int j = 0; j < bodies; ++j) {
        if (!map[i][j].ground.overlaps(rect)) continue;
        guids.insert(map[i][j].guid);
        found.push_back(j);
      }
      benchmark::DoNotOptimize(guids);
    }
  }
}
BENCHMARK(MapViewBare)->DenseRange(0, 3);

}  // namespace
}  // namespace client
