/*
 * Plays a fire of three emitters, Sparks, Smoke and Flames, and checks which of them burn after a
 * call. Play takes a quality and whether to start at once; if not, the start waits for the next
 * frame. Stop, hiding the object, the quality level and the camera's height act on what burns or
 * still waits. Some tests replace functions that Lua can reach, to set their answers or to count
 * users.
 */
#include "client/presentation/effects/telm_props_block.h"
#include "client/render/quality/game_quality.h"
#include "engine/graphics/renderer.h"
#include "engine/pipeline/pipeline_asset.h"
#include "tests/presentation/effect_test.h"

namespace client {
namespace {

using engine::MeshRenderer;
using engine::SceneObject;
using TelmToolkit::GFXQuality;
using TelmToolkit::TelmGFXPlayer;

class TelmGFXPlayerTest : public EffectTest {
 protected:
  TelmGFXPlayerTest() {
    Ref<EffectActor> actor = effects->SpawnEffectActor("fx/fire");
    frames(10);
    fire = actor->rootTrans->object();
    player = actor->gfxPlayer;
  }
  static void setLevel(QualityLevel level) { GameQuality::Instance()->SwitchLevel(level); }

  Ref<SceneObject> fire;
  Ref<TelmGFXPlayer> player;
};

TEST_F(TelmGFXPlayerTest, ItStartsInTheNextFrameOrAtOnce) {
  player->Play(2, false);
  player->Play(2, false);
  EXPECT_EQ(burning(fire), "");
  frames(1);
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");
  player->SetRunSpeed(3);
  EXPECT_EQ(fire->children()[1]->get<engine::Emitter>()->speed, 3);
  player->Stop();
  EXPECT_EQ(burning(fire), "");
  player->Play(0, true);
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");
}

TEST_F(TelmGFXPlayerTest, WhatStillWaitsWhenItStopsOrGoesNeverStarts) {
  player->Play(2, false);
  frames(1);
  player->Stop();
  frames(5);
  EXPECT_EQ(burning(fire), "");
  EXPECT_FALSE(fire->children()[0]->active());
  player->Play(2, false);
  // The rest expects no values, it just has to run through: first one emitter vanishes while the
  // start is waiting, then the whole fire.
  engine::destroyNow(fire->children()[0]);
  frames(1);
  engine::destroyNow(fire);
  frames(5);
}

TEST_F(TelmGFXPlayerTest, ItBurnsAlsoAfterTheWorld) {
  player->Play(2, false);
  // Ends what gives actions their frames, as the end of the world does.
  Game::Instance()->UnRegisterModule(ActionSequenceManager::Instance());
  // No frame has passed: the waiting start is carried out as the module ends. Later starts get by
  // without the module.
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");
  player->Stop();
  player->Play(2, false);
  frames(3);
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");
}

TEST_F(TelmGFXPlayerTest, TheQualityIsCappedByTheLevelAndTheCamerasHeight) {
  setLevel(QualityLevel::Low);
  player->Play(2, true);
  EXPECT_EQ(player->Quality, GFXQuality::Low);
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");
  setLevel(QualityLevel::High);  // an effect that plays follows the quality
  EXPECT_EQ(player->Quality, GFXQuality::High);
  player->Stop();
  // Once stopped, the effect no longer follows the level, so Quality stays High.
  setLevel(QualityLevel::Low);
  EXPECT_EQ(player->Quality, GFXQuality::High);

  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.GameQuality, 'GetCutEffectLv', function() return -1 end)");
  player->affectedByTerrainLOD = player->allowDisable = true;
  // Play switches the object on itself, even though the answer -1 then keeps the emitters dark.
  // Without allowDisable the same -1 is taken over as the quality and the fire burns.
  fire->setActive(false);
  player->Play(2, true);
  EXPECT_TRUE(fire->active());
  EXPECT_EQ(burning(fire), "");
  player->allowDisable = false;
  player->Play(2, true);
  EXPECT_EQ(static_cast<int>(player->Quality), -1);
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");
}

TEST_F(TelmGFXPlayerTest, ItFollowsTheCamerasHeightWhileItPlays) {
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.GameQuality, 'GetCutEffectLv', function() return cut end)");
  setLevel(QualityLevel::Low);
  player->affectedByTerrainLOD = player->allowDisable = true;
  // Sets the answer first and sends the event after it, because the player looks at the height
  // again when LodChange arrives.
  auto rise = [](const char* cut) {
    LuaManager::Instance()->LoadString(std::string("cut = ") + cut);
    EventManager::Instance()->PostMessage(EEventType::LodChange, none);
  };
  // With -1 the fire has no end and returns when the answer goes back to 0; with a duration of 2
  // it stays dark.
  for (float lasts : {-1.f, 2.f}) {
    player->maxDuration = lasts;
    rise("-1");
    player->Play(2, true);
    EXPECT_EQ(burning(fire), "");
    rise("0");  // what ends by itself has ended unseen
    EXPECT_EQ(burning(fire), lasts < 0 ? "Sparks Smoke Flames " : "");
    rise("-1");
    EXPECT_EQ(burning(fire), "");
    player->Stop();
  }
}

// Smoke goes on when it is seen again, an explosion is over. Both can be played anew.
TEST_F(TelmGFXPlayerTest, WhatWasHiddenBurnsOnIfItIsEndless) {
  auto sparks = fire->children()[0]->get<engine::Emitter>();
  auto smoke = fire->children()[1]->get<engine::Emitter>();
  sparks->loop = smoke->loop = false;
  // One second of duration and one of life: the 30 frames of 0.1 s further down are enough for
  // Sparks and Smoke to burn out, while Flames keeps looping.
  sparks->lifetime = smoke->lifetime = sparks->duration = smoke->duration = 1;
  auto tongue = engine::createObject("tongue", fire->children()[2])->add<engine::Emitter>();
  tongue->playsOnWake = false;  // these flames only begin with the whole effect
  player->Play(2, true);
  frames(1, 0.1f);
  fire->setActive(false);
  fire->setActive(true);
  EXPECT_EQ(burning(fire), "Flames ");
  // Waking doesn't start this emitter, so the player must have started it again.
  EXPECT_TRUE(tongue->isPlaying());
  player->Play(2, true);
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");
  frames(30, 0.1f);
  EXPECT_EQ(burning(fire), "Flames ");
  setLevel(QualityLevel::High);
  EXPECT_EQ(burning(fire), "Flames ");
  player->Play(2, true);
  EXPECT_EQ(burning(fire), "Sparks Smoke Flames ");
}

TEST_F(TelmGFXPlayerTest, ItAsksForThePictureBehindItOnlyWhileItPlays) {
  // The replaced functions note users by their id, so registering twice under one id counts once,
  // and a single Stop has to clear it.
  LuaManager::Instance()->LoadString(R"(users = {}
    Client.Replace(Client.RenderPipeLineManager, "RegisterNeedGrab", function(_, id) users[id] = true end)
    Client.Replace(Client.RenderPipeLineManager, "UnregisterNeedGrab", function(_, id) users[id] = nil end)
    function count() local n = 0 for _ in pairs(users) do n = n + 1 end return n end)");
  auto users = [] { return LuaManager::Instance()->CallLuaFuncAs<int>("count", {}); };
  player->IsNeedGrab = true;
  player->Play(2, true);
  player->Play(1, true);
  EXPECT_EQ(users(), 1);
  player->Stop();
  EXPECT_EQ(users(), 0);
  player->Play(2, true);
  fire->setActive(false);
  EXPECT_EQ(users(), 0);
  fire->setActive(true);  // the fire goes on burning
  EXPECT_EQ(users(), 1);
  player->Stop();

  Ref<engine::SceneObject> hidden = engine::createObject("Hidden");
  hidden->setActive(false);
  // This player never wakes, as its parent is switched off. Destroying it must still leave no user
  // behind.
  auto unseen = engine::createObject("Unseen", hidden)->add<TelmGFXPlayer>();
  unseen->IsNeedGrab = true;
  unseen->Play(2, true);
  engine::destroyNow(hidden);
  EXPECT_EQ(users(), 0);
}

TEST_F(TelmGFXPlayerTest, TemplatesAreMadeFromTheirObjects) {
  auto level = New<TelmGFXPlayer::GFXLevel>();
  // Smoke is handed over twice, by itself and as a child of the fire, yet the result has 3
  // emitters and not 4.
  player->OnPrePlay({fire, fire->children()[1]}, level);
  EXPECT_EQ(level->pss.size(), 3u);
  std::vector<Ref<engine::Emitter>> parts = fire->allInChildren<engine::Emitter>(true);
  // While emitters loop the answer is -1, for endless; once none does, the longest duration
  // counts.
  EXPECT_EQ(player->GetMaxDuration(parts), -1);
  for (auto& part : parts) part->loop = false;
  parts[1]->duration = 8;
  EXPECT_EQ(player->GetMaxDuration(parts), 8);
}

TEST_F(TelmGFXPlayerTest, EachRendererGetsItsOwnNumber) {
  auto row = engine::createObject("Row");
  auto block = row->add<TelmToolkit::TelmPropsBlock>();
  std::vector<Ref<MeshRenderer>> renderers;
  for (int i = 0; i < 3; ++i)
    renderers.push_back(engine::createObject("Flag")->add<MeshRenderer>());
  auto numbers = [&] {
    std::vector<int> found;
    for (auto& renderer : renderers) {
      engine::PropertyBlock values;
      renderer->getBlock(values);
      found.push_back(values.get<int>("_Index"));
    }
    return found;
  };
  block->MeshRenderers.assign(renderers.begin(), renderers.end());
  block->PropName = "_Index";
  block->PropInts = {4, 5};
  block->SetMaterailProperty(New<engine::PropertyBlock>());
  // Two numbers don't suffice for three renderers, so nothing is written, not even to the first
  // two. With three numbers, switching the component on again hands them out in order.
  EXPECT_EQ(numbers(), (std::vector{0, 0, 0}));
  block->PropInts = {4, 5, 6};
  block->isBake = false;
  block->setEnabled(false);
  block->setEnabled(true);
  EXPECT_EQ(numbers(), (std::vector{4, 5, 6}));
}

}  // namespace
}  // namespace client
