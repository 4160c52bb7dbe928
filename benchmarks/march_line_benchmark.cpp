// A march of 100 points on the world map, redrawn beside filling the same mesh by hand.
#include <benchmark/benchmark.h>

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/core/game_utility/bezier.h"
#include "client/core/singletons.h"
#include "client/world/scene/lines/line_path_manager.h"
#include "engine/device/device.h"
#include "engine/testing.h"

namespace client {
namespace {

using engine::Vec2;

// Times the redrawing of one march line through LinePathManager, against computing the same kind
// of ribbon straight into a mesh. Both rows start from these 100 corners, which step 7 along x and
// swing between 0 and 5: (0, 0), (7, 5), (14, 0). MarchLine draws once and steps the engine before
// timing, so that loading stays out of the measured redraws.
std::vector<Vec2> zigzag() {
  std::vector<Vec2> points;
  for (int i = 0; i < 100; ++i) points.push_back({i * 7.0f, i % 2 * 5.0f});
  return points;
}

void MarchLine(benchmark::State& state) {
  engine::TestEngine engine;
  engine::device().packageFolder = engine::device().dataFolder = "content";
  Vorn::Res::AssetSystem::Initialize("", Vorn::Res::EAssetLoadMode::ResourceMode,
                                     ResDefine::Default_HD, New<AssetsDecrypter>());
  engine::TestEngine::finishAll = true;
  const std::vector<Vec2> points = zigzag();
  constexpr int kind = static_cast<int>(MarchLineType::SelfMarchLine);
  auto draw = [&] { LinePathManager::Instance()->DrawPath(7, 0, points, 0, kind, 0, 1, 3, 0); };
  draw();
  for (int i = 0; i < 10; ++i) {
    engine.step(0.1);
    ResManager::Instance()->Tick(0.1f);
    ResManager::Instance()->LateUpdate(0.1f);
  }
  for (auto _ : state) draw();
  Ref<engine::Transform> root = LinePathManager::Instance()->LinePathRoot();
  // Without a model the redraws would have had nothing to fill, so the row is marked as failed.
  if (root->childCount() == 0) state.SkipWithError("The line has no model");
  // Lets go of the transform before the singletons and assets are torn down.
  root = none;
  Singletons::ForgetAll();
  Vorn::Res::AssetSystem::Reset();
}
BENCHMARK(MarchLine)->Unit(benchmark::kMicrosecond);

void MarchLineBare(benchmark::State& state) {
  const std::vector<Vec2> corners = zigzag();
  engine::Mesh mesh;
  for (auto _ : state) {
    std::vector<Vec2> points = Bezier::EvaluateQuadPath(corners, 1, 3);
    float length = 0;
    // The whole length is needed before the first vertex, since colours and texture coordinates
    // both use it.
    for (size_t i = 1; i < points.size(); ++i) length += distance(points[i], points[i - 1]);
    mesh.vertices.clear();
    mesh.colors.clear();
    mesh.uv.clear();
    mesh.triangles.clear();
    float travelled = 0;
    for (size_t i = 0; i < points.size(); ++i) {
      Vec2 ahead;
      if (i > 0) {
        ahead = points[i] - points[i - 1];
        travelled += engine::length(ahead);
      }
      // The directions of both neighbouring segments are added, so the ribbon turns evenly at a
      // corner: (7, 5) and (7, -5) give (14, 0), and the edges lie 0.135 to either side in z. An
      // end point has one segment.
      if (i + 1 < points.size()) ahead += points[i + 1] - points[i];
      ahead = normalized(ahead) * 0.135f;
      for (float side : {-1.0f, 1.0f}) {
        mesh.vertices.push_back(
            {points[i].x + side * ahead.y, 0.06f, points[i].y - side * ahead.x});
        mesh.colors.push_back({1, 1, 2, 3.5f * length});
        mesh.uv.push_back({travelled / length, side > 0 ? 1.0f : 0.0f, 0, 0});
      }
      int first = static_cast<int>(i) * 2;
      // The last point has its two vertices but begins no further piece.
      if (i + 1 == points.size()) break;
      // Two triangles join this pair of vertices to the next: point 3 gives 6, 8, 7 and 7, 8, 9.
      for (int corner : {0, 2, 1, 1, 2, 3}) mesh.triangles.push_back(first + corner);
    }
    benchmark::DoNotOptimize(mesh.vertices.data());
  }
}
BENCHMARK(MarchLineBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client
