// Effects that are placed, moved, faded and used again, with models that come at once or late.
#include "client/presentation/effects/telm_gfx_player.h"
#include "client/shooter/content/strikes.h"
#include "client/shooter/show/shoot_effect_manager.h"
#include "engine/assets/template.h"
#include "engine/graphics/renderer.h"
#include "tests/shooter/script_fixture.h"

namespace client::Vorn::ShootingGame {
namespace {

using engine::Quat;
using engine::Vec3;
using Effect = Ref<EffectEntity>;

// One thing to do to an effect, with the words that name it in a failure. The list serves two
// tests: one asks whether a late model still gets the change, the other whether a used model has
// lost it.
struct Change {
  const char* what;
  std::function<void(EffectEntity&)> make;
};

class EffectTest : public ScriptTest {
 protected:
  void SetUp() override {
    // The model has what Look reads: a mesh, particles of its own, and particles in a child that
    // starts inactive and is named in LODHigh. It is written before Begin, so that the level finds
    // it.
    Write("level0/resources/test/spark.asset", R"({
      "class": "Template", "name": "spark",
      "components": [
        { "class": "TelmGFXPlayer", "LODHigh": { "res": ["puffs"], "pss": ["puffs"] } },
        { "class": "MeshRenderer", "mesh": "Meshes/Box", "sharedMaterials": ["Materials/Block"] },
        { "class": "Emitter" }, { "class": "ParticleRenderer", "sharedMaterials": [null] }
      ],
      "children": [{ "name": "puffs", "active": false, "components": [
        { "class": "Emitter" }, { "class": "ParticleRenderer", "sharedMaterials": [null] }] }] })");
    Begin();
  }
  static Ref<ShootEffectManager> Effects() { return ShootEffectManager::Instance(); }
  static Ref<EffectInfo> Info(float seconds, const std::string& bindPoint = "") {
    return New<EffectInfo>("test/spark", bindPoint, seconds, !bindPoint.empty());
  }
  static Effect Make(const Ref<EffectInfo>& info, Vec3 place = {}) {
    return Effects()->CreateEffect(info, place, Quat::identity, true, 0);
  }
  // What an effect's model shows.
  static std::string Look(const Effect& effect) {
    // The values below are read in world space, so a change of parent shows only if it also
    // changes place, turn, size or visibility.
    if (!effect->effectTRS) return "nothing";
    Ref<engine::Transform> place = effect->effectTRS;
    std::string text = engine::toJson(place->position()) + engine::toJson(place->rotation()) +
                       engine::toJson(place->lossyScale()) + " layer " +
                       std::to_string(place->object()->layer()) + " active " +
                       std::to_string(place->object()->activeInHierarchy()) + " alpha " +
                       std::to_string(effect->Alpha());
    for (const auto& one : effect->ParticleSystems()) {
      text += " speed " + std::to_string(one->speed) + " loop " + std::to_string(one->loop) +
              " lives " + std::to_string(one->lifetime) + " plays " +
              std::to_string(one->isPlaying()) + std::to_string(one->isPaused());
    }
    return text;
  }
  static std::vector<Change> AllChanges() {
    return {
        {"nothing", [](EffectEntity&) {}},
        {"moved",
         [](EffectEntity& one) {
           one.effectLogicTRS->position({1, 2, 3});
         }},
        {"turned",
         [](EffectEntity& one) {
           one.effectLogicTRS->forward({1, 0, 1});
         }},
        {"scaled",
         [](EffectEntity& one) {
           one.effectLogicTRS->localScale({2, 2, 2});
         }},
        {"on a layer", [](EffectEntity& one) { one.effectLogicTRS->layer(5); }},
        {"hidden", [](EffectEntity& one) { one.SetViewActive(false); }},
        {"half transparent", [](EffectEntity& one) { one.Alpha(0.5f); }},
        {"faded", [](EffectEntity& one) { one.FadeTo(0.1f, 0.25f, false); }},
        {"fast", [](EffectEntity& one) { one.Speed(3); }},
        {"paused", [](EffectEntity& one) { one.Pause(); }},
        {"paused for a while",
         [](EffectEntity& one) {
           one.Pause();
           one.Resume();
         }},
        {"once", [](EffectEntity& one) { one.SetLoop(false); }},
        {"looping as a description wants",
         [](EffectEntity& one) {
           auto info = New<EffectInfo>(one.Path(), one.BindPointName(), -1, false);
           info->dissipationTime = 5;
           one.SetEffectInfo(info);
         }},
        {"with lasting particles",
         [](EffectEntity& one) {
           // With a late model the function has to wait until the model is there, or the lifetime
           // of 9 would be missing from its look.
           one.GetBindTransform([](const Ref<engine::Transform>& view) {
             for (const auto& part : view->object()->allInChildren<engine::Emitter>(true))
               part->lifetime = 9;
           });
         }},
        {"carried",
         [](EffectEntity& one) {
           one.effectLogicTRS->SetParent(Player()->transform, true);
           one.effectLogicTRS->position({0, 5, 0});
         }},
        {"dissipating", [](EffectEntity& one) { one.Dissipation(); }},
        {"on its way",
         [](EffectEntity& one) {
           one.effectLogicTRS->DOPath({{5, 0, 0}, {5, 0, 5}}, 0.2f, {});
         }},
    };
  }
};

// A missing record costs an error message and the look, but not the effect: its logical place must
// still be there for whatever moves or follows it.
TEST_F(EffectTest, WhatTheRulesGiveNoLookMovesFromItsPlaceAllTheSame) {
  engine.expectError("GetEffectNatvInfo knows no 999");
  EXPECT_EQ(LastingEffect(999, {3, 1, 2})->effectLogicTRS->position(), Vec3(3, 1, 2));
}

// Each change is made once to an effect that has its model and once to one whose model is still
// loading. What is asked of an effect therefore has to be remembered and put on the model when it
// comes.
TEST_F(EffectTest, AModelThatComesLateLooksTheSame) {
  for (const Change& change : AllChanges()) {
    std::string looks[2];
    for (bool isLate : {false, true}) {
      // A model left in a pool by an earlier round would be there at once, and the late case would
      // not be late.
      Effects()->DestroySelf();  // also ends the pools of effects
      engine.finishAll = !isLate;
      Ref<EffectInfo> info = Info(-1);
      info->dissipationTime = 5;
      Effect effect = Make(info, {1, 0, 0});
      if (!isLate) frames(10);
      ASSERT_EQ(effect->IsBindTransform(), !isLate) << change.what;
      change.make(*effect);
      // Two frames before loading may finish and eight after it make ten since the change in both
      // cases, so fades and paths are compared at the same point.
      frames(2);
      engine.finishAll = true;
      frames(8);
      looks[isLate] = Look(effect);
    }
    EXPECT_EQ(looks[0], looks[1]) << change.what;
    // Two missing models would look alike, too.
    EXPECT_NE(looks[0], "nothing");
  }
}

// The bearer has no model yet, so his bind points cannot be used. The muzzle effect has to move
// there once the view is set and keep its offset of 1 upwards. The other one was handed to the
// player meanwhile and must not be fetched back.
TEST_F(EffectTest, OnACharacterWhoseModelComesLateItGoesToItsPlace) {
  auto bearer = CharacterManager::Instance()->CreateCharacter(2003, 1, {5, 0, 5}, 0, 1, 2, 1, true,
                                                              {});  // the character is a turret
  ASSERT_FALSE(bearer->IsSetViewed);
  Effect held =
      Effects()->CreateEffect(Info(-1, "Muzzle"), bearer, {0, 1, 0}, Quat::identity, true);
  Effect taken = Effects()->CreateEffect(Info(-1, "Body"), bearer, Quat::identity, true);
  taken->effectLogicTRS->SetParent(Player()->transform, true);
  frames(10);
  ASSERT_TRUE(bearer->IsSetViewed);
  Ref<engine::Transform> muzzle = bearer->GetBindPointTRS("Muzzle");
  EXPECT_EQ(held->effectTRS->parent(), muzzle);
  EXPECT_EQ(held->effectLogicTRS->position(), muzzle->position() + Vec3(0, 1, 0));
  EXPECT_EQ(taken->effectTRS->parent(), Player()->transform);
}

// A closed effect's model serves the next one, so every change has to be undone on it. With isHeld
// somebody still keeps the closed effect: the cleaning must not wait until the last reference is
// gone.
TEST_F(EffectTest, ItsNextLifeLooksLikeTheFirst) {
  Effects()->DestroySelf();
  auto live = [&] {
    Effect effect = Make(Info(-1), {1, 0, 0});
    frames(10);
    effect->Alpha(1);
    return effect;
  };
  std::string fresh = Look(live());
  for (const Change& change : AllChanges()) {
    for (bool isHeld : {false, true}) {
      Effects()->DestroySelf();
      Effect effect = live();
      Ref<engine::Transform> model = effect->effectTRS;
      change.make(*effect);
      frames(2);
      effect->unUse = true;
      if (!isHeld) effect = none;
      frame();
      Effect next = live();
      // With a fresh copy of the model the comparison below would say nothing about cleaning.
      ASSERT_EQ(next->effectTRS, model) << change.what;
      EXPECT_EQ(Look(next), fresh) << change.what << (isHeld ? ", held" : "");
    }
  }
}

TEST_F(EffectTest, WhoHoldsAClosedOneChangesNobodyElses) {
  Effect first = Make(Info(-1));
  frames(10);
  first->effectLogicTRS->layer(5);
  first->LifeTime(0.1f);
  first->GetBindTransform([](auto) {});
  Ref<engine::Transform> model = first->effectTRS;
  first->unUse = true;
  frame();
  Effect next = Make(Info(-1), {3, 0, 0});
  ASSERT_EQ(next->effectTRS, model) << "it is used again";
  EXPECT_EQ(next->effectId, first->effectId + 1);
  std::string look = Look(next);
  EXPECT_EQ(model->object()->layer(), 0);
  first->effectLogicTRS->position({9, 9, 9});
  first->SetViewActive(false);
  first->Alpha(0);
  first->FadeTo(0.1f, 0, true);
  first->unUse = true;
  frames(5);
  EXPECT_EQ(Look(next), look);
  EXPECT_FALSE(next->unUse);
  EXPECT_EQ(next->LifeTime(), -1);
}

// The same description on the same character gives the same effect, even just after it was closed,
// as long as no frame has cleared it away. LetGo takes back one request, so another wearer keeps
// the effect. One that dissipates is no longer handed out.
TEST_F(EffectTest, ACharacterHasOneOfAKind) {
  Ref<EffectInfo> info = Info(-1, "Body");
  info->dissipationTime = 1;
  auto make = [&] { return Effects()->CreateEffect(info, Player(), Quat::identity, true); };
  Effect first = make();
  EXPECT_EQ(make(), first);
  first->unUse = true;  // a buff ends, and its next level asks for the same effect
  EXPECT_EQ(make(), first);
  frames(10);
  EXPECT_TRUE(first->effectTRS && first->effectTRS->object()->activeInHierarchy());
  make();
  first->LetGo();
  frames(3);
  EXPECT_EQ(make(), first) << "one of two wearers has let it go";
  first->LetGo();
  first->Dissipation();
  EXPECT_NE(make(), first) << "that one stays behind";
}

// The model can be destroyed from outside while its effect lives on. It must not go back to the
// pool when the effect closes, or the next effect would get a dead object.
TEST_F(EffectTest, AModelThatDiesWithItsBearerIsLoadedAnew) {
  Effect carried =
      Effects()->CreateEffect(Info(-1, "Body"), Enemy({5, 0, 0}), Quat::identity, true);
  frames(10);
  engine::destroy(carried->effectTRS->object());
  frame();
  carried->unUse = true;
  frame();
  Effect next = Make(Info(-1));
  frames(10);
  EXPECT_TRUE(next->effectTRS && next->effectTRS->object()->activeInHierarchy());
}

// The effect has to be placed after the walker's step of the same frame, or it would trail behind
// him by one step.
TEST_F(EffectTest, OneBesideAWalkerIsBesideHimInEachPicture) {
  Effect spark = Make(Info(-1));
  frames(5);
  spark->effectLogicTRS->KeepBeside(Player()->transform, {1, 0, 2});
  for (int i = 0; i < 5; ++i) {
    Player()->OrderMoveBy({5, 0, 0});
    frame();
    EXPECT_EQ(spark->effectTRS->position(), Player()->transform->position() + Vec3(1, 0, 2));
  }
  // Had he stood still, the equality above would prove little.
  EXPECT_GT(Player()->transform->position().x, 0.5f);
}

TEST_F(EffectTest, ItAgesAndEnds) {
  Effects()->DestroySelf();
  // A life of 0 means without end, not over at once.
  Effect quick = Make(Info(1)), endless = Make(Info(0));
  auto isThere = [](const Effect& effect) {
    // Effects from Make stand under key 0. The list itself may be missing, hence the test of the
    // pointer.
    const auto* all = Effects()->effects.find(0);
    return all && std::ranges::count(*all, effect) > 0;
  };
  for (float age : {0.25f, 0.5f, 0.75f}) {
    EXPECT_TRUE(isThere(quick)) << age;
    Effects()->DoUpdate(0.25f);
  }
  EXPECT_FALSE(isThere(quick));
  EXPECT_TRUE(isThere(endless));
  endless->FadeTo(0.1f, 0, true);
  frames(5);
  EXPECT_FALSE(isThere(endless));
}

// The former effect has used 0.5 of its second, keeps that through the pause of 2, and ends within
// 0.6 afterwards. The flash begins in the pause and runs out in it. A buff's effect waits with its
// buff: its second starts at the resume, so it is there after 0.6 and gone after 1.2.
TEST_F(EffectTest, OnlyThoseThatComeMeanwhileEndInABattlesPause) {
  Effect former = Make(Info(1));
  Play(0.5f);
  Level()->PauseBattle();
  Effect flash = Make(Info(0.4f));
  auto buff = Buff(Player(), 501, 0, {}, 1);
  buff->buffInfo.effectId = {1};  // also shows for a second
  Player()->AddBuff(buff);
  Effect strength = buff->effectList.front();
  auto lost = Buff(Player(), 601, 0, {}, 1);
  lost->buffInfo.effectId = {1};
  Player()->AddBuff(lost);
  Effect sign = lost->effectList.front();
  Player()->RemoveBuff(601, false);
  Play(2);
  EXPECT_TRUE(flash->unUse);
  EXPECT_TRUE(sign->unUse) << "its buff was taken back";
  EXPECT_FALSE(former->unUse);
  Level()->ResumeBattle();
  Play(0.6f);
  EXPECT_TRUE(former->unUse);
  EXPECT_FALSE(strength->unUse) << "the buff waits, too";
  Play(0.6f);
  EXPECT_TRUE(strength->unUse);
}

// Beyond the limit effects show no model.
TEST_F(EffectTest, SoManyModelsOfAKind) {
  Effects()->DestroySelf();
  Effects()->eachEffectMaxCount = 2;
  std::vector<Effect> all;
  for (int i = 0; i < 3; ++i) all.push_back(Make(Info(-1)));
  frames(10);
  EXPECT_TRUE(all[0]->effectTRS && all[1]->effectTRS);
  EXPECT_FALSE(all[2]->effectTRS);
  // Closing gives back the places of the two that had models. The third had none and must give
  // back none, or three models would show in the next round.
  for (const Effect& one : all) one->unUse = true;
  frame();
  for (Effect& one : all) one = Make(Info(-1));
  frames(10);
  EXPECT_EQ(std::ranges::count_if(all, [](const Effect& one) { return one->IsBindTransform(); }),
            2);
}

// Both stretches are 3 long, so each takes half of the 0.4 seconds: the first look is along x, and
// after five more frames the path has turned towards z.
TEST_F(EffectTest, OneThatLooksAheadTurnsWithItsPath) {
  Effect thrown = Make(Info(-1));
  thrown->effectLogicTRS->looksAhead = true;
  thrown->effectLogicTRS->DOPath({{3, 0, 0}, {3, 0, 3}}, 0.4f, {});
  for (Vec3 ahead : {Vec3(1, 0, 0), Vec3(0, 0, 1)}) {
    frame();
    EXPECT_LT(distance(thrown->effectLogicTRS->forward(), ahead), 0.01f);
    frames(5);
  }
}

// Mines and heals wait for the end of their path.
TEST_F(EffectTest, TheEndOfAPathIsToldOnce) {
  int told = 0;
  Effect thrown = Make(Info(-1));
  thrown->effectLogicTRS->DOPath({{3, 0, 0}, {3, 0, 3}, {6, 0, 3}}, 0.3f, [&] { ++told; });
  frames(4);
  // Closing the effect halfway must not stop its path, as the function at the end still has to
  // run. The new effect has a place of its own and is not dragged along.
  thrown->unUse = true;
  frames(2);
  Effect next = Make(Info(-1), {1, 1, 1});
  frames(6);
  EXPECT_EQ(told, 1);
  EXPECT_EQ(thrown->effectLogicTRS->position(), Vec3(6, 0, 3));
  EXPECT_EQ(next->effectLogicTRS->position(), Vec3(1, 1, 1));
  thrown->effectLogicTRS->DOPath({{3, 0, 0}}, 0.3f, [&] { ++told; });
  // A path under way is dropped with its level, so its function does not run after the end.
  Level()->EndLevel();
  frames(20);
  EXPECT_EQ(told, 1) << "its level has ended";
}

}  // namespace
}  // namespace client::Vorn::ShootingGame
