// What a frame costs before the game does anything, beside the bare work that it can't avoid.
#include <benchmark/benchmark.h>

#include <mutex>

#include "client/core/lua_manager.h"
#include "client/core/manager_bodies.h"
#include "client/shell/device/game_battery.h"
#include "client/shell/game.h"
#include "client/shell/game_fps.h"
#include "client/shell/game_settings.h"
#include "engine/base/turn.h"
#include "engine/frame/time.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace {

constexpr int objects = 800, components = 1000, modules = 40;

struct Idle : engine::Component {};

template <int number>
class IdleModule : public client::ModuleManager<IdleModule<number>> {};

template <int... numbers>
std::vector<client::Ref<client::IModuel>> MakeModules(std::integer_sequence<int, numbers...>) {
  return {client::New<IdleModule<numbers>>()...};
}

void SceneObjects(benchmark::State& state) {
  engine::TestEngine engine;
  for (auto _ : state) {
    for (int i = 0; i < objects; ++i) engine::destroy(engine::createObject("Object"));
    engine::finishDestroying();
  }
}
BENCHMARK(SceneObjects);

// Objects and their parts are found by their kind, also while workers make some.
struct Listed {
  Listed() {
    std::lock_guard lock(gate);
    next = newest;
    if (next) next->previous = this;
    newest = this;
  }
  ~Listed() {
    std::lock_guard lock(gate);
    (previous ? previous->next : newest) = next;
    if (next) next->previous = previous;
  }

  static inline std::mutex gate;
  static inline Listed* newest = nullptr;
  Listed *previous = nullptr, *next = nullptr;
};

// An object has a name and a list of its parts, of which the transform is one. It stands among the roots of its
// scene until the frame ends. Both have about so many bytes, which begin with a value.
struct BarePart : Listed {
  std::array<char, 240> rest{};
};
struct BareObject : Listed {
  explicit BareObject(std::string name) : name(std::move(name)) {}
  std::string name;
  std::vector<std::unique_ptr<BarePart>> parts;
  std::array<char, 184> rest{};
};

void SceneObjectsBare(benchmark::State& state) {
  std::vector<std::unique_ptr<BareObject>> roots, dying;
  for (auto _ : state) {
    for (int i = 0; i < objects; ++i) {
      roots.push_back(std::make_unique<BareObject>("Object"));
      roots.back()->parts.push_back(std::make_unique<BarePart>());
      dying.push_back(std::move(roots.back()));
    }
    benchmark::ClobberMemory();
    roots.clear();
    dying.clear();
  }
}
BENCHMARK(SceneObjectsBare);

void FrameWithIdleComponents(benchmark::State& state) {
  engine::TestEngine engine;
  for (int i = 0; i < components; ++i) engine::createObject("Object")->add<Idle>();
  for (auto _ : state) engine.step(0.01);
}
BENCHMARK(FrameWithIdleComponents);

void FrameBare(benchmark::State& state) {
  engine::TestEngine engine;
  for (auto _ : state) engine.step(0.01);
}
BENCHMARK(FrameBare);

void ModuleLoop(benchmark::State& state) {
  client::Ref<client::Game> game = client::Game::Instance();
  for (const auto& module : MakeModules(std::make_integer_sequence<int, modules>())) {
    game->RegisterModuleAndRun(module);
  }
  for (auto _ : state) {
    game->Tick(0.01f);
    game->Update();
    game->LateUpdate(0.01f);
  }
  game->Destroy();
}
BENCHMARK(ModuleLoop);

// A module may leave within its own turn, and others may come, so each is held for that long. The rules hear of what
// it has changed when its turn is over.
void ModuleLoopBare(benchmark::State& state) {
  auto list = MakeModules(std::make_integer_sequence<int, modules>());
  auto each = [&](auto&& turn) {
    for (size_t i = 0; i < list.size(); ++i) {
      const client::Ref<client::IModuel> module = list[i];
      engine::OwnTurn own;
      turn(*module);
    }
  };
  for (auto _ : state) {
    each([](client::IModuel& module) { module.Tick(0.01f); });
    each([](client::IModuel& module) { module.Update(); });
    each([](client::IModuel& module) { module.LateUpdate(0.01f); });
  }
}
BENCHMARK(ModuleLoopBare);

// What a frame costs the frame-rate monitor and the policies of screen and battery.
void Policies(benchmark::State& state) {
  engine::TestEngine engine;
  client::LuaManager::Instance()->InitLuaEnv();
  auto monitor = engine::createObject("Monitor")->add<client::GameFPS>();
  client::Ref<client::GameBattery> battery = client::GameBattery::Instance();
  monitor->EnterAnalysis();
  battery->Start();
  engine::Time::setByHand(false);
  for (auto _ : state) {
    monitor->CalFPS();
    battery->Tick(0.01f);
    client::GameSettings::CheckHighFrameRate();
    client::GameSettings::CheckDragIdle();
  }
  client::Singletons::ForgetAll();
}
BENCHMARK(Policies);

}  // namespace
