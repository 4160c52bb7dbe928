// Hiding and showing a panel of 500 elements, beside a bare loop over their marks.
#include <benchmark/benchmark.h>

#include "client/core/engine_object_extensions.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace {

constexpr int elements = 500;

struct Panel {
  Panel() {
    root->transform()->makeRect();
    auto row = root;
    for (int i = 0; i < elements; ++i) {
      if (i % 10 == 0) row = engine::createObject("Row", root);
      graphics.push_back(engine::createObject("Element", row)->add<engine::Graphic>());
    }
  }
  engine::TestEngine engine;
  engine::Ref<engine::SceneObject> root = engine::createObject("Panel");
  std::vector<engine::Ref<engine::Graphic>> graphics;
};

void HideAndShowPanel(benchmark::State& state) {
  Panel panel;
  for (auto _ : state) {
    client::EngineObjectExtensions::SetUIActive(panel.root, false);
    client::EngineObjectExtensions::SetUIActive(panel.root, true);
  }
}
BENCHMARK(HideAndShowPanel);

void HideAndShowMarksBare(benchmark::State& state) {
  Panel panel;
  for (auto _ : state) {
    for (const auto& graphic : panel.graphics) graphic->EraseElement(2);
    for (const auto& graphic : panel.graphics) graphic->ResetElement(2);
  }
}
BENCHMARK(HideAndShowMarksBare);

}  // namespace
