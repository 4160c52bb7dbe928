// Armies: a frame of 200 with 12,000 soldiers, beside the same calls on these soldiers in one list; what shows
// of 2,000 armies, beside the tests of view and fog alone; and the longest frame while 4 or 100 armies come, and
// while 200 change to fewer soldiers.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/battle/armies/arm_config_manager.h"
#include "client/battle/armies/arm_manager.h"
#include "client/battle/armies/fight_manager.h"
#include "client/battle/soldiers/actors/soldier.h"
#include "client/battle/soldiers/anim/anim_queue_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/singletons.h"
#include "client/scene/camera_manager.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/device/device.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client {
namespace {

using engine::Vec2;
using engine::Vec3;
using Vorn::Anim::AnimQueueManager;

// World starts the managers, writes its own formation tables and steps frames until the soldiers
// have come; Battle adds fights and marches. ArmiesFrame times the armies' tick and updates, and
// its bare twin calls the same soldiers from a flat list, so the difference is what the layers
// above them cost. ArmiesShown and its twin do likewise for visibility, where the twin counts
// differences and changes nothing. ArmiesCome and ArmiesThinOut report their longest frame through
// manual time.
constexpr float frame = 0.03f;
constexpr int armyCount = 200, formations = 3, soldiersOfOne = 20;
constexpr int frames = 300;  // measured, since the soldiers need a thousand to come

// Explored ground, of which all is in view, and armies of three formations with twenty soldiers each.
struct World {
  World() {
    engine::device().packageFolder = engine::device().dataFolder = "content";
    Vorn::Res::AssetSystem::Initialize("", Vorn::Res::EAssetLoadMode::ResourceMode,
                                       ResDefine::Default_HD, New<AssetsDecrypter>());
    engine::TestEngine::finishAll = true;
    engine::Layers::setName(9, GameDefine::INVISIBLE_LAYER);
    Ref<LuaManager> rules = LuaManager::Instance();
    rules->ApplyNewLuaEnv();
    // The limit has to stay above what a battle wants, 200 * 3 * 20 = 12,000 soldiers: if some
    // were held back, AreReady would stay false and Settle would never end. Lua raises an error on
    // indexing nil, so QualityConfig must exist before this line.
    rules->LoadString("QualityConfig.GetSordierMaxCount = function() return 100000 end");
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    map->LogicSize = 4;
    map->WorldSize = {1200, 1200};
    map->ClientFogMapLogicSize = {1440, 1440};
    fog->RunWithFogBytes(engine::Bytes(625, 0xAA), 0, {});  // all is explored
    FillTables();
    SoldierManager::Instance()->Start();
    armies->Start();
  }
  // The references are dropped before ForgetAll, so that none held here outlives it. ArmiesCome
  // builds a World in every iteration and needs each to start anew.
  ~World() {
    armies->End();
    armies = none;
    fog->Stop();
    fog = none;
    Singletons::ForgetAll();
    Vorn::Res::AssetSystem::Reset();
  }

  static void FillTables() {
    // 6160 is 55 * 111 + 55, so row 55 and column 55 in rows of 111 places. Five rows less give
    // 5605, row 50 in the same column.
    constexpr int corner = 6160 - 5 * 111;  // a little before the middle of the standing grid
    FormationNewData formation;
    for (int i = 0; i < soldiersOfOne; ++i) {
      PositionNewParam& point = formation.PositionParams.emplace_back();
      // Four rows of five soldiers, five places apart both ways. Soldier 7 is the third in the
      // second row: 5605 + 10 + 555 = 6170.
      point.StandId = corner + i % 5 * 5 + i / 5 * 5 * 111;
      point.soldierData.RoleId = point.soldierData.TypeId = 1;
    }
    formation.SimpeFormat = {formation.PositionParams[0]};
    Ref<ArmConfigManager> tables = ArmConfigManager::Instance();
    tables->_formationData[1][0] = {formation};
    FormationGroupData& group = tables->_formationGroupData[1];
    group.ID = 1;
    group.formatDataID = std::vector<int>(formations, 1);
    group.pointList = {{0, 2}, {-2, -2}, {2, -2}};
    group.boxColliderSize = {8, 2, 8};
  }

  // The army of a number, of which nobody is the player's.
  Ref<LArm> Spawn(int number) {
    // Rows of twenty, one unit apart: number 45 stands at x 485, z 482.
    Vec3 place{480.0f + static_cast<float>(number % 20), 0,
               480.0f + static_cast<float>(number / 20)};
    return armies->SpwanArmByForamt(number + 1, place, ArmType::HUMEN, 1, 600, 0, false, {0, 1},
                                    false);
  }
  void Frame() {
    engine.step(frame);
    SoldierManager::Instance()->Tick(frame);
    armies->Tick(frame);
    armies->Update();
    armies->LateUpdate(frame);
    AnimQueueManager::Instance()->Tick(frame);
    ResManager::Instance()->Tick(frame);
    ResManager::Instance()->LateUpdate(frame);
  }
  // Until all soldiers have their models.
  void Settle() {
    while (!AreReady()) Frame();
  }
  std::vector<Ref<Soldier>> Soldiers() const {
    std::vector<Ref<Soldier>> all;
    for (const auto& [uid, army] : armies->_aliveRArm) {
      for (const Ref<RArmGroup>& group : *army->GetArmGroup()) {
        for (const Ref<Soldier>& soldier : *group->GetSoldier()) all.push_back(soldier);
      }
    }
    return all;
  }
  // The number is compared first because all_of is true for an empty list: armies whose soldiers
  // have not come yet would pass as ready.
  bool AreReady() const {
    std::vector<Ref<Soldier>> all = Soldiers();
    size_t expected = armies->_aliveRArm.size() * formations * soldiersOfOne;
    return all.size() == expected &&
           std::ranges::all_of(all, [](const auto& soldier) { return soldier->CheckReady(); });
  }

  // Members are initialised in this order, so the engine exists before the managers are fetched
  // and is destroyed after the references to them.
  engine::TestEngine engine;
  Ref<ArmManager> armies = ArmManager::Instance();
  Ref<BigworldFogManager> fog = BigworldFogManager::Instance();
};

// The first half fights in pairs, the others march.
struct Battle : World {
  Battle() {
    for (int i = 0; i < armyCount; ++i) Spawn(i);
    Settle();
    for (int i = 0; i < armyCount / 2; ++i) {
      // i ^ 1 swaps neighbours: 4 gives 5 and 5 gives 4, so uid 5 is sent against 6 and 6 against
      // 5. Half of armyCount must stay even, or the last fighter would be paired with a marching
      // army.
      FightManager::Instance()->SpawnFight(i + 1, true, (i ^ 1) + 1, true);
    }
    for (int i = armyCount / 2; i < armyCount; ++i) {
      Ref<LArm> army = armies->GetArmy(i + 1);
      Vec3 place = army->GetCurPosition();
      army->Move({{place.x, place.z}, {place.x, place.z + 1000}}, 0.01f, 0, 1);
    }
    Settle();
  }
};

void ArmiesFrame(benchmark::State& state) {
  Battle battle;
  for (auto _ : state) {
    battle.engine.step(0);
    battle.armies->Tick(frame);
    battle.armies->Update();
    battle.armies->LateUpdate(frame);
  }
  state.counters["soldiers"] = static_cast<double>(battle.Soldiers().size());
}
// A fixed count keeps the library from calling the function again with more and more iterations,
// which would build the whole battle each time. It also gives both variants the same number of
// frames.
BENCHMARK(ArmiesFrame)->Iterations(frames)->Unit(benchmark::kMicrosecond);

// A soldier looks after his fight in every second frame.
void ArmiesFrameBare(benchmark::State& state) {
  Battle battle;
  std::vector<Ref<Soldier>> soldiers = battle.Soldiers();
  int fighting = static_cast<int>(soldiers.size()) / 2, turn = 0;
  Vec3 place{480, 0, 480};
  for (auto _ : state) {
    battle.engine.step(0);
    ++turn;
    // Gives SetRootPos a new place in every frame. Floats near 480 lie about 0.00003 apart, so
    // this step is not rounded away.
    place.z += 0.0001f;
    for (int i = 0; i < fighting; ++i) {
      Soldier& soldier = *soldiers[i];
      soldier.Tick(frame);
      // In turn 1 the odd numbers go on, in turn 2 the even ones: 3,000 of the 6,000 fighters in a
      // frame. Tick above runs for all of them.
      if ((i + turn) % 2) continue;
      soldier.FightLogicTick();
      soldier.Update();
    }
    for (size_t i = fighting; i < soldiers.size(); ++i) {
      Soldier& soldier = *soldiers[i];
      soldier.Tick(frame);
      soldier.UpdateTrack(frame);
      soldier.SetRootPos(place);
      soldier.UpdateMoveDir(engine::slerp(soldier.GetDir(), Vec3::forward, 0.1f));
      soldier.Update();
    }
  }
}
BENCHMARK(ArmiesFrameBare)->Iterations(frames)->Unit(benchmark::kMicrosecond);

// Which armies show

constexpr int watched = 2000;

void ArmiesShown(benchmark::State& state) {
  World world;
  for (int i = 0; i < watched; ++i) world.Spawn(i);
  for (auto _ : state) {
    for (const auto& [uid, army] : world.armies->_aliveLArm) army->CheckShowArmAndHud();
  }
}
BENCHMARK(ArmiesShown)->Unit(benchmark::kMicrosecond);

// Views are only told what has changed. From high up armies are larger, and the player's own are seen in fog.
void ArmiesShownBare(benchmark::State& state) {
  World world;
  std::vector<Ref<LArm>> all;
  for (int i = 0; i < watched; ++i) all.push_back(world.Spawn(i));
  Ref<CameraManager> cameras = CameraManager::Instance();
  for (auto _ : state) {
    int changes = 0;
    for (const Ref<LArm>& one : all) {
      const LArm& army = *one;
      const Vec3 place = army.GetCurPosition();
      // A scale below 1 counts as 1: the square is 8 wide at scale 0.5 and 12 wide at 1.5.
      const float size = 8 * std::max(1.0f, world.armies->lodScale());
      const bool isInView =
          cameras->IsRectInViewRect({place.x - size / 2, place.z - size / 2, size, size});
      const bool isShown =
          isInView && (army.IsMyself || !world.fog->CheckOccOquareFogAtWorldVec3Pos(place));
      const bool hasPlate =
          isInView && (army.IsMyself || !(world.fog->CheckOccFogAtWorldPos(place.x, place.z + 2) ||
                                          world.fog->CheckOccFogAtWorldPos(place.x, place.z - 3)));
      changes += isShown != army.isShowSolider;
      changes += hasPlate != army.isShowArmHUD;
    }
    benchmark::DoNotOptimize(changes);
  }
}
BENCHMARK(ArmiesShownBare)->Unit(benchmark::kMicrosecond);

using Clock = std::chrono::steady_clock;

// The longest frame until so many armies stand that come together.
void ArmiesCome(benchmark::State& state) {
  for (auto _ : state) {
    World world;
    world.Spawn(armyCount);  // whose model the others share
    world.Settle();
    Clock::duration longest{};
    // After Settle AreReady is already true, so first forces the round in which the armies are
    // spawned. Spawning falls between the two clock readings and counts as part of that frame; the
    // check of AreReady does not.
    for (bool first = true; first || !world.AreReady(); first = false) {
      Clock::time_point begin = Clock::now();
      if (first) {
        for (int i = 0; i < state.range(0); ++i) world.Spawn(i);
      }
      world.Frame();
      longest = std::max(longest, Clock::now() - begin);
    }
    state.SetIterationTime(std::chrono::duration<double>(longest).count());
  }
}
BENCHMARK(ArmiesCome)
    ->Arg(4)
    ->Arg(100)
    ->UseManualTime()
    ->Iterations(3)
    ->Unit(benchmark::kMicrosecond);

// As when the camera rises.
void ArmiesThinOut(benchmark::State& state) {
  // AreReady cannot end this loop, since it expects twenty soldiers in each formation and the
  // simple format has one place.
  constexpr int untilAllHave = 60;  // frames
  for (auto _ : state) {
    World world;
    for (int i = 0; i < armyCount; ++i) world.Spawn(i);
    world.Settle();
    world.armies->SetToSimple(true);
    Clock::duration longest{};
    for (int i = 0; i < untilAllHave; ++i) {
      Clock::time_point begin = Clock::now();
      world.Frame();
      longest = std::max(longest, Clock::now() - begin);
    }
    state.SetIterationTime(std::chrono::duration<double>(longest).count());
  }
}
BENCHMARK(ArmiesThinOut)->UseManualTime()->Iterations(1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client
