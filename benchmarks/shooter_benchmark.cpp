// The shooting game: 200 bullets of all kinds among 100 enemies, beside the same tests on the same characters;
// 100 monsters that chase the hero around obstacles, beside their path queries; 500 hits, beside what the rules
// are asked and told of them.
#include <benchmark/benchmark.h>

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/core/lua_event_key.h"
#include "client/core/lua_event_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/singletons.h"
#include "client/core/threads/loom.h"
#include "client/shell/game.h"
#include "client/shooter/core/bullet_manager.h"
#include "client/shooter/core/character_manager.h"
#include "client/shooter/core/damage_manager.h"
#include "client/shooter/core/shoot_game_manager.h"
#include "client/shooter/core/utils.h"
#include "client/shooter/events/effect_entity.h"
#include "client/shooter/events/map_event_show.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/assets/builtin.h"
#include "engine/device/device.h"
#include "engine/math/random.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Vec3;

constexpr float step = 0.03f;
constexpr int bulletCount = 200, enemyCount = 100, obstacleCount = 50, hitCount = 500;

// The sample's yard with nobody but the scout.
struct Yard {
  Yard() {
    engine::device().dataFolder = "content";
    engine::device().packageFolder = "content/package";
    Res::AssetSystem::Initialize("", Res::EAssetLoadMode::ResourceMode, ResDefine::Default_HD,
                                 New<AssetsDecrypter>());
    engine::TestEngine::finishAll = true;
    LuaManager::Instance()->Start();
    engine::PipelineAsset::setGraphics(
        engine::Builtin::load<engine::PipelineAsset>("Pipeline/Standard"));
    Loom::Initialize();
    Game::Instance()->RegisterModuleAndRun(ResManager::Instance());
    engine::openSceneNow("scenes/shooter");
    frame();
    BigWorldManager::Instance()->ChangeSceneManager(ESceneType::Shoot);
    LuaManager::Instance()->LoadString(R"(
      for _, event in ipairs { "ShootInitEvent", "ShootExitEvent", "ShootingShowEvent" } do
        World.events[Client.LuaEventKey[event]] = function() end
      end
      Client.Vorn.ShootingGame.ShootGameManager.Instance:LoadMapInfo {
        id = 2, scenePath = "models/prefabs/shoot_yard", mapInfoConfigPath = "Asset/shoot_yard_layout",
        mapEventConfigPath = "Asset/shoot_yard_events", navmeshDataPath = "models/prefabs/shoot_yard_navmesh",
        maxTime = 100000, difficultyParam = 1, useWeaponsIdList = { 1001 }, heroIdList = { 2001 } })");
    while (!CharacterManager::Instance()->MainPlayerLoadFinish) frame();
    level()->mapInfo->unitList->clear();
    level()->PauseLevel();  // each measurement leads its own part
  }
  ~Yard() {
    player = none;
    enemies.clear();
    Singletons::ForgetAll();
    Res::AssetSystem::Reset();
  }

  void frame() {
    engine.step(step);
    Game::Instance()->Tick(step);
    Game::Instance()->Update();
    Game::Instance()->LateUpdate(step);
  }
  static Ref<ShootGameManager> level() { return ShootGameManager::Instance(); }
  void populate(int kind) {
    engine::RandomStream random(1);
    for (int i = 0; i < enemyCount; ++i) {
      Vec3 place{random.range(-18.0f, 18.0f), 0, random.range(15.0f, 38.0f)};
      enemies.push_back(
          CharacterManager::Instance()->CreateCharacter(kind, 1, place, 180, 1, 0, 0, true, {}));
      enemies[i]->_baseProp->hp = 1'000'000'000;
      enemies[i]->AttrRecheck();
      enemies[i]->InitResource();
    }
    for (int i = 0; i < 10; ++i) frame();
    player = level()->MainPlayer();
  }

  engine::TestEngine engine;
  Ref<ChaState> player;
  std::vector<Ref<ChaState>> enemies;
};

// Bullets

struct Volley : Yard {
  Volley() {
    populate(3001);
    for (int i = 0; i < bulletCount; ++i) {
      auto launcher =
          New<BulletLauncher>(1, BulletManager::Instance()->GetBulletInfoById(1 + i % 9), player);
      auto bullet = New<BulletObj>(launcher, New<EffectEntity>());
      bullet->direction = Vec3::forward;
      bullet->target = player;
      bullet->moveTargetPoint = bullet->effectBullet->effectLogicTRS->position();
      bullets->push_back(bullet);
    }
  }
  ~Volley() { bullets = none; }
  // Some end with each test, and all fly away.
  void renew() {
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
      if (bullet->bulletDamageCalculateType != EBulletDamageCalculateType::Collider &&
          bullet->bulletDamageCalculateType != EBulletDamageCalculateType::MoveCompleteCollider)
        continue;
      for (const auto& enemy : volley.enemies) {
        if (enemy->IsCannotBeSelected() || bullet->InDamageCD(enemy->chaId)) continue;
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
    engine::RandomStream random(2);
    for (int i = 0; i < obstacleCount; ++i) {
      auto obstacle = engine::createObject("obstacle");
      obstacle->transform()->setPosition(
          {random.range(-15.0f, 15.0f), 0, random.range(-5.0f, 14.0f)});
      obstacle->add<engine::NavigationObstacle>()->radius = 0.7f;
    }
    populate(3001);
  }
};

void MonstersThatChase(benchmark::State& state) {
  Chase chase;
  for (auto _ : state) CharacterManager::Instance()->DoUpdate(0.0001f);
}
BENCHMARK(MonstersThatChase)->Unit(benchmark::kMicrosecond);

void MonstersThatChaseBare(benchmark::State& state) {
  Chase chase;
  engine::NavigationPath path;
  for (auto _ : state) {
    for (const auto& enemy : chase.enemies) {
      engine::Navigation::path(enemy->transform->position(), chase.player->transform->position(),
                               path);
    }
  }
}
BENCHMARK(MonstersThatChaseBare)->Unit(benchmark::kMicrosecond);

// Hits

void Hits(benchmark::State& state) {
  Yard yard;
  yard.populate(3001);
  Ref<DamageManager> damage = DamageManager::Instance();
  for (auto _ : state) {
    for (int i = 0; i < hitCount; ++i) {
      damage->DoDamage(yard.player, yard.player->property(), yard.enemies[i % enemyCount], 1, 0,
                       EDamageType::Attack, false);
    }
    damage->DoUpdate();
  }
}
BENCHMARK(Hits)->Unit(benchmark::kMicrosecond);

void HitsBare(benchmark::State& state) {
  Yard yard;
  yard.populate(3001);
  Ref<LuaManager> rules = LuaManager::Instance();
  auto info = New<DamageInfo>();
  info->attacker = yard.player;
  info->defender = yard.enemies[0];
  for (auto _ : state) {
    for (int i = 0; i < hitCount; ++i) {
      benchmark::DoNotOptimize(rules->CallLuaIntFunc("DamageValue", {info, false}));
      LuaEventManager::Instance()->SendSpecialEventToLua(
          LuaEventKey::ShootingShowEvent,
          {ShootingShowEventKey::ShootHPChange, 1, 5, 100, 100, 2.2f, 1.0f, 0, false});
    }
  }
}
BENCHMARK(HitsBare)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace client::Vorn::ShootingGame
