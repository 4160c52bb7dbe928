// What a picture of a busy frame costs, beside filling and encoding as many pixels.
#include <benchmark/benchmark.h>

#include "engine/device/device.h"
#include "engine/graphics/quad.h"
#include "engine/graphics/renderer.h"
#include "engine/painting/painting.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

constexpr int side = 50;       // models in a row, and rows of them
constexpr int triangles = 60;  // of each model

Ref<Mesh> fan() {
  auto mesh = New<Mesh>();
  mesh->vertices.push_back({0, 1, 0});
  for (int i = 0; i < triangles; ++i) {
    float angle = static_cast<float>(i) * 360 / triangles * degreesToRadians;
    mesh->vertices.push_back({std::sin(angle) / 2, 0, std::cos(angle) / 2});
    mesh->triangles.insert(mesh->triangles.end(), {0, i + 1, (i + 1) % triangles + 1});
  }
  return mesh;
}

struct Scene {
  Scene() {
    auto shader = New<Shader>();
    shader->passes = {Shader::surface};
    auto stone = New<Material>(shader);
    Ref<Camera> camera = createObject("camera")->add<Camera>();
    camera->transform()->setPosition({side / 2.f, 15, -15});
    camera->transform()->setEulerAngles({35, 0, 0});
    Ref<SceneObject> ground = createQuad("ground");
    ground->transform()->setEulerAngles({90, 0, 0});
    ground->transform()->setLocalScale({1000, 1000, 1});
    ground->get<MeshRenderer>()->setSharedMaterial(stone);
    Ref<Mesh> mesh = fan();
    for (int i = 0; i < side * side; ++i) {
      auto model = createObject("model")->add<MeshRenderer>();
      model->transform()->setPosition(
          {static_cast<float>(i % side), 0, static_cast<float>(i / side)});
      model->mesh = mesh;
      model->setSharedMaterial(stone);
    }
    Ref<SceneObject> screen = createObject("screen");
    screen->add<Canvas>();
    auto text = createObject("text", screen)->add<TextView>();
    text->transform()->setSizeDelta({1900, 1000});
    text->setText(std::string(500, 'a'));
    engine.step();
  }

  TestEngine engine;
};

void PicturePainted(benchmark::State& state) {
  Scene scene;
  for (auto _ : state) {
    Painting::next(
        [](const Picture& picture) { benchmark::DoNotOptimize(writePng(picture, true)); });
    scene.engine.step(0.01);
  }
}
BENCHMARK(PicturePainted)->Unit(benchmark::kMillisecond);

void PicturePaintedBare(benchmark::State& state) {
  Vec2i size = device().screen;
  uint8_t shade = 0;
  for (auto _ : state) {
    std::vector<Color32> pixels(static_cast<size_t>(size.x) * size.y, {++shade, 100, 100, 255});
    benchmark::DoNotOptimize(writePng({size, std::move(pixels)}, true));
  }
}
BENCHMARK(PicturePaintedBare)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace engine
