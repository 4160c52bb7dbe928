// What the fog of a whole world costs beside the bare work: writing its mask, asking it, and finding ways.
#include <benchmark/benchmark.h>

#include <array>
#include <atomic>
#include <random>

#include "client/core/lua_manager.h"
#include "client/core/singletons.h"
#include "client/world/fog/bigworld_fog_manager.h"
#include "client/world/fog/world_fog_data.h"
#include "client/world/map/data/map_config_manager.h"
#include "engine/testing.h"

namespace client {
namespace {

using engine::Vec2;
using engine::Vec2i;

// Pairs each operation of the fog manager with a plain loop over arrays of the same size: filling
// the mask, asking 10000 places, and searching the open map. The map has 400 by 400 points, packed
// as bits into 50 by 50 words of 8 by 8 points. In the mask a margin of 40 texels surrounds it,
// hence 400 + 2 * 40 = 480. World sets up rules, map sizes and fog in that order, and clears them
// away again so that the next benchmark starts anew.
constexpr int side = 480, margin = 40, points = 400, blocks = 50, cell = 12;
using Words = std::vector<uint64_t>;

// A world as large as the game's.
struct World {
  World() {
    Ref<LuaManager> rules = LuaManager::Instance();
    rules->ApplyNewLuaEnv();
    // The fog's settings come from the rules, so both calls are replaced before it runs. Any name
    // but the one listed is answered with 0.
    rules->LoadString(R"(
      local values = { ["GlobalConfig.FogBaseLogicScale"] = 3 }
      local function answer(_, name) return values[name] or 0 end
      Client.Replace(Client.LuaManager, "CallLuaFloatFunc", answer)
      Client.Replace(Client.LuaManager, "CallLuaIntFunc", answer)
    )");
    Ref<MapConfigManager> map = MapConfigManager::Instance();
    map->LogicSize = 4;
    // With a LogicSize of 4 the world is 4800 wide, which makes 400 points of 12, the same as in
    // the bare versions.
    map->WorldSize = {1200, 1200};
    map->ClientFogMapLogicSize = {1440, 1440};
    fog->RunWithAllFog();
    Frame();
  }
  // The fog stops while rules and engine still exist, and the singletons are forgotten last. The
  // engine member goes only after this body.
  ~World() {
    fog->Stop();
    LuaManager::Instance()->End();  // with what it replaces
    Singletons::ForgetAll();
  }
  void Frame() {
    engine.step();
    fog->Tick(1);
  }

  engine::TestEngine engine;
  Ref<BigworldFogManager> fog = BigworldFogManager::Instance();
};

// A fixed seed gives the same words in each run, so results can be compared.
Words RandomWords(int seed) {
  std::mt19937_64 random(seed);
  Words words(blocks * blocks);
  for (uint64_t& word : words) word = random();
  return words;
}

// Each fill changes half of the texels.
const Words fills[] = {RandomWords(1), RandomWords(2)};

// Fog is seen to lift, so the places are noted.
void FillFogMaskBare(benchmark::State& state) {
  std::vector<uint8_t> mask(side * side);
  // One place more than there are texels, because the loop writes to lifted[count] even when each
  // texel has already been counted.
  std::vector<Vec2i> lifted(side * side + 1);
  int turn = 0;
  for (auto _ : state) {
    const Words& words = fills[turn ^= 1];
    size_t count = 0;
    for (int y = 0; y < side; ++y) {
      for (int x = 0; x < side; ++x) {
        int sx = x - margin, sy = y - margin;
        bool inside = sx >= 0 && sy >= 0 && sx < points && sy < points;
        // Beyond the map is always fog, and that test comes first so that no word outside the
        // array is read. Point (10, 3) is in word 1, bit 3 * 8 + 2 = 26.
        bool fog = !inside || words[blocks * (sy / 8) + sx / 8] >> (sy % 8 * 8 + sx % 8) & 1;
        uint8_t& texel = mask[y * side + x];
        // The place is written in any case, and count moves on only if the texel falls from 255 to
        // 0; otherwise the next texel overwrites it. This spares a branch that random bits would
        // make hard to predict.
        lifted[count] = {x, y};
        uint8_t now = fog ? 255 : 0;
        count += texel > now;
        texel = now;
      }
    }
    benchmark::DoNotOptimize(count);
    benchmark::DoNotOptimize(lifted.data());
    benchmark::DoNotOptimize(mask.data());
    benchmark::ClobberMemory();
  }
}
BENCHMARK(FillFogMaskBare);

void FillFogMask(benchmark::State& state) {
  World world;
  int turn = 0;
  for (auto _ : state) {
    world.fog->UpdateFogData(fills[turn ^= 1]);
    // The frame that follows an update runs off the clock, so only UpdateFogData is measured.
    state.PauseTiming();
    world.Frame();
    state.ResumeTiming();
  }
}
BENCHMARK(FillFogMask);

// Whole coordinates from 0 to 4799, so each place lies on the map. The fixed seed gives both
// benchmarks the same ones.
std::vector<Vec2> RandomPlaces() {
  std::mt19937 random(3);
  std::vector<Vec2> places(10000);
  for (Vec2& place : places) {
    place = {static_cast<float>(random() % 4800), static_cast<float>(random() % 4800)};
  }
  return places;
}

// A place may lie beside the map, and the rules may replace each of five steps, so somebody has to look. Whoever asks
// stands in another source file.
struct BareFog {
  std::vector<uint8_t> mask = std::vector<uint8_t>(side * side, 255);
  std::array<std::atomic<void*>, 5> replacements{};
  int size = cell;
};
// Place (30, 100) is point (2, 8), whose texel is (8 + 40) * 480 + 2 + 40 = 23082. A place off the
// map counts as fog and never reaches the mask. All replacements are null here, so the loop only
// costs its five loads.
[[gnu::noinline]] bool isFogAt(const BareFog& fog, Vec2 place) {
  for (const auto& one : fog.replacements) {
    if (one.load(std::memory_order_relaxed)) return false;
  }
  int x = engine::toInt(place.x) / fog.size, y = engine::toInt(place.y) / fog.size;
  bool isInside = x >= 0 && y >= 0 && x < points && y < points;
  return !isInside || fog.mask[(y + margin) * side + x + margin] > 0;
}

void AskForFogBare(benchmark::State& state) {
  std::vector<Vec2> places = RandomPlaces();
  BareFog bare;
  for (auto _ : state) {
    int fog = 0;
    for (Vec2 place : places) fog += isFogAt(bare, place);
    benchmark::DoNotOptimize(fog);
  }
}
BENCHMARK(AskForFogBare);

void AskForFog(benchmark::State& state) {
  World world;
  std::vector<Vec2> places = RandomPlaces();
  for (auto _ : state) {
    int fog = 0;
    for (Vec2 place : places) fog += world.fog->CheckOccFogAtWorldPos(place);
    benchmark::DoNotOptimize(fog);
  }
}
BENCHMARK(AskForFog);

void FindWayOverOpenWorldBare(benchmark::State& state) {
  for (auto _ : state) {
    std::vector<bool> met(points * points);
    std::vector<Vec2i> reached{{0, 0}};
    // The list is both the queue and the result. It grows while it is walked, so it is read by
    // index: push_back may move its elements.
    for (size_t i = 0; i < reached.size(); ++i) {
      // The clamps keep neighbours on the map; corner (0, 0) looks only at rows and columns 0 and
      // 1.
      for (int y = std::max(reached[i].y - 1, 0); y <= std::min(reached[i].y + 1, points - 1);
           ++y) {
        for (int x = std::max(reached[i].x - 1, 0); x <= std::min(reached[i].x + 1, points - 1);
             ++x) {
          if (met[y * points + x]) continue;
          met[y * points + x] = true;
          reached.push_back({x, y});
        }
      }
    }
    benchmark::DoNotOptimize(reached.data());
  }
}
BENCHMARK(FindWayOverOpenWorldBare);

// The last corner is cut off by fog, so that the search sees everything.
void FindWayOverOpenWorld(benchmark::State& state) {
  World world;
  // Words of zero have no fog bit set, so the whole map is open before the wall below is drawn.
  world.fog->UpdateFogData(Words(blocks * blocks));
  world.Frame();
  // Draws two lines of fog, at x = 380 and at y = 380, each from 380 to 399. Together with the
  // map's edges they close off the corner where the goal (396, 396) lies.
  for (int i = 0; i < 20; ++i)
    world.fog->SetFogs({{points - 20, points - 1 - i}, {points - 1 - i, points - 20}}, true, false);
  for (auto _ : state) {
    benchmark::DoNotOptimize(
        world.fog->CheckFindPathReachable({0, 0}, {points - 4, points - 4}, 8));
  }
}
BENCHMARK(FindWayOverOpenWorld);

}  // namespace
}  // namespace client
