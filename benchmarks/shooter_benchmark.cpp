// The shooting game: 200 bullets of all kinds among 100 enemies, beside the same tests on the same characters;
// 100 monsters that chase the hero around obstacles, beside their path queries; 500 hits, beside what the rules
// are asked and told of them.
#include <benchmark/benchmark.h>

#include "benchmarks/shooter_yard.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/shooter/bullets/bullet_manager.h"
#include "client/shooter/characters/damage_manager.h"
#include "client/shooter/characters/sides.h"
#include "client/shooter/level/utils.h"
#include "client/shooter/script/map_event_show.h"
#include "client/shooter/show/effect_entity.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Vec3;

// Times three parts of the shooting game, each on a freshly filled Yard: bullets against enemies,
// monsters on their way to the hero, and hits. The first benchmark of each pair drives the game's
// own managers; its bare partner takes the same characters and makes only the central calls
// itself, which are hit tests, path queries, or calls into Lua. Volley and Chase extend Yard with
// bullets or obstacles, and their constructors finish that before timing starts.
constexpr int bulletCount = 200, enemyCount = 100, obstacleCount = 50, hitCount = 500;

// Bullets

struct Volley : Yard {
  Volley() {
    populate(3001, enemyCount);
    for (int i = 0; i < bulletCount; ++i) {
      // The remainder runs through the bullet ids 1 to 9 in turn, so 200 bullets hold each kind 22
      // or 23 times.
      auto launcher =
          New<BulletLauncher>(1, BulletManager::Instance()->GetBulletInfoById(1 + i % 9), player);
      auto bullet = New<BulletObj>(launcher, New<EffectEntity>());
      bullet->direction = Vec3::forward;
      bullet->target = player;
      bullet->moveTargetPoint = bullet->effectBullet->effectLogicTRS->position();
      // This is the manager's own list, so DoUpdate finds the bullets without a launch.
      bullets->push_back(bullet);
    }
  }
  ~Volley() { bullets = none; }
  // Some end with each test, and all fly away.
  void renew() {
    // Puts each bullet back to its start, at the origin. Otherwise time and distance would add up,
    // and later passes would measure a different volley.
    for (const auto& bullet : *bullets) {
      bullet->isDestroy = false;
      bullet->timeElapsed = bullet->movedDistance = 0;
      bullet->effectBullet->effectLogicTRS->position({});
    }
  }
  Ref<LiveList<Ref<BulletObj>>> bullets = BulletManager::Instance()->GetAllBulletObj();
};

void BulletsAmongEnemies(benchmark::State& state) {
  Volley volley;
  for (auto _ : state) {
    volley.renew();
    BulletManager::Instance()->DoUpdate(0.001f);
  }
}
BENCHMARK(BulletsAmongEnemies)->Unit(benchmark::kMicrosecond);

void BulletsAmongEnemiesBare(benchmark::State& state) {
  Volley volley;
  for (auto _ : state) {
    volley.renew();
    for (const auto& bullet : *volley.bullets) {
      // Only these two types are tested against characters here; the others cost no more than the
      // comparison.
      if (bullet->bulletDamageCalculateType != EBulletDamageCalculateType::Collider &&
          bullet->bulletDamageCalculateType != EBulletDamageCalculateType::MoveCompleteCollider)
        continue;
      for (const auto& enemy : volley.enemies) {
        if (!IsFoe(bullet->caster, enemy) || enemy->IsCannotBeSelected() ||
            bullet->InDamageCD(enemy->chaId))
          continue;
        // The empty position stands for the bullet's place, which is the origin since renew has
        // just run.
        benchmark::DoNotOptimize(Utils::CircleHitOther(
            enemy->transform->position(), enemy->characterInfo.bodyRadius, {}, 0, bullet->shape));
      }
    }
  }
}
BENCHMARK(BulletsAmongEnemiesBare)->Unit(benchmark::kMicrosecond);

// Chases

struct Chase : Yard {
  Chase() {
    // The fixed seed gives both benchmarks the same obstacles.
    engine::RandomStream random(2);
    for (int i = 0; i < obstacleCount; ++i) {
      auto obstacle = engine::createObject("obstacle");
      obstacle->transform()->setPosition(
          {random.range(-15.0f, 15.0f), 0, random.range(-5.0f, 14.0f)});
      obstacle->add<engine::NavigationObstacle>()->radius = 0.7f;
    }
    populate(3001, enemyCount);
  }
};

void MonstersThatChase(benchmark::State& state) {
  Chase chase;
  // The step is tiny, so the monsters stay near their starting places: 1000 passes make up only a
  // tenth of a second.
  for (auto _ : state) CharacterManager::Instance()->DoUpdate(0.0001f);
}
BENCHMARK(MonstersThatChase)->Unit(benchmark::kMicrosecond);

void MonstersThatChaseBare(benchmark::State& state) {
  Chase chase;
  engine::NavigationPath path;
  for (auto _ : state) {
    for (const auto& enemy : chase.enemies) {
      // The enemies are not updated here, so each pass asks the same 100 questions. The one path
      // object is used for all of them.
      engine::Navigation::path(enemy->transform->position(), chase.player->transform->position(),
                               path);
    }
  }
}
BENCHMARK(MonstersThatChaseBare)->Unit(benchmark::kMicrosecond);

// Hits

void Hits(benchmark::State& state) {
  Yard yard;
  yard.populate(3001, enemyCount);
  Ref<DamageManager> damage = DamageManager::Instance();
  for (auto _ : state) {
    for (int i = 0; i < hitCount; ++i) {
      // 500 hits on 100 enemies give each of them five in a pass.
      damage->DoDamage(yard.player, yard.player->property(), yard.enemies[i % enemyCount], 1, 0,
                       EDamageType::Attack, false);
    }
    // Runs once after all hits of the pass, as at the end of a frame, and not after each.
    damage->DoUpdate();
  }
}
BENCHMARK(Hits)->Unit(benchmark::kMicrosecond);

void HitsBare(benchmark::State& state) {
  Yard yard;
  yard.populate(3001, enemyCount);
  Ref<LuaManager> rules = LuaManager::Instance();
  for (auto _ : state) {
    for (int i = 0; i < hitCount; ++i) {
      // A new object for each hit, as its fields name the attacker and the defender that the Lua
      // function is asked about.
      auto info = New<DamageInfo>();
      info->attacker = yard.player;
      info->attackProp = yard.player->property();
      info->defender = yard.enemies[i % enemyCount];
      benchmark::DoNotOptimize(rules->CallLuaIntFunc("DamageValue", {info, false}));
      // The values are fixed, so this measures the way into Lua and the handling there, whatever
      // damage was computed above.
      LuaEventManager::Instance()->SendSpecialEventToLua(
          LuaEventKey::ShootingShowEvent,
          {ShootingShowEventKey::ShootHPChange, 1, 5, 100, 100, 2.2f, 1.0f, 0, false});
    }
  }
}
BENCHMARK(HitsBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client::Vorn::ShootingGame
