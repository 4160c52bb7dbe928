// A recycling list of 10,000 items, flung from end to end and back, beside the same cells, moved by hand. After the
// first way the list has all the cells that it needs: then neither they nor the heap may grow.
#include <benchmark/benchmark.h>

#include "client/core/engine_object_extensions.h"
#include "client/core/lua/lua_state.h"
#include "client/core/singletons.h"
#include "client/ui/widgets/lists/uloop_scroll_view.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client::Vorn::UI {
namespace {

using engine::Vec2;

constexpr int items = 10000;

struct Screen {
  Screen() {
    EngineObjectExtensions::InitUICustomSet();
    rules.Run(R"(
      cells, calls = 0, 0
      function bind(place)
        cells = cells + 1
        return {ChangeCell = function(self, item) self.item = item; calls = calls + 1 end}
      end
    )",
              "cells");
    canvas->add<engine::Canvas>();
    Ref<engine::SceneObject> object = engine::createAsleep("list", canvas);
    Ref<engine::SceneObject> content = engine::createObject("content", object);
    Ref<engine::SceneObject> cell = engine::createObject("cell", object);
    for (const auto& part : {object, content, cell}) part->transform()->makeRect();
    object->transform()->setSizeDelta({800, 1000});
    content->transform()->setAnchorMin({0, 1});
    content->transform()->setAnchorMax({0, 1});
    content->transform()->setPivot({0, 1});
    content->transform()->setAnchoredPosition({});
    auto grid = content->add<engine::GridGroup>();
    grid->setCellSize({800, 90});
    grid->setSpacing({0, 10});
    grid->setConstraint(engine::GridGroup::Constraint::FixedColumns);
    grid->setConstraintCount(1);
    content->add<engine::ContentFitter>()->setFit(engine::ContentFitter::Fit::Preferred,
                                                  engine::ContentFitter::Fit::Preferred);
    cell->add<ULoopCell>();
    cell->add<engine::Graphic>();
    list = object->add<ULoopScrollView>();
    list->content = content->transform();
    list->LoopHorizontal = list->horizontal = false;
    list->vertical = true;
    list->decelerationRate = 1;
    engine::wakeTree(object);
    list->InitWithData(items, rules.Global<CallLua_trans_obj>("bind"), cell);
  }
  ~Screen() { Singletons::ForgetAll(); }

  void Fling(bool down) {
    list->velocity = {0, down ? 20000.0f : -20000.0f};
    while (list->velocity.y != 0) engine.step(1 / 60.0);
  }

  engine::TestEngine engine;
  LuaState rules;
  Ref<engine::SceneObject> canvas = engine::createObject("screen");
  Ref<ULoopScrollView> list;
};

void ListFlungFromEndToEnd(benchmark::State& state) {
  Screen screen;
  const int opened = screen.rules.Global<int>("cells");
  screen.Fling(true);
  screen.Fling(false);
  const int cells = screen.rules.Global<int>("cells");
  const int before = screen.rules.Global<int>("calls");
  const size_t heap = engine::heapBytes();
  for (auto _ : state) {
    screen.Fling(true);
    screen.Fling(false);
  }
  const double growth = static_cast<double>(engine::heapBytes()) - static_cast<double>(heap);
  const auto calls = static_cast<double>(screen.rules.Global<int>("calls") - before);
  state.counters["calls"] = calls / static_cast<double>(state.iterations());
  state.counters["cells_at_first"] = opened;
  state.counters["cells"] = cells;
  state.counters["new_cells"] = screen.rules.Global<int>("cells") - cells;
  state.counters["heap_growth"] = growth;
  if (screen.rules.Global<int>("cells") > cells) state.SkipWithError("The list makes new cells");
  if (growth > 0) state.SkipWithError("The heap grows");
}
BENCHMARK(ListFlungFromEndToEnd)->Unit(benchmark::kMillisecond);

// The same way in as many frames, with the same cells and the panel's grid, which lays them out: the view glides on, and
// each cell that leaves it goes to its other end, where it is told its new item.
void ListFlungFromEndToEndBare(benchmark::State& state) {
  constexpr int height = 100, frames = 3000;
  Screen screen;
  auto table = screen.rules.Global<CallLua_trans_obj>("bind")(none).As<LuaTable>();
  auto change = table.Get<CallLua_t_i>("ChangeCell");
  Ref<engine::Transform> content = screen.list->content;
  screen.list->verticalNormalizedPosition(0.5f);  // amid an item: a part of one more shows
  engine::destroyNow(screen.list);
  const int cells = static_cast<int>(content->object()->children().size());
  int first = 0;  // in view
  for (auto _ : state) {
    for (int frame = 1; frame <= 2 * frames; ++frame) {
      const float way = static_cast<float>(frame <= frames ? frame : 2 * frames - frame) / frames;
      const float at = way * static_cast<float>(items - cells);
      const int next = engine::toInt(at);
      for (; first < next; ++first) {
        content->child(0)->setSiblingIndex(cells - 1);
        change(table, first + cells + 1);
      }
      for (; first > next; --first) {
        content->child(cells - 1)->setSiblingIndex(0);
        change(table, first);
      }
      content->setAnchoredPosition({0, (at - static_cast<float>(next)) * height});
      screen.engine.step(1 / 60.0);
    }
  }
}
BENCHMARK(ListFlungFromEndToEndBare)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace client::Vorn::UI
