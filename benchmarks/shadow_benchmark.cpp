// The shadows of 16 objects that move: their matrices for one camera, and a packing of the atlas.
#include <benchmark/benchmark.h>

#include "client/render/shadows/per_object_shadow_impl.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

using engine::Mat4;
using engine::Vec3;

// Compares PerObjectShadowImpl with the bare matrix work for the same 16 objects and one camera.
// Heroes builds the objects and a FrameData with the camera's matrices, which both benchmarks
// read. The first registers a slice for each object and then replaces one in each pass before it
// sets up the frame; the second computes view, projection, frustum and atlas matrix directly, with
// a fixed place in a grid of 4 by 4.
constexpr int objects = 16;

struct Heroes {
  Heroes() {
    // Two opposite corners are enough, as only the bounds of the mesh matter here.
    mesh->vertices = {{-0.5f, -0.5f, -0.5f}, {0.5f, 0.5f, 0.5f}};
    for (int i = 0; i < objects; ++i) {
      auto hero = engine::createObject("hero")->add<engine::MeshRenderer>();
      hero->mesh = mesh;
      hero->transform()->setPosition({static_cast<float>(i % 4), 0, 20});
      all.push_back(hero);
    }
    auto camera = engine::createObject("camera")->add<engine::Camera>();
    frame->view = camera->viewMatrix();
    frame->projection = camera->projectionMatrix();
  }

  engine::TestEngine engine;
  Ref<engine::Mesh> mesh = New<engine::Mesh>();
  std::vector<Ref<engine::Renderer>> all;
  Ref<engine::FrameData> frame = New<engine::FrameData>();
};

void ShadowAtlas(benchmark::State& state) {
  Heroes heroes;
  auto atlas = New<PerObjectShadowImpl>(PerObjectShadowSettings());
  atlas->SetupAtlasProperty();
  int last = 0;
  for (const auto& hero : heroes.all) atlas->RegisterSliceData({hero}, last, 1);
  for (auto _ : state) {
    // The slice registered last is removed and registered again, so the count stays at 16, and
    // last must be renewed for the next pass.
    atlas->RemoveSliceData(last);
    atlas->RegisterSliceData({heroes.all.back()}, last, 1);  // asks for a packing
    atlas->SetupRenderingData(heroes.frame);
    benchmark::DoNotOptimize(atlas->WorldToAtlasUVMatrixArray().data());
  }
  if (atlas->WorldToAtlasUVMatrixArray().size() != objects) state.SkipWithError("Some are missing");
}
BENCHMARK(ShadowAtlas);

struct Matrices {
  Mat4 view, projection, frustum, worldToAtlas;
};

void ShadowAtlasBare(benchmark::State& state) {
  Heroes heroes;
  std::vector<Matrices> all(objects);
  for (auto _ : state) {
    engine::Mesh::KeepBounds fast;
    engine::Frustum seen = engine::frustum(heroes.frame->projection * heroes.frame->view);
    int inView = 0;
    engine::Quat light = engine::fromEuler(50, -30, 0), back = engine::inverse(light);
    for (int i = 0; i < objects; ++i) {
      engine::Box box = heroes.all[i]->worldBox();
      // Turns the world into the axes of the light with the middle of the box at the origin, so
      // the extents below are half sizes as the light sees them.
      Mat4 centered = engine::moveTurnScale(back * -box.center, back, Vec3::one);
      Vec3 e = transformed(centered, box).extents;
      Vec3 nearest = box.center - light * Vec3::forward * e.z;
      Matrices& one = all[i];
      one.view = engine::moveTurnScale(back * -nearest, back, Vec3::one);
      // The view starts at the side nearest to the light, so depth runs from 0 to 2 * e.z there.
      one.projection = engine::orthographic(-e.x, e.x, -e.y, e.y, 0, -2 * e.z);
      one.frustum = engine::moveTurnScale(nearest, light, e * 2);
      inView += overlaps(seen, transformed(one.frustum, {{0, 0, 0.5f}, {0.5f, 0.5f, 0.5f}}));
      // The first division by 4 must stay an integer one, as it yields the row: i = 6 gives column
      // 2, row 1 and the place (0.5, 0.25).
      Vec3 place{i % 4 / 4.f, i / 4 / 4.f, 0};
      one.worldToAtlas = engine::moveTurnScale(place, engine::Quat::identity, {0.125f, 0.125f, 1}) *
                         engine::deviceProjection(one.projection, true) * one.view;
    }
    benchmark::DoNotOptimize(inView);
    benchmark::DoNotOptimize(all.data());
  }
}
BENCHMARK(ShadowAtlasBare);

}  // namespace
}  // namespace client
