/*
 * Drives the effect manager, its emitters and their effects through whole lives, and checks what
 * they show, hit, play and give back. A test fires single items or sets the items of a clip and
 * calls ChangeAnim; frames then lets a number of steps of the given length pass, so all time is
 * the test's own. Lua replacements of game functions note what happens, or fail or end things in
 * the middle of a call. EmitterTest replaces the start of effects, to see what an emitter fires
 * and when; FlightTest replaces the showing of hits, to see where and how often they happen. Many
 * tests end by retrieving the emitter, because only then can every slot be free.
 */
#include "client/battle/armies/arm_manager.h"
#include "client/battle/soldiers/effects/effect_jobs_light.h"
#include "tests/battle/attack_test.h"

namespace client {
namespace {

using engine::Vec3;
using Parallal::PEffect;
using Parallal::PEffectHub;
using testing::ElementsAre;
using testing::FloatNear;
using testing::IsEmpty;

using AttackEffectsTest = AttackTest;

// The first test runs through this list, so a kind that isn't in it goes without the check that it
// gives its slots back.
constexpr BulletType kinds[] = {BulletType::showEffect,    BulletType::levelBullet,
                                BulletType::missileBullet, BulletType::laserBullet,
                                BulletType::tailBullet,    BulletType::lastingEffect};

// Effects may end in many ways, while hit effects show, too.
TEST_F(AttackEffectsTest, HoweverEffectsEndAllSlotsAreFreeWhenTheLastEmitterHasGone) {
  // Each entry ends the effect, its emitter or the emitter's clip. The loop retrieves the emitter
  // afterwards in any case, so an effect or emitter that has already ended must bear being ended
  // again.
  const std::vector<std::pair<const char*, std::function<void(Ref<PEffect>)>>> ends{
      {"clock or arrival", [&](const Ref<PEffect>&) { frames(20, 1); }},
      {"Disable", [](const Ref<PEffect>& effect) { effect->Disable(); }},
      {"Destroy", [](const Ref<PEffect>& effect) { effect->Destroy(); }},
      {"Retrieve", [&](const Ref<PEffect>& effect) { effects->Retrieve(effect); }},
      {"emitter", [&](const Ref<PEffect>&) { effects->Retrieve(hub); }},
      {"emitter's Destroy", [&](const Ref<PEffect>&) { hub->Destroy(); }},
      {"animation", [&](const Ref<PEffect>&) { hub->ChangeAnim(AnimType::Run, 1, 0, 1, 1); }}};
  // The fixture's emitter holds a slot of its own. It has to go first, or isAllFree could not hold
  // after a pass that only retrieves the emitter made there.
  effects->Retrieve(hub);
  for (BulletType kind : kinds) {
    for (float wait : {0.0f, 0.9f}) {
      for (const auto& [name, end] : ends) {
        hub = effects->SpawnEffectHub();
        hub->InitSoldier(soldier, none, 1);
        aim({10, 1, 0});
        Ref<PEffect> effect = fire(item(kind));
        // Nine frames pass in both cases: with a wait of 0 no time goes by, so the effect ends at
        // its very start; with 0.9 it ends after steps of 0.1 seconds, when shots are well on
        // their way.
        frames(9, wait / 9);
        end(effect);
        effects->Retrieve(hub);
        // Thirty seconds let everything run out that may outlive its emitter, such as hit effects.
        frames(30, 1);
        EXPECT_TRUE(isAllFree()) << name << " of kind " << static_cast<int>(kind);
      }
    }
  }
  Game::Instance()->UnRegisterModule(effects);
}

// Spawning answers null when no slot is left. An emitter that changes its clip then has to go
// without effects, and AddEndEffect reports false. Records of emitters run out separately, which
// is why the second loop is needed before SpawnEffectHub fails.
TEST_F(AttackEffectsTest, AFullStoreStartsNothing) {
  while (effects->SpawnEffect(BulletType::showEffect)) {
  }
  set(AnimType::Attack, {item(BulletType::levelBullet)});
  hub->ChangeAnim(AnimType::Attack, 1, 0, 1, 1);
  EXPECT_FALSE(hub->AddEndEffect(New<AttachObj>(), {}, false));
  while (effects->SpawnHubDataPtr()) {
  }
  EXPECT_FALSE(effects->SpawnEffectHub());
}

// The rules take the place of ResetData and note what starts when.
class EmitterTest : public AttackTest {
 protected:
  // With ResetData replaced, effects are spawned but get no data. What the tests see is the
  // emitter's decision to start an item, noted by its soundSetPath, in the order of the calls.
  EmitterTest() {
    LuaManager::Instance()->LoadString(R"(started = ""
      Client.Replace(Client.Parallal.PEffect, "ResetData", function(self, item, speed, time)
        started = started .. item.soundSetPath .. " "
      end))");
  }
  static Ref<BulletItem> named(const char* name, float delay, float maxTime,
                               BulletType type = BulletType::levelBullet) {
    // The name also serves as the model's path, so that items with different names don't count as
    // copies of one model, of which a cycle shows only a few.
    Ref<BulletItem> made = item(type, maxTime);
    made->soundSetPath = made->objPath = made->attachId = name;
    made->delayShowTime = delay;
    return made;
  }
  // Reading also clears the list, so each check sees just what has started since the previous one.
  // A call whose result is dropped serves to forget earlier starts.
  static std::string started() {
    std::string names = Global("started");
    LuaManager::Instance()->LoadString("started = ''");
    return names;
  }
};

TEST_F(EmitterTest, EachCycleFiresWhatIsDueAndEndlessEffectsOnce) {
  set(AnimType::Attack, {named("early", 0.3f, 1), named("late", 0.6f, 1), named("endless", 0, -1)});
  // The clip of 2 seconds begins at 0.5: "early", due at 0.3, is past, while "late", due at 0.6,
  // is still to come and is handed over at once with its delay. "endless" starts although its
  // time, 0, is past, since no later cycle would bring it.
  hub->ChangeAnim(AnimType::Attack, 2, 0.5f, 1, 1);
  EXPECT_EQ(started(), "late endless ");
  // Asking again for the clip that is playing doesn't restart it. Its time goes on from 0.5,
  // reaches 1.9 with the next frame and so stays within the first cycle.
  hub->ChangeAnim(AnimType::Attack, 2, 0, 1, 1);
  frames(1, 1.4f);
  EXPECT_EQ(started(), "");
  frames(1, 1);  // 2.9 seconds have passed, of which 0.9 belong to the next cycle
  EXPECT_EQ(started(), "early late ");
  // The time is now 3.9, still in the second cycle, which has started its effects already. The
  // next one would begin at 4, but CloseAnim comes first.
  frames(1, 1);
  EXPECT_EQ(started(), "");
  hub->CloseAnim();
  frames(3, 1);
  EXPECT_EQ(started(), "");
}

TEST_F(EmitterTest, WithoutAnAnimationItFiresNothing) {
  set(AnimType::Attack, {named("arrow", 0, 1)});
  hub->ChangeAnim(AnimType::Attack, 1, 0, 1, 1);
  // The rules now know no clip for the role. ChangeAnim must then drop the attack that was
  // playing, too: once the lookup works again, three seconds pass without another arrow.
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.SkillConfigManager, 'GetRoleAnim', function() end)");
  hub->ChangeAnim(AnimType::Run, 1, 0, 1, 1);
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.SkillConfigManager, 'GetRoleAnim', nil)");
  started();
  frames(3, 1);
  EXPECT_EQ(started(), "");
  // A disabled emitter ignores new clips, even those that have effects.
  hub->Disable();
  hub->ChangeAnim(AnimType::Attack, 1, 0, 1, 1);
  EXPECT_EQ(started(), "");
}

TEST_F(EmitterTest, ARuleMayCloseAnAnimationThatBegins) {
  set(AnimType::Run, {named("a", 0, 1), named("b", 0, 1)});
  // The emitter is made in Lua so that the replaced ResetData can reach it. It closes the clip
  // while ChangeAnim is still going through the items, and "b" must not start after that.
  LuaManager::Instance()->LoadString(R"(
    hub = Client.EffectMngr.Instance:SpawnEffectHub()
    hub:InitRoleId(7)
    Client.Replace(Client.Parallal.PEffect, "ResetData", function(self, item)
      started = started .. item.soundSetPath
      hub:CloseAnim()
    end)
    hub:ChangeAnim(Client.AnimType.Run, 1, 0, 1, 1))");
  EXPECT_EQ(started(), "a");
}

TEST_F(EmitterTest, ARuleMayGiveAnAnimationOtherEffectsWhileItBegins) {
  set(AnimType::Run, {named("a", 0, 1), named("b", 0, 1)});
  // The rule swaps the list of items while the emitter goes through it. The emitter has to finish
  // with the list it began with, so "b" starts although the clip's new list is empty.
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.Parallal.PEffect, "ResetData", function(self, item)
      started = started .. item.soundSetPath
      Client.SkillConfigManager.Instance:GetRoleAnim(7, Client.AnimType.Run).bulletItem = {}
    end))");
  hub->ChangeAnim(AnimType::Run, 1, 0, 1, 1);
  EXPECT_EQ(started(), "ab");
}

TEST_F(EmitterTest, WithoutATargetAnAttackFiresNothingButLastingEffects) {
  auto aura = named("aura", 0, -1, BulletType::lastingEffect);
  set(AnimType::Attack, {named("arrow", 0, 1), none, aura});  // the rules may leave an effect out
  set(AnimType::Run, {none, named("dust", 0, 1)});
  // The arrow stays away with this target, so a position need not be exactly zero to count as
  // none.
  aim({0.1f, 0.1f, 0});
  hub->ChangeAnim(AnimType::Attack, 2, 0, 1, 1);
  EXPECT_EQ(started(), "aura ");
  // Only attacks need a target; the same emitter fires the effects of other clips without one.
  hub->ChangeAnim(AnimType::Run, 2, 0, 1, 1);
  EXPECT_EQ(started(), "dust ");
}

// An endless effect starts once for each target rather than once for each clip. Losing the target
// and getting one again makes it due anew, without another ChangeAnim.
TEST_F(EmitterTest, EndlessEffectsBeginWithEachTarget) {
  set(AnimType::Attack, {named("beam", 0, -1)});
  aim({});
  hub->ChangeAnim(AnimType::Attack, 2, 0, 1, 1);
  for (int target = 0; target < 2; ++target) {
    frames(1, 2);
    EXPECT_EQ(started(), "");
    aim({10, 1, 0});
    // Four seconds are two cycles of the clip, yet the beam starts a single time.
    frames(2, 2);
    EXPECT_EQ(started(), "beam ");
    aim({});
  }
}

TEST_F(EmitterTest, OfOneModelACycleShowsOnlyAFew) {
  LuaManager::Instance()->LoadString(
      "QualityConfig.GetEffectCountByLevel = function() return 2 end");
  // The count of 2 is in place before the manager runs again, and the emitter is spawned after
  // that, so that both work with the new limit.
  Game::Instance()->RegisterModuleAndRun(effects);
  hub = effects->SpawnEffectHub();
  hub->InitRoleId(7);
  std::vector<Ref<BulletItem>> items;
  for (const char* name : {"a", "b", "c", "d"}) items.push_back(named(name, 0, 1));
  // "a", "b" and "c" now share a model, while "d" keeps its own. With a limit of 2 the third copy,
  // "c", is left out, and "d" isn't affected by it.
  for (int i = 0; i < 3; ++i) items[i]->objPath = "same";
  set(AnimType::Run, items);
  hub->ChangeAnim(AnimType::Run, 2, 0, 1, 1);
  EXPECT_EQ(started(), "a b d ");
}

TEST_F(AttackEffectsTest, ARuleThatFailsStopsNoAttack) {
  LuaManager::Instance()->LoadString(R"(
    QualityConfig = QualityConfig or {}
    QualityConfig.GetEffectCountByLevel = function() error("no count") end
  )");
  // The error is announced beforehand, because the failing rule is expected to report it while the
  // attack itself goes on without an exception.
  engine.expectError("no count");
  Game::Instance()->UnRegisterModule(effects);
  effects = EffectMngr::Instance();
  Game::Instance()->RegisterModuleAndRun(effects);
  // The old emitter belongs to the time before the module was taken down, so the test needs a new
  // one and has to give it its soldier, role and target again.
  hub = effects->SpawnEffectHub();
  hub->InitSoldier(soldier, none, 1);
  hub->InitRoleId(7);
  aim({10, 1, 0});
  auto shot = item(BulletType::levelBullet);
  set(AnimType::Attack, {shot, shot, item(BulletType::lastingEffect)});
  EXPECT_NO_THROW(hub->ChangeAnim(AnimType::Attack, 1, 0, 1, 1));
}

// A lasting effect is carried over from clip to clip as long as the new one asks for it, too. Run
// has a clone of the item, so the match can't depend on both clips sharing one object. An
// unchanged number of copies shows that the aura neither ended nor started twice.
TEST_F(AttackEffectsTest, LastingEffectsGoOnWhileAnimationsAskForThem) {
  auto aura = item(BulletType::lastingEffect, -1);
  set(AnimType::Attack, {aura, item(BulletType::levelBullet)});
  set(AnimType::Run, {aura->Clone()});
  set(AnimType::Idle, {item(BulletType::showEffect)});
  (*config->_roleEffectConfigDic)[7][AnimType::Idle]->bulletItem[0]->attachId = "";
  hub->ChangeAnim(AnimType::Attack, 5, 0, 1, 1);
  frames(10, 0.1f);
  int before = copies();
  hub->ChangeAnim(AnimType::Run, 5, 0, 1, 1);
  frames(20, 0.1f);
  EXPECT_EQ(copies(), before);
  hub->ChangeAnim(AnimType::Idle, 5, 0, 1, 1);
  hub->Disable();
  effects->Retrieve(hub);
  frames(30, 1);
  EXPECT_TRUE(isAllFree());
}

TEST_F(AttackEffectsTest, AnAnimationWithoutEffectsEndsTheLastingOnes) {
  aim({});  // without an enemy no hit effect shows
  // Replace returns the former function, which the wrapper calls to spawn as usual. The global
  // smoke holds the effect spawned last, so a hit effect would take the place of the one under
  // test.
  LuaManager::Instance()->LoadString(R"(
    local spawn
    spawn = Client.Replace(Client.EffectMngr, "SpawnEffect", function(self, kind)
      smoke = spawn(self, kind)
      return smoke
    end)
  )");
  set(AnimType::Run, {item(BulletType::lastingEffect, -1)});
  for (auto [clip, stage] : {std::pair(AnimType::Run, PEffect::Stage::Showing),
                             {AnimType::Idle, PEffect::Stage::Retrieve}}) {
    hub->ChangeAnim(clip, 5, 0, 1, 1);
    frames(1);
    EXPECT_EQ(Global<Ref<PEffect>>("smoke")->curStage(), stage);
  }
}

TEST_F(AttackEffectsTest, WhatStaysIsSeenInTheEndThoughTooManyCameAtATime) {
  // The limit keeps at least one of two equal effects without a model at first. Endless ones must
  // go on asking: 1.2 seconds later both have theirs, while a single try would leave one unseen
  // for good.
  effects->LockEffectLv(5, 0.5f);
  for (BulletType kind : {BulletType::lastingEffect, BulletType::laserBullet}) {
    Ref<Parallal::PEffect> first = fire(item(kind, -1)), second = fire(item(kind, -1));
    frames(1, 0.1f);
    EXPECT_FALSE(first->actor && second->actor);
    frames(12, 0.1f);
    EXPECT_TRUE(first->actor && second->actor);
  }
}

// The clock of an effect: its item's times, stretched by the emitter's speed.
TEST_F(AttackEffectsTest, EffectsWaitShowAndEndOnTheirEmittersClock) {
  auto flash = item(BulletType::showEffect, 1);
  flash->delayShowTime = 0.5f;
  Ref<PEffect> effect = effects->SpawnEffect(BulletType::showEffect);
  hub->SetAnimSpeed(2);
  hub->Attach(effect);
  // With speed 2 the wait of 0.5 becomes 1 and the show time of 1 becomes 2, so the effect shows
  // from 1 to 3 on a clock that runs twice as fast. The frames end at 0.8, 1.2, 2.8 and 3.2 of it,
  // just before and after both changes.
  effect->ResetData(flash, 2, 0);
  std::vector<PEffect::Stage> stages;
  // The shots end after 0.8, 1.2, 2.8 and 3.2 seconds.
  for (float seconds : {0.4f, 0.2f, 0.8f, 0.2f}) {
    frames(1, seconds);
    stages.push_back(effect->curStage());
  }
  using enum PEffect::Stage;
  EXPECT_THAT(stages, ElementsAre(Delay, Showing, Showing, Retrieve));

  // An endless effect that shows late lasts, too.
  flash->maxTime = -0.1f;
  // Any negative maxTime means endless, not only -1. Here wait and maxTime add up to 0.4, so a
  // check of the sum instead of maxTime itself would end the effect early.
  effect = fire(flash);
  frames(20, 1);
  EXPECT_EQ(effect->curStage(), Showing);
}

TEST_F(AttackEffectsTest, WhatADeadSoldierFiredDoesNotFollowHisModelsNextLife) {
  Ref<engine::Transform> model = engine::createObject("model")->transform();
  hub->InitSoldier(soldier, model, 1);
  aim({10, 1, 0});
  set(AnimType::Attack, {item(BulletType::showEffect), item(BulletType::laserBullet)});
  hub->ChangeAnim(AnimType::Attack, 20, 0, 1, 1);
  frames(5);
  effects->Retrieve(hub);
  // Models are used again for other soldiers. The move stands for that: whatever still shows after
  // the emitter has gone must have let go of the transform, or it would turn up at z = 70.
  model->setPosition({0, 0, 70});
  frames(2);
  for (const auto& shown : engine::findObject("EffectRoot")->children()) {
    EXPECT_NE(shown->transform()->position().z, 70);
  }
}

TEST_F(AttackEffectsTest, AShotThatBeginsAnewFliesItsWholeWayAndLeavesNoModelBehind) {
  Ref<PEffect> arrow = fire(item(BulletType::levelBullet));
  frames(6, 0.19f);  // the arrow has almost arrived
  Ref<EffectActor> first = arrow->actor;
  // ResetData on a shot in flight starts a new life. The time and way of the first one must not
  // count, or the shot would arrive within the next two frames; and its model must be given back,
  // which the kept reference shows.
  arrow->ResetData(item(BulletType::levelBullet), 1, 0);
  frames(2, 0.1f);
  EXPECT_EQ(arrow->curStage(), PEffect::Stage::Showing);
  effects->Retrieve(arrow);
  EXPECT_FALSE(first->IsInUse);
}

TEST_F(AttackEffectsTest, AnEmitterKnowsNothingOfItsSlotsLastOne) {
  for (int i = 0; i < 128; ++i) {
    effects->Retrieve(hub);
    hub = effects->SpawnEffectHub();
    // All emitters but the last get a target. The last one may well get a slot that was used
    // before, and must find neither position nor radius in it.
    if (i < 127) aim({10, 1, 0}, false);
  }
  EXPECT_EQ(hub->GetEnmyPos(), Vec3());
  EXPECT_EQ(hub->GetEnmyRadius(), 0);
}

TEST_F(AttackEffectsTest, EmittersTakeEffectsOfOthersAndEndedOnes) {
  auto aura = item(BulletType::lastingEffect, -1);
  Ref<PEffect> ended = fire(aura), passed = fire(aura);
  effects->Retrieve(ended);
  // The effect has already been given back when it is attached. The emitter must cope with it, and
  // must not free its slot a second time later.
  hub->Attach(ended);
  Ref<PEffectHub> second = effects->SpawnEffectHub();
  // Attaching moves the effect to the second emitter. From then on neither the clips nor the end
  // of the first one concern it, and it ends with its new owner.
  second->Attach(passed);
  set(AnimType::Attack, {aura, item(BulletType::levelBullet)});
  for (AnimType clip : {AnimType::Attack, AnimType::Run, AnimType::Attack}) {
    hub->ChangeAnim(clip, 1, 0, 1, 1);
    frames(2);
  }
  effects->Retrieve(hub);
  frames(2);
  EXPECT_EQ(passed->curStage(), PEffect::Stage::Showing);
  effects->Retrieve(second);
  frames(30, 1);
  EXPECT_TRUE(isAllFree());
}

TEST_F(AttackEffectsTest, AnEffectEndsThoughARuleFailsAtItsEnd) {
  // A looping sound is held as long as its effect and released at its end. If the release throws,
  // the slot of the effect must be freed all the same.
  LuaManager::Instance()->LoadString(R"(
    local Sounds = Client.EffectAudioManager
    Client.Replace(Sounds, "SpwanPersistentEffectAudio", function() return Client.EffectAudioActor() end)
    Client.Replace(Sounds, "ReleasePersistentEffectAudio", function() error("no release") end))");
  engine.expectError("no release");
  auto hum = item(BulletType::showEffect, 1);
  hum->soundPath = "hum";
  hum->isLoop = true;
  fire(hum);
  frames(5, 1);
  effects->Retrieve(hub);
  EXPECT_TRUE(isAllFree());
}

TEST_F(AttackEffectsTest, ARuleMayEndAnEffectThatIsEnding) {
  for (const char* end : {"shot:Destroy()", "Client.EffectMngr.Instance:Retrieve(shot)"}) {
    // The global shot is set only while End runs. A call of PlayPS in the course of Disable thus
    // ends the same effect again from within, once by Destroy and once by Retrieve, while other
    // calls do nothing.
    LuaManager::Instance()->LoadString(std::string(R"(
      function End(effect) shot = effect shot:Disable() shot = nil end
      Client.Replace(Client.EffectActor, "PlayPS", function() if shot then )") +
                                       end + " end end)");
    Ref<PEffect> flash = fire(item(BulletType::showEffect));
    frames(1);
    LuaManager::Instance()->CallLuaFunc("End", {flash});
  }
  effects->Retrieve(hub);
  frames(5, 1);
  EXPECT_TRUE(isAllFree());
}

TEST_F(AttackEffectsTest, AnEffectFromBeforeARestartTakesNoRecordOfAnEmitter) {
  // This store is separate from the manager's and is cleared while the effect still refers to its
  // record. Attach must then throw before it takes a record of the emitter, as the check for free
  // slots shows.
  auto before = New<EffectDataPtrArray>(1);
  Ref<PEffect> shot =
      effects->MakeEffect(BulletType::levelBullet, refCast<EffectDataPtr>(before->SpawnDataPtr()));
  before->Clear();
  EXPECT_THROW(hub->Attach(shot), engine::NoObject);
  effects->Retrieve(hub);
  EXPECT_TRUE(isAllFree());
}

TEST_F(AttackEffectsTest, ARuleMayEndTheModuleAtAHit) {
  LuaManager::Instance()->LoadString(R"(
    Client.Replace(Client.CastleManager, "SetBuildingHit", function()
      Client.Game.Instance:UnRegisterModule(Client.EffectMngr.Instance)
    end))");
  aim({10, 1, 0}, false);
  // Two effects are needed: the hit of the first takes the module down while the frame still has
  // the second to deal with.
  for (int i = 0; i < 2; ++i) fire(item(BulletType::showEffect));
  frames(2);
  EXPECT_FALSE(engine::findObject("EffectRoot"));
}

TEST_F(AttackEffectsTest, AnEffectWithoutAModelIsNoError) {
  auto bare = item(BulletType::showEffect);
  bare->objPath = "";
  EXPECT_FALSE(fire(bare)->actor);
  frames(5);
}

class FlightTest : public AttackTest {
 protected:
  // Flights whose hits are noted and show nothing.
  FlightTest() {
    // Hits are noted with their place instead of being shown, so no hit effect adds to the flights
    // under test. The counter castle is separate, since a building can be hit more often than hit
    // effects show.
    LuaManager::Instance()->LoadString(R"(hits, castle = {}, 0
      Client.Replace(Client.Parallal.PEffectShow, "ResetSimpleData", function(self, hit, place)
        hits[#hits + 1] = place
      end)
      Client.Replace(Client.CastleManager, "SetBuildingHit", function() castle = castle + 1 end))");
  }
  static std::vector<Vec3> hits() { return Global<std::vector<Vec3>>("hits"); }
  // This is the place in the effect's record, which exists apart from the model; a test that cares
  // for the model must look at its transform.
  static Vec3 place(const Ref<PEffect>& effect) { return effect->dataptr->dataptr().position; }
};

TEST_F(FlightTest, AStraightShotHitsWhatIsStillThere) {
  Ref<PEffect> arrow = fire(item(BulletType::levelBullet));
  // The first frame only starts the flight. The five after it take 0.5 seconds, in which the arrow
  // covers 5 units; the same holds for the other flights here.
  frames(1);
  frames(5, 0.1f);
  EXPECT_EQ(place(arrow), Vec3(5, 1, 0));
  EXPECT_EQ(arrow->actor->Root()->position(), Vec3(5, 1, 0));
  frames(5, 0.1f);
  EXPECT_EQ(arrow->curStage(), PEffect::Stage::Retrieve);
  ASSERT_EQ(hits().size(), 1u);
  EXPECT_GT(hits()[0].x, 8.9f);

  fire(item(BulletType::levelBullet));
  frames(5, 0.1f);
  // The target leaves while the arrow is halfway. A straight shot keeps its course and ends
  // without a hit, so the count stays at 1.
  aim({10, 1, 30});
  frames(20, 0.1f);
  EXPECT_EQ(hits().size(), 1u);
}

TEST_F(FlightTest, WithoutATargetOrSpeedNothingFlies) {
  auto huge = item(BulletType::levelBullet), trail = item(BulletType::tailBullet);
  huge->scale = trail->scale = 5;  // large effects show even without a target
  aim({});
  std::vector<Ref<PEffect>> shots;
  for (BulletType kind :
       {BulletType::levelBullet, BulletType::missileBullet, BulletType::tailBullet}) {
    shots.push_back(fire(item(kind)));
  }
  frames(1);
  for (const Ref<PEffect>& shot : shots) EXPECT_EQ(shot->curStage(), PEffect::Stage::Retrieve);
  fire(huge);
  fire(trail);
  frames(30, 0.1f);
  EXPECT_THAT(hits(), IsEmpty());

  aim({10, 1, 0});
  for (float speed : {0.0f, -5.0f}) {
    LuaManager::Instance()->LoadString("hits = {}");
    huge->speed = trail->speed = speed;
    fire(huge);
    fire(trail);
    frames(4, 0.1f);
    // Without a usable speed a shot arrives at once instead of never. The bullet hits the middle
    // of the target, the trail its near edge, 1 unit before it.
    EXPECT_THAT(hits(), ElementsAre(Vec3(10, 1, 0), Vec3(9, 1, 0)));
  }
}

// The soldier has moved on since his last shot.
TEST_F(FlightTest, EachCyclesShotStartsWhereTheShooterIs) {
  auto arrow = item(BulletType::levelBullet);
  arrow->attachId = "";
  set(AnimType::Attack, {arrow});
  hub->ChangeAnim(AnimType::Attack, 3, 0, 1, 1);
  // After 2.9 of the clip's 3 seconds the first arrow has gone. The soldier moves, and the second
  // cycle begins within the next two frames, so the model found is that of the new arrow.
  frames(29, 0.1f);
  soldier->position({0, 1, 30});
  frames(2, 0.1f);
  EXPECT_GT(engine::findObject("EffectRoot")->children()[0]->transform()->position().z, 20);
}

TEST_F(FlightTest, ARuleThatFailsAtAHitKeepsNoShotAlive) {
  LuaManager::Instance()->LoadString(
      "Client.Replace(Client.CastleManager, 'SetBuildingHit', function() error('no castle') end)");
  engine.expectError("no castle");
  aim({10, 1, 0}, false);
  std::vector<Ref<PEffect>> shots;
  for (BulletType kind :
       {BulletType::showEffect, BulletType::levelBullet, BulletType::tailBullet}) {
    shots.push_back(fire(item(kind, 1)));
  }
  frames(3);
  // The flash hits as soon as it shows. The failed rule must not cut it short, nor keep it or the
  // others from ending in time, and all three hits are still noted.
  EXPECT_TRUE(shots[0]->actor);
  frames(30, 0.1f);
  for (const Ref<PEffect>& shot : shots) EXPECT_EQ(shot->curStage(), PEffect::Stage::Retrieve);
  EXPECT_EQ(hits().size(), 3u);
}

TEST_F(FlightTest, AMissileFollowsItsTargetAndFinishesAlone) {
  auto homing = item(BulletType::missileBullet);
  homing->initQua = {0, 90, 0};
  homing->otherParm = {.otherParm1 = 0.2f, .otherParm2 = 60, .otherParm3 = 5, .otherParm4 = 20};
  Ref<PEffect> missile = fire(homing);
  frames(5, 0.05f);
  aim({10, 1, 8});
  frames(5, 0.05f);
  // A change of clip doesn't end a missile that is under way.
  hub->ChangeAnim(AnimType::Run, 1, 0, 1, 1);
  EXPECT_EQ(missile->curStage(), PEffect::Stage::Showing);
  aim({-50, 1, 0});  // the emitter's next target doesn't concern a shot that flies already
  Vec3 last;
  for (int i = 0; i < 60 && missile->curStage() == PEffect::Stage::Showing; ++i) {
    // The place is noted before each frame, so the last one is from just before the missile's end.
    // The distance allowed therefore exceeds the target's radius of 1.
    last = place(missile);
    frames(1, 0.05f);
  }
  EXPECT_LT(distance(last, {10, 1, 8}), 1.6f);
}

TEST_F(FlightTest, AFastMissileHitsInLongFrames) {
  auto homing = item(BulletType::missileBullet);
  homing->initQua = {0, 90, 0};
  homing->speed = 60;
  fire(homing);
  // At speed 60 the missile covers 6 units in a frame, three times the width of the target. It
  // must be checked along its way, as its places at the ends of frames may all miss.
  frames(5, 0.1f);
  EXPECT_EQ(hits().size(), 1u);
}

TEST_F(FlightTest, AnEndlessMissileThatCirclesItsTargetEndsWithItsShooter) {
  auto homing = item(BulletType::missileBullet, -1);
  homing->otherParm.otherParm2 = 60;
  Ref<PEffect> missile = fire(homing);
  frames(5, 0.05f);
  hub->ChangeAnim(AnimType::Run, 1, 0, 1, 1);
  // Neither time nor the change of clip ends an endless missile that doesn't arrive; only the loss
  // of its emitter does.
  frames(100, 0.05f);
  EXPECT_EQ(missile->curStage(), PEffect::Stage::Showing);
  effects->Retrieve(hub);
  frames(1, 0.05f);
  EXPECT_EQ(missile->curStage(), PEffect::Stage::Retrieve);
}

TEST_F(FlightTest, ALaserReachesFromShooterToTargetAndBurnsACastle) {
  auto beam = item(BulletType::laserBullet, -1);
  beam->speed = 0.5f;
  beam->attachId = "4";  // too short for any other kind to arrive
  aim({10, 1, 0}, false);
  Ref<PEffect> laser = fire(beam);
  frames(4, 0.1f);
  EXPECT_THAT(hits(), IsEmpty());
  // The beam ends at the near edge of the target, and its start follows the soldier when he moves.
  EXPECT_EQ(laser->dataptr->dataptr().endPos, Vec3(9, 1, 0));
  soldier->position({0, 1, 5});
  frames(2, 0.1f);
  EXPECT_EQ(place(laser), Vec3(0, 1, 5));
  frames(10, 0.1f);
  EXPECT_EQ(hits().size(), 1u);
  // The hit effect shows once, while the castle is hit again and again as long as the beam lasts.
  // The range leaves room for how the intervals fall on the frames.
  EXPECT_THAT(Global<int>("castle"), testing::AllOf(testing::Ge(3), testing::Le(5)));
  Ref<PEffect> other = fire(item(BulletType::laserBullet, 5));
  frames(1, 0.1f);
  EXPECT_EQ(other->curStage(), PEffect::Stage::Showing);
  effects->Retrieve(hub);
  frames(1, 0.1f);
  EXPECT_EQ(laser->curStage(), PEffect::Stage::Retrieve);
  // Nobody holds the second effect any more.
  EXPECT_EQ(other->curStage(), PEffect::Stage::Retrieve);
}

TEST_F(FlightTest, ATrailsHeadArrivesBeforeItEnds) {
  // The trail takes 0.9 seconds to the target's near edge.
  Ref<PEffect> trail = fire(item(BulletType::tailBullet));
  // After the starting frame 18 are left, which make 0.9 seconds and 9 units: the head is there,
  // but the hit comes only when the trail ends.
  frames(19, 0.05f);
  EXPECT_EQ(place(trail), Vec3(9, 1, 0));
  EXPECT_THAT(hits(), IsEmpty());
  frames(4, 0.05f);
  EXPECT_EQ(hits().size(), 1u);
}

// A shot comes late when its clip begins in the middle.
TEST_F(FlightTest, AShotThatIsLateStartsAtTheShooterAllTheSame) {
  for (BulletType kind : {BulletType::levelBullet, BulletType::tailBullet}) {
    Ref<PEffect> shot = fire(item(kind));
    // Being 0.8 seconds late doesn't shorten the way. The shot still starts at the shooter and is
    // 5 units on after half a second, instead of appearing near the target.
    shot->ResetData(item(kind), 1, 0.8f);
    frames(1);
    EXPECT_EQ(place(shot), Vec3(0, 1, 0));
    frames(5, 0.1f);
    EXPECT_EQ(place(shot), Vec3(5, 1, 0));
  }
}

// Rounding may even put the trail's arrival before its start.
TEST_F(FlightTest, ATrailWithoutSpeedIsThereAtOnceHoweverLateItStarts) {
  auto late = item(BulletType::tailBullet);
  late->speed = 0;
  late->delayShowTime = 1.8f;
  Ref<PEffect> trail = fire(late);
  frames(38, 0.05f);
  EXPECT_EQ(place(trail), Vec3(9, 1, 0));
}

TEST_F(FlightTest, AnEffectAtTheShooterFollowsHimAndHitsAtOnce) {
  auto flash = item(BulletType::showEffect, 1);
  flash->initOffect = {0, 0, 1};
  Ref<PEffect> effect = fire(flash);
  frames(1);
  ASSERT_EQ(hits().size(), 1u);
  // The hit is at the middle of the target at once, as nothing has to fly there.
  EXPECT_EQ(hits()[0], Vec3(10, 1, 0));
  soldier->position({3, 1, 0});
  soldier->eulerAngles({0, 90, 0});
  frames(1, 0.1f);
  // The offset turns with the soldier: a quarter turn makes his forward unit point along x, so 3
  // becomes 4.
  EXPECT_EQ(place(effect), Vec3(4, 1, 0));
}

TEST_F(FlightTest, WhatAimsAtNobodyIsTurnedAsItsShooter) {
  aim({});
  for (BulletType kind : {BulletType::showEffect, BulletType::lastingEffect}) {
    Ref<PEffect> smoke = fire(item(kind));
    for (float turn : {0.0f, 90.0f}) {
      soldier->eulerAngles({0, turn, 0});
      frames(2, 0.1f);
      EXPECT_NEAR(engine::toEuler(smoke->rotation()).y, turn, 0.01f);
    }
    // The second kind gets an enemy, and is still expected to turn with its soldier: a lasting
    // effect doesn't face the target.
    aim({10, 1, 0});
  }
}

TEST_F(FlightTest, SoundsPlayOnceOrAsLongAsTheirEffect) {
  LuaManager::Instance()->LoadString(R"(heard = ""
    local Sounds = Client.EffectAudioManager
    Client.Replace(Sounds, "SpwanEffectAudio", function(self, group, path) heard = heard .. path .. " " end)
    Client.Replace(Sounds, "SpwanPersistentEffectAudio", function(self, group, path)
      heard = heard .. path .. " begins "
      return Client.EffectAudioActor()
    end)
    Client.Replace(Sounds, "ReleasePersistentEffectAudio", function() heard = heard .. "ends " end))");
  auto bang = item(BulletType::showEffect, 1), hum = item(BulletType::showEffect, 1);
  bang->soundPath = "bang";
  hum->soundPath = "hum";
  hum->isLoop = true;
  fire(bang);
  fire(hum);
  frames(1);
  EXPECT_EQ(Global("heard"), "bang hum begins ");
  // The looping sound ends when battles fall silent and begins again afterwards, because its
  // effect still shows. The single bang is not repeated.
  for (bool isHeard : {false, true}) {  // battles are silent while the player builds for a while
    ArmManager::Instance()->isWorldStage = isHeard;
    frames(1);
  }
  EXPECT_EQ(Global("heard"), "bang hum begins ends hum begins ");
  frames(3, 1);
  EXPECT_EQ(Global("heard"), "bang hum begins ends hum begins ends ");
}

TEST_F(AttackEffectsTest, HitEffectsAreChosenByTheKindOfTarget) {
  auto add = [&](int id, const char* targets) {
    auto hit = New<AttachObj>();
    hit->id = id;
    hit->targetType = targets;
    (*config->_roleEffectAttachConfigDic)[id] = hit;
  };
  add(5, "1|2");
  // The entry has spaces around a number and a part that is no number; both must be borne. The 0
  // makes the effect fit any kind of target, as the choice for kind 9 shows.
  add(6, "2| 0 |x");
  auto chosen = [&](const char* ids, int target) {
    Ref<AttachObj> hit = config->GetAttachTargetAnim(ids, target);
    return hit ? hit->id : 0;
  };
  EXPECT_EQ(chosen("5|6", 2), 5);
  // The order of the ids decides when several fit, not the order in the table. Ids that are
  // unknown or no numbers are passed over.
  EXPECT_EQ(chosen("6|5|77|no", 2), 6);
  EXPECT_EQ(chosen("5|6", 9), 6);
  EXPECT_EQ(chosen("5", 9), 0);
  EXPECT_EQ(chosen("", 1), 0);
}

}  // namespace
}  // namespace client
