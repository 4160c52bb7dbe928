// A hundred monsters among obstacles ask for the way to their hero in each frame, while some obstacles
// move; beside the same questions where all stand still.
#include <benchmark/benchmark.h>

#include "engine/graphics/mesh.h"
#include "engine/math/random.h"
#include "engine/scene/navigation.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace engine {
namespace {

// Measures path queries over flat land of 60 by 60 with obstacles on it. Both benchmarks run the
// same chase and differ only in how many obstacles it shifts in a pass. All places come from one
// stream with a fixed seed, so both get the same obstacles and the same questions. A pass steps
// the engine, then shifts obstacles, then asks for 100 paths, and all of that is timed.
constexpr int squares = 10;
constexpr float width = 6;  // of a square
constexpr int monsters = 100, obstacles = 50, moving = 5;

Ref<Mesh> land() {
  Ref<Mesh> mesh = New<Mesh>();
  for (int row = 0; row <= squares; ++row) {
    for (int column = 0; column <= squares; ++column) {
      mesh->vertices.push_back({width * column, 0, width * row});
      if (row == squares || column == squares) continue;
      // A row has 11 corners, one more than it has squares, so the corner above is 11 further on.
      // Row 1, column 2 gives 13 and 24, hence the triangles 13, 24, 25 and 13, 25, 14.
      int corner = row * (squares + 1) + column, above = corner + squares + 1;
      for (int next : {corner, above, above + 1, corner, above + 1, corner + 1}) {
        mesh->triangles.push_back(next);
      }
    }
  }
  return mesh;
}

void chase(benchmark::State& state, int movingNow) {
  TestEngine engine;
  Navigation::add(land());
  RandomStream random(1);
  auto place = [&] {
    return Vec3{random.range(0.0f, squares * width), 0, random.range(0.0f, squares * width)};
  };
  std::vector<Ref<NavigationObstacle>> standing;
  for (int i = 0; i < obstacles; ++i) {
    standing.push_back(createObject("obstacle")->add<NavigationObstacle>());
    standing[i]->shape = static_cast<NavigationObstacle::Shape>(i % 2);
    standing[i]->radius = random.range(0.5f, 1.5f);
    standing[i]->size = {random.range(1.0f, 5.0f), 1, random.range(0.5f, 2.0f)};
    standing[i]->transform()->setPosition(place());
  }
  std::vector<Vec3> from;
  for (int i = 0; i < monsters; ++i) from.push_back(place());
  NavigationPath path;
  for (auto _ : state) {
    engine.step();
    for (int i = 0; i < movingNow; ++i) {
      Ref<Transform> moved = standing[i]->transform();
      // Odd ones drift one way and even ones the other, and the shifts add up over the run.
      moved->setPosition(moved->position() + Vec3{i % 2 ? 0.01f : -0.01f, 0, 0});
    }
    for (const Vec3& monster : from) {
      Navigation::path(monster, {width * squares / 2, 0, width * squares / 2}, path);
    }
  }
}

void Chase(benchmark::State& state) { chase(state, moving); }
BENCHMARK(Chase)->Unit(benchmark::kMicrosecond);
void ChaseBare(benchmark::State& state) { chase(state, 0); }
BENCHMARK(ChaseBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace engine
