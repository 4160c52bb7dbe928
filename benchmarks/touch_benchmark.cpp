// A tap over a thousand marks and blocks, and a frame of a finger that drags the map.
#include <benchmark/benchmark.h>

#include "benchmarks/world_view.h"
#include "client/core/game_define.h"
#include "client/core/lua_event_manager.h"
#include "client/scene/uinput.h"
#include "client/world/scene/big_world_input_manager.h"
#include "engine/frame/input.h"
#include "engine/scene/physics.h"

namespace client {
namespace {

using engine::Vec2;
using engine::Vec3;

constexpr float seconds = 1 / 60.f;
constexpr Vec2 middle{960, 540};

struct World : WorldView {
  World() {
    controller = CameraManager::Instance()->GetCurCameraController();
    controller->_viewArea = {0, 0, 1000, 1000};
    // A grid of 40 by 25, one unit apart: x from 480 to 519, z from 490 to 514. Odd numbers are
    // marks and even ones blocks, 500 of each.
    for (int i = 0; i < 1000; ++i) {
      Ref<engine::SceneObject> thing = engine::createObject("thing");
      thing->transform()->setPosition(
          {480.0f + static_cast<float>(i % 40), 1, 490.0f + static_cast<float>(i / 40)});
      thing->add<engine::BoxCollider>();
      thing->setLayer(engine::Layers::number(i % 2 ? "marklayer" : "EndlessLayer"));
    }
    input->Start();
    // One frame passes before anything is measured, with the things and the input already there.
    engine.step(seconds);
  }

  // The finger goes to and fro, a step a frame.
  void moveFinger() {
    // Counts up to 100 and back: step 99 gives 99, 100 gives 100, 101 gives 99, and 199 gives 1
    // before 0. So the finger moves by one in each frame and never jumps.
    step = (step + 1) % 200;
    float way = static_cast<float>(step < 100 ? step : 200 - step);
    engine::Input::move(finger, middle + Vec2(way, 0));
    // The loops that drag don't step the engine, so the new input frame is begun here, after the
    // move.
    engine::Input::beginFrame();
  }

  Ref<SceneCameraController> controller;
  Ref<BigWorldInputManager> input = BigWorldInputManager::Instance();
  // The finger is -1 until a benchmark has pressed; moveFinger needs the number that press()
  // returned.
  int finger = -1, step = 0;
};

void TapOverAThousand(benchmark::State& state) {
  World world;
  std::vector<Ref<LActor>> met;
  Vec3 point;
  for (auto _ : state) {
    benchmark::DoNotOptimize(
        world.input->OnRayToWorld(world.camera, middle, met, point, true, true));
  }
}
BENCHMARK(TapOverAThousand);

// Asks the physics directly with one ray: the nearest mark, the nearest block, all actors and the
// nearest ground. The masks are made before the loop, so looking up layers by name isn't measured.
void TapOverAThousandBare(benchmark::State& state) {
  World world;
  auto bit = [](const char* layer) { return engine::Layers::bit(engine::Layers::number(layer)); };
  const int marks = bit("marklayer"), blocks = bit("EndlessLayer"), ground = bit("TerrianLayer");
  const int actors = GameDefine::worldActorLayerMask();
  for (auto _ : state) {
    engine::Ray ray = world.camera->screenRay(middle);
    benchmark::DoNotOptimize(engine::rayNearest(ray, engine::endless, marks));
    benchmark::DoNotOptimize(engine::rayNearest(ray, engine::endless, blocks));
    benchmark::DoNotOptimize(engine::rayAll(ray, engine::endless, actors));
    benchmark::DoNotOptimize(engine::rayNearest(ray, engine::endless, ground));
  }
}
BENCHMARK(TapOverAThousandBare);

// The finger is pressed once and never lifted, so each iteration is a frame in the middle of a
// drag.
void DraggedMap(benchmark::State& state) {
  World world;
  world.finger = engine::Input::press(middle);
  for (auto _ : state) {
    world.moveFinger();
    world.input->Tick(seconds);
  }
}
BENCHMARK(DraggedMap);

// The same drag with three direct calls in place of the manager's tick: the input, the event to
// Lua and the camera. Moving the finger is measured in both, so it doesn't distort the comparison.
void DraggedMapBare(benchmark::State& state) {
  World world;
  world.finger = engine::Input::press(middle);
  for (auto _ : state) {
    world.moveFinger();
    UInput::Instance()->Tick(seconds);
    LuaEventManager::Instance()->SendSpecialEventToLua(LuaEventKey::DragingScreen);
    world.controller->Tick(seconds);
  }
}
BENCHMARK(DraggedMapBare);

}  // namespace
}  // namespace client
