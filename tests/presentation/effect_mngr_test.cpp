/*
 * Drives the effect manager with small Lua rules and checks its models, its emitters and their
 * records, its sounds and the limits of each level. A model goes round in a circle: show() gets an
 * actor and enables it, frames() lets the model load, be copied below EffectRoot and start its
 * parts, and Retrieve() puts the actor into a pool, where the next show() of the same path finds
 * it. Some tests replace Lua functions through Client.Replace, to count calls or to make them
 * fail. An error that a test provokes is announced with expectError before it happens.
 */
#include "client/battle/soldiers/effects/p_city_effect_hub.h"
#include "client/battle/soldiers/effects/p_effect.h"
#include "client/core/game_define.h"
#include "client/presentation/sound/effect_audio_manager.h"
#include "client/scene/camera_messages.h"
#include "engine/assets/builtin.h"
#include "engine/frame/time.h"
#include "engine/graphics/renderer.h"
#include "tests/presentation/effect_test.h"

namespace client {
namespace {

using EffectMngrTest = EffectTest;

TEST_F(EffectMngrTest, ModelsAreMadeAFewAFrameAndPlayWhileTheyAreEnabled) {
  std::vector<Ref<EffectActor>> actors;
  for (int i = 0; i < 12; ++i) actors.push_back(show());
  std::vector<int> grown;
  // Runs until all twelve copies exist and notes how many each frame added. Twelve are more than
  // the ten allowed in one frame, so at least two frames must share them.
  for (int before = 0; copies() < 12; before = copies()) {
    frames(1);
    if (copies() > before) grown.push_back(copies() - before);
  }
  EXPECT_LE(*std::ranges::max_element(grown), 10);
  frames(60);
  Ref<engine::SceneObject> fire = actors[11]->rootTrans->object();
  EXPECT_EQ(fire->name(), "fire");
  EXPECT_EQ(actors[11]->maxDuration, -1);
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");

  // Place, size, layer, speed and parent are all changed here, to see below that the next user of
  // the actor finds none of it.
  actors[11]->transAgent->position({5, 5, 5});
  actors[11]->transAgent->localScale({5, 5, 5});
  actors[11]->SetCurrLayer(6);
  actors[11]->gfxPlayer->SetRunSpeed(4);
  Ref<engine::SceneObject> castle = engine::createObject("castle");
  fire->transform()->setParent(castle->transform());
  frames(1);
  EXPECT_EQ(fire->layer(), 6);
  effects->Retrieve(actors[11]);
  EXPECT_EQ(burning(fire), "");
  EXPECT_EQ(show(), actors[11]);
  // The fire must have left the castle by now, or it would be destroyed along with it.
  engine::destroy(castle);
  frames(10);
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");
  EXPECT_EQ(fire->transform()->position(), engine::Vec3());
  EXPECT_EQ(fire->transform()->localScale(), engine::Vec3::one);
  EXPECT_EQ(fire->children().front()->layer(), 0);
  EXPECT_EQ(fire->children().front()->get<engine::Emitter>()->speed, 1);
}

TEST_F(EffectMngrTest, AModelThatGoesWhileItLoadsOrWaitsLeavesNothingBehind) {
  Ref<EffectActor> loading = show();
  loading->Destroy();
  std::vector<Ref<EffectActor>> waiting;
  for (int i = 0; i < 30; ++i) waiting.push_back(show());
  while (copies() == 0) frames(1);  // each frame makes few copies, so the other effects wait
  for (const Ref<EffectActor>& actor : waiting) actor->Destroy();
  frames(20);
  EXPECT_EQ(copies(), 0);

  Ref<EffectActor> fire = show();
  // The fire is returned while it is queued to start. Its next user does not enable it, hence
  // SpawnEffectActor() and not show(), and the old entry in the queue must not do so either.
  effects->PushStartQueue(fire);
  effects->Retrieve(fire);
  EXPECT_EQ(effects->SpawnEffectActor("fx/fire"), fire);
  frames(1);
  EXPECT_FALSE(fire->IsEnable());
}

TEST_F(EffectMngrTest, AModelOfTheRulesIsSeenAlsoAfterTheWorld) {
  Game::Instance()->UnRegisterModule(effects);
  auto fire = New<EffectActor>();
  fire->LoadRes("fx/fire");
  fire->Enable();
  frames(10);
  ASSERT_TRUE(fire->isValid());
  EXPECT_EQ(burning(fire->rootTrans->object()), "Sparks Smoke Flames ");
}

TEST_F(EffectMngrTest, AHiddenModelIsNowhereWhateverItIsTold) {
  Ref<EffectActor> fire = show();
  fire->transAgent->position({1, 0, 0});
  fire->Disable();  // the effect is disabled while its model loads
  frames(10);
  EXPECT_EQ(fire->Root()->position(), GameDefine::InvalidatePosition);
  fire->transAgent->position({2, 0, 0});
  // Disable() must also cancel a queued start, or the next frame would bring the hidden fire back.
  effects->PushStartQueue(fire);
  fire->Disable();
  frames(1);
  EXPECT_EQ(fire->Root()->position(), GameDefine::InvalidatePosition);
  fire->Enable();
  // A place given while the fire is hidden is kept for later. Enable() applies the last one, (2,
  // 0, 0), at once and without a frame.
  EXPECT_EQ(fire->Root()->position(), (engine::Vec3{2, 0, 0}));
}

TEST_F(EffectMngrTest, ATrailBeginsAnewWithItsEffect) {
  Write("resources/fx/comet.asset", R"({"class": "Template", "components": [
    {"class": "TelmGFXPlayer"}, {"class": "TrailRenderer"}]})");
  // Lets the engine list the folders' files anew.
  for (const auto& files : engine::Builtin::folders()) files->unload(false);
  for (int life = 0; life < 2; ++life) {
    Ref<EffectActor> comet = effects->SpawnEffectActor("fx/comet");
    comet->Enable();
    frames(10);
    // One point in the second life means that nothing of the first trail was kept in the pool.
    EXPECT_EQ(comet->Root()->object()->get<engine::TrailRenderer>()->pointCount(), 1) << life;
    effects->Retrieve(comet);
    frames(2);
  }
}

TEST_F(EffectMngrTest, WhatIsMissingCostsOnlyItself) {
  engine.expectError("prefab is null, actor.resPath:fx/none");
  engine.expectError("没有挂 TelmGFXPlayer 脚本");
  Ref<EffectActor> missing = show("fx/none"), bare = show("fx/bare"), fire = show();
  frames(20);
  EXPECT_FALSE(missing->isValid());
  EXPECT_EQ(bare->maxDuration, 0);
  EXPECT_EQ(burning(fire->rootTrans->object()), "Sparks Smoke Flames ");
  effects->Retrieve(missing);
}

TEST_F(EffectMngrTest, APooledModelWhoseLoadFailedLoadsAgain) {
  engine.expectError("fx/bare");
  Write("resources/fx/bare.asset", "{");
  Ref<EffectActor> bare = show("fx/bare");
  frames(10);
  effects->Retrieve(bare);
  Write("resources/fx/bare.asset",
        R"({"class": "Template", "name": "Bare", "components": [{"class": "TelmGFXPlayer"}]})");
  // Five seconds are short enough for the pool to keep the actor: IdleModelsGoAfterAWhile still
  // finds its idle copy after eight.
  frames(5, 1);
  EXPECT_EQ(show("fx/bare"), bare);
  frames(10);
  EXPECT_TRUE(bare->isValid());
}

TEST_F(EffectMngrTest, APooledModelWithoutItsCopyGetsANewOne) {
  Ref<EffectActor> fire = show();
  frames(10);
  engine::destroy(fire->rootTrans->object());  // the fire goes with the house that burned
  effects->Retrieve(fire);
  // The pool returns the actor although its copy is gone, so a new copy has to be loaded for it.
  EXPECT_EQ(show(), fire);
  ResManager::Instance()->ForceReleaseAll();  // releases the models while one loads
  frames(10);
  effects->Retrieve(fire);
  EXPECT_EQ(show(), fire);
  frames(10);
  EXPECT_EQ(burning(fire->rootTrans->object()), "Sparks Smoke Flames ");
}

TEST_F(EffectMngrTest, WhatFailsInAFrameCostsOnlyItself) {
  LuaManager::Instance()->LoadString(R"(ticks, sounds = 0, 0
    Client.Replace(Client.Parallal.PEffectHub, "Tick", function()
      ticks = ticks + 1
      if ticks == 1 then error("no tick") end
    end)
    Client.Replace(Client.EffectAudioManager, "SpwanEffectAudio", function() sounds = sounds + 1 end))");
  engine.expectError("no tick");
  for (int i = 0; i < 2; ++i) effects->SpawnEffectHub();
  for (int i = 0; i < 3; ++i) effects->PlaySound("audio/arrow", false, 0, {});
  // Two ticks in this one frame show that the second hub still runs after the first has failed.
  // The frame is longer than a tenth of a second, so a fourth sound may start after it.
  frames(1, 0.11f);
  effects->PlaySound("audio/arrow", false, 0, {});
  EXPECT_EQ(Global<int>("ticks"), 2);
  EXPECT_EQ(Global<int>("sounds"), 4);
}

TEST_F(EffectMngrTest, AModelThatFailsAtItsEndIsUsedAgain) {
  Ref<EffectActor> fire = show();
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.EffectActor, 'Disable', function() error('no end') end)");
  engine.expectError("no end");
  // The error stays inside Retrieve(), and the actor reaches the pool all the same.
  effects->Retrieve(fire);
  EXPECT_EQ(show(), fire);
}

TEST_F(EffectMngrTest, IdleModelsGoAfterAWhile) {
  Ref<EffectActor> fire = show();
  frames(10);
  effects->Retrieve(fire);
  frames(8, 1);
  EXPECT_EQ(copies(), 1);
  frames(12, 1);
  EXPECT_EQ(copies(), 0);
}

TEST_F(EffectMngrTest, TheLevelLimitsHowOftenAModelIsShown) {
  // Level 3 gives 10 - 3 = 7 effects and a wait of 3 - 1 = 2 seconds. The first show succeeds, the
  // one a second later is refused, and after 1.5 more seconds, 2.5 since the last success, it
  // succeeds again. A refusal does not restart the wait.
  effects->CurEffectLevel(3);
  EXPECT_EQ(effects->GetEffectAnimCountByEffectLv(), 7);
  std::vector<bool> shown;
  for (float wait : {10.0f, 1.0f, 1.5f}) {
    frames(100, wait / 100);
    shown.push_back(show() != none);
  }
  EXPECT_EQ(shown, (std::vector{true, false, true}));

  // The lock replaces both numbers of the level, with 5 effects and a wait of half a second, until
  // it is cancelled.
  effects->LockEffectLv(5, 0.5f);
  frames(1, 1);
  EXPECT_TRUE(show());
  EXPECT_EQ(effects->GetEffectAnimCountByEffectLv(), 5);
  EXPECT_EQ(effects->GetEffectAnimCountByEffectLv(17), 5);
  effects->CancelLockEffectLv();
  EXPECT_EQ(effects->CurWorldEffectFreq(), 2);
  EXPECT_EQ(effects->GetEffectAnimCountByEffectLv(17), 10);  // no other effect belongs to this role
}

TEST_F(EffectMngrTest, SlowPhonesShowAsManyAsFastOnes) {
  // Two seconds with a wait of 0.02 allow 100 shows. At 15 frames a second a frame spans 3.3
  // waits, and without carrying the rest over, three shows in each of 30 frames would make only
  // 90. At 120 a wait takes 2.4 frames, and one show in every third frame would make only 80. Five
  // requests a frame are enough for both rates.
  effects->LockEffectLv(5, 0.02f);
  for (int rate : {15, 120}) {
    int shown = 0;
    for (int frame = 0; frame < 2 * rate; ++frame) {
      frames(1, 1.0f / static_cast<float>(rate));
      for (int i = 0; i < 5; ++i) shown += show() != none;
    }
    EXPECT_NEAR(shown, 100, 4);
  }
}

TEST_F(EffectMngrTest, TheFirstLevelHasItsOwnNumbers) {
  LuaManager::Instance()->LoadString(R"(
    QualityConfig.GetEffectCountByLevel = function(level) return 4 - level end
    QualityConfig.GetWorldEffectTotalFreq = function(level) return 0.5 end)");
  // Start() asks the replaced rules again. No level was set, and 4 - level gives 4, so the first
  // level is 0.
  effects->Start();
  EXPECT_EQ(effects->GetEffectAnimCountByEffectLv(), 4);
  EXPECT_EQ(effects->CurWorldEffectFreq(), 0.5f);
}

TEST_F(EffectMngrTest, ARuleThatFailsOnceIsAskedAgain) {
  engine.expectError("no count yet");
  LuaManager::Instance()->LoadString(R"(
    QualityConfig.GetEffectCountByLevel = function(level)
      if not asked then asked = true error("no count yet") end
      return level
    end)");
  Game::Instance()->RegisterModuleAndRun(effects);
  // The failure must not be remembered as an answer: the rule fails only when first asked, and in
  // the end the count is the level itself, 3.
  for (int i = 0; i < 2; ++i) effects->CurEffectLevel(3);
  EXPECT_EQ(effects->GetEffectAnimCountByEffectLv(), 3);
}

TEST_F(EffectMngrTest, LowAssetsKnowTwoLevelsAndTheLowestQuality) {
  Vorn::Res::AssetSystem::ResQuality = ResDefine::Low;
  effects->CurEffectLevel(3);
  effects->CurEffectQuality(0);
  EXPECT_EQ(effects->CurEffectLevel(), 1);
  EXPECT_EQ(effects->TelmEffectQuality(), 0);
  // The setting is static and outlives the test. An EXPECT that fails does not leave the test, so
  // this line is still reached.
  Vorn::Res::AssetSystem::ResQuality = ResDefine::Default_HD;
}

TEST_F(EffectMngrTest, EmittersAndEffectsGiveTheirSlotsBack) {
  Ref<Parallal::PEffectHub> hub = effects->SpawnEffectHub();
  Ref<Parallal::PCityEffectHub> city = effects->SpawnCityHub();
  EXPECT_TRUE(hub->isEnable());
  // Hubs and city hubs share one set of records: the hub came first, so the city gets record 1.
  EXPECT_EQ(city->dataptr->index(), 1);
  EXPECT_EQ(hub->dataptr->dataptr().effectScale, 1);
  effects->Retrieve(hub);
  effects->Retrieve(hub);  // a second return changes nothing
  EXPECT_FALSE(hub->isEnable());
  EXPECT_FALSE(hub->dataptr);

  EXPECT_FALSE(effects->SpawnEffect(BulletType::paraBullet));
  Ref<Parallal::PEffect> arrow = effects->SpawnEffect(BulletType::levelBullet);
  EXPECT_EQ(arrow->bulletType(), BulletType::levelBullet);
  EXPECT_EQ(arrow->dataptr->index(), 1);
  arrow->dataptr->dataptr().position = {1, 2, 3};
  arrow->dataptr->dataptr().flags = 1;
  frames(1);
  EXPECT_EQ(arrow->dataptr->dataptr().position, engine::Vec3(1, 2, 3));
  effects->Retrieve(arrow);
  // The refused paraBullet had record 0 and the arrow record 1, and both were given back. The 510
  // effects take records 2 to 511, so the next one gets 0, which must be free again.
  for (int i = 0; i < 510; ++i) effects->SpawnEffect(BulletType::showEffect);
  EXPECT_EQ(effects->SpawnEffect(BulletType::tailBullet)->dataptr->index(), 0);
}

TEST_F(EffectMngrTest, ThreeSoundsStartInATenthOfASecond) {
  LuaManager::Instance()->LoadString(R"(played = 0
    Client.Replace(Client.EffectAudioManager, "SpwanEffectAudio", function() played = played + 1 end))");
  for (int i = 0; i < 4; ++i) effects->PlaySound("audio/arrow", false, 0, {});
  // The fourth sound is dropped, not put off: after the next frame the count rises by one, for the
  // new request alone.
  EXPECT_EQ(Global<int>("played"), 3);
  frames(1, 0.11f);
  effects->PlaySound("audio/arrow", false, 0, {});
  EXPECT_EQ(Global<int>("played"), 4);

  Game::Instance()->UnRegisterModule(effects);  // as at the end of the world
  // The limit must be renewed by time even without the module. One sound of the current three is
  // used up, so six more could not start otherwise.
  for (int i = 0; i < 6; ++i) {
    effects->PlaySound("audio/arrow", false, 0, {});
    frames(1, 0.11f);
  }
  EXPECT_EQ(Global<int>("played"), 10);
}

TEST_F(EffectMngrTest, ARuleMayEndItWhileItsFrameRuns) {
  for (const char* moment : {"EffectActor, 'OnInstance'", "Parallal.PEffectHub, 'Tick'",
                             "Parallal.PEffectLevel, 'SetResultData'"}) {
    // Each moment names a class and a method to replace. The replacement ends the module from
    // inside its own frame, and the frames that follow must pass without bringing EffectRoot back.
    LuaManager::Instance()->LoadString(std::string("Client.Replace(Client.") + moment +
                                       R"(, function()
      Client.Game.Instance:UnRegisterModule(Client.EffectMngr.Instance)
    end))");
    std::vector<Ref<EffectActor>> waiting{show(), show(), show()};
    effects->SpawnEffectHub();
    effects->SpawnEffect(BulletType::levelBullet)->dataptr->dataptr().flags = 1;
    frames(20);
    EXPECT_FALSE(engine::findObject("EffectRoot")) << moment;
    LuaManager::Instance()->LoadString(std::string("Client.Replace(Client.") + moment + ", nil)");
    Game::Instance()->RegisterModuleAndRun(effects);
  }
}

TEST_F(EffectMngrTest, WhatTheRulesFailToMakeTakesNoRecords) {
  LuaManager::Instance()->LoadString(R"(
    local function fail() error("not made") end
    Client.Replace(Client.Parallal.PEffect, "new", fail)
    Client.Replace(Client.Parallal.PEffectHub, "new", fail))");
  engine.expectError("not made");
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(effects->SpawnEffect(BulletType::levelBullet));
    EXPECT_FALSE(effects->SpawnEffectHub());
  }
  // The three failures used records 0 to 2 and had to return them. Another 125 take 3 to 127, and
  // the next one gets 0 again; effects do the same below with 512 records. Hub records are
  // requested directly because making a hub still fails.
  for (int i = 3; i < 128; ++i) effects->SpawnHubDataPtr();
  EXPECT_EQ(effects->SpawnHubDataPtr()->index(), 0);
  LuaManager::Instance()->LoadString("Client.Replace(Client.Parallal.PEffect, 'new', nil)");
  for (int i = 3; i < 512; ++i) effects->SpawnEffect(BulletType::levelBullet);
  EXPECT_EQ(effects->SpawnEffect(BulletType::levelBullet)->dataptr->index(), 0);
}

TEST_F(EffectMngrTest, ItsEndTakesAllEffectsAlongAndItCanStartAgain) {
  Ref<EffectActor> fire = show();
  Ref<Parallal::PEffect> arrow = effects->SpawnEffect(BulletType::levelBullet);
  frames(10);
  // The lock outlasts the end of the module: the count is still 5 after the next start.
  effects->LockEffectLv(5, -1);
  Game::Instance()->UnRegisterModule(effects);
  frames(1);
  EXPECT_TRUE(fire->IsDestroyed());
  EXPECT_FALSE(engine::findObject("EffectRoot"));
  effects->Retrieve(fire);  // a return after the end of the world does no harm
  effects->Retrieve(arrow);
  effects->CloseAllUnusedEffects();

  EXPECT_EQ(EffectMngr::Instance(), effects);
  Game::Instance()->RegisterModuleAndRun(effects);
  EXPECT_EQ(effects->GetEffectAnimCountByEffectLv(), 5);
  auto band = New<LodIdChange>();
  band->lodId = 4;
  // The restarted module must listen to messages again, and it has handled this one when
  // PostMessage returns.
  EventManager::Instance()->PostMessage(EEventType::LodChange, band);
  EXPECT_EQ(effects->worldLOD, 4);
  fire = show();
  frames(10);
  EXPECT_EQ(burning(fire->rootTrans->object()), "Sparks Smoke Flames ");
  Game::Instance()->RegisterModuleAndRun(effects);  // the rules may forget to end the manager
  EXPECT_TRUE(fire->IsDestroyed());
}

}  // namespace
}  // namespace client
