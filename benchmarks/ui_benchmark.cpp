// Hiding and showing a panel of 500 elements, beside a bare search for their marks.
#include <benchmark/benchmark.h>

#include "client/core/engine_object_extensions.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace {

// At ten elements to a row this makes 50 rows, so a walk over the panel visits 551 objects: the
// root, the rows and the elements.
constexpr int elements = 500;

struct Panel {
  Panel() {
    root->transform()->makeRect();
    auto row = root;
    for (int i = 0; i < elements; ++i) {
      // The remainder is 0 at i = 0, so the first row replaces the root before an element is made,
      // and no element hangs directly on the root.
      if (i % 10 == 0) row = engine::createObject("Row", root);
      engine::createObject("Element", row)->add<engine::Graphic>();
    }
  }
  // Members are built in the order they are declared, so the engine must stay above root, whose
  // initialiser already creates an object.
  engine::TestEngine engine;
  engine::Ref<engine::SceneObject> root = engine::createObject("Panel");
};

void HideAndShowPanel(benchmark::State& state) {
  Panel panel;
  for (auto _ : state) {
    client::EngineObjectExtensions::SetUIActive(panel.root, false);
    client::EngineObjectExtensions::SetUIActive(panel.root, true);
  }
}
BENCHMARK(HideAndShowPanel);

// Elements come and go, so they are looked for.
template <class Visit>
void EachElement(const engine::SceneObject& object, const Visit& visit) {
  for (const auto& component : object.components()) {
    // A component without a canvas element gives null and is passed over.
    if (engine::CanvasElement* element = component->canvasElement()) visit(*element);
  }
  for (const auto& child : object.children()) EachElement(*child, visit);
}

void HideAndShowPanelBare(benchmark::State& state) {
  Panel panel;
  for (auto _ : state) {
    EachElement(*panel.root, [](engine::CanvasElement& element) { element.EraseElement(2); });
    EachElement(*panel.root, [](engine::CanvasElement& element) { element.ResetElement(2); });
  }
}
BENCHMARK(HideAndShowPanelBare);

}  // namespace
