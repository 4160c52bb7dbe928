// Skills and buffs of the shooting game: the pass over 300 characters with 5 buffs each, a fifth of them renewed, beside
// the same timers and sums of sheets; all automatic weapons among 300 enemies, beside their tests of circles and
// boxes; the grid where towers may stand, beside its questions to the ground.
#include <benchmark/benchmark.h>

#include "benchmarks/shooter_yard.h"
#include "client/shooter/content/shoot_buff_manager.h"
#include "client/shooter/content/shoot_skill_release_manager.h"
#include "client/shooter/content/strikes.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Vec3;

constexpr int enemyCount = 300;
constexpr float frameTime = 0.03f;

void Give(const Ref<ChaState>& one, int buff) {
  one->AddBuff(ShootBuffManager::Instance()->CreateBuffObj(one, buff));
}

// Buffs

constexpr int buffIds[] = {5301, 5101, 9401, 9701, 205202};

void BuffPass(benchmark::State& state) {
  Yard yard;
  yard.populate(3001, enemyCount);
  for (const auto& one : yard.enemies) {
    for (int id : buffIds) Give(one, id);
  }
  for (auto _ : state) {
    for (const auto& one : yard.enemies) {
      Give(one, buffIds[0]);
      one->UpdateSkillBuff(1e-6f);  // none ends meanwhile
    }
  }
  state.counters["buffs"] = static_cast<double>(yard.enemies[0]->buffs.size());
}
BENCHMARK(BuffPass)->Unit(benchmark::kMicrosecond);

void BuffPassBare(benchmark::State& state) {
  Yard yard;
  yard.populate(3001, enemyCount);
  std::vector<float> timers(enemyCount * std::size(buffIds));
  std::vector<Ref<PropertyInfo>> sheets(timers.size(), New<PropertyInfo>());
  const BuffInfo kind = ShootBuffManager::Instance()->GetBuffConfigById(buffIds[0]);
  int over = 0;
  for (auto _ : state) {
    for (int i = 0; i < enemyCount; ++i) {
      auto renewing = New<BaseBuffObj>();  // which whoever strikes brings along
      renewing->buffInfo = kind;
      timers[i * std::size(buffIds)] = renewing->duration;
      auto sum = New<PropertyInfo>();
      for (size_t k = 0; k < std::size(buffIds); ++k) {
        float& timer = timers[i * std::size(buffIds) + k];
        timer += 1e-6f;
        if (timer >= kind.duration) ++over;
        sum->Add(sheets[i * std::size(buffIds) + k]);
      }
      benchmark::DoNotOptimize(sum);
    }
  }
  benchmark::DoNotOptimize(over);
}
BENCHMARK(BuffPassBare)->Unit(benchmark::kMicrosecond);

// Weapons that fight by themselves

constexpr int frames = 1000;  // half a minute, in which more and more flies about

// All of them on the player, in the middle of the enemies.
struct Armed : Yard {
  Armed() {
    populate(3001, enemyCount);
    for (int id = 300101; id <= 301101; id += 100) Give(player, id);
  }
  void fight() {
    player->UpdateSkillBuff(frameTime);
    DamageManager::Instance()->damageInfos.clear();
  }
  // What a weapon has in the air or on the ground.
  int Things(int id) const {
    Ref<BaseBuffObj> weapon = player->GetBuffObj(id);
    return weapon ? static_cast<int>(weapon->effectList.size()) : 0;
  }
};

void RunWeapons(benchmark::State& state) {
  Armed yard;
  for (auto _ : state) yard.fight();
}
BENCHMARK(RunWeapons)->Iterations(frames)->Unit(benchmark::kMicrosecond);

void RunWeaponsBare(benchmark::State& state) {
  Armed yard;
  Vec3 place = yard.player->transform->position();
  for (auto _ : state) {
    state.PauseTiming();
    yard.fight();
    int blades = yard.Things(300101), bottles = yard.Things(300601);
    int flying = yard.Things(300901) + yard.Things(301001) + yard.Things(301101);
    state.ResumeTiming();
    for (int i = 0; i < blades + bottles + 2; ++i) {  // and the trail, and the field
      benchmark::DoNotOptimize(InCircle(ECamp::Enemy, place, 1));
    }
    for (int i = 0; i < flying; ++i) {
      benchmark::DoNotOptimize(InBox(ECamp::Enemy, place, {1, 0, 1.3f}, 30));
    }
  }
}
BENCHMARK(RunWeaponsBare)->Iterations(frames)->Unit(benchmark::kMicrosecond);

// Towers

void TowerGrid(benchmark::State& state) {
  Yard yard;
  yard.populate(3001, 0);
  for (int i = 0; i < 5; ++i) {
    CharacterManager::Instance()->CreateCharacter(2003, 1, {i * 3.0f, 0, 0}, 0, 1, 0, 0, true, {});
  }
  for (auto _ : state) ShootSkillReleaseManager::Instance()->RefreshMesh();
}
BENCHMARK(TowerGrid)->Unit(benchmark::kMicrosecond);

void TowerGridBare(benchmark::State& state) {
  Yard yard;
  for (auto _ : state) {
    for (int i = 0; i < 25; ++i) {
      for (int j = 0; j < 40; ++j) {
        Vec3 middle{i - 12.0f, 0, j - 15.0f};
        benchmark::DoNotOptimize(ShootSkillReleaseManager::Instance()->CheckPointInArea(middle));
      }
    }
  }
}
BENCHMARK(TowerGridBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client::Vorn::ShootingGame
