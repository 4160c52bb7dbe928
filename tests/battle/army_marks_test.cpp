// What the player has selected, or aims at.
#include "client/battle/armies/actor_select_effect_manager.h"
#include "client/battle/armies/arm_effect_manager.h"
#include "client/castles/castle_manager.h"
#include "client/castles/lcastle.h"
#include "client/castles/rcastle.h"
#include "client/ui/panels/tweens/tween_base.h"
#include "client/world/scene/big_world_manager.h"
#include "engine/assets/builtin.h"
#include "engine/graphics/renderer.h"
#include "tests/battle/army_test.h"

namespace client {
namespace {

using Type = SelectType;

// Marks are made by the rules' calls, load their model over some frames and then hang below the
// target of an army or castle. The tests look for the model's clone by name and ask under whom it
// hangs, so they see what the scene holds and not what the managers believe.
class ArmyMarksTest : public ArmyTest {
 protected:
  // The models are written before any test asks for them. The ring scales itself up within 0.2
  // seconds as soon as it awakes, and the castle mark has a clip of one second, which is 10 frames
  // here.
  ArmyMarksTest() {
    Write("resources/marks/ring.asset", R"({"class": "Template", "name": "ring", "components": [
      {"class": "TweenToScale", "duration": 0.2, "IsAwakePlay": true}, {"class": "MeshRenderer"}]})");
    Write("resources/marks/castle.asset", R"({"class": "Template", "name": "castle", "components": [
      {"class": "ClipPlayer", "clips": [{"name": "a_ui_friend", "clip": "marks/second"}]}]})");
    Write("resources/marks/second.asset", R"({"class": "AnimationClip", "length": 1})");
    // Parts of the mark on a castle's city.
    for (const char* part : {"citybuild", "selected_Build"})
      Write(std::string("resources/models/prefabs/") + part + ".asset", R"({"class": "Template"})");
    // Lets the engine list the folders' files anew.
    for (const auto& files : engine::Builtin::folders()) files->unload(false);
    // Without this the manager of the marks would get no frames, and no tween or timer of its
    // would run.
    Game::Instance()->RegisterModuleAndRun(marks);
  }

  // The object under which a mark of this model shows, or none.
  Ref<engine::Transform> bearer(const std::string& model) const {
    // A mark that was destroyed just now can still be found by name until this is done.
    engine::finishDestroying();
    Ref<engine::SceneObject> mark = engine::findObject(model + "(Clone)");
    // Between the model and the one who bears it lies a holder, hence two steps up.
    return mark ? mark->transform()->parent()->parent() : none;
  }
  // Castles and armies are both looked up by uid, castles first, so a test must not give the same
  // uid to one of each.
  Ref<engine::Transform> of(int64_t uid) const {
    if (auto castle = CastleManager::Instance()->GetRCastle(uid)) return castle->Target();
    Ref<RArm> army = armies->GetRArmy(uid);
    return army ? army->Target() : none;
  }

  Ref<ActorSelectEffectManager> marks = ActorSelectEffectManager::Instance();
  Ref<BigWorldManager> world = BigWorldManager::Instance();
};

// A selection replaces the one before it, even of another type, and a uid of -1 takes it away. The
// ring of type Human is kept apart from that: CloseAll leaves it, and it ends by
// CloseArmSlelectEffect with the army's uid.
TEST_F(ArmyMarksTest, OneThingIsSelectedAtATimeButOwnArmiesKeepTheirRings) {
  for (int uid : {1, 2}) ready(uid, {}, 1, 40, ArmType::HUMEN, true);
  world->ShowSlelectEffect(1, Type::FrientArm, "marks/ring", 9);
  arrive();
  EXPECT_EQ(bearer("ring"), of(1));
  world->ShowSlelectEffect(2, Type::AttackArm, "marks/ring", 9);
  arrive();
  EXPECT_EQ(bearer("ring"), of(2));
  world->ShowSlelectEffect(-1, Type::AttackArm, "marks/ring", 9);
  EXPECT_FALSE(bearer("ring"));
  world->ShowSlelectEffect(2, Type::Human, "marks/ring", 9);
  arrive();
  marks->CloseAll();
  EXPECT_EQ(bearer("ring"), of(2));
  marks->CloseArmSlelectEffect(2);
  EXPECT_FALSE(bearer("ring"));
}

// An army may be selected and the beginning of a march at once.
TEST_F(ArmyMarksTest, EachMarkOfAnArmyEndsOnItsOwn) {
  ready(1);
  world->ShowSlelectEffect(1, Type::AttackArm, "marks/ring", 1);
  world->ShowSlelectEffect(1, Type::OtherStart, "marks/castle", 1);
  arrive();
  EXPECT_EQ(bearer("ring"), of(1));
  marks->CloseAll();
  EXPECT_FALSE(bearer("ring"));
  EXPECT_EQ(bearer("castle"), of(1));
  // A uid of -1 ends the mark of the type that is named with it.
  world->ShowSlelectEffect(-1, Type::OtherStart, "", 1);
  EXPECT_FALSE(bearer("castle"));
}

// The same type asks for another model each time. A mark that is kept for later use must not come
// back with the model of the time before.
TEST_F(ArmyMarksTest, AMarkLooksAsTheRulesWantItThisTime) {
  ready(1);
  for (Type type : {Type::AttackArm, Type::Human}) {
    for (std::string model : {"ring", "castle", "ring"}) {
      world->ShowSlelectEffect(1, type, "marks/" + model, 1);
      // The mark's clip is loaded before its model.
      for (int i = 0; i < 50 && !bearer(model); ++i) arrive();
      EXPECT_EQ(bearer(model), of(1)) << model;
      EXPECT_FALSE(bearer(model == "ring" ? "castle" : "ring"));
      // AttackArm is ended by the first call and Human by the second, so calling both serves
      // either type.
      marks->CloseAll();
      marks->CloseArmSlelectEffect(1);
    }
  }
}

// The ring takes its size from selectOutSize of the army's formation, 3 here although the call
// says 1, its direction from the first group and its colour from the type of mark.
TEST_F(ArmyMarksTest, ARingFitsItsArmy) {
  tables->_formationData[1][0][0].selectOutSize = 3;
  ready(1);
  (*armies->GetRArmy(1)->GetArmGroup())[0]->moveDir = {1, 0, 0};
  struct {
    Type type;
    engine::Color color;
  } cases[] = {{Type::Human, fights->GetColor(0)},
               {Type::FrientArm, fights->GetColor(0)},
               {Type::AttackArm, fights->GetColor(1)},
               {Type::UnionArm, fights->GetColor(3)}};
  for (const auto& [type, color] : cases) {
    world->ShowSlelectEffect(1, type, "marks/ring", 1);
    arrive();
    // Three frames are 0.3 seconds, longer than the ring's own tween of 0.2, so its scale has
    // settled.
    frames(3);
    auto ring = engine::findObject("ring(Clone)");
    engine::ShaderValues values;
    ring->get<engine::Renderer>()->getBlock(values);
    EXPECT_EQ(values.get<engine::Color>("_TinitColor"), color);
    EXPECT_EQ(ring->transform()->forward(), Vec3(1, 0, 0));
    EXPECT_EQ(ring->transform()->localScale(), Vec3::one * 3);
    marks->CloseArmSlelectEffect(1);
    marks->CloseAll();
  }
}

// The army was selected from afar, when it had no soldiers yet.
TEST_F(ArmyMarksTest, ARingFitsItsArmyAsSoonAsThatIsSeen) {
  tables->_formationData[1][0][0].selectOutSize = 3;
  Run("isInView = false");
  ready(1);
  world->ShowSlelectEffect(1, Type::AttackArm, "marks/ring", 1);
  arrive();
  frames(3);
  Run("isInView = true");
  armies->GetArmy(1)->LookAgain();
  arrive();
  frames(3);
  auto ring = engine::findObject("ring(Clone)")->transform();
  EXPECT_EQ(ring->localScale(), Vec3::one * 3);
  tables->_formationData[2][0][0].selectOutSize = 5;
  // Other formations take the places of the former ones.
  armies->UpdateArm(1, {2}, {60}, 0, 1, {}, -1, {}, {}, {});
  frames(6);
  EXPECT_EQ(ring->localScale(), Vec3::one * 5);
}

// Each kind of mark is tried on an army that is in sight and on one that is hidden, since a mark
// must take the army's state both when it is made and when that state changes later.
TEST_F(ArmyMarksTest, MarksAndEffectsAreHiddenWithTheirArmy) {
  // A hidden mark stays in the scene and moves to the invisible layer, so finding the object does
  // not tell whether it is seen.
  auto isSeen = [] {
    auto ring = engine::findObject("ring(Clone)");
    return ring->layer() != GameDefine::INT_INVISIBLE_LAYER();
  };
  auto cover = [&](bool isFoggy) {
    Run(isFoggy ? "isFoggy = true" : "isFoggy = false");
    // Changing the global alone tells nobody. This call makes the armies look at the fog again,
    // and the frames after it let the marks follow.
    ArmManager::Instance()->ResigionFog({}, !isFoggy);
    frames(2);
  };
  ready(1);
  // The target mark needs nothing to end it, as it closes by itself after about two seconds.
  struct {
    const char* name;
    std::function<void()> show, end;
  } cases[] = {
      {"selection", [&] { world->ShowSlelectEffect(1, Type::AttackArm, "marks/ring", 1); },
       [&] { marks->CloseAll(); }},
      {"ring", [&] { world->ShowSlelectEffect(1, Type::Human, "marks/ring", 1); },
       [&] { marks->CloseArmSlelectEffect(1); }},
      {"target", [&] { marks->ShowTimeBackEffect(1, Type::TimeClose, "marks/ring", 1); }, [] {}},
      {"effect", [&] { world->ShowCommonEffect(1, "marks/ring", 1, -1, 0); },
       [&] { ArmEffectManager::Instance()->Reveive(1, "marks/ring", true); }}};
  for (const auto& [name, show, end] : cases) {
    SCOPED_TRACE(name);
    for (bool isFirstHidden : {false, true}) {
      cover(isFirstHidden);
      show();
      arrive();
      frames(2);
      EXPECT_EQ(isSeen(), !isFirstHidden);
      cover(!isFirstHidden);
      EXPECT_EQ(isSeen(), isFirstHidden);
      // The fog is lifted first, so that only stealth can be what hides the mark next.
      cover(false);
      world->SetArmStealth(1);
      frames(2);
      EXPECT_FALSE(isSeen());
      // Both calls are made so that the next round starts from an army in sight.
      world->SetArmUnStealth(1);
      ArmManager::Instance()->GetRArmy(1)->StealthToShow();
      end();
      // These 2.5 seconds outlast the target mark, so no old ring is left for the next round to
      // find.
      frames(25);
    }
  }
}

// Closing starts the clip of one second, and the mark goes when that is over: it is still there
// after 5 frames and gone after 11. Showing it again in between must call the ending off, so that
// it still stands 20 frames later.
TEST_F(ArmyMarksTest, ACastleMarkPlaysItsEndUnlessItIsShownAgain) {
  ready(1);
  auto show = [&] {
    world->ShowSlelectEffect(1, Type::FriendCastle, "marks/castle", 2);
    arrive();
    EXPECT_EQ(bearer("castle"), of(1));
  };
  show();
  marks->CloseAll();
  frames(5);
  EXPECT_EQ(bearer("castle"), of(1));
  show();
  frames(20);
  EXPECT_EQ(bearer("castle"), of(1));
  marks->CloseAll();
  frames(11);
  EXPECT_FALSE(bearer("castle"));
  // Numbers that the rules leave out arrive as 0.
  world->ShowSlelectEffect(1, Type::FriendCastle, "marks/castle", 0);
  // A size of 0 would make the mark vanish, so it counts as 1.
  EXPECT_EQ(engine::findObject("castle(Clone)")->transform()->parent()->localScale(), Vec3::one);
}

// The mark lasts about two seconds: it is there after 19 frames and gone after 22. The second
// round shows that it gets its full time again.
TEST_F(ArmyMarksTest, ShortMarksCloseThemselves) {
  ready(1, {5, 0, 5});
  for (int i = 0; i < 2; ++i) {
    marks->ShowTimeBackEffect(1, Type::TimeClose, "marks/ring", 1);
    frames(19);
    EXPECT_EQ(bearer("ring"), of(1));
    frames(3);
    EXPECT_FALSE(bearer("ring"));
  }
}

TEST_F(ArmyMarksTest, AMarkOnTheGroundBreathesUntilTheFingerGoes) {
  auto size = [] { return engine::findObject("ring(Clone)")->transform()->localScale().x; };
  auto show = [&] {
    // The last three numbers are the first size, the final size and the seconds between them. The
    // growth from 0 to 2 takes two frames, so the three frames in show see it done.
    marks->ShowTerrainEffect(Type::PressTerrain, "marks/ring", {5, 0, 6}, 0, 2, 0.2f);
    arrive();
    frames(3);
  };
  show();
  EXPECT_EQ(size(), 2);
  // The five numbers have no effect on the breathing, which swings between 0.4 and 0.6 whatever
  // they are.
  marks->PlayTweenByType(Type::PressTerrain, 7, 7, 7, 7, 7);
  frames(3);
  for (int i = 0; i < 30; ++i) {
    frames(1);
    EXPECT_GE(size(), 0.39f);
    EXPECT_LE(size(), 0.61f);
  }
  world->HideTerrainEffect();
  EXPECT_FALSE(bearer("ring"));
  show();
  // The size must be that of a fresh mark, not one left over from the breathing.
  EXPECT_EQ(size(), 2);

  // On an army the mark of a finger on the ground only grows.
  marks->PlayTweenByType(Type::PressTerrain, 7, 7, 7, 7, 7);
  frames(10);
  ready(1);
  // The mark is breathing on the ground when it moves to the army. The breathing has to end there,
  // or the size would not hold at 3.
  world->ShowSlelectEffect(1, Type::PressTerrain, "marks/ring", 3);
  frames(3);
  for (int i = 0; i < 10; ++i) {
    frames(1);
    EXPECT_EQ(size(), 3);
  }
}

// While it was on the army the mark hung below the army's target. It has to be taken from there
// when it moves to the ground, or deleting the army would destroy it too.
TEST_F(ArmyMarksTest, AMarkThatGoesFromAnArmyToTheGroundOutlivesThatArmy) {
  ready(1);
  world->ShowSlelectEffect(1, Type::OtherStart, "marks/ring", 1);
  arrive();
  marks->ShowTerrainEffect(Type::OtherStart, "marks/ring", {5, 0, 6}, 0, 2, 0.2f);
  armies->DeleteArmAtOnce(1);
  frames(1);
  EXPECT_TRUE(engine::findObject("ring(Clone)"));
}

TEST_F(ArmyMarksTest, AMarkGrowsAsToldAlsoWhenItsModelComesLate) {
  // In the first round the model still has to be loaded, and in the second it is at hand.
  for (bool isLate : {true, false}) {
    marks->ShowTerrainEffect(Type::PressTerrain, "marks/ring", {5, 0, 6}, 1, 2, 5);
    arrive();
    frames(10);  // 10 of the 50 frames that the model takes
    float size = engine::findObject("ring(Clone)")->transform()->localScale().x;
    // A steady growth would be at 1.2 by now. A size of 1 would mean that it never began, and 2
    // that it was skipped.
    EXPECT_GT(size, 1) << isLate;
    EXPECT_LT(size, 1.9f) << isLate;
    world->HideTerrainEffect();
  }
}

// Marks come from a pool, and die with the scene.
TEST_F(ArmyMarksTest, AMarkIsAsLargeTheFirstTimeAsLater) {
  ready(1);
  for (int time = 0; time < 2; ++time) {
    // This mark's model grows by itself.
    world->ShowSlelectEffect(1, Type::FriendCastle, "marks/ring", 2);
    arrive();
    frames(6);
    auto ring = engine::findObject("ring(Clone)")->transform();
    // The size is put on the ring itself and the holder stays at 1. If both were scaled, the ring
    // would be 2 * 2 = 4 times as large.
    EXPECT_EQ(ring->localScale(), Vec3::one * 2);
    EXPECT_EQ(ring->parent()->localScale(), Vec3::one);
    marks->CloseAll();
  }
}

// Armies and castles come from pools too, so a mark left on one would turn up on the next. Each
// uid is new, which keeps of from mixing up an old bearer with the next.
TEST_F(ArmyMarksTest, TheNextArmyOrCastleWearsNoMarkOfTheLastOne) {
  Ref<CastleManager> castles = CastleManager::Instance();
  auto makeCastle = [&](int64_t uid) { castles->SpawnCastle(uid, 1, false, 101, none, 1, 1); };
  struct {
    std::function<void(int64_t)> make, remove;
  } kinds[] = {
      {[&](int64_t uid) { ready(uid); }, [&](int64_t uid) { armies->DeleteArmAtOnce(uid); }},
      {makeCastle, [&](int64_t uid) {
         castles->DeleteCastle(uid, false);
         castles->DeleteCastleImmediate();
       }}};
  int64_t uid = 0;
  for (const auto& kind : kinds) {
    for (Type type : {Type::Human, Type::OtherStart, Type::UnionArm, Type::UnionCastle}) {
      std::string model = type == Type::UnionCastle ? "castle" : "ring";
      auto show = [&] {
        kind.make(++uid);
        world->ShowSlelectEffect(uid, type, "marks/" + model, 1);
        arrive();
        EXPECT_EQ(bearer(model), of(uid));
      };
      show();
      kind.remove(uid);
      EXPECT_FALSE(bearer(model));
      kind.make(++uid);
      EXPECT_FALSE(bearer(model));
      kind.remove(uid);
      show();
      // Here the bearer's object is destroyed before its manager hears of it, and the mark dies
      // along with it. Removing the bearer must cope with that, and the next mark must still
      // appear.
      engine::destroyNow(of(uid)->object());
      kind.remove(uid);
      show();
      kind.remove(uid);
    }
    kind.make(++uid);
    // A timed mark has to go with its bearer, long before its two seconds are over.
    marks->ShowTimeBackEffect(uid, Type::TimeClose, "marks/ring", 1);
    arrive();
    EXPECT_TRUE(bearer("ring"));
    kind.remove(uid);
    EXPECT_FALSE(bearer("ring"));
  }
}

}  // namespace
}  // namespace client
