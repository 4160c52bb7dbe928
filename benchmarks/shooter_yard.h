/*
 * Brings up a running client around the shooting scene, so that a benchmark can measure single
 * parts of it. The constructor starts the services, opens the scene, loads a map through Lua and
 * runs frames until the main player has loaded. Then it clears the unit list and pauses the level,
 * and the caller drives whatever it measures. populate() adds the characters and fetches the
 * player, so it has to run before either is used. The singletons belong to the whole process, so
 * the destructor forgets them and resets the assets for the next benchmark.
 */
#pragma once
#include <iostream>

#include "client/assets/asset_system.h"
#include "client/assets/res_manager.h"
#include "client/core/lua_manager.h"
#include "client/core/singletons.h"
#include "client/core/threads/loom.h"
#include "client/presentation/sound/audio_manager.h"
#include "client/shell/game.h"
#include "client/shooter/characters/character_manager.h"
#include "client/shooter/level/shoot_game_manager.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/assets/builtin.h"
#include "engine/device/device.h"
#include "engine/math/random.h"
#include "engine/pipeline/pipeline_asset.h"
#include "engine/scene/scene.h"
#include "engine/testing.h"

namespace client::Vorn::ShootingGame {

// The sample's yard with nobody but the scout.
struct Yard {
  Yard() {
    engine::device().dataFolder = "content";
    engine::device().packageFolder = "content/package";
    Res::AssetSystem::Reset();  // earlier benchmarks didn't find the rules
    Res::AssetSystem::Initialize("", Res::EAssetLoadMode::ResourceMode, ResDefine::Default_HD,
                                 New<AssetsDecrypter>());
    engine::TestEngine::finishAll = true;
    LuaManager::Instance()->Start();
    engine::PipelineAsset::setGraphics(
        engine::Builtin::load<engine::PipelineAsset>("Pipeline/Standard"));
    Loom::Initialize();
    Game::Instance()->RegisterModuleAndRun(ResManager::Instance());
    Game::Instance()->RegisterModuleAndRun(AudioManager::Instance());
    engine::openSceneNow("scenes/shooter");
    frame();
    BigWorldManager::Instance()->ChangeSceneManager(ESceneType::Shoot);
    // The empty handlers go in before LoadMapInfo, so they are in place when the loading begins.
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
  // The references held here go before the singletons. The engine is a member and outlives this
  // body, so finish() can still report problems at the end.
  ~Yard() {
    player = none;
    enemies.clear();
    Singletons::ForgetAll();
    Res::AssetSystem::Reset();
    // What fails costs nothing, and would be measured as fast.
    for (const std::string& problem : engine.finish()) std::cerr << problem << '\n';
  }

  void frame() {
    engine.step(0.03);
    Game::Instance()->Tick(0.03f);
    Game::Instance()->Update();
    Game::Instance()->LateUpdate(0.03f);
  }
  static Ref<ShootGameManager> level() { return ShootGameManager::Instance(); }
  // The fixed seed puts the characters in the same places in every run. Call it once for a yard:
  // enemies[i] is the newcomer only if the list was empty at the start.
  void populate(int kind, int count) {
    engine::RandomStream random(1);
    for (int i = 0; i < count; ++i) {
      engine::Vec3 place{random.range(-18.0f, 18.0f), 0, random.range(15.0f, 38.0f)};
      enemies.push_back(
          CharacterManager::Instance()->CreateCharacter(kind, 1, place, 180, 1, 0, 0, true, {}));
      enemies[i]->_baseProp->hp = 1'000'000'000;
      enemies[i]->AttrRecheck();
      enemies[i]->InitResource();
    }
    // Ten frames, 0.3 seconds, pass before anything is measured. The player is fetched even with a
    // count of 0.
    for (int i = 0; i < 10; ++i) frame();
    player = level()->MainPlayer();
  }

  engine::TestEngine engine;
  Ref<ChaState> player;
  std::vector<Ref<ChaState>> enemies;
};

}  // namespace client::Vorn::ShootingGame
