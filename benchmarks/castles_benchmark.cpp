// A thousand castles: which came into view and left under a moving camera, beside the tests of view and fog
// alone; and a frame in which nothing changes, beside a bare loop over as many objects: a castle's two halves and
// its city.
#include <benchmark/benchmark.h>

#include "benchmarks/world_view.h"
#include "client/castles/castle_manager.h"
#include "client/core/lua_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/scene/world_camera_helper.h"

namespace client {
namespace {

using engine::Vec3;

constexpr int count = 1000;
constexpr float frame = 0.03f;

struct World : WorldView {
  World() {
    LuaManager::Instance()->ApplyNewLuaEnv();
    LuaManager::Instance()->FunHandleSpecialEvent = [this](int, const Args& values) {
      bool isVisible = true;
      for (int64_t uid : values.Get<LuaTable>(0).Get<std::vector<int64_t>>("states")) {
        if (uid == 0) {
          isVisible = false;
        } else {
          castles->GetLCastle(uid)->SetCastleVisible(isVisible);
        }
      }
    };
    for (int i = 0; i < count; ++i) {
      Vec3 place{400.0f + static_cast<float>(i % 40 * 5), 0,
                 440.0f + static_cast<float>(i / 40 * 5)};
      all.push_back(castles->SpawnCastle(i + 1, 1, place, false, 102, none, 1, 1, 0));
    }
    look();
  }
  ~World() {
    all.clear();
    castles = none;
  }

  // The camera goes to and fro, a step a frame.
  void look() {
    step = (step + 1) % 100;
    ViewPort& view = CameraManager::Instance()->GetWorldCamHelper()->CurViewPort;
    view = {{480 + 0.1f * static_cast<float>(step < 50 ? step : 100 - step), 500}, {60, 40}};
    engine.step(frame);
  }

  Ref<CastleManager> castles = CastleManager::Instance();
  std::vector<Ref<LCastle>> all;
  int step = 0;
};

void CastlesInView(benchmark::State& state) {
  World world;
  for (auto _ : state) {
    world.look();
    world.castles->OnCameraViewChange(none);
  }
}
BENCHMARK(CastlesInView)->Unit(benchmark::kMicrosecond);

void CastlesInViewBare(benchmark::State& state) {
  World world;
  Ref<CameraManager> cameras = CameraManager::Instance();
  Ref<BigworldFogManager> fog = BigworldFogManager::Instance();
  for (auto _ : state) {
    world.look();
    int changes = 0;
    for (const Ref<LCastle>& castle : world.all) {
      bool isSeen = cameras->IsRectInViewRect(castle->GetCastleRect()) &&
                    !fog->CheckOccOquareFogAtWorldVec3Pos(castle->GetCurPosition());
      changes += isSeen != castle->isShowing();
    }
    benchmark::DoNotOptimize(changes);
  }
}
BENCHMARK(CastlesInViewBare)->Unit(benchmark::kMicrosecond);

void StillCastles(benchmark::State& state) {
  World world;
  for (auto _ : state) {
    world.castles->Tick(frame);
    world.castles->Update();
  }
}
BENCHMARK(StillCastles)->Unit(benchmark::kMicrosecond);

// A castle leads its city, and that its wall and the one which will take its place.
struct City : LActor {
  Ref<LActor> wall, nextWall;

  void Tick(float deltaTime) override {
    LActor::Tick(deltaTime);
    if (wall) wall->Tick(deltaTime);
    if (nextWall) nextWall->Tick(deltaTime);
  }
};
struct CityLeader : LActor {
  Ref<City> city = New<City>();

  void Tick(float deltaTime) override {
    LActor::Tick(deltaTime);
    city->Tick(deltaTime);
  }
};

// The rules may replace what each of them does in a frame, so each is asked.
void StillCastlesBare(benchmark::State& state) {
  struct Castle {
    Ref<LActor> logic = New<CityLeader>();
    Ref<RActor> view = New<RActor>();
  };
  engine::TestEngine engine;
  std::vector<Castle> all(count);
  for (auto _ : state) {
    for (const Castle& one : all) one.logic->Tick(frame);
    for (const Castle& one : all) one.view->Update();
  }
}
BENCHMARK(StillCastlesBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client
